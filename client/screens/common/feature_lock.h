#pragma once
// Features that open at a level: whether one is open, and what the player sees while it is not.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// For the plain screens: whether the game data opens the feature to the player. If not, a popup says so.
bool CheckFeatureLock(std::string_view feature);

// The lock over a whole screen. A feature is named by a text, or by an enumerator with that name.
class ZarnUnlockThresholds : public Component {
  DECLARE_FIELDS();

 public:
  enum class State { Unlock, Lock, Disable };

  struct Feature {
    Feature(std::convertible_to<std::string_view> auto const& text) : name(std::string_view(text)) {}
    template <class E>
    requires std::is_enum_v<E> Feature(E feature) : name(base::NameOf(feature)) {}
    std::string name;
  };

  // A level of the debug configuration wins over the game data's. Below 0, and without a row, it is switched off.
  static State GetUnlockThresholdState(const Feature& feature);
  static bool IsUnlocked(const Feature& feature) { return GetUnlockThresholdState(feature) == State::Unlock; }
  static std::optional<int> TryGetUnlockThresholdLevel(const Feature& feature);
  static int GetUnlockThresholdLevel(const Feature& feature) { return TryGetUnlockThresholdLevel(feature).value_or(0); }

  void Show(const Feature& feature);  // or hides, for one that is open
  void Hide() { m_root->SetActive(false); }

 private:
  void SetTexts();

  Ref<Object> m_root;
  Ref<Text> m_title, m_description;
  std::string m_featureNameKey, m_lockKey = "Unlock/locked", m_disableKey = "Unlock/disabled";
  bool m_showLevelIcon = true;

  State m_state = State::Unlock;
  int m_unlockLevel = 0;
  base::Subscription m_language;
};

class ZarnUnlockThresholdsMessage : public Component {
  DECLARE_FIELDS();

 public:
  void Activate(std::string description, float duration);  // and then it destroys itself

 private:
  Ref<Text> m_text;
};

// The lock over a feature's button. A tap on it says why.
class ZarnUnlockThesholdsButton : public Component {
  DECLARE_FIELDS();

 public:
  void UpdateLockFeature();
  void ChangeGrayscaleMat(bool apply);
  void ShowMessage();
  std::string GetText() const;

 private:
  void OnWake() override;
  void OnEnable() override { UpdateLockFeature(); }

  std::vector<Ref<Image>> m_images;
  std::string m_featureName;
  Ref<Button> m_button, m_externalButton;
  Ref<ZarnUnlockThresholdsMessage> m_messagePrefab, m_currentMessage;
  engine::Asset<engine::Material> m_grayScaleMaterial;
  std::string m_lockKey = "Unlock/locked", m_disableKey = "Unlock/disabled";
  bool m_showLevelIcon = true;

  ZarnUnlockThresholds::State m_state = ZarnUnlockThresholds::State::Unlock;
  int m_unlockLevel = 0;
};

}  // namespace Kalvon::ZarnVorda
