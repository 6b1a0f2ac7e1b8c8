// The hints. The column "state" names them by their classes.

#include "game/tutorial/hint_state.h"
#include "platform/base/json_tools.h"
#include "platform/simulation/float_conversion.h"
#include "sim/host/card_template.h"
#include "sim/rules/constants_data.h"
#include "sim/rules/game_params.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// A popup's id ties its opening, polling and closing together, so all three must use the same one.
// Hints that wait for a card open the banner and close it themselves; those that wait for a tap
// open kTapPopUp and poll until it is gone.
constexpr char kBannerPopUp[] = "ZarnInGamePopUpNoCloseButtonTopBanner";
constexpr char kTapPopUp[] = "ZarnInGamePopUp";
constexpr char kCoachSays[] = "ftue/progressSubTitle07";
constexpr char kTapToContinue[] = "Common/tapToContinue";

// Holds the match under a banner until the player has played a card, and so only while he can play one, or has called
// a kick instead. It keeps its trigger until then, whatever becomes of the situation.
class JitAwaitingCard : public JustInTimeBase {
 protected:
  // Owns no text: the pointer and the view must stay valid as long as the hint, which the literals
  // passed here do.
  struct Banner {
    const char* message;
    std::string_view analyticsTag;
    bool hideBackground = false;
  };

  JitAwaitingCard(EJitStates state, Banner banner) : JustInTimeBase(state), m_banner(banner) {}
  // Asked in each Watch while the banner is down, even when no card is wanted. Overrides rely on
  // that: JitDropRole looks up its card here, and JitEnergyFull counts its wait.
  virtual bool IsDue(Frame& f) = 0;
  virtual const char* Message() const { return m_banner.message; }
  // Called with true from Begin and with false from End, so an override has to undo in the second
  // call what it did in the first.
  virtual void Guide(Frame&, bool /*begins*/) {}  // what it shows beside the banner

 private:
  void Watch(Frame& f) final {
    if (m_shown) {
      if (m_hasCardPlayed || !IsCardWanted(f)) End(f);
      return;
    }
    m_trigger = IsDue(f) && IsCardWanted(f);
    // PausedMatch comes last because it acts: a banner that cannot open yet must not leave the
    // match paused. If one of these tests fails, the next call works everything out again.
    if (m_trigger && !CannotShowPopup() && !IsPopUpOpen(kBannerPopUp) && PausedMatch(f)) Begin(f);
  }

  // A card that was dropped a little too early waits for energy, which the pause holds back, and blocks all others. A
  // called kick clears the field.
  static bool IsCardWanted(Frame& f) {
    const PlayType call = Game().GetOffenseCoach(f)->forcedPlay;
    return call != PlayType::Punt && call != PlayType::Kick && HasRoomOnField(f) &&
           CardData::GetPredictedMana(f, LocalUser()) >= 0;
  }

  // The whole UI goes off before Guide runs, because Guide switches single elements back on. In
  // the other order the card that is asked for would be locked too.
  void Begin(Frame& f) {
    m_shown = true;
    ActivateAllGameUI(false);
    Call(&ZarnPopUp::ZarnShowPopUp, kBannerPopUp, Message(), kCoachSays, "", false, m_banner.hideBackground);
    SendAnalytics(fmt::format("Pop up: {}", m_banner.analyticsTag));
    Guide(f, true);
    ListenForPlayedCard();
  }

  // Guide takes its help away before the match resumes, and Completed comes last, when nothing is
  // left to undo.
  void End(Frame& f) {
    m_shown = false;
    Call(&ZarnPopUp::CloseZarnPopUp, kBannerPopUp);
    SendAnalytics(fmt::format("Close Pop up: {}", m_banner.analyticsTag));
    Guide(f, false);
    ResumeMatch(f);
    Completed();
  }

  Banner m_banner;
  bool m_shown = false;
};

// Before the snap, asks for the card of one role: all others are locked, and a hand drags it.
class JitDropRole : public JitAwaitingCard {
 protected:
  JitDropRole(EJitStates state, Banner banner, ZarnPosition role) : JitAwaitingCard(state, banner), m_role(role) {}

