#pragma once
// Small things that several screens place.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

struct StateUIObjects {
  std::vector<Ref<Object>> showOnState, hideOnState;
  RECORD(showOnState, hideOnState)

  void ActivateState(bool revert) const;
};

enum class UIInputState { Default, Tap, Hold };

// A tap switches one set of objects on and off; a long press shows another while it lasts.
class ZarnInputStateUI : public Component,
                         public engine::IPointerDown,
                         public engine::IPointerUp,
                         public engine::IPointerClick {
  DECLARE_FIELDS();

 public:
  void ResetToDefaultState();
  void ChangeState(UIInputState newState);
  void SetCurrentState(bool revert);

  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
  void OnPointerClick(const engine::PointerEvent&) override;

 private:
  void OnFrame() override;

  float m_holdStart = 2;
  StateUIObjects m_tapStateObjects, m_holdStateObjects;
  UIInputState m_currentState = UIInputState::Default;
  std::optional<float> m_holdTime;  // while a press may still become a hold
};

// Colours and materials by name; of two with one id the first.
class ZarnUIColor : public engine::DataAsset {
 public:
  struct ColorDictionary {
    std::string id;
    Colour color;
    RECORD(id, color)
  };
  struct MaterialDictionary {
    std::string id;
    engine::Asset<engine::Material> material;
    RECORD(id, material)
  };

  DECLARE_FIELDS();

 public:
  Colour GetColorById(std::string_view id) const;  // white when unknown
  engine::Asset<engine::Material> GetMaterialById(std::string_view id) const;

 private:
  std::vector<ColorDictionary> m_colors;
  std::vector<MaterialDictionary> m_materials;
};

// The label on its object shows the text of another.
class ZarnUILabelMask : public Component {
  DECLARE_FIELDS();

 public:
  void ChangeColor(Colour colour) { m_textLabel->colour = colour; }

  bool update = false;  // in every frame, not only at its start

 private:
  void OnStart() override { Mirror(); }
  void OnFrame() override;
  void Mirror();

  Ref<Text> m_maskParent, m_textLabel;
};

class ZarnShadowImageUI : public Component {
  DECLARE_FIELDS();

  void OnFrame() override { m_shadow->sprite = m_content->sprite; }

  Ref<Image> m_content, m_shadow;
};

// Shows its first children and hides the others.
class HideChilds : public Component {
  DECLARE_FIELDS();

  void OnLateFrame() override;

  int m_maxNumbersOfChilds = 0;
};

// Two marks without behaviour.
class ButtonSimpleAnimation : public Component {
  DECLARE_FIELDS();
};
class SelectionUI : public Component {
  DECLARE_FIELDS();
};

// One row of the statistics after a match.
struct TeamStatDef {
  std::string statKey, sumLocalizationKey;
  RECORD(statKey, sumLocalizationKey)
  auto operator<=>(const TeamStatDef&) const = default;
};

}  // namespace Kalvon::ZarnVorda
