#pragma once
// The plain card cell: a face, a name and the number of copies.

#include "client/match/hud/hand_card.h"
#include "client/ui/controls/selectable_item.h"

namespace Kalvon::ZarnVorda {

class SelectableItem : public SelectableItemBase {
  DECLARE_FIELDS();

 public:
  void UpdateContent(const SDK::CardTemplate* cardTemplate, bool forceResetToDefaultState) override;
  void Highlight(bool highlight) override;
  void Hide(bool hide) override { m_content->SetActive(!hide); }
  bool Highlighted() const { return m_highlighted; }

  static int GetCardNumber(std::string_view card);  // of its first template among all; -1 when there is none

 protected:
  void OnStart() override;
  void UpdateItemName();
  void UpdateImage();

  Ref<Object> m_content;
  Ref<CardUI> m_card;
  Ref<engine::Animator> m_animator;
  std::string m_highlightAnimatorFlag = "Highlight";
  Ref<Image> m_categoryBanner;
  std::vector<Ref<Object>> m_hideWhenEmpty;
  Ref<Text> m_displayedName;
  Ref<Image> m_rarityImage;
  bool m_highlighted = false;
};

}  // namespace Kalvon::ZarnVorda
