#pragma once
// What the field shows before the last down.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Two lines for the attacking player: how far a field goal reaches, and from where it is safe. They share a parent.
class FieldGoalHelpers : public Component {
  DECLARE_FIELDS();

 private:
  void OnStart() override;
  void Show();

  Ref<Object> m_rangeLine, m_safeDistanceLine;
};

// Shows its object while its team defends a fourth down.
class EnableVFXOnFourthDown : public Component {
  DECLARE_FIELDS();

 private:
  void OnStart() override;

  Ref<Object> m_gameObject;
  int m_teamIdx = 0;
};

}  // namespace Kalvon::ZarnVorda
