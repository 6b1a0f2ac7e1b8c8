// What needs no running game: toasts, article bodies, and the records of the profile.

#include <gmock/gmock.h>

#include "platform/base/clock.h"
#include "platform/base/json_tools.h"
#include "platform/base/main_queue.h"
#include "sdk/liveops/config/experiment_data.h"
#include "sdk/liveops/content/news_body.h"
#include "sdk/liveops/events/event_progress.h"
#include "sdk/liveops/inbox/rewards.h"
#include "sdk/liveops/notifications/toaster.h"
#include "sdk/liveops/progression/daily_statistics.h"
#include "sdk/liveops/progression/timed_login_user_data.h"
#include "support/json_text.h"
#include "support/log_lines.h"

using namespace Kalvon::SDK;
using testing::ElementsAre, testing::FieldsAre, testing::Pair;

namespace {

// Polls until nothing is left, so the toaster is empty again for whatever a test pushes next.
std::string Drain(Toaster& toaster) {
  std::string messages;
  while (const auto toast = toaster.Poll()) messages += toast->message;
  return messages;
}

TEST(Toasts, ComeByPriorityAndThenInOrderOfArrival) {
  Toaster toaster;
  toaster.Push("e");
  // The highest number comes first. The two with 3 keep their order of arrival, a before b, and e,
  // pushed without a priority, ranks with the 0 of f and precedes it because it came earlier.
  for (ToastData toast : {ToastData{"d", 1}, {"a", 3}, {"c", 2}, {"b", 3}, {"f", 0}}) toaster.Push(toast);
  EXPECT_EQ(Drain(toaster), "abcdef");
}

TEST(Toasts, ReplaceThoseThatAFilterOrAComparisonNames) {
  using namespace ToastDataFilters;
  // A filter names the waiting toasts that the new one removes. Group x removes a and leaves
  // "bcN". An empty union matches nothing, while an empty intersection matches everything. A null
  // filter matches nothing: a union passes over it, and an intersection that contains it removes
  // no toast.
  const std::pair<ToastDataFilter, const char*> cases[] = {
      {Group("x"), "bcN"},     {Union({Group("x"), nullptr, Group("y")}), "cN"}, {Union({}), "abcN"},
      {Intersection({}), "N"}, {Intersection({Group("x"), nullptr}), "abcN"},
  };
  Toaster toaster;
  for (const auto& [filter, left] : cases) {
    for (ToastData toast : {ToastData{"a", 9, "x"}, {"b", 0, "y"}, {"c"}}) toaster.Push(toast);
    toaster.Push({"N"}, filter);
    EXPECT_EQ(Drain(toaster), left);
  }
  toaster.Push({"old", 9, "x"});
  // The new toast replaces the old one although its priority is 1 against 9; belonging to the same
  // group is enough.
  toaster.Push({"new", 1, "x"}, ToastDataComparisons::SameGroup);
  EXPECT_EQ(Drain(toaster), "new");
}

// "Text=a [Image=b]": brackets for a horizontal one.
std::string Outline(const Value& body, std::string_view type) {
  // A body that cannot be read gives "none", which keeps it apart from a readable body without
  // elements, whose outline is empty.
  const auto elements = NewsBodyDeserializer::ParseBodyElements(body, type);
  if (!elements) return "none";
  std::vector<std::string> parts;
  for (const ContentBodyElement& element : *elements) {
    const std::string part = fmt::format("{}={}", base::NameOf(element.type), base::TextOf(element.rawContent));
    parts.push_back(element.isHorizontal ? "[" + part + "]" : part);
  }
  return fmt::to_string(fmt::join(parts, " "));
}

TEST(ArticleBodies, AreReadFromTagsAndFromLists) {
  auto tags = [](std::string type, std::string content) {
    return "<type>" + type + "</type><content>" + content + "</content>";
  };
  const std::string a = tags("text", "a"), b = tags("Image", "b");
  // An empty type lets the form be found from the body, while "Tags" and "JSON" insist on one and
  // refuse the other. Case and underscores in element names do not matter, a number is taken as
  // the value of a type, and an unknown name becomes NotFound without a complaint. In a list, each
  // "horizontal" entry switches the brackets on or off, so the text between two of them is
  // bracketed and what follows is not.
  const struct {
    Value body;
    const char* type;
    const char* outline;
    // How many log lines the case costs. A horizontal part that is never closed is dropped
    // silently, while a type without content or a list entry that is no object costs one line and
    // leaves the other elements.
    std::size_t complaints = 0;
  } cases[] = {
      {a + "\n" + b, "", "Text=a Image=b"},
      {a + "<horizontal>" + b + a + "</horizontal>" + b + "<horizontal>" + a + "</horizontal>", "Tags",
       "Text=a [Image=b] [Text=a] Image=b [Text=a]"},
      {a + "<horizontal>" + b, "", "Text=a"},
      {tags("text", "") + tags("text", "<b>x\n</b> <type>"), "", "Text= Text=<b>x\n</b> <type>"},
      {a + "<type>text</type>", "", "Text=a", 1},
      {tags("Image_Header", "") + tags("IMG_HEADER", "") + tags("button", "") + tags("17", "") + tags("banner", ""), "",
       "ImageHeader= ImageHeader= ButtonUri= Reload= NotFound="},
      {Json(
           R"([{"type": "horizontal"}, {"type": "text", "content": 5}, {"type": "horizontal"}, 7, {"type": "rateApp"}])"),
       "", "[Text=5] RateApp=", 1},
      {Json("{}"), "JSON", "none", 1},
      {Json("[]"), "Tags", "none", 1},
      {a, "JSON", "none", 1},
      {"plain words", "", "none", 1},
  };
  LogLines log;
  for (const auto& [body, type, outline, complaints] : cases) {
    EXPECT_EQ(Outline(body, type), outline);
    // Take also empties the log, so each case is charged only with its own lines.
    EXPECT_EQ(log.Take().size(), complaints) << outline;
  }
}

TEST(ArticleBodies, HaveTheirContentsResolvedOneAfterTheOther) {
  // One source for each call of the solver, so its size tells how many elements have been asked
  // for.
  std::vector<base::TaskSource<std::any>> asked;
  auto solver = [&](const ContentBodyElement&) { return asked.emplace_back().GetTask(); };
  const auto parsing =
      NewsBodyDeserializer::ParseBodyElements(Json(R"([{"type": "text"}, {"type": "image"}])"), solver, "");
  for (std::size_t i = 0; i < 2; ++i) {
    // The second element may be asked for only after the first is answered and the main queue has
    // run. Were both asked at once, the size would already be 2 in the first round.
    ASSERT_EQ(asked.size(), i + 1);
    asked.back().Set(std::any(i));
    base::MainQueue::Run(base::SteadyNow());
  }
  ASSERT_TRUE(parsing.Done());
  EXPECT_EQ(std::any_cast<std::size_t>(parsing.Result()->at(1).bodyObject), 1u);
}

TEST(ProfileRecords, KeepTheFirstOfTwoWithOneId) {
  LogLines log;
  const Rewards rewards(Json(R"({"inboxRewards": [
    {"inboxMessageId": "m", "inboxType": "DIVISION_REWARD", "claimed": true,
     "currency": [{"itemId": "CM", "quantity": 5}, {"itemId": "CM", "quantity": 7}]},
    {"inboxMessageId": "m", "inboxType": "DIVISION_REWARD", "claimed": false}]})"));
  EXPECT_TRUE(rewards.IsInboxRewardClaimed("m"));
  EXPECT_FALSE(rewards.IsInboxRewardClaimed("other"));
  // Records with a repeated id are not merged, but a currency named twice within one record is
  // summed: 5 and 7 give 12.
  EXPECT_THAT(rewards.Find("m")->currencies, ElementsAre(Pair("CM", 12)));

