/*
 * Puts a season check, a podium and a countdown around the flow of DivisionController. OpenSeason
 * resets the views and asks whether a season is active; if so it hands over to the base Open, and
 * otherwise it shows the unavailable message and still builds the list of divisions. The base
 * reports back through the overridden start, finish and error hooks, which drive the loading fade,
 * the blocker and the message. The last answer about the season is kept and also decides whether
 * the timer shows and whether the message returns when pages are switched.
 */
#include "client/screens/progress/division_screen.h"

#include "client/screens/common/badges.h"
#include "client/screens/common/feature_lock.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/division.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr char kDivisionsResetLbl[] = "Divisions/divisionReset", kCurrentDivisionLbl[] = "Divisions/divisionCurrent",
               kCurrentDivisionComingSoon[] = "Divisions/divisionComingSoon";
constexpr float kDivisionLoadingFade = 0.25f;

// No value gives dashes, and zero or less gives the coming-soon text. Units are cut off, not
// rounded: 93,784,000 ms is 1563 minutes or 26 hours, shown as "01d 02h 03m". Seconds appear only
// below one hour.
std::string SeasonTimeText(std::optional<std::int64_t> remainingMs) {
  if (!remainingMs) return "--";
  if (*remainingMs <= 0) return ZarnLoc::GetTranslationOrDefault(kCurrentDivisionComingSoon);
  const std::int64_t seconds = *remainingMs / 1000, minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
  if (days > 0) return fmt::format("{:02}d {:02}h {:02}m", days, hours % 24, minutes % 60);
  if (hours > 0) return fmt::format("{:02}h {:02}m", hours, minutes % 60);
  return fmt::format("{:02}m {:02}s", minutes, seconds % 60);
}

}  // namespace

DEFINE_FIELDS(ZarnDivisionController, DivisionController, m_currentDivision, m_divisionsResetLabel, m_leaderBoardsGroup,
              m_fastScroll, m_firstPlace, m_secondPlace, m_thirdPlace, m_currentDivisionUIView, m_goldDivisionUIView,
              m_silverDivisionUIView, m_bronzeDivisionUIView, m_rootUnavailableMessage, m_timerHolder, m_loading,
              m_blocker, m_divisionChestPopupParent, m_scrollRect);

bool ZarnDivisionController::IsDivisionFeatureUnlocked() { return ZarnUnlockThresholds::IsUnlocked("Divisions"); }

Task<> ZarnDivisionController::OpenSeason() {
  if (!IsDivisionFeatureUnlocked()) co_return;
  m_visualRoot->SetActive(true);  // also for a player who comes back while the first opening is under way
  // The first flag covers the base's initialisation, the second the season check. A second call in
  // either stretch must not reset views that the first is still filling.
  if (m_isInitializingDivision || m_isCheckingSeason) co_return;
  try {
    ResetViews();
    SetCurrentDivision();
    co_await CheckIfDivisionIsActive();
    // The answer is an optional, so the comparison also treats an unset one as no season.
    if (m_isAnyActiveDivision == true) {
      if (auto* badge = ZarnBadgeNewDivision::Instance()) base::Detach(badge->SetDivisionBadge("0"));
      // Must come before Open, because the visibility of this message is read afterwards as the
      // sign of failure.
      SetDivisionsUnavailableMessage(false);
      co_await Open();
      // Open returns no result. It reports failure through ShowDivisionError, which turns the
      // message on; if the message is off, Open has dealt with the list of divisions itself and
      // nothing is left to do.
      if (!m_rootUnavailableMessage->ActiveSelf()) co_return;
    }
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to load divisions!");
  }
  ShowDivisionError();
  BuildDivisionsUI();  // they can still be browsed
}

void ZarnDivisionController::ResetViews() {
  m_leaderBoards->SetActive(true);
  SetShown<Object>({m_divisions, m_blocker, m_rootUnavailableMessage, m_leaderBoardContentRoot}, false);
  SetShown(m_timerHolder, false);
  m_leaderBoardsGroup->alpha = 0;
}

// A failed request is logged and counts as no season, so the caller gets an answer either way, and
// the loading display and the flag are cleared on both paths.
Task<> ZarnDivisionController::CheckIfDivisionIsActive() {
  m_isCheckingSeason = true;
  SetLoading(true);
  try {
    m_isAnyActiveDivision = co_await SDK::SignedInUser().Division().IsDivisionSeasonActive();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to request if division season is active!");
    m_isAnyActiveDivision = false;
  }
  SetLoading(false);
  m_isCheckingSeason = false;
}

void ZarnDivisionController::Hide() {
  DivisionController::Hide();
  // After the base call, because that may end a running load through OnFinishLoadingLeaderBoards,
  // which shows the message when the group is empty.
  SetDivisionsUnavailableMessage(false);
}

void ZarnDivisionController::ToggleScreens() {
  DivisionController::ToggleScreens();
  // Without a season the message belongs to the group's page only and goes away while all
  // divisions are shown. Before the first answer neither branch applies.
  if (m_isAnyActiveDivision == false) SetDivisionsUnavailableMessage(m_leaderBoards->ActiveSelf());
}