  bool IsDue(Frame&) override {
    // Looked up anew in each check and then kept. IsDue is not asked while the banner is up, so
    // Guide stops the hand at the same position where it started it.
    m_position = GetPositionOnHand(m_role);
    return OnPreSnap() && OnOffense() && HasEnoughEnergy(m_position);
  }
  void Guide(Frame&, bool begins) override {
    // All cards are locked first and then one is opened again: at position 2 that is
    // "CardSelect.2". At the end this line alone unlocks them all.
    ActivateCardSelect(!begins);
    Enable("deploy_area", !begins);
    if (begins) Enable(fmt::format("CardSelect.{}", m_position), true);
    Call(&IShowHandOnInGameCardToQBDestiny::ShowHandOnInGameCardToQBDestiny, m_position, begins);
  }

 private:
  ZarnPosition m_role;
  std::int32_t m_position = -1;
};

class JitDropQB : public JitDropRole {
 public:
  JitDropQB()
      : JitDropRole(
            EJitStates::DropQB,
            {"ftue/thirdMatch2_msg_6", "There's 3 SECONDS before the snap Replace the default Quarterback (QB)"},
            ZarnPosition::OQuarterback) {}

 private:
  bool IsDue(Frame& f) override { return JitDropRole::IsDue(f) && !HasReplacedDefaultQB(f); }
  void Guide(Frame& f, bool begins) override {
    // The same call opens and closes the zone, since enable follows begins.
    ChangePlayCardZoneToQBDestiny(f, {.width = 2, .height = 2, .enable = begins, .overrideDropZone = true});
    JitDropRole::Guide(f, begins);
  }
};

// Once, also where its row lets it repeat.
class JitDropRB : public JitDropRole {
 public:
  JitDropRB()
      : JitDropRole(
            EJitStates::DropRB,
            {"ftue/thirdMatch2_msg_10", "Drop a Running Back (RB) here for the best chance to trigger a Run", true},
            ZarnPosition::ORunningBack) {}

 private:
  // The flag is set when the banner begins and is not cleared afterwards, not even by a reset, so
  // one object asks for the card once at most.
  bool IsDue(Frame& f) override { return !m_triggeredPopUp && JitDropRole::IsDue(f); }
  void Guide(Frame& f, bool begins) override {
    m_triggeredPopUp = true;
    Call(begins ? &IZoneAreaRBDestiny::ShowZoneAreaRBDestiny : &IZoneAreaRBDestiny::HideZoneAreaRBDestiny,
         "ZarnTutorialShowZoneAreaRB");
    const ConstantsData& constants = *f.Globals().constants;
    // Cuts the fraction off instead of rounding: a width of 4.75 becomes 4.
    auto whole = [](FP length) { return static_cast<std::int32_t>(ToFloat(length)); };
    const Zone handOff{whole(constants.handoffAreaWidth), whole(constants.handoffAreaHeight), "InGame/inGame_run",
                       begins, true};
    ChangePlayCardZoneToRBDestiny(f, handOff, -3);
    Enable("match_indicator_relocateIndicator", !begins);
    JitDropRole::Guide(f, begins);
  }

  bool m_triggeredPopUp = false;
};

// The energy has been full for a while.
class JitEnergyFull : public JitAwaitingCard {
 public:
  // The hint's parameters name these values, so renaming one changes which texts are understood.
  enum class GameStateTrigger { PreSnap, AnyTime };

  JitEnergyFull()
      : JitAwaitingCard(EJitStates::EnergyFull,
                        {"ftue/thirdMatch2_msg_9", "You’ve got full ENERGY! DRAG a PLAYER CARD"}) {}

 private:
  void SetupCustomParameters(const base::Value& custom) override {
    m_waitTime = simulation::FromFloat(base::ToFloat(custom["waitingSeconds"]).value_or(3));
    // Two defaults meet here. Without the key the hint keeps AnyTime, but a key whose text is no
    // known value gives PreSnap, the narrower choice.
    if (const base::Value* trigger = custom.Find("gameStateTrigger")) {
      m_gsTrigger = base::ParseEnum<GameStateTrigger>(base::TextOf(*trigger)).value_or(GameStateTrigger::PreSnap);
    }
  }

