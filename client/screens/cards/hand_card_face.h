#pragma once
// A card of the hand in a match: its face, a shade over the energy that is still missing,
// and grey while it cannot be played.

#include "client/match/hud/hand_card.h"
#include "client/screens/cards/card_content.h"

namespace Kalvon::ZarnVorda {

class ZarnCardUI : public CardUI {
  DECLARE_FIELDS();

 public:
  ZarnCardContent& Content() { return m_content; }

  using CardUI::SetEnoughMana;
  void SetEnoughMana(bool enough, int cost);
  void SetMaxUnitsVisuals(bool reached);
  void ShowChangeVfx();

  using CardUI::Enable;
  using CardUI::Highlight;
  void Enable(bool enabled) override;
  void Highlight(bool) override {}
  void SetLabel(std::string_view label) override;
  void SetManaCost(int cost) override;

 private:
  void OnStart() override;
  void OnFrame() override;
  void ShowPayable(bool payable);
  void ResetInputState();
  void UpdateGrayscale();

  ZarnCardContent m_content;
  Ref<Image> m_energyFill;
  bool m_isNextCard = false;
  std::vector<Ref<Image>> m_grayscaleImages;
  engine::Asset<engine::Material> m_grayscaleMat;
  Ref<CanvasGroup> m_fullManaHighlightFX;
  bool m_fullManaBarVFXsIsActive = false;  // the highlight plays once
  Ref<Object> m_changeVfx;
  float m_changeVfxDuration = 2;

  bool m_hasEnoughMana = false, m_maxUnitsReached = false;
  int m_manaCostCardValue = 0;
};

}  // namespace Kalvon::ZarnVorda
