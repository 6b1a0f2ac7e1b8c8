// The steps that change the running match, or the setup of the next.

#include "game/match/match_bots.h"
#include "game/tutorial/game_steps.h"
#include "game/tutorial/handler_step.h"
#include "game/tutorial/handlers.h"
#include "game/tutorial/hint_manager.h"
#include "game/tutorial/match_setup.h"
#include "game/tutorial/tutorial_match.h"
#include "platform/base/json_tools.h"
#include "platform/base/logger.h"
#include "platform/simulation/float_conversion.h"
#include "sim/schema/frame.h"

namespace Kalvon::ZarnVorda {
namespace {

// Tries in every tick until it can do its work. That there is no match it says once.
class FrameStep : public SDK::TutorialStep {
 protected:
  using Level = base::Logger::LogLevel;
  // The name is kept as a view, so it must outlive the step; the subclasses here pass literals.
  FrameStep(std::string_view name, Level level = Level::Error) : m_name(name), m_level(level) {}
  // True completes the step, and false has it called again in the next update. An override must
  // therefore bear being repeated.
  virtual bool Try(Frame& f) = 0;

 private:
  // Tries at once rather than waiting for the next tick. Clearing the flag lets a step that is
  // executed again report a missing match again.
  void Execute() override {
    m_complained = false;
    Update();
  }
  void Update() override {
    // CurrentFrame is dereferenced only behind these two tests. If either fails, the step neither
    // completes nor fails but keeps waiting.
    if (TutorialMatch::GameData() && TutorialMatch::CanBeChanged()) {
      if (Try(*TutorialMatch::CurrentFrame())) Complete();
    } else if (!std::exchange(m_complained, true)) {
      base::Logger::Write(m_level, {},
                          fmt::format("[Tutorial Commands] can't execute {} command -- frame null", m_name));
    }
  }

  std::string_view m_name;
  Level m_level;
  bool m_complained = false;
};

class PauseMatchCommand : public FrameStep {
 public:
  explicit PauseMatchCommand(const SDK::StepRow& row)
      : FrameStep("pause match", Level::Warning), m_pause(row.JsonBool(0)) {}

 private:
  bool Try(Frame& f) override {
    // The cast to void gives both branches the same type, as the result of PauseMatch is not used.
    m_pause ? (void)f.PauseMatch() : f.ResumeMatch();
    // The match's own state decides, not the call. If the pause did not take hold, the step tries
    // again in the next tick.
    return f.IsMatchPaused() == m_pause;
  }

  bool m_pause;
};

class ForceEndMatchCommand : public FrameStep {
 public:
  ForceEndMatchCommand() : FrameStep("ForceEndMatch") {}

 private:
  bool Try(Frame& f) override {
    // Completes as soon as the state is written, without waiting for the match to act on it.
    f.GetMatchState()->matchState = MatchState::Finish;
    return true;
  }
};

// ---- Zones. Their rows count in tenths of the field's unit.

FPVector2 TenthsAt(const SDK::StepRow& row, int index, std::int32_t less = 0) {
  // A raw value of 65536 is one whole unit, so 25 tenths become 163840, which is 2.5. With a less
  // of 10 the same 25 gives 98304, or 1.5. The product is taken in 64 bits because 32768 times
  // 65536 no longer fits into 32. The division drops what is left over.
  auto tenths = [&](int at) { return FP::FromRaw((std::int64_t{row.Integer(at)} - less) * 65536 / 10); };
  return {tenths(index), tenths(index + 1)};
}

// Lets cards land in one rectangle only, or where the play allows again, and has the screen show that.
class ZoneStep : public FrameStep {
 protected:
  ZoneStep(std::string_view name, const SDK::StepRow& row, FPVector2 size)
      : FrameStep(name), m_enable(row.Bool(0)), m_size(size) {}
  // Empty while the place is not known yet, which makes an enabling step wait.
  virtual std::optional<FPVector2> Origin() const = 0;
  virtual void Show(IChangePlayCardZone& zones, const RectDeploymentData& area) const = 0;

  bool m_enable;

 private:
  bool Try(Frame& f) override {
    auto* zones = Handler<IChangePlayCardZone>();
    // Both are tested before anything changes, so the rules and the screen change in the same try.
    // Releasing needs no origin and does not wait for one.
    if (!zones || (m_enable && !Origin())) return false;
    m_enable ? TutorialMatch::OverridePlayCardsZone(f, *Origin(), m_size) : TutorialMatch::ReleasePlayCardsZone(f);
    // The areas are read after the change, so the screen is given what the match now holds. Those
    // without a user, or of a team other than 0, are passed over. On release Show runs as well,
    // with m_enable false.
    for (const RectDeploymentData& area : f.All<RectDeploymentData>()) {
      const User* user = f.Get(area.owner);
      if (user && user->team.index == 0) Show(*zones, area);
    }
    return true;
  }

  FPVector2 m_size;
};

// The zone that counts is one unit smaller than the one that is drawn.
class ChangePlayCardZoneCommand : public ZoneStep {
 public:
  // Columns 1 and 2 hold the origin, 3 and 4 the size, and 6 the message. A size of 60 by 40 is
  // drawn as 6 by 4 and counts as 5 by 3. The base is built before the members, so its size comes
  // from the row and not from m_drawnSize.
  explicit ChangePlayCardZoneCommand(const SDK::StepRow& row)
      : ZoneStep("ChangePlayCardZone", row, TenthsAt(row, 3, 10)),
        m_origin(TenthsAt(row, 1)),
        m_drawnSize(TenthsAt(row, 3)),
        m_messageHelper(row.Text(6)) {}