void ZarnDivisionController::SetCurrentDivision() {
  const SDK::Division& division = SDK::SignedInUser().Division();
  // Before initialisation there is nothing to show yet; OnFinishLoadingDivisions calls this again
  // once the division has loaded.
  if (!division.Initialized()) return;
  // The name from the definition is kept because EntryTemplateFor compares it with other
  // definitions; the label set below uses the localised name instead.
  m_currentUserDivision = ZarnDivisionUtils::Definition(division.DivisionId()).name;
  SetText(m_currentDivision, ZarnLoc::Format(kCurrentDivisionLbl, {m_currentUserDivision}));
  SetDivisionName(division.DivisionId());
}

void ZarnDivisionController::SetDivisionName(int id) { m_divisionNameLabel->text = ZarnLoc::GetDivisionName(id); }

// ---- Waiting and failing

void ZarnDivisionController::SetLoading(bool loading) {
  loading ? m_loading->FadeIn(kDivisionLoadingFade, false) : m_loading->FadeOut(kDivisionLoadingFade);
  m_blocker->SetActive(loading);
}

void ZarnDivisionController::OnFinishLoadingDivisions(bool error) {
  SetLoading(false);
  if (!error) SetCurrentDivision();
}

// A request that is lost comes back as a group without players.
void ZarnDivisionController::OnFinishLoadingLeaderBoards(bool error) {
  SetLoading(false);
  if (error || SDK::SignedInUser().Division().DivisionPlayers().empty()) return ShowDivisionError();
  // ResetViews made the group transparent, so it becomes visible only once there are players to
  // show.
  m_leaderBoardsGroup->alpha = 1;
  m_fastScroll->Enable();
}

void ZarnDivisionController::ShowDivisionError() {
  m_fastScroll->Disable();
  // Cleared at once, since this message has no button to confirm. The base waits for the OK press;
  // here a flag left set would turn away every later opening.
  m_isInitializingDivision = false;
  SetDivisionsUnavailableMessage(true);
}

void ZarnDivisionController::SetDivisionsUnavailableMessage(bool show) {
  m_rootUnavailableMessage->SetActive(show);
  m_leaderBoardContentRoot->SetActive(!show);
  // The timer needs a confirmed season as well as a hidden message.
  SetShown(m_timerHolder, !show && m_isAnyActiveDivision == true);
}

// ---- Looks

// The separators tell the zones apart, so their looks are left to those who have not played.
const DivisionPlayerUIView& ZarnDivisionController::RowTemplateFor(const SDK::DivisionGroupRank& entry,
                                                                   const DivisionPlayerUIView& ofZone) const {
  if (entry.skillRating == 0) return ofZone;
  // Ranks start at 1 and the array at 0, so rank 2 takes the second template. Ranks outside 1 to 3
  // get the normal row.
  const std::array podium{m_firstPlace, m_secondPlace, m_thirdPlace};
  return entry.rank >= 1 && entry.rank <= 3 ? *podium[entry.rank - 1] : *m_divisionPlayerUIViewNormal;
}

const DivisionUIView& ZarnDivisionController::EntryTemplateFor(const SDK::DivisionDefinition& definition) const {
  // Tested first, so the player's own division keeps its special look even when it is among the
  // top three.
  if (definition.name == m_currentUserDivision) return *m_currentDivisionUIView;
  // Counts the divisions with a larger id. With ids 0 to 4, id 4 has none above it and gets gold,
  // 3 silver, 2 bronze, and 1 has three above it and gets the plain template.
  const auto higher = std::ranges::count_if(SDK::LoadedGameData().divisions.definitions,
                                            [&](const auto& other) { return other.id > definition.id; });
  const std::array tiers{m_goldDivisionUIView, m_silverDivisionUIView, m_bronzeDivisionUIView};
  return higher < std::ssize(tiers) ? *tiers[higher] : *m_divisionUIView;
}

void ZarnDivisionController::ScrollTo(ScrollView& view, const Object& element) {
  DivisionController::ScrollTo(view, element);
  // The base scrolls both pages through this method, but the fast scroll is told only about
  // positions in the group's list.
  if (element.IsWithin(*m_leaderBoardContentRoot)) m_fastScroll->SetupInitialPosition(view.VerticalPosition());
}

void ZarnDivisionController::OnFrame() {
  const SDK::User* user = SDK::User::GetInstance();
  if (!user || !IsActive()) return;
  std::optional<std::int64_t> remaining = user->Division().GetDivisionEndTime();
  // Turns the end time into the time left. A season without an end stays without a value and is
  // shown as dashes.
  if (remaining) *remaining -= SDK::RunningCore().Clock()->Time().milliseconds;
  m_divisionsResetLabel->text = GetCountdown(remaining);
  // The base label is written here each frame, as SetResetLabel does nothing in this class.
  SetText(m_divisionNextRunTimeLabel, m_divisionsResetLabel->text);
}

std::string ZarnDivisionController::GetCountdown(std::optional<std::int64_t> remainingMs) {
  return ZarnLoc::Format(kDivisionsResetLbl, {SeasonTimeText(remainingMs)});
}

}  // namespace Kalvon::ZarnVorda
