#pragma once
// A card as a prize: its face, its full name, and its rarity in words, colour and light.

#include "client/engine.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class ZarnSelectableItem;

class ZarnSimpleCardView : public Component {
  DECLARE_FIELDS();

 public:
  void UpdateCardView(const SDK::CardTemplate* cardTemplate);  // none is an error in the log

 protected:
  Ref<Text> m_cardName;
  Ref<ZarnSelectableItem> m_zarnSelectableItem;

 private:
  void UpdateCardHighlight(std::string_view rarityName);
  void UpdateCardTitle(std::string_view rarityName);

  Ref<Text> m_cardTitle;
  Colour m_cardTitleCommmonColor, m_cardTitleRareColor, m_cardTitleEpicColor;
  Ref<Object> m_CardHighlightCommon, m_CardHighlightRare, m_CardHighlightEpic;
};

}  // namespace Kalvon::ZarnVorda
