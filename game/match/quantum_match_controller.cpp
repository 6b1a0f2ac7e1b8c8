// The running match and its end. Its start is in quantum_match_start.cpp.

#include "game/match/quantum_match_controller.h"

#include "platform/simulation/float_conversion.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/recorded_match.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"
#include "sim/host/recordings.h"
#include "sim/rules/constants_data.h"

namespace Kalvon::ZarnVorda {
namespace {

// An online match goes on without the other player. It stands still only when he is there and does not answer.
constexpr float kLongestStandstillSeconds = 60;

FPVector2 ToFixedPoint(SDK::WorldPosition position) {
  return {simulation::FromFloat(position.x), simulation::FromFloat(position.y)};
}

}  // namespace

QuantumMatchController::QuantumMatchController(SDK::Core& core) : MatchController(core) {}

// The next match may have brought its assets already.
QuantumMatchController::~QuantumMatchController() {
  EndLifetime();
  // The generation was noted when this match filled the database. A different one means that it
  // has been filled again since, and disposing of it now would take away assets that another match
  // uses.
  if (AssetDatabase::Generation() == m_assetsGeneration) AssetDatabase::Dispose();
}

// These two test m_running, because m_match stays in place after the match has been left and would
// still hand out its frame.
Frame* QuantumMatchController::CurrentFrame() const { return m_running ? m_match->CurrentFrame() : nullptr; }
GameCallbacks* QuantumMatchController::QuantumCallbacks() const { return m_running ? &m_match->Callbacks() : nullptr; }

// Tests m_match and not m_running, so the last tick and the time can still be read after the match
// has been left. Before the start both are 0.
std::int32_t QuantumMatchController::GetSimulationLastFrame() const {
  return m_match ? m_match->GetSession().FrameNumber() : 0;
}

float QuantumMatchController::GetSimulationTime() const {
  // Simulated time, not time on the wall: at a tick length of 0.05 seconds, tick 200 is second 10,
  // however long the device took to get there.
  return m_match ? static_cast<float>(GetSimulationLastFrame()) * m_match->TickLength() : 0;
}

// ---- Who is who

std::int32_t QuantumMatchController::GetPlayerIndexFromUserId(std::string_view userId) const {
  if (Mode() == SDK::MatchMode::Online) return LocalPlayerIndex();
  // Offline the number of the team serves as the number of the player. CheckTeams makes that hold
  // at the start, with one member in each team.
  if (const SDK::MatchTeamMember* member = GetTeamMember(userId)) return member->Team().TeamIdx();
  // In a replay an id outside the teams is no error, so it gets 0 without a message.
  if (Mode() != SDK::MatchMode::Replay) base::Logger::LogError("player idx for useriD not found: {}", userId);
  return 0;
}

std::int32_t QuantumMatchController::LocalPlayerIndex() const {
  // Online the session knows which player this device has. Until the session exists, and in the
  // other modes, the signed-in user is looked up in the teams.
  if (Mode() == SDK::MatchMode::Online && m_match) return m_match->GetSession().LocalPlayers().front();
  const SDK::MatchTeamMember* member = GetTeamMember(m_core.User()->UserID());
  return member ? member->Team().TeamIdx() : 0;
}

SDK::MatchTeamMember& QuantumMatchController::MemberOf(std::size_t teamIdx, std::size_t memberIdx) const {
  return *Teams().at(teamIdx)->Members().at(memberIdx);
}

SDK::MatchTeamMember& QuantumMatchController::MemberOf(const User& user) const {
  return MemberOf(TeamNumber(user.team), user.teamMemberIdx);
}

const SDK::CardTemplate* QuantumMatchController::GetCardTemplate(const CardData* card) const {
  const SDK::CardTemplate* found = ZarnCardTemplate::Of(card);
  // No card at all also has no template, but that is an ordinary case and is not logged.
  if (card && !found) simulation::SimulationLog().Error("Could not find CardTemplate for card asset: " + card->guid);
  return found;
}

// ---- Every frame

// Whoever listens to the match may leave it, at any point in here.
void QuantumMatchController::InternalUpdateSimulation(float timeDelta) {
  MatchController::InternalUpdateSimulation(timeDelta);
  if (!m_running) return;
  // One update may run no tick, one or several, so the comparison with the tick before it shows
  // whether the simulation has moved.
  const std::int32_t tickBefore = GetSimulationLastFrame();
  m_match->Update(timeDelta);
  // A listener may have left the match during the update. This still works then, because
  // InternalExitMatch keeps m_match alive.
  const std::int32_t tick = GetSimulationLastFrame();
  if (tick == 0) base::Logger::Log("Waiting for Quantum Simulation to start!");

  if (State() == EState::WarmUp) {
    CheckMatchStarted(timeDelta);
  } else if (State() == EState::Playing) {
    CheckMatchFinished(timeDelta, tick != tickBefore);
  }
}

// A deck that the rules refuse is in the log already.
void QuantumMatchController::CheckMatchStarted(float timeDelta) {
  const Frame* f = m_match->CurrentFrame();
  // Counted in seconds, while the setting it is compared with is in milliseconds: at a setting of
  // 20000 the warm-up is cancelled once more than 20 seconds have been counted.
  m_quantumSessionWaitTime += timeDelta;
  // Asked before the timeout, so a match that starts in the very update in which the time runs out
  // is still played. A frame alone is not enough; the rules must have set matchStarted.
  if (f && f->Globals().matchStarted) {
    m_hostState = EQuantumMatchState::Playing;
    StartPlaying();
  } else if (m_match->IsBroken() || m_quantumSessionWaitTime * 1000 >
                                        static_cast<float>(m_core.GameData()->general.quantumSessionInitTimeout)) {
    SetState(EState::CancelMatchDuringWarmUp);
  }
}

void QuantumMatchController::CheckMatchFinished(float timeDelta, bool hasMoved) {
  auto giveUp = [this](std::string_view reason) {
    base::Logger::LogError("Leaving the match at tick {}: {}", GetSimulationLastFrame(), reason);
    SetState(EState::LeaveCurrentMatchOnError);
  };
  // One long frame is a device that has slept, and says nothing of the other player.
  m_standstillTime = hasMoved ? 0 : m_standstillTime + std::min(timeDelta, 1.0f);

  // Comes before the reasons to give up, so a match that has ended is finished normally even if
  // its replay has run out in the same update.
  if (m_match->IsOver()) return base::Detach(FinishMatchAsync());
  if (m_match->IsBroken()) return giveUp("its state is damaged");
  if (m_match->HasRunOut()) return giveUp("its replay ends here");
  // An update adds at most 1 second, so it takes at least 61 of them in a row without a tick to
  // get here. A single tick sets the count back to 0.
  if (m_standstillTime > kLongestStandstillSeconds) return giveUp("the other player does not answer");
}

// Carries the state of the simulation out to the SDK's teams: clock and scores first, then the
// energy and hand of each user. Nothing is written back into the frame.
void QuantumMatchController::OnUpdateView() {
  Frame& f = *m_match->CurrentFrame();
  UpdateTimeLeft(f);
  for (const auto& team : Teams()) team->UpdateScore(f.GetTeam(team->TeamIdx()).score);
  for (const User& user : f.All<User>()) UpdateMember(f, user);
}

// The match clock starts again for overtime, while the SDK counts on below 0. At the end it is -1, whatever was played.
void QuantumMatchController::UpdateTimeLeft(Frame& f) {
  const FP clock = f.GetTimer()->value;
  if (!f.GetMatchState()->overtimePlayed) {
    SetTimeLeft(simulation::ToFloat(clock));
  } else if (f.Globals().matchFinished) {
    // A time already below -1 stays as it is: -15 remains -15, while -0.4 becomes -1.
    SetTimeLeft(std::min(TimeLeft(), -1.0f));
  } else {
    // With an overtime of 60 seconds, a clock at 45 gives -15. The value runs from 0 down to -60
    // while the clock runs from 60 to 0.
    SetTimeLeft(simulation::ToFloat(clock - f.Globals().constants->overtimeTime));
  }
}

void QuantumMatchController::UpdateMember(Frame& f, const User& user) {
  SDK::MatchTeamMember& member = MemberOf(user);
  // Set before the hand is looked for, so a user without a hand still gets his energy updated.
  member.UpdateMana(simulation::ToFloat(user.manaBar.value));
  const CardsHand* hand = f.Get(user.cardsHand);
  if (!hand) return;
  m_hand.clear();
  // A slot without a template is pushed as well. Leaving it out would shift the cards behind it,
  // and the indexes that the SDK sends back would no longer fit the simulation's hand.
  for (AssetRef<CardData> card : hand->cards) m_hand.push_back(GetCardTemplate(card.Get()));
  member.UpdateCardsInHand(m_hand, GetCardTemplate(hand->nextCards[0].Get()));
  // The SDK is told -1 when nothing valid is selected.
  member.UpdateSelectedCard(hand->IsValidSelectedCard() ? hand->selectedCardIndex : -1);
}

// ---- What a player does

void QuantumMatchController::SelectCard(const std::string& userId, std::int32_t handIndex) {
  base::Logger::Log("Player [{}] selected card index: [{}]", userId, handIndex);
  if (m_running) m_match->SelectCard(GetPlayerIndexFromUserId(userId), static_cast<std::uint8_t>(handIndex));
}

std::optional<SDK::WorldPosition> QuantumMatchController::GetValidDropPosition(const std::string& userId,
                                                                               SDK::WorldPosition desired) {
  Frame* f = CurrentFrame();
  const BaseDeploymentArea* area = f ? f->Get(f->GetUser(GetPlayerIndexFromUserId(userId)).deploymentArea) : nullptr;
  // Without a running match, or when the user has no deployment area, there is no position to
  // offer. PlaySelectedCard then returns false.
  if (!area) return std::nullopt;
  // The search is done in the simulation's fixed-point numbers; only its result is turned back
  // into floats.
  const FPVector2 position = area->GetClosestDeployPosition(*f, ToFixedPoint(desired));
  return SDK::WorldPosition{simulation::ToFloat(position.x), simulation::ToFloat(position.y)};
}

bool QuantumMatchController::PlaySelectedCard(const std::string& userId, SDK::WorldPosition position,
                                              std::int32_t handIdx) {
  const std::optional<SDK::WorldPosition> valid = GetValidDropPosition(userId, position);
  if (!valid) base::Logger::Log("No valid position at the moment!!");
  return valid && PlaySelectedCardConfirmed(userId, *valid, handIdx);
}

// Takes the position as given. PlaySelectedCard is the way in that first moves it to the closest
// valid place. True means that the command was handed to the simulation; the play itself is
// reported later, through OnCardPlayed.
bool QuantumMatchController::PlaySelectedCardConfirmed(const std::string& userId, SDK::WorldPosition position,
                                                       std::int32_t handIdx) {
  if (!m_running) return false;
  const std::int32_t player = GetPlayerIndexFromUserId(userId);
  base::Logger::Log("Play card from playerIdx {}", player);
  // Slot 3 stays 3, while -1 and 300 become NoSelection. A plain cast would turn them into 255 and
  // 44.
  const auto slot = std::in_range<std::uint8_t>(handIdx) ? static_cast<std::uint8_t>(handIdx) : CardsHand::NoSelection;
  m_match->PlayCard(player, slot, ToFixedPoint(position));
  if (const SDK::MatchTeamMember* member = GetTeamMember(userId)) SendCardDropped(*member, position);
  return true;
}

void QuantumMatchController::SendEmoji(const std::string& userId, std::int32_t emojiIndex) {
  if (!m_running) return;
  // Once an online match is over, emojis go through the room instead of the simulation's inputs.
  // They are then sent as the signed-in user's, whichever id was passed.
  if (Mode() == SDK::MatchMode::Online && m_match->IsOver()) {
    base::Logger::LogWarning("Match finished, sending emoji through photon room.");
    return SendEmojiToRoom(m_core.User()->UserID(), emojiIndex);
  }
  const std::int32_t player = GetPlayerIndexFromUserId(userId);
  base::Logger::Log("Sending emoji {} from playerIdx {} through Quantum inputs.", emojiIndex, player);
  m_match->SendEmoji(player, emojiIndex);
}

// ---- What the simulation tells

void QuantumMatchController::OnCardPlayed(const EventPlayCard& event) try {
  const SDK::CardTemplate* card = GetCardTemplate(event.card.Get());
  // Events of another type, and cards without a template, are neither counted nor passed on.
  if (event.type != PlayCardType::Play || !card) return;
  base::Logger::Log("OnCardPlayedEvent {} {}", card->CardName(), card->Level());
  SDK::MatchTeamMember& member = MemberOf(event.teamIdx, event.userTeamMemberIdx);
  // The counters are raised before the event, so a listener finds this play already included.
  member.CardStats().CollectStat(card->CardName(), "play", 1);
  member.CollectStat(card->Data().rarityId == "Amateur" ? "rarityAmateur" : "rarityOther", 1);
  OnCardPlayedEvent.Raise(member, *card);
} catch (const std::exception&) {
  // Only adds to the log which player it was about. The exception goes on to whoever raised the
  // event.
  base::Logger::LogError("Issue while triggering cardPlayed event for team {} and user {}", event.teamIdx,
                         event.userTeamMemberIdx);
  throw;
}

void QuantumMatchController::OnEmojiRaised(const EventEmojiTriggered& event) try {
  base::Logger::Log("Emoji raised {} {}", event.teamIdx, event.userIdx);
  OnEmojiTriggered.Raise(MemberOf(event.teamIdx, event.userIdx), event.emojiIndex);
} catch (const std::exception&) {
  base::Logger::LogError("Issue while triggering emojiRaised event for team {} and user {}", event.teamIdx,
                         event.userIdx);
  throw;
}

// ---- Coming back, and the end

void QuantumMatchController::InternalReconnect() {
  // A match that is over is left alone, as there is nothing to play on.
  if (m_running && !m_match->IsOver()) m_match->Reconnect();
}

void QuantumMatchController::InternalExitMatch() {
  // The subscriptions go first, so nothing that Destroy sets off comes back into this controller.
  // m_running falls last, so other listeners that are called during Destroy still get the match
  // from Hosted().
  m_subscriptions.clear();
  if (m_running) m_match->Destroy();
  m_running = false;
}

void QuantumMatchController::UpdateTeamsStatMatchEnd() {
  for (const auto& team : Teams()) {
    // The winner's statistics go to every member of the team; for the others the same keys are
    // collected with 0.
    const bool won = team->TeamIdx() == GetWinningTeamIndex();
    for (const auto& member : team->Members()) {
      const base::Value& counts = member->OtherStats();
      member->CollectStat("winOvertime", won && HasOvertime());
      member->CollectStat("winAFriend", won && OpponentIsAFriend());
      member->CollectStat("winOnlyCommon", counts.Find("rarityAmateur") && !counts.Find("rarityOther"));
    }
  }
}

std::shared_ptr<SDK::MatchReplay> QuantumMatchController::GenerateMatchReplay() {
  // Asks for m_match and not m_running, so a replay can still be made after the match has been
  // left.
  if (!m_match) throw std::logic_error("A match that has not started has no replay");
  auto replay = std::make_shared<QuantumMatchReplay>();
  SDK::CreateFromMatch(replay->data, *this);
  // m_inputsBeforeRejoin is filled from the rejoin replay at the start and is empty for a match
  // without one. It joins the inputs of the game that runs here to those from before the rejoin.
  replay->CreateFromMatch(m_match->Game(), m_inputsBeforeRejoin);
  return replay;
}

std::shared_ptr<SDK::MatchSnapshot> QuantumMatchController::TakeSnapshot() {
  if (!m_match) throw std::logic_error("A match that has not started has no snapshot");
  auto snapshot = std::make_shared<QuantumMatchSnapshot>();
  SDK::CreateFromMatch(snapshot->data, *this);
  snapshot->CreateFromCurrentFrame(m_match->Game());
  return snapshot;
}

}  // namespace Kalvon::ZarnVorda
