#pragma once
// The player's level and his way to the next. Outside the first-run tutorial only flying rewards move it.

#include "client/screens/common/experience_text.h"
#include "client/screens/common/resource_value.h"

namespace Kalvon::ZarnVorda {

class ZarnExperienceValue : public ZarnResourceValue {
  DECLARE_FIELDS();

 public:
  static ZarnVorda::ExperienceData ExperienceData();
  void UpdateUserLevelValue();
  void UpdateText(int value) override;
  int GetRealValue() const override;

 private:
  void OnStart() override;
  void OnLevelUp();

  std::string m_separator = "/";
  Ref<engine::Slider> m_experienceBar;
  Ref<Text> m_currentLevel;
};

}  // namespace Kalvon::ZarnVorda