  // Only a bar below its maximum restarts the wait. The two tests before that merely hold the
  // timer where it is, so a wait that is half over goes on later from there.
  bool IsDue(Frame& f) override {
    if (m_gsTrigger == GameStateTrigger::PreSnap && !OnPreSnap()) return false;
    if (OnOffense() && Game().IsSecondLastDown()) return false;  // he may want to kick, which needs no card
    if (LocalUser().manaBar.value < f.Globals().gameParams->maxMana) {
      m_timer = m_waitTime;
      return false;
    }
    // The test precedes the subtraction, so the hint is due one call after the timer has run out.
    // With a wait of 3 and ticks of 0.5, six calls bring it to 0 and the seventh returns true. It
    // then stays due until energy is spent or Reset runs.
    if (m_timer <= 0) return true;
    m_timer -= f.DeltaTime();
    return false;
  }

  // Begin asks for this once, so the side the player is on at that moment decides the text. The
  // analytics tag is the same for both sides.
  const char* Message() const override { return OnOffense() ? JitAwaitingCard::Message() : "ftue/defense_msg"; }

  // Without this, a timer that had run out would make the hint due again at once while the bar is
  // still full.
  void Reset() override {
    JitAwaitingCard::Reset();
    m_timer = m_waitTime;
  }

  FP m_waitTime = 3, m_timer = 0;
  GameStateTrigger m_gsTrigger = GameStateTrigger::AnyTime;
};

class JitKickOffDefense : public JitAwaitingCard {
 public:
  JitKickOffDefense()
      : JitAwaitingCard(EJitStates::KickOffDefense,
                        {"ftue/thirdMatch2_msg_8", "Drag your DEFENSE to stop the Kick Return!"}) {}

 private:
  // Reads the phase itself, where the other hints ask OnPreSnap. IsCardWanted is still tested
  // after this, so a full field holds the banner back here too.
  bool IsDue(Frame&) override {
    return Game().currentState.gamePhase == GamePhase::PreSnap && Game().OnKickoff() && !OnOffense() &&
           HasEnoughEnergyToPlayAnyCard();
  }
};

// Explains the costs and the bar, and then ends its set.
class JitEnergyIntro : public JustInTimeBase {
 public:
  JitEnergyIntro() : JustInTimeBase(EJitStates::EnergyIntro) {}

 private:
  // No flag remembers that the popup is up; the pause does. Once the match stands still, m_trigger
  // turns false, and the open popup keeps the method at its early return until it is closed.
  void Watch(Frame& f) override {
    m_trigger = OnPreSnap() && !f.IsMatchPaused();
    if (m_trigger && PausedMatch(f)) {
      Call(&ZarnPopUp::ShowSensitivePopUp, kTapPopUp, "ftue/firstMatchEnergyIntro_msg",
           "ftue/firstMatchEnergyIntroTitle_msg", kTapToContinue);
      HighlightEnergy(true);
      SendAnalytics("Pop up: YOU HAVE A DECK OF PLAYER CARDS CARDS COST ENERGY TO PLAY");
    }
    // A trigger whose pause was refused also leaves here, and so the next call tries again.
    if (m_trigger || IsPopUpOpen(kTapPopUp)) return;
    HighlightEnergy(false);
    ResumeMatch(f);
    Completed();
    Stop();
  }

  // Both calls must reach the same elements. A hand of four gives the names ending in 0 to 3, and
  // then comes the bar, which is highlighted even for an empty hand.
  static void HighlightEnergy(bool enabled) {
    for (std::int32_t position = 0; position < GetHandLenght(); ++position) {
      Call(&SDK::IHighlight::Highlight, fmt::format("match_cardselect_energy_{}", position), enabled);
    }
    Call(&SDK::IHighlight::Highlight, "match_sliderBar_energy", enabled);
  }
};

