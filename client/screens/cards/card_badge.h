#pragma once
// What tells the player of cards that he has not looked at yet.

#include "client/engine.h"

namespace Kalvon::SDK {
class Notification;
}

namespace Kalvon::ZarnVorda {

class CardInfo;
class SelectableItemBase;

// On a cell, until the card is tapped or its details are opened.
class CardBadge : public Component {
  DECLARE_FIELDS();

 public:
  void UpdateState();
  void Clear();

 private:
  void OnStart() override;
  void OnFrame() override;
  std::shared_ptr<SDK::Notification> GetNotification() const;
  void ShowHighlight(bool show);

  Ref<SelectableItemBase> m_cardUIItem;
  Ref<Object> m_highlightVisualRoot;
  Ref<CardInfo> m_cardInfoButton;
  bool m_highlightShown = false, m_trackerChanged = false;
};

// "3 New!", or nothing.
class NewCardsCount : public Component {
  DECLARE_FIELDS();

  void OnStart() override;
  void UpdateState();

  Ref<Text> m_label;
};

}  // namespace Kalvon::ZarnVorda
