#pragma once
// One just-in-time hint: what its manager needs of it, and what all hints do to the match and the screen.

#include <memory>
#include <string>
#include <vector>

#include "game/tutorial/handler_lookup.h"
#include "platform/simulation/fixed_point.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"

namespace Kalvon::SDK {
class TutorialStep;
}

namespace Kalvon::ZarnVorda {

class JustInTimeManager;
class ZarnCardTemplate;

// The column "stateBlockers" names these by number.
enum class EJitStates {
  DropQB,
  LastDown,
  KickOffDefense,
  DropRB,
  EnergyFull,
  ForceCompletion,
  LastDownFG,
  EnergyIntro,
  DropWR,
  DropAreaAssitant,
};

class JustInTimeBase : public base::Lifetime {
 public:
  static std::unique_ptr<JustInTimeBase> Create(std::string_view stateName);  // null for an unknown name
  virtual ~JustInTimeBase() = default;

  // In this order, once. Blockers and custom parameters that cannot be read are logged and left out.
  void Build(const base::Value& row, bool canShowLogs);
  void SetJitManager(JustInTimeManager& manager);
  virtual void Execute() {}

  void Update();
  void Pause();
  void UnPause();
  bool Paused() const;

  const std::string& StateName() const { return m_stateName; }
  EJitStates State() const { return m_state; }
  bool CanRepeat() const { return m_canRepeat; }
  bool CheckHasHighPriority(const JustInTimeBase& target) const { return m_priority >= target.m_priority; }
  bool IsBlockedByOtherState() const { return !m_triggerBlockers.empty(); }
  bool HasTriggered() const { return m_trigger; }
  bool IsComplete() const { return m_completed; }
  bool Aborted() const { return m_stop; }  // it asks to end the whole set
  bool IsOnCooldown();                     // each question counts as one tick of the match
  base::Event<> OnComplete;

 protected:
  explicit JustInTimeBase(EJitStates state) : m_state(state) {}

  virtual void SetupCustomParameters(const base::Value&) {}
  virtual void Watch(Frame&) {}
  virtual void Reset();  // for a repetition
  void Completed();
  void Stop();

  // ---- The match; these are for Watch

  static ZarnGameData& Game();
  static User& LocalUser();
  static bool OnPreSnap();
  static bool OnOffense();
  static bool CannotShowPopup();
  static bool HasReplacedDefaultQB(Frame& f);
  static std::int32_t GetHandLenght();  // -1 without a match
  static std::int32_t GetPositionOnHand(ZarnPosition role);
  static const ZarnCardTemplate* GetCardTemplateByIdxInHand(std::int32_t index);
  static bool HasEnoughEnergy(std::int32_t position);
  static bool HasEnoughEnergyToPlayAnyCard();  // for each of them
  static bool HasRoomOnField(Frame& f);
  static bool CanFinishMatch(Frame& f);  // its time is up
  static float AdjustDropAreaPosBasedOnPlayerSide(float yHeight, float offsetFromLoS);
  static void ForceUserTeamWin();

  bool PausedMatch(Frame& f);  // and its energy; true when this call did it. Never while a card is being dragged
  void ResumeMatch(Frame& f);
  void ListenForPlayedCard();
  bool m_trigger = false, m_hasCardPlayed = false;

  // ---- The screen

  // A missing handler is an error in the log.
  template <class Interface, class... Parameters, class... Arguments>
  static void Call(void (Interface::*operation)(Parameters...), Arguments&&... arguments) {
    if (Interface* handler = CurrentTutorialManager()->GetHandler<Interface>()) {
      (handler->*operation)(std::forward<Arguments>(arguments)...);
    }
  }
  static bool IsPopUpOpen(const std::string& popUpId);
  static void Enable(const std::string& element, bool enable);
  static void ActivateAllGameUI(bool enable);
  void ActivateCardSelect(bool enable);
  void SendAnalytics(std::string_view tag) const;

  // ---- Zones on the field

  struct Zone {
    std::int32_t width = 0, height = 0;
    std::string messageHelper{};
    bool enable = true;
    bool overrideDropZone = false;  // cards land nowhere else; such a zone pulses
    bool deletePreviousArea = true;
  };
  void ChangePlayCardZoneToQBDestiny(Frame& f, const Zone& zone);
  void ChangePlayCardZoneToRBDestiny(Frame& f, const Zone& zone, std::int32_t offSetY);
  void ShowPlayCardZoneInPassPosition(Frame& f, const Zone& zone);  // on the emptier side
  void ShowPlayCardZoneInBlockPosition(Frame& f, const Zone& zone);

 private:
  void ReadBlockers(const std::string& list);
  void ShowAtBallCarrier(Frame& f, const Zone& zone, std::int32_t offset, std::int32_t drawnOffset, FP dropHeight);
  void ShowBehindLine(Frame& f, const Zone& zone, std::initializer_list<float> places);
  bool BeginZone(const Zone& zone, std::string_view operation);
  void StateMessage(std::string_view text) const;
  void StateErrorMessage(std::string_view text) const;

  EJitStates m_state;
  std::string m_stateName;
  std::int32_t m_priority = 0;
  bool m_canRepeat = false, m_canShowLogs = false;
  bool m_await = false, m_completed = false, m_stop = false;
  float m_cooldownInS = 0, m_cooldownCounter = 0;
  std::vector<EJitStates> m_triggerBlockers;
  const SDK::TutorialStep* m_tutorialStep = nullptr;  // in whose name it reports
  base::Subscription m_playedCards;
};

}  // namespace Kalvon::ZarnVorda
