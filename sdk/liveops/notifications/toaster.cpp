/*
 * Sorts waiting toasts as they are inserted, so that Poll just takes the front. The replacing
 * forms of Push first remove what the new toast supersedes, then insert it by its own priority,
 * not in the old place.
 */
#include "sdk/liveops/notifications/toaster.h"

#include <algorithm>

namespace Kalvon::SDK {

void Toaster::Push(std::string message) { Push(ToastData{std::move(message)}); }

void Toaster::Push(ToastData toast) {
  // Finds the first toast of lower priority, so a new one goes behind its equals: with 5, 3, 1
  // waiting, another 3 lands before the 1.
  auto place = std::ranges::upper_bound(m_queue, toast.priority, std::greater(), &ToastData::priority);
  m_queue.insert(place, std::move(toast));
}

void Toaster::Push(ToastData toast, const ToastDataFilter& replacementFilter) {
  Remove(replacementFilter);
  Push(std::move(toast));
}

void Toaster::Push(ToastData toast, const ToastDataComparison& replacementComparison) {
  // An empty comparison has to be caught here: bound into a filter it would pass for a set one,
  // and throw when called.
  if (replacementComparison) Remove(ToastDataFilters::Compare(toast, replacementComparison));
  Push(std::move(toast));
}

std::optional<ToastData> Toaster::Poll() {
  if (m_queue.empty()) return std::nullopt;
  ToastData next = std::move(m_queue.front());
  m_queue.pop_front();
  return next;
}

void Toaster::Remove(const ToastDataFilter& removalFilter) {
  if (removalFilter) std::erase_if(m_queue, removalFilter);
}

ToastDataFilter ToastDataFilters::Group(std::string group) {
  return [group = std::move(group)](const ToastData& toast) { return toast.group == group; };
}

ToastDataFilter ToastDataFilters::Compare(ToastData compareTo, ToastDataComparison comparison) {
  // The bound toast becomes the first argument, the waiting one the second.
  return std::bind_front(std::move(comparison), std::move(compareTo));
}

ToastDataFilter ToastDataFilters::Union(std::vector<ToastDataFilter> filters) {
  return [filters = std::move(filters)](const ToastData& toast) {
    return std::ranges::any_of(filters, [&](const ToastDataFilter& filter) { return filter && filter(toast); });
  };
}

ToastDataFilter ToastDataFilters::Intersection(std::vector<ToastDataFilter> filters) {
  // With no filters at all this holds for every toast, while Union holds for none.
  return [filters = std::move(filters)](const ToastData& toast) {
    return std::ranges::all_of(filters, [&](const ToastDataFilter& filter) { return filter && filter(toast); });
  };
}

bool ToastDataComparisons::SameGroup(const ToastData& a, const ToastData& b) { return a.group == b.group; }

}  // namespace Kalvon::SDK
