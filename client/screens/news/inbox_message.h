#pragma once
// One message of the inbox. Its template names the fields that it has for texts and buttons.

#include "client/screens/news/rich_body_view.h"
#include "sdk/gamedata/items.h"

namespace Kalvon::SDK {
struct InboxMessage;
struct InboxMessageText;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class InboxMessageUI : public Component, protected RichBodyView {
  DECLARE_FIELDS();

 public:
  using Message = std::shared_ptr<const SDK::InboxMessage>;

  virtual Task<> SetMessage(Message message);  // once
  virtual Task<SDK::ItemCollectionResult> ClaimReward();

 protected:
  virtual void SetIconOrFallback(const SDK::InboxMessage& message);
  virtual void SetFallbackIcon(const SDK::InboxMessage& message);
  virtual void ShowClaimed();
  virtual std::string GetTranslation(const std::string& textLocalizedKey) const;
  Object* SetupTextElementLocalized(const std::any& content, Object& parent) override;
  void OnLeaveForMenu() override;

  Ref<Image> m_icon;
  Ref<Button> m_claimRewardButton;
  Message m_currentMessage;

 private:
  struct TextElement {
    RECORD(m_id, m_text, m_container);

    std::string m_id;  // "title", "subtitle", "subject" or "body"
    Ref<Text> m_text;
    Ref<Object> m_container;  // for markup
  };
  struct ButtonElement {
    RECORD(m_id, m_button);

    std::string m_id;
    Ref<Button> m_button;
  };

  Task<> SetText(SDK::InboxMessageText text);
  std::string ShownText(const SDK::InboxMessageText& text) const;
  void SetClaimButton();

  Ref<Text> m_sent, m_expiry;
  std::vector<TextElement> m_textFields;
  std::vector<ButtonElement> m_buttons;
};

// The game's messages have no icon, and their terms are those of "Inbox/".
class ZarnInboxMessageUI : public InboxMessageUI {
  DECLARE_FIELDS();

 protected:
  static constexpr char kInboxLocKey[] = "Inbox/";

  void SetIconOrFallback(const SDK::InboxMessage& message) override;
  std::string GetTranslation(const std::string& textLocalizedKey) const override;

  // A chest's opening counts up from what the player had before the claim.
  virtual void OnBeforeClaimReward();
  virtual void OnClaimRewardFailed();
};

}  // namespace Kalvon::ZarnVorda
