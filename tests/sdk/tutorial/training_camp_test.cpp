/*
 * Checks how a flat list of lesson pages becomes lesson sets. Pages with the same id form one set,
 * and the sets are then found as roots, as children of a parent or by their own id.
 */
#include "sdk/tutorial/training_camp.h"

#include <gmock/gmock.h>

#include "support/json_text.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {
namespace {

// Ends each set with a semicolon, so an empty set still shows as a lone ";".
std::string Outline(const std::vector<LessonSetEntry>& lessons) {
  std::string text;
  for (const LessonSetEntry& lesson : lessons) {
    for (const LessonEntry& page : lesson.entries) text += page.title;
    text += ";";
  }
  return text;
}

TEST(TrainingCamp, PagesAreGroupedIntoLessons) {
  LogLines log;
  TrainingCampController camp;
  int loads = 0;
  auto listening = camp.UpdateEvent.Add([&] { ++loads; });
  camp.UpdateTrainingCampData(Json(R"([{"id": "A", "Title": "A1", "Body": "", "parent": ""},
                                       {"id": "B", "Title": "B1", "Body": "", "parent": null},
                                       {"id": "C", "Title": "C1", "Body": "", "parent": "A"},
                                       {"id": "A", "Title": "A2", "Body": "", "parent": ""},
                                       {"id": "C", "Title": "C2", "Body": "", "parent": "B"}])"));
  // Empty data raises no event and leaves the loaded lessons in place.
  camp.UpdateTrainingCampData({});
  EXPECT_EQ(loads, 1);

  // An empty and a null parent both make a root. Roots come with their last page first, while the
  // lookup by id below keeps the given order.
  EXPECT_EQ(Outline(camp.FindRootLessonsSet()), "A2A1;B1;");
  EXPECT_EQ(Outline(camp.FindChildLessonSetsOf("A")), "C1;");
  // Ids are compared with case; "a" gives an empty set, not an error.
  EXPECT_EQ(Outline({camp.FindLessonsSetOf("A"), camp.FindLessonsSetOf("a")}), "A1A2;;");
  EXPECT_TRUE(camp.FindLessonsSetOf("A").CheckDataIntegrity());
  EXPECT_FALSE(camp.FindLessonsSetOf("C").CheckDataIntegrity()) << "it has two parents";
  EXPECT_FALSE(camp.FindLessonsSetOf("A").GetTitle(2));
  EXPECT_FALSE(camp.FindLessonsSetOf("a").GetParent());
}

}  // namespace
}  // namespace Kalvon::SDK
