/*
 * Fills a copied template with one message and runs its claim button. SetMessage keeps the message
 * and then sets the date, the texts in turn, the buttons, the icon, the expiry and last the claim
 * button. Texts and buttons find their fields by id, and what the template has no place for is not
 * shown. A claim locks the button and is handed to the message's reward. The derived class hides
 * the icon, prefixes the terms and offers hooks that a claim calls to save and reset what the
 * rewards screen counts from.
 */
#include "client/screens/news/inbox_message.h"

#include "client/app/core/app_core.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/news/inbox.h"
#include "client/screens/store/store_cell_base.h"
#include "client/ui/common/follow_player.h"
#include "client/ui/popups/fade_background.h"
#include "platform/engine/services/localization.h"
#include "sdk/liveops/inbox/inbox_message.h"
#include "sdk/liveops/inbox/message_rewards.h"

namespace Kalvon::ZarnVorda {

const bool InboxMessageUI::s_known = engine::AddType<InboxMessageUI>("InboxMessageUI");

void InboxMessageUI::Describe(engine::Fields& fields) {
  fields("m_icon, m_sent, m_expiry, m_textFields, m_buttons, m_claimRewardButton", m_icon, m_sent, m_expiry,
         m_textFields, m_buttons, m_claimRewardButton);
  fields("m_horizontalLayoutGroupPrefab, m_textElementPrefab, m_imageElementPrefab, m_buttonElementPrefab",
         m_horizontalLayoutGroup, m_textElement, m_imageElement, m_buttonElement);
  fields("m_storeItemUIPrefab", m_storeItemUIPrefab);
}

Task<> InboxMessageUI::SetMessage(Message message) {
  // Set before the first text, because ShownText and the markup branch read the payload and the
  // images from it. It also keeps alive the reward that SetClaimButton points to.
  m_currentMessage = message;
  const Ref<InboxUI> inbox = InboxUI::Instance();
  m_sent->text = inbox->SentTimeToString(message->sent);
  // If a text throws, nothing below is set, and InboxUI::Refresh hides the view.
  for (const SDK::InboxMessageText& text : message->textContents) co_await SetText(text);

  for (const SDK::InboxMessageButton& button : message->buttons) {
    // A button is wired only if the template has a field with its id and a button in it, and the
    // message gives an action. Otherwise it is passed over.
    const auto field = std::ranges::find(m_buttons, button.id, &ButtonElement::m_id);
    if (field != m_buttons.end() && field->m_button && button.action) {
      field->m_button->clicked.Add(*this, button.action);
    }
  }
  SetIconOrFallback(*message);
  if (m_expiry) {
    m_expiry->SetActive(message->expiry.has_value());
    if (message->expiry) m_expiry->text = inbox->ExpiryTimeToString(*message->expiry);
  }
  SetClaimButton();
}

Task<> InboxMessageUI::SetText(SDK::InboxMessageText text) {
  if (text.id == "subtitle" && text.localized) co_return;  // only the name of a clan stands there
  const auto found = std::ranges::find(m_textFields, text.id, &TextElement::m_id);
  // An id that the template lacks gives an empty element, so the checks below treat a missing
  // field like one without text or container.
  const TextElement field = found == m_textFields.end() ? TextElement() : *found;
  const bool isMarkUp = text.mode == SDK::InboxTextMode::MarkUp;
  if (field.m_text) field.m_text->SetActive(!isMarkUp);
  if (field.m_container) field.m_container->SetActive(isMarkUp);

  if (!isMarkUp) {
    if (!field.m_text) co_return;
    field.m_text->markup = text.mode == SDK::InboxTextMode::RichText;
    field.m_text->text = ShownText(text);
    field.m_text->SetActive(!field.m_text->text.empty());  // a friend may have no clan
  } else if (!field.m_container) {
    Logger::LogError("Cannot display markup text contents in field without a container");
  } else {
    // The text is translated and its arguments are put in before it is parsed, so a translation
    // may itself hold markup.
    const std::string body = ShownText(text);
    const std::optional<BodyElements> elements =
        co_await BodyDeserializer::ParseBodyElements(body, true, m_currentMessage->imageUris);
    if (elements) {
      LayOutElements(*field.m_container, *elements);
    } else if (!body.empty()) {
      AddText(body, *field.m_container).SetActive(true);  // plain words
    }
  }
}

std::string InboxMessageUI::ShownText(const SDK::InboxMessageText& text) const {
  if (!text.localized) {  // an operator's sentence may be its own term; what a player has written never is
    const bool isOfPlayer = m_currentMessage->payload.Find("playerId") != nullptr;
    return isOfPlayer ? text.content : engine::Localization::Find(text.content).value_or(text.content);
  }
  std::vector<std::string> arguments = text.args;
  if (text.mode != SDK::InboxTextMode::PlainText) {  // they are the names of players and clans, and open no tag
    // A player called "<b>Fox" becomes "‹b>Fox". This is done to the arguments before they are put
    // in, so the translation's own tags still work.
    for (std::string& argument : arguments) argument = base::Replace(argument, "<", "‹");
  }
  return engine::Format(GetTranslation(text.content), arguments);
}

void InboxMessageUI::SetClaimButton() {
  const SDK::IMessageReward* reward = m_currentMessage->rewardContent.get();
  if (!m_claimRewardButton) {
    // A template without a claim button is fine as long as the message has no reward.
    if (reward) Logger::LogError("Set message contains rewards but prefab is not configured to be claimable");
  } else if (!reward) {
    m_claimRewardButton->SetActive(false);
  } else if (reward->IsClaimed(m_currentMessage->id)) {
    ShowClaimed();
  } else {
    FollowPlayer(*this, GetObject(), [this, reward] {  // he may claim it on another device
      if (reward->IsClaimed(m_currentMessage->id)) ShowClaimed();
    });
    m_claimRewardButton->clicked.Add(*this, [this] {
      // ClaimReward is virtual, so a derived claim runs here. If it throws, the button that it
      // locked is given back for another try. The handler holds the button itself and does not
      // need this view.
      base::Detach(ClaimReward(), [button = m_claimRewardButton](std::exception_ptr) { button->interactable = true; });
    });
  }
}

void InboxMessageUI::ShowClaimed() { m_claimRewardButton->interactable = false; }

Task<SDK::ItemCollectionResult> InboxMessageUI::ClaimReward() {
  // Locked before the claim is sent, so that a second tap cannot send another.
  m_claimRewardButton->interactable = false;
  return m_currentMessage->rewardContent->ClaimReward(m_currentMessage->id);
}

void InboxMessageUI::SetIconOrFallback(const SDK::InboxMessage& message) {
  if (message.icon.empty()) return SetFallbackIcon(message);
  m_icon->SetActive(true);
  // Cleared first, so no earlier picture is seen while the new one loads.
  m_icon->sprite = nullptr;
  engine::Content::Get<Sprite>(message.icon).WhenDone(*m_icon, [this](auto& load) { m_icon->sprite = load.Result(); });
}

void InboxMessageUI::SetFallbackIcon(const SDK::InboxMessage& message) {
  using enum SDK::InboxMessage::IconFallbackMode;
  const UnityCore& app = *UnityCore::Instance();
  m_icon->SetActive(message.iconFallback != Disable);
  // Every mode but ClanDefault takes the profile picture. With Disable it is set too, but the
  // image is hidden.
  m_icon->sprite = message.iconFallback == ClanDefault ? app.DefaultClanAvatar() : app.DefaultProfileAvatar();
}

std::string InboxMessageUI::GetTranslation(const std::string& textLocalizedKey) const {
  return UnityCore::GetTranslationOrDefault(textLocalizedKey);
}

Object* InboxMessageUI::SetupTextElementLocalized(const std::any& content, Object& parent) {
  // The pointer form of any_cast gives null instead of throwing when the content is not a
  // std::string, and then no element is made.
  const auto* term = std::any_cast<std::string>(&content);
  return term ? &AddText(GetTranslation(*term), parent) : nullptr;
}

void InboxMessageUI::OnLeaveForMenu() { FadeBackgroundUI::CloseLastPopupInStack(); }

DEFINE_FIELDS(ZarnInboxMessageUI, InboxMessageUI);

void ZarnInboxMessageUI::SetIconOrFallback(const SDK::InboxMessage&) {
  if (!m_icon) return;
  m_icon->SetActive(false);
  m_icon->sprite = nullptr;
}

std::string ZarnInboxMessageUI::GetTranslation(const std::string& textLocalizedKey) const {
  // The term "title" is looked up as "Inbox/title". An operator's sentence that ShownText looks up
  // directly gets no prefix.
  return InboxMessageUI::GetTranslation(kInboxLocKey + textLocalizedKey);
}

void ZarnInboxMessageUI::OnBeforeClaimReward() {
  // Has to run before the claim, which changes what the player owns.
  if (ZarnChestRewardsUI* opening = ZarnChestRewardsUI::Instance()) opening->SaveCurrenciesAndCardsBeforeShow();
}

void ZarnInboxMessageUI::OnClaimRewardFailed() {
  // Drops what was saved above when a claim ends without an opening.
  if (ZarnChestRewardsUI* opening = ZarnChestRewardsUI::Instance()) opening->ResetSavedCurrenciesAndCards();
}

}  // namespace Kalvon::ZarnVorda