  const auto events =
      EventsProgressContainer::CreateFromSerializedData(Json(R"({"events": [{"id": "e", "tries": 2}, {"id": "e"}]})"));
  EXPECT_EQ(events.progressList.GetValue("e").tries, 2);
}

TEST(ProfileRecords, LeaveOutWhatCannotBeADayOrANumber) {
  LogLines log;
  // Keys are days in milliseconds, and of the four only 86400000, one day after the epoch, is
  // kept. Within it the entry 3 is skipped, and b, listed twice, counts as claimed because its
  // second entry says so.
  const auto days = CompletedDailyChallenges::ReadAll(
      Json(R"({"x": [], "0": [], "5": 5, "86400000": [{"id": "a"}, 3, {"id": "b"}, {"id": "b", "claimed": true}]})"));
  ASSERT_EQ(days.size(), 1u);
  EXPECT_THAT(days[0].challenges, ElementsAre(Pair("a", false), Pair("b", true)));

  const TimedLoginBonusUserData login(Json(R"({"timedLoginStatistics": {"matches": {"played": 2}, "a": "x", "b": null},
    "timedLogin": {"current": {"id": "week", "currentStep": 3, "lastClaimTimestamp": 9223372036854775807}}})"));
  // The profile counts steps from 1 and the record from 0, so 3 becomes 2. A claim time beyond the
  // representable dates is held to the latest one.
  EXPECT_EQ(login.step, 2);
  EXPECT_EQ(login.lastClaim.milliseconds, base::DateTime::Latest);
  // Nested statistics are flattened into dotted names, and values that are not numbers are left
  // out.
  EXPECT_THAT(login.statistics, ElementsAre(Pair("matches.played", 2)));
  // The log was not emptied in between, so this one line is the total for both the days and the
  // login record.
  EXPECT_EQ(log.Take().size(), 1u);
}

TEST(ProfileRecords, TakeEachExperimentsFirstVariantAndTheLastValueOfAVariable) {
  const ExperimentData data(Json(R"([
    {"Name": "a", "Variants": [{"Id": "a1", "Variables": [{"Name": "color", "Value": "blue"}]}, {"Id": "a2"}]},
    {"Name": "b", "Variants": [{"Id": "b1", "Variables": [{"Name": "color", "Value": "red"}]}]},
    {"Name": "c", "Variants": []}])"));
  // An experiment without variants is still listed, with an empty variant id. The color is set by
  // a1 and again by b1, and the later value, red, stays.
  EXPECT_THAT(data.experimentInfo, ElementsAre(FieldsAre("a", "a1"), FieldsAre("b", "b1"), FieldsAre("c", "")));
  EXPECT_THAT(data.variables, ElementsAre(Pair("color", "red")));
}

}  // namespace
