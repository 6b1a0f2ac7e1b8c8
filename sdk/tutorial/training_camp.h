#pragma once
// The lessons of the training camp: a tree of titled texts, each of one or more pages.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

// One page.
struct LessonEntry {
  std::string id;  // the lesson's: its pages share it
  std::string title;
  std::string body;
  std::string parent;  // empty: a root lesson

  explicit LessonEntry(const base::Value& record);
  static LessonEntry CreateNewsEntry(std::string_view json);
  std::string ToHumanReadableString() const;
};

// One lesson with its pages.
struct LessonSetEntry {
  std::string id;
  std::vector<LessonEntry> entries;

  std::optional<std::string> GetParent() const;
  std::optional<std::string> GetTitle(int index) const;
  bool CheckDataIntegrity() const;  // whether all pages have one id and one parent
};

class TrainingCampController {
 public:
  const std::vector<LessonEntry>& Data() const { return m_data; }
  const std::vector<LessonEntry>& UpdateTrainingCampData(const base::Value& list);  // none changes nothing

  // Pages, in the order in which they were loaded.
  std::vector<LessonEntry> FindRootLessons() const;
  std::vector<LessonEntry> FindChildLessonsOf(std::string_view lessonId) const;
  std::vector<LessonEntry> FindLessonEntriesOf(std::string_view lessonId) const;
  LessonSetEntry FindLessonsSetOf(std::string_view lessonId) const;

  // Lessons and their pages come last first here, as the screen expects.
  std::vector<LessonSetEntry> FindRootLessonsSet() const;
  std::vector<LessonSetEntry> FindChildLessonSetsOf(std::string_view lessonId) const;

  base::Event<> UpdateEvent;

 private:
  std::vector<LessonEntry> m_data;
};

}  // namespace Kalvon::SDK
