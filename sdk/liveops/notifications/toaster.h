#pragma once
// The queue of short messages that the client shows one at a time: higher priority first, else in order of arrival.

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::SDK {

struct ToastData {
  std::string message;
  std::uint16_t priority = 0;
  std::string group = {};      // by which waiting toasts are replaced or removed
  base::Value extraData = {};  // for the pop-up
};

using ToastDataFilter = std::function<bool(const ToastData&)>;
using ToastDataComparison = std::function<bool(const ToastData& pushed, const ToastData& waiting)>;

class Toaster {
 public:
  void Push(std::string message);
  void Push(ToastData toast);
  void Push(ToastData toast, const ToastDataFilter& replacementFilter);  // first removes those that it replaces
  void Push(ToastData toast, const ToastDataComparison& replacementComparison);

  std::optional<ToastData> Poll();
  std::size_t Count() const { return m_queue.size(); }
  void Remove(const ToastDataFilter& removalFilter);
  void Clear() { m_queue.clear(); }

 private:
  std::deque<ToastData> m_queue;
};

namespace ToastDataFilters {
ToastDataFilter Group(std::string group);
ToastDataFilter Compare(ToastData compareTo, ToastDataComparison comparison);
ToastDataFilter Union(std::vector<ToastDataFilter> filters);  // an empty filter holds for nothing, here and below
ToastDataFilter Intersection(std::vector<ToastDataFilter> filters);
}  // namespace ToastDataFilters

namespace ToastDataComparisons {
bool SameGroup(const ToastData& a, const ToastData& b);
}

}  // namespace Kalvon::SDK
