/*
 * Keeps the lesson pages in one flat list and answers queries by filtering it. PagesWith matches a
 * page's parent or id, which yields root pages, child pages or the pages of one lesson. For the
 * set queries LessonsOf then groups such pages by lesson. UpdateTrainingCampData replaces the
 * whole list and raises UpdateEvent; the Find methods return copies, so results fetched earlier
 * keep the old pages.
 */
#include "sdk/tutorial/training_camp.h"

#include <ranges>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {
namespace {

// The pointer to member lets one filter serve both id and parent. The comparison is exact, and no
// match gives an empty list.
std::vector<LessonEntry> PagesWith(const std::vector<LessonEntry>& pages, std::string LessonEntry::*field,
                                   std::string_view value) {
  std::vector<LessonEntry> found;
  std::ranges::copy_if(pages, std::back_inserter(found), [&](const LessonEntry& page) { return page.*field == value; });
  return found;
}

std::vector<LessonSetEntry> LessonsOf(const std::vector<LessonEntry>& pages, std::string_view kind) {
  std::vector<LessonSetEntry> lessons;
  // Going backwards reverses both the lessons and their pages, and a lesson's place is set by its
  // last page. Pages a1, b1, a2 are visited as a2, b1, a1 and give lesson a with a2, a1, then
  // lesson b with b1. Pages of one lesson need not be adjacent.
  for (const LessonEntry& page : pages | std::views::reverse) {
    auto lesson = std::ranges::find(lessons, page.id, &LessonSetEntry::id);
    if (lesson == lessons.end()) {
      lessons.push_back({page.id, {page}});
    } else {
      lesson->entries.push_back(page);
    }
  }
  Logger::Log("Found {} {} lesson set entries.", lessons.size(), kind);
  return lessons;
}

}  // namespace

LessonEntry::LessonEntry(const Value& record) {
  Read(record, "id", id, EOnNotFound::LogError);
  Read(record, "Title", title, EOnNotFound::LogError);
  Read(record, "Body", body, EOnNotFound::LogError);
  Read(record, "parent", parent, EOnNotFound::LogError);
}

// Builds an ordinary lesson page, from the same four keys as the constructor.
LessonEntry LessonEntry::CreateNewsEntry(std::string_view json) {
  return LessonEntry(base::DeserializeDictionary(json));
}

std::string LessonEntry::ToHumanReadableString() const { return fmt::format("{}\n{}\n{}", id, title, body); }

// The first page speaks for the whole set; CheckDataIntegrity tells whether the others agree. An
// empty string means a root lesson, while nullopt means that there are no pages to ask.
std::optional<std::string> LessonSetEntry::GetParent() const {
  if (!entries.empty()) return entries.front().parent;
  Logger::LogError("Can't get lesson set parent, entries are empty!");
  return std::nullopt;
}

// The index counts pages within this lesson. With three entries 0 to 2 are valid; a negative index
// is logged and gives nullopt like one that is too large.
std::optional<std::string> LessonSetEntry::GetTitle(int index) const {
  if (index >= 0 && index < std::ssize(entries)) return entries[index].title;
  Logger::LogError("Can't get lesson set title, index out of range!");
  return std::nullopt;
}

bool LessonSetEntry::CheckDataIntegrity() const {
  // Must come first, since the comparison below uses entries.front().
  if (entries.empty()) {
    Logger::LogError("Can't check data integrity, entries are empty!");
    return false;
  }
  auto same = [](std::string_view what, const std::string& value, const std::string& expected) {
    if (value == expected) return true;
    Logger::LogError("Not all set entries have the same {}! Check json file!", what);
    Logger::LogError("Expected {}: {}", what, expected);
    return false;
  };
  // Stops at the first difference, so one mismatch is logged even if several pages are wrong.
  return std::ranges::all_of(entries, [&](const LessonEntry& page) {
    return same("id", page.id, entries.front().id) && same("parent", page.parent, entries.front().parent);
  });
}

const std::vector<LessonEntry>& TrainingCampController::UpdateTrainingCampData(const Value& list) {
  // None keeps the list and raises no event. An empty list is different: it clears the pages and
  // is announced.
  if (list.IsNone()) return m_data;
  m_data = std::vector<LessonEntry>(list.Items().begin(), list.Items().end());
  // Raised after the assignment, so a listener that queries the controller finds the new pages.
  UpdateEvent.Raise();
  return m_data;
}

std::vector<LessonEntry> TrainingCampController::FindRootLessons() const {
  std::vector<LessonEntry> pages = PagesWith(m_data, &LessonEntry::parent, "");
  Logger::Log("Root lesson entries found: {}", pages.size());
  return pages;
}

std::vector<LessonEntry> TrainingCampController::FindChildLessonsOf(std::string_view lessonId) const {
  return PagesWith(m_data, &LessonEntry::parent, lessonId);
}

std::vector<LessonEntry> TrainingCampController::FindLessonEntriesOf(std::string_view lessonId) const {
  return PagesWith(m_data, &LessonEntry::id, lessonId);
}

// The id comes from the argument, so an unknown lesson gives a set with that id and no entries.
// The pages keep their loaded order, unlike those in the sets from LessonsOf.
LessonSetEntry TrainingCampController::FindLessonsSetOf(std::string_view lessonId) const {
  LessonSetEntry lesson{std::string(lessonId), FindLessonEntriesOf(lessonId)};
  Logger::Log("Found {} lesson set entries.", lesson.entries.size());
  return lesson;
}

std::vector<LessonSetEntry> TrainingCampController::FindRootLessonsSet() const {
  return LessonsOf(FindRootLessons(), "root");
}

// The id given is the parent's; each child lesson becomes a set of its own.
std::vector<LessonSetEntry> TrainingCampController::FindChildLessonSetsOf(std::string_view lessonId) const {
  return LessonsOf(FindChildLessonsOf(lessonId), "child");
}

}  // namespace Kalvon::SDK
