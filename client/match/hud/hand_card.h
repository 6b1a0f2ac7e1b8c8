#pragma once
// One card of the hand. It knows its two places and reports a touch; the hand decides what follows.

#include "client/ui/common/ui_element.h"

namespace Kalvon::ZarnVorda {

class CardUI : public UIElement, public engine::IPointerDown {
  DECLARE_FIELDS();

 public:
  using Clicked = std::function<void(CardUI& card, int fingerId)>;

  void Setup(Vec3 selectedOffset, Clicked onCardClicked);  // where it stands now is its resting place
  int Index() const { return m_index; }                    // in the hand
  void SetPosition(bool isSelected);
  void BringToFront() { GetObject().SetLast(); }
  bool RaycastTarget() const { return m_image->CatchesTouches(); }
  void SetRaycastTarget(bool catches) { m_image->SetCatchesTouches(catches); }
  bool IsInteractable() const;

  void SetImage(engine::Asset<Sprite> picture) { m_image->sprite = std::move(picture); }
  virtual void SetLabel(std::string_view label);
  virtual void SetManaCost(int cost);
  void SetCardLevel(int level) { cardLevel = std::to_string(level); }
  virtual void SetEnoughMana(bool /*enough*/) {}

  using UIElement::Enable;
  using UIElement::Highlight;
  void Enable(bool enabled) override;
  void Highlight(bool highlighted) override;
  void OnPointerDown(const engine::PointerEvent& event) override;

  std::string cardLevel;

 private:
  void OnWake() override { SetEnoughMana(false); }

  Ref<Image> m_image;  // the only part of the card that may catch touches
  Ref<Text> m_label, m_manaCost;
  Ref<Object> m_higlightVisual;
  Clicked m_onCardClicked;
  Vec3 m_selectedPosition{0}, m_originalPosition{0};
  int m_index = 0;
};

}  // namespace Kalvon::ZarnVorda