// On the last down, points at the play call that fits until the player has touched the screen.
class JitLastDownOffense : public JustInTimeBase {
 public:
  JitLastDownOffense()
      : JitLastDownOffense({false, "match_ui_punt", "Punt", "ftue/thirdMatch2_msg_7", "4th Down - Consider Punting"}) {}

 protected:
  struct Advice {
    // Keeps this hint and its field goal variant apart: for one position of the ball only one of
    // them can be due.
    bool inKickRange;
    const char* button;
    std::string_view buttonName;
    const char* message;
    std::string_view analyticsTag;
  };
  explicit JitLastDownOffense(Advice advice) : JustInTimeBase(EJitStates::LastDown), m_advice(advice) {}

 private:
  // An open tap popup stops everything here, also one that another hint opened under the same id.
  // Once it is gone, m_shown tells whether it was this hint's own and has to be wound up.
  void Watch(Frame& f) override {
    if (IsPopUpOpen(kTapPopUp)) return;
    if (m_shown) return End(f);
    // The range is compared with the advice, not just tested. Out of range, false equals the
    // punt's false and the punt is due; in range, true equals the field goal's true.
    m_trigger = OnPreSnap() && OnOffense() && Game().IsSecondLastDown() &&
                Game().GetOffenseCoach(f)->IsCloseEnoughToKick(f) == m_advice.inKickRange;
    if (m_trigger && PausedMatch(f)) Begin();
  }

  void Begin() {
    m_shown = true;
    ActivateAllGameUI(false);
    // The callback captures this, so the hint has to be alive when the handler runs it. It opens
    // just the advised button, after the rest of the UI has been switched off.
    Call(&IShowForceSetPlayButton::SetForceShowButton, [this] {
      Call(&ISetPlayButton::SetCanShowButton, true);
      ActivateCardSelect(false);
      Enable(m_advice.button, true);
      Call(&ZarnPopUp::ShowSensitivePopUp, kTapPopUp, m_advice.message, kCoachSays, kTapToContinue);
      SendAnalytics(fmt::format("Pop up: {}", m_advice.analyticsTag));
    });
    Call(&IZarnHighlight::ZarnHighlight, m_advice.button, true, 0, 0, nullptr);
  }

  // A tap on the play call and a tap elsewhere both end here. ActiveTab tells them apart, and only
  // for analytics; the match resumes either way.
  void End(Frame& f) {
    m_shown = false;
    const auto* playCalls = FindTutorialHandler<IShowForceSetPlayButton>();
    if (playCalls && playCalls->ActiveTab()) SendAnalytics(fmt::format("{} button is pressed", m_advice.buttonName));
    SendAnalytics(fmt::format("Close Pop up: {}", m_advice.analyticsTag));
    ActivateCardSelect(true);
    Call(&IZarnHighlight::ZarnHighlight, m_advice.button, false, 0, 0, nullptr);
    ResumeMatch(f);
    Completed();
  }

  Advice m_advice;
  bool m_shown = false;
};

class JitLastDownOffenseFG : public JitLastDownOffense {
 public:
  JitLastDownOffenseFG()
      : JitLastDownOffense({true, "match_ui_kick", "Field Goal", "ftue/thirdMatch2_msg_11",
                            "4th Down - CONSIDER KICKING A FIELDGOAL"}) {}
};

// Shows where the card that the player has just chosen does best. It changes nothing in the match.
class JitDropAreaAssistant : public JustInTimeBase {
 public:
  JitDropAreaAssistant() : JustInTimeBase(EJitStates::DropAreaAssitant) {}

 private:
  // Without the handler no choice could ever arrive, so the hint completes at once instead of
  // waiting.
  void Execute() override {
    auto* hand = CurrentTutorialManager()->GetHandler<IUserAssistant>();
    if (!hand) return Completed();
    hand->CardSelected().Add(*this, [this](int index) {
      // Drawing needs the frame, so the choice is only stored for the next Watch. An index of -1
      // clears the zones right away.
      m_selectedCard = GetCardTemplateByIdxInHand(index);
      if (index == -1) Call(&IChangePlayCardZone::DestroyPlayCardZone);
    });
  }

