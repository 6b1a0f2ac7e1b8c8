#pragma once
// What a developer may put into the match scene.

#include "client/engine.h"
#include "platform/engine/ui/pointer.h"

namespace Kalvon::ZarnVorda {

struct ZarnUnit;

// Four quick taps open its menu, for those who may force a match.
class DebugInGameButton : public Component, public engine::IPointerDown, public engine::IPointerUp {
  DECLARE_FIELDS();

 private:
  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;

  Ref<Object> m_menu;
  double m_time = 0;
  int m_count = 0;
};

// Tries textures on the field.
class DebugInGame : public Component {
  DECLARE_FIELDS();

 public:
  void ChangeTexture() { ShowTexture(m_currentTextureIndex + 1); }

 private:
  void OnWake() override { ShowTexture(0); }
  void ShowTexture(std::size_t index);

  std::vector<engine::Asset<engine::Texture>> m_fieldTextures;
  engine::Asset<engine::Material> m_fieldMaterial;
  Ref<Text> m_currentTexture;
  std::size_t m_currentTextureIndex = 0;
};

class DebugUI : public Component {
  DECLARE_FIELDS();

 public:
  void Show() { root->SetActive(true); }
  void Hide() { root->SetActive(false); }
  void CrashAppFatalError();  // to see that a crash is reported

  Ref<Object> root;
};

// Both do nothing unless the debug configuration allows them.
class MatchDebugUI : public Component {
  DECLARE_FIELDS();

 public:
  void ForceUserWin();
  void ForceOpponentWin();
};

// For a match scene that is opened by itself.
class DebugMatchScene : public Component {
  DECLARE_FIELDS();

 private:
  void OnStart() override;
  bool m_loadLocalMatch = false;
};

// On a unit's view.
class DebugBehavioursComponent : public Component {
  DECLARE_FIELDS();

 public:
  ZarnUnit* Unit() const;  // null before the match, and when he is gone
};

}  // namespace Kalvon::ZarnVorda
