#pragma once
// A card as a plain entry of a list: picture, name and level, each of which may be left out.

#include "client/engine.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class CardBaseUIItem : public Component {
  DECLARE_FIELDS();

 public:
  // An unknown card is a warning, and leaves the labels empty.
  virtual void Setup(const std::string& cardId, int level);
  virtual void Setup(const std::string& cardId);  // at the level at which the player owns it
  void Setup(const SDK::CardTemplate* card);
  void Setup();  // the same card again

 protected:
  virtual void SetupUI();
  virtual void ConfigureElementIcon();

  Ref<Text> m_elementName;
  Ref<Image> m_elementIcon;
  Ref<Text> m_level;
  const SDK::CardTemplate* m_cardTemplate = nullptr;
};

class CardMatchUIItem : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(const std::string& cardId, int level) { m_cardUIItem->Setup(cardId, level); }

 private:
  Ref<CardBaseUIItem> m_cardUIItem;
};

}  // namespace Kalvon::ZarnVorda