 private:
  std::optional<FPVector2> Origin() const override { return m_origin; }
  // The place comes from the match's area but the size from the row, because the area holds the
  // smaller one.
  void Show(IChangePlayCardZone& zones, const RectDeploymentData& area) const override {
    zones.ChangePlayCardZone(m_enable, ToFloat(area.origin.x), ToFloat(area.origin.y), ToFloat(m_drawnSize.x),
                             ToFloat(m_drawnSize.y), true, m_messageHelper);
  }

  FPVector2 m_origin, m_drawnSize;
  std::string m_messageHelper;
};

class ChangePlayCardZoneToKickOffDestinyCommand : public ZoneStep {
 public:
  explicit ChangePlayCardZoneToKickOffDestinyCommand(const SDK::StepRow& row)
      : ZoneStep("ChangePlayCardZone", row, TenthsAt(row, 1)), m_messageHelper(row.Text(4)) {}

 private:
  // Asked again in each try, so the step waits until the ball has a target. The row gives only the
  // size, in columns 1 and 2.
  std::optional<FPVector2> Origin() const override { return TutorialMatch::BallTargetPosition(); }
  void Show(IChangePlayCardZone& zones, const RectDeploymentData& area) const override {
    zones.ChangePlayCardZoneToKickOffDestiny(m_enable, ToFloat(area.size.x), ToFloat(area.size.y), m_messageHelper,
                                             true);
  }

  std::string m_messageHelper;
};

class ChangePlayCardZoneToQBDestinyCommand : public ZoneStep {
 public:
  explicit ChangePlayCardZoneToQBDestinyCommand(const SDK::StepRow& row)
      : ZoneStep("ChangePlayCardZoneToQBDestiny", row, TenthsAt(row, 1)) {}

 private:
  // Follows whoever carries the ball when the step succeeds; a later move of the carrier does not
  // shift the zone in the rules.
  std::optional<FPVector2> Origin() const override { return TutorialMatch::BallCarrierPosition(); }
  void Show(IChangePlayCardZone& zones, const RectDeploymentData& area) const override {
    zones.ChangePlayCardZoneToQBDestiny(m_enable, ToFloat(area.size.x), ToFloat(area.size.y), 0, 0, true, "");
  }
};

// ---- Hints

class JustInTimeCommand : public SDK::TutorialStep {
 public:
  explicit JustInTimeCommand(const SDK::StepRow& row) : m_jitId(row.Text(0)) {}

 private:
  void Execute() override {
    // Built at each execution, so a repeated step starts with a fresh manager. Update dereferences
    // it and so relies on Execute having run first. An empty id falls back to the default set.
    m_justInTimeManager = std::make_unique<JustInTimeManager>(m_jitId.empty() ? "thirdMatch_default" : m_jitId);
    // The manager alone ends this step; Update only drives it.
    m_justInTimeManager->Completed.Add(*this, Completion());
  }
  void Update() override { m_justInTimeManager->UpdateState(); }

  std::string m_jitId;
  std::unique_ptr<JustInTimeManager> m_justInTimeManager;
};

// ---- The setup and the opponent

TutorialMatchSetup MatchSetupOf(const SDK::StepRow& row) {
  return TutorialMatchSetup(base::DeserializeDictionary(row.GetStringArg(0)));
}

// Changes two fields of the setup that the holder already has and leaves the rest of it as it was.
auto ForceTackleOf(const SDK::StepRow& row) {
  return [force = row.JsonBool(0), canTackle = row.JsonBool(1)](ISetupTutorialMatch& holder) {
    holder.TutorialMatchSetup().forceTackle = force;
    holder.TutorialMatchSetup().canTackleRunner = canTackle;
  };
}

auto BotsPlayOf(const SDK::StepRow& row) {
  // The role is demanded even where a card is named and the role goes unused. A role that is
  // present but unknown becomes DCornerback instead of an error.
  if (row.GetArgs(0).IsNone()) throw std::runtime_error("PlayCardFTUEBot needs a role");
  const auto role = base::ParseEnum<ZarnPosition>(base::TextOf(row.GetArgs(0))).value_or(ZarnPosition::DCornerback);
  // These are whole units, unlike the zones' tenths: 25 means 25 here and 2.5 there. The lambda
  // ignores whether the bot could play.
  return [role, card = row.GetStringArg(1), position = FPVector2{row.Integer(2), row.Integer(3)}](IFTUEBot& bot) {
    card.empty() ? bot.TryPlayCard(role, position) : bot.TryPlayCard(card, position);
  };
}

}  // namespace

// The texts are the names by which a script calls the steps. Classes serve where a step has to
// wait or keep state; a single call on a handler needs only its method and its arguments.
StepBuilders MatchStepBuilders() {
  return {
      SDK::BuilderOf<PauseMatchCommand>("PauseMatch"),
      SDK::BuilderOf<ForceEndMatchCommand>("ForceEndMatch"),
      SDK::BuilderOf<ChangePlayCardZoneCommand>("ChangePlayCardZone"),
      SDK::BuilderOf<ChangePlayCardZoneToKickOffDestinyCommand>("ChangePlayCardZoneToKickOffDestiny"),
      SDK::BuilderOf<ChangePlayCardZoneToQBDestinyCommand>("ChangePlayCardZoneToQBDestiny"),
      SDK::BuilderOf<JustInTimeCommand>("JustInTime"),
      Required("SetupTutorialMatch", &ISetupTutorialMatch::SetTutorialMatchSetup, MatchSetupOf),
      Required<ISetupTutorialMatch>("ForceTackle", ForceTackleOf),
      Required("ForceQBPlayType", &IQBCommand::SetForcedPlayType, StepArgument::Integer(0)),
      Required<IFTUEBot>("PlayCardFTUEBot", BotsPlayOf),
  };
}

}  // namespace Kalvon::ZarnVorda
