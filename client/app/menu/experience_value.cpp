/*
 * Shows the player's level, the experience gathered towards the next one and a bar for it. The
 * figures are read afresh through ExperienceData whenever they are needed, while the number on
 * screen is kept in m_currentVisibleValue. The level label is refreshed apart from the count, at
 * the start and once the level-up window's animation has ended.
 */
#include "client/app/menu/experience_value.h"

#include "client/app/menu/menu_view.h"
#include "client/screens/progress/level_up_window.h"
#include "client/tutorial/tutorial_utils.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnExperienceValue, ZarnResourceValue, m_separator, m_experienceBar, m_currentLevel);

ExperienceData ZarnExperienceValue::ExperienceData() {
  const SDK::Core* core = SDK::Core::Instance();
  // Without a core, user or game data this reports the maximum, so that the callers below do not
  // parse the empty strings.
  if (!core || !core->User() || !core->GameData()) return {"", "", true};
  return UserExtensions::GetExperienceDataByLevel(core->GameData()->user, *core->User());
}

void ZarnExperienceValue::OnStart() {
  ZarnResourceValue::OnStart();
  UpdateUserLevelValue();
  DeckManagementView::OnLevelUp.Add(*this, [this](int, int) { OnLevelUp(); });
  ZarnLevelUpNotificationWindow::OnAnimationComplete.Add(*this, [this] { UpdateUserLevelValue(); });
  SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  user->UserDataReceivedEvent.Add(*this, [this] {
    if (TutorialUtils::OnFtue()) SetRealValue();
  });
}

// The count starts from nothing for the new level; the label still shows the old one until the
// animation completes.
void ZarnExperienceValue::OnLevelUp() { m_currentVisibleValue = 0; }

void ZarnExperienceValue::UpdateUserLevelValue() {
  if (const SDK::User* user = SDK::User::GetInstance()) m_currentLevel->text = std::to_string(user->ExperienceLevel());
}

int ZarnExperienceValue::GetRealValue() const {
  const auto data = ExperienceData();
  if (!data.isMax) return std::stoi(data.current);
  Logger::Log("ZarnExperienceValue error parsing experience current value");
  return 0;
}

void ZarnExperienceValue::UpdateText(int value) {
  const auto data = ExperienceData();
  m_currentVisibleValue = static_cast<float>(value);
  m_value->text = fmt::format("{} {} {}", value, m_separator, data.needed);
  // The floor of 1 keeps a needed amount of 0 from dividing by zero. With 30 of 120 the bar is a
  // quarter full.
  m_experienceBar->SetNormalised(data.isMax ? 1 : m_currentVisibleValue / std::max(std::stof(data.needed), 1.0f));
}

}  // namespace Kalvon::ZarnVorda
