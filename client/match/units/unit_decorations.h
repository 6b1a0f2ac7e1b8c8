#pragma once
// Small things around a unit: his label, what only one side's units show, and what his clips set off.

#include "client/ui/effects/match_type_looks.h"

namespace Kalvon::ZarnVorda {

// From its start on, every card label of the app goes through it. One card is kicker and punter, another holder and
// returner: their names have two words, of which the play at hand picks one.
class UnitLabelsManager : public Component {
  DECLARE_FIELDS();

 public:
  std::string GetCardLabel(std::string_view cardDisplayName) const { return LabelFunction()(cardDisplayName); }

 private:
  void OnStart() override;
  std::function<std::string(std::string_view)> LabelFunction() const;  // it outlives the scene

  std::string m_kickerDisplayName, m_catcherDisplayName, m_punterDisplayName;
};

class UnitActivateOnEvent : public ActivateOnEvent {
  DECLARE_FIELDS();

 public:
  enum class UserType { User, Opponent };

 private:
  bool CanActivate(Frame& frame) override;
  UserType m_userType = UserType::User;
};

// Beside the model's animator.
class UnitAnimationEvents : public Component {
  DECLARE_FIELDS();

 public:
  void BallFade(float value);
  void SpawnDust();
};

// Marks the hair of a model.
class UnitHair : public Component {
  DECLARE_FIELDS();
};

}  // namespace Kalvon::ZarnVorda
