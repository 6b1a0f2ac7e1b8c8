#include <gmock/gmock.h>

#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "client/started_client.h"
#include "platform/base/text.h"
#include "platform/engine/content/content.h"
#include "sdk/match/match_team.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"

using testing::AnyOf;
using testing::Each;
using testing::EndsWith;
using testing::StartsWith;

TEST(ShippedContent, HasNoFault) {
  engine::Engine engine({.data = DATA_FOLDER, .drawing = engine::Drawing::None, .sound = false});
  for (const std::string& fault : engine::Content::Check()) ADD_FAILURE() << fault;
}

namespace {

// With a section's name, only what follows "# == NAME" and what comes before all sections.
std::string ScriptOf(const std::string& file, const char* section = nullptr) {
  const std::string lines = base::ReadFile(DATA_FOLDER "/../tests/client/" + file).value();
  std::string script;
  bool isWalked = true;
  for (std::string_view line : base::Split(lines, '\n')) {
    if (section && line.starts_with("# == ")) isWalked = base::Trim(line.substr(5)) == section;
    script += fmt::format("{}\n", isWalked ? line : "");
  }
  return script;
}

}  // namespace

// With TOUR=NAME only the section "# == NAME" is walked.
TEST(Tour, WalksTheMapWithoutAnError) {
  StartedClient game;
  game.Play(ScriptOf("tour.txt", std::getenv("TOUR")));
  // The article's picture above its text, the list of card requests, and a training match's recording, which names no
  // stadium, are each worth a warning at every visit.
  const auto isOrdinary = AnyOf(StartsWith("Unhandled type in ContentBodyElement: "),
                                StartsWith("GETTING ASSET FROM COLLECTION"), EndsWith("[StadiumId]"));
  EXPECT_THAT(game.TakeWarnings(), Each(isOrdinary));
}

TEST(TwoMatches, ArePlayedFromHomeToHomeWithoutAnError) {
  StartedClient game{{.house = true}};
  std::vector<std::size_t> cardsPlayed;
  game.GetCore().OnMatchFinished.Add(game.GetCore(), [&] {
    cardsPlayed.push_back(Kalvon::ZarnVorda::MatchHelpers::GetLocalTeamMember()->Stats()["cards"].Entries().size());
  });
  game.Play(ScriptOf("two_matches.txt"));
  EXPECT_THAT(cardsPlayed, testing::ElementsAre(testing::Gt(0u), testing::Gt(0u)));
  // Two come with every online match, one with a card that is dropped as the hand changes.
  EXPECT_THAT(game.TakeWarnings(), Each(AnyOf(EndsWith("invoke event is deprecated"), "Invalid card index received")));
}

// Its online matches are played against the local bot: without a second program, and the same in every run.
TEST(Season, IsPlayedToItsEndAndNothingIsToldTwice) {
  StartedClient game({.start = false, .popups = true});
  game.EditData("profiles/established_player.json", [](base::Value& profile) {
    profile = Json(base::ReadFile(DATA_FOLDER "/../tests/client/returning_player.json").value());
  });
  game.EditData("gamedata/match_types.json", [](base::Value& data) {
    for (base::Value type : data["matchTypes"]["rows"].Items()) type.Set("mode", "Offline");
  });
  game.SetMatchLength(120);
  ScriptedAnswers requests(game);
  game.Begin();
  game.Play(ScriptOf("season.txt"));
  EXPECT_EQ(game.Find("m_currentLevel").Get<engine::Text>()->text, "3");

  base::Detach(Kalvon::ZarnVorda::UnityCore::Instance()->LoadMainMenuScene());
  game.Play("menu\nwait 7\ngone \"season\" 0\ngone LoginRoot 0");
  EXPECT_EQ(requests.Count("ClaimItem"), 3);
}