  void Watch(Frame& f) override {
    // Taken out before any test, so each choice is drawn once at most. One made while a popup is
    // open is dropped, not shown later.
    const ZarnCardTemplate* card = std::exchange(m_selectedCard, nullptr);
    if (IsTutorialPopupOpen() || CannotShowPopup()) return;
    if (!OnPreSnap()) return Call(&IChangePlayCardZone::DestroyPlayCardZone);
    m_trigger = card != nullptr;
    if (card && card->GetUnitAttributes()) ShowZones(f, *card->GetUnitAttributes());
  }

  void ShowZones(Frame& f, const UnitAttributes& unit) {
    constexpr char kPass[] = "InGame/inGame_pass", kBlock[] = "InGame/inGame_block";
    auto is = [&](std::string_view archetype) { return unit.Archetype().find(archetype) != std::string::npos; };
    Call(&IChangePlayCardZone::DestroyPlayCardZone);  // those of the card before
    switch (unit.Role()) {
      case ZarnPosition::OQuarterback:
        return ChangePlayCardZoneToQBDestiny(f, {2, 2});
      case ZarnPosition::OWideReceiver:
        return ShowPlayCardZoneInPassPosition(f, {4, 2, kPass});
      case ZarnPosition::OLine:
        return ShowPlayCardZoneInBlockPosition(f, {3, 2, kBlock});
      case ZarnPosition::ORunningBack:
        // A running back can get two zones. A PowerRunner gets the block zone and then the run
        // zone, which is told not to delete the first. An archetype that matches neither word gets
        // the run zone alone.
        if (is("AllPurpose")) {
          ShowPlayCardZoneInPassPosition(f, {4, 2, kPass});
        } else if (is("PowerRunner")) {
          ShowPlayCardZoneInBlockPosition(f, {4, 2, kBlock});
        }
        return ChangePlayCardZoneToRBDestiny(
            f, {.width = 5, .height = 2, .messageHelper = "InGame/inGame_run", .deletePreviousArea = false}, -3);
      default:
        return;
    }
  }

  // Not owned; it is held only from the choice to the next Watch.
  const ZarnCardTemplate* m_selectedCard = nullptr;
};

// It never triggers, and so keeps its set going until the match ends.
template <EJitStates Kind>
class JitSilent : public JustInTimeBase {
 public:
  JitSilent() : JustInTimeBase(Kind) {}
};

// Gives every hint a maker of the same plain function type, which the table in Create needs.
template <class Hint>
std::unique_ptr<JustInTimeBase> MakeHint() {
  return std::make_unique<Hint>();
}

}  // namespace

// The name must match exactly, case included. An unknown one gives nullptr, which the caller has
// to expect.
std::unique_ptr<JustInTimeBase> JustInTimeBase::Create(std::string_view stateName) {
  // A hint that has no entry here cannot be created by name. Two names share JitSilent and differ
  // only in the state they report.
  constexpr std::pair<std::string_view, std::unique_ptr<JustInTimeBase> (*)()> kHints[] = {
      {"JitDropQB", MakeHint<JitDropQB>},
      {"JitDropRB", MakeHint<JitDropRB>},
      {"JitEnergyFull", MakeHint<JitEnergyFull>},
      {"JitEnergyIntro", MakeHint<JitEnergyIntro>},
      {"JitKickOffDefense", MakeHint<JitKickOffDefense>},
      {"JitLastDownOffense", MakeHint<JitLastDownOffense>},
      {"JitLastDownOffenseFG", MakeHint<JitLastDownOffenseFG>},
      {"JitDropAreaAssistant", MakeHint<JitDropAreaAssistant>},
      {"JitForceCompletion", MakeHint<JitSilent<EJitStates::ForceCompletion>>},
      {"JitTemplate", MakeHint<JitSilent<EJitStates::EnergyFull>>},
  };
  for (const auto& [name, make] : kHints) {
    if (name == stateName) return make();
  }
  return nullptr;
}

}  // namespace Kalvon::ZarnVorda
