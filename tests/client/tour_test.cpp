#include <gmock/gmock.h>

#include "client/started_client.h"
#include "platform/base/text.h"
#include "platform/engine/content/content.h"

using testing::IsEmpty;

TEST(ShippedContent, HasNoFault) {
  engine::Engine engine({.data = DATA_FOLDER, .drawing = engine::Drawing::None, .sound = false});
  for (const std::string& fault : engine::Content::Check()) ADD_FAILURE() << fault;
}

// With TOUR=NAME only the section "# == NAME" is walked.
TEST(Tour, WalksTheMapWithoutAnErrorOrAWarning) {
  const std::string tour = base::ReadFile(DATA_FOLDER "/../tests/client/tour.txt").value();
  const char* only = std::getenv("TOUR");
  std::string script;
  bool isWalked = true;
  for (std::string_view line : base::Split(tour, '\n')) {
    if (only && line.starts_with("# == ")) isWalked = base::Trim(line.substr(5)) == only;
    script += fmt::format("{}\n", isWalked && !base::Trim(line).starts_with("picture ") ? line : "");
  }
  StartedClient game;
  game.Play(script);
  EXPECT_THAT(game.TakeWarnings(), IsEmpty());
}
