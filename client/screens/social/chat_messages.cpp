/*
 * Fills the views of chat messages: plain text, pinned messages, emojis and clan news. Setup
 * stores the clan, the ids and the controller, then SetBaseData writes role, date and name, and
 * SetContent writes the body; the variants override single steps of this path. Names come from the
 * member list when the profile is loaded, and otherwise from the controller's user cache or a
 * profile request, so a name may appear later than its message. News messages turn the order
 * round: they find the name first and fill the view afterwards.
 */
#include "client/screens/social/chat_messages.h"

#include "client/match/hud/emotes.h"
#include "client/screens/social/clan_chat.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/social/clan.h"
#include "sdk/user/public_user.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

// ---- Who wrote it, and when

DEFINE_FIELDS(ClanChatMessageUIElement, Component, txtName, txtRole, txtDate, txtMessage, dateStype);

void ClanChatMessageUIElement::Setup(std::shared_ptr<SDK::Clan> clanReference, const SDK::ChatMessage& message,
                                     ClanChatUIController& controller) {
  // The fields are set before the two calls below, because SetBaseData reads clan and senderId,
  // and LoadAlias needs the controller.
  m_clanChatUiController = controller;
  clan = std::move(clanReference);
  id = message.id;
  senderId = message.senderId;
  SetBaseData(message.creationTs);
  SetContent(message.content);
}

void ClanChatMessageUIElement::SetBaseData(std::int64_t timeTs) {
  const SDK::RoleClanMember* role = clan->GetRolMember(senderId);
  SetRole(role ? role->name : "");
  if (txtDate) {
    // A view can be set up again, as the pinned one is. Without this the pending repeat of
    // ShowDate would go on writing the former message's date.
    engine::KillTweens(*txtDate);
    ShowDate(timeTs);
  }
  // A known member is shown at once as [Ann]: and anyone else goes through the slower load. An
  // empty sender leaves the name as it is.
  if (const auto alias = AliasOfMember(senderId)) {
    SocialTools::ShowWritten(txtName, fmt::format("[{}]:", *alias));
  } else if (txtName && !senderId.empty()) {
    base::Detach(ShowNameOfFormerMember());
  }
}

// "Just now" does not stay so: the chat may be open for hours.
void ClanChatMessageUIElement::ShowDate(std::int64_t timeTs) {
  txtDate->text = GetDateString(timeTs);
  // Each run plans the next, with the same timestamp and a freshly computed text.
  engine::After(*txtDate, 60, [this, timeTs] { ShowDate(timeTs); });
}

Task<> ClanChatMessageUIElement::ShowNameOfFormerMember() {
  // Keeps the id asked for, since the view may be given another message during the wait. A late
  // answer for the former sender is then dropped by the comparison below.
  const std::string sender = senderId;
  txtName->text = ZarnLoc::GetTranslationOrDefault("Loading... ");
  const std::optional<std::string> alias = co_await LoadAlias(sender);
  if (sender == senderId) {
    SocialTools::ShowWritten(txtName, alias.value_or(ZarnLoc::GetTranslationOrDefault("[A player]")));
  }
}

// Gives nothing both for a player who is not a member and for a member whose profile is not
// loaded; callers then turn to LoadAlias.
std::optional<std::string> ClanChatMessageUIElement::AliasOfMember(std::string_view playerId) const {
  const SDK::ClanMember* member = clan->GetMember(playerId);
  if (!member || !member->ProfileIsLoad()) return std::nullopt;
  return member->member->Alias();
}

// Takes the id by value, as the coroutine may outlive the caller's string. A blank id or a failed
// load gives no alias.
Task<std::optional<std::string>> ClanChatMessageUIElement::LoadAlias(std::string playerId) {
  if (base::IsBlank(playerId)) co_return std::nullopt;
  std::shared_ptr<SDK::PublicUser> profile = m_clanChatUiController->GetUserCache(playerId);
  if (!profile) {
    profile = SocialTools::PlayerOf(playerId);
    const bool loaded = co_await profile->TryGetUserDataFromPlayFab(false);
    if (!loaded) co_return std::nullopt;
    // Only loaded profiles enter the cache, so a failed one is asked for again by the next message
    // of that player.
    m_clanChatUiController->AddUserCache(profile);
  }
  co_return profile->Alias();
}

void ClanChatMessageUIElement::SetRole(const std::string& role) { SocialTools::ShowWritten(txtRole, role); }

void ClanChatMessageUIElement::SetContent(const std::string& message) { SocialTools::ShowWritten(txtMessage, message); }

std::string ClanChatMessageUIElement::GetDateString(std::int64_t unixTimeStamp) const {
  const auto sent = base::DateTime::Clamped(unixTimeStamp);
  if (dateStype == DateStyle::FullDate) {
    // Subtracting the zero time turns the local moment into a plain number for FormatTime.
    const std::int64_t local = base::ToLocalTime(sent) - base::DateTime::Clamped(0);
    return engine::FormatTime(local, "date") + "\n" + engine::FormatTime(local, "time");
  }
  // A message stamped slightly ahead of the local clock counts as 0 seconds old instead of
  // negative.
  const std::int64_t seconds = std::max<std::int64_t>(0, SDK::RunningCore().Clock()->Time() - sent) / 1000;
  // The largest unit that is not zero picks the form. 93784 seconds give 1 day and 26 % 24 = 2
  // hours, so "1d 2h ago"; 7500 seconds give "2h5min ago".
  const std::int64_t days = seconds / 86400, hours = seconds / 3600 % 24;
  if (days > 0) return fmt::format("{}d {}h ago", days, hours);
  if (hours > 0) return fmt::format("{}h{}min ago", hours, seconds / 60 % 60);
  // Less than an hour is left here, so the minutes need no remainder: 95 seconds give "0h1min35s
  // ago".
  return fmt::format("0h{}min{}s ago", seconds / 60, seconds % 60);
}

// ---- The game's text and pinned message

DEFINE_FIELDS(ZarnClanChatMessageUIElement, ClanChatMessageUIElement, m_roleLocKey);

std::string ZarnClanChatMessageUIElement::GetDateString(std::int64_t unixTimeStamp) const {
  return SocialTools::TimeAgo(unixTimeStamp);
}

void ZarnClanChatMessageUIElement::SetRole(const std::string& role) {
  // The role's name is the end of the translation key, so renaming a role needs a matching term.
  // An empty role must not reach the lookup, where the bare prefix would be the key.
  SetText(txtRole, role.empty() ? "" : ZarnLoc::GetTranslationOrDefault(m_roleLocKey + role));
}

DEFINE_FIELDS(ZarnClanChatMessageUIElementAdminPinned, ZarnClanChatMessageUIElement, m_disableBtn, m_txtTitle);

void ZarnClanChatMessageUIElementAdminPinned::Setup(std::shared_ptr<SDK::Clan> clanReference,
                                                    const SDK::ChatMessage& message, ClanChatUIController& controller) {
  ClanChatMessageUIElement::Setup(std::move(clanReference), message, controller);
  // Reads the member clan, because the parameter was moved away in the call above. Button and role
  // text are opposites: one shows where the other does not.
  m_disableBtn->SetActive(clan->IsAdmin());
  if (txtRole) txtRole->SetEnabled(!clan->IsAdmin());
}

void ZarnClanChatMessageUIElementAdminPinned::SetContent(const std::string& message) {
  constexpr std::string_view kSeparator = ZarnClanChatUIController::kTitleMessageSeparator;
  std::string_view title, text = message;
  // Splits at the first separator and cuts the text at a second one, if there is one: title, text
  // and a third part give the first two. Without a separator the title stays empty and the whole
  // message is the text.
  if (const std::size_t end = text.find(kSeparator); end != text.npos) {
    title = text.substr(0, end);
    text.remove_prefix(end + kSeparator.size());
    text = text.substr(0, text.find(kSeparator));
  }
  SocialTools::ShowWritten(m_txtTitle, title);
  SetShown(m_txtTitle, !title.empty());
  SocialTools::ShowLines(txtMessage, text, 12);
}

// ---- Emojis

DEFINE_FIELDS(ClanChatEmojiMessageUIElement, ClanChatMessageUIElement, emojiRoot);

void ClanChatEmojiMessageUIElement::SetupEmojiMessage(std::shared_ptr<SDK::Clan> clanReference,
                                                      const SDK::ChatMessage& message, const engine::Template& emoji,
                                                      ClanChatUIController& controller) {
  // The emoji is placed before Setup runs, so the side is taken from the message; senderId is not
  // filled yet.
  OnEmojiPlaced(engine::Copy(*emoji.root, emojiRoot), SocialTools::IsOwnId(message.senderId));
  Setup(std::move(clanReference), message, controller);
}

DEFINE_FIELDS(ZarnClanChatEmojiMessageUIElement, ClanChatEmojiMessageUIElement);

void ZarnClanChatEmojiMessageUIElement::OnEmojiPlaced(Object& emoji, bool isOwnUser) {
  if (auto* sides = emoji.Get<ZarnEmoji>()) sides->ChatEmoji(isOwnUser);
}

void ZarnClanChatEmojiMessageUIElement::SetBaseData(std::int64_t timeTs) {
  // The base writes the name first and starts the load for an unknown one. Only a name known at
  // once is rewritten here, as "Ann:" for the player himself and ":Ann" for others.
  ClanChatEmojiMessageUIElement::SetBaseData(timeTs);
  if (const auto alias = AliasOfMember(senderId)) {
    SocialTools::ShowWritten(txtName, SocialTools::IsOwnId(senderId) ? *alias + ":" : ":" + *alias);
  }
}

// ---- News of the clan

DEFINE_FIELDS(ClanSystemMessageUIElement, ClanChatMessageUIElement, m_groupUpdate, m_groupNewAdmin, m_groupPlayerJoin,
              m_groupPlayerKicked, m_groupPlayerLeave, m_playerName);

void ClanSystemMessageUIElement::Setup(std::shared_ptr<SDK::Clan> clanReference, const SDK::ChatMessage& message,
                                       ClanChatUIController& controller) {
  // Sets just what the name lookup needs. The base Setup is left to ShowNews, when the name is
  // known.
  m_clanChatUiController = controller;
  clan = std::move(clanReference);
  if (DisableMessages()) base::Detach(SetupAsync(message));
}

bool ClanSystemMessageUIElement::DisableMessages() {
  // Hides all five views, so that ShowNews has to switch on just the one that fits. One unassigned
  // view makes the result false, and Setup then shows nothing for the message.
  const std::vector views{m_groupUpdate, m_groupNewAdmin, m_groupPlayerJoin, m_groupPlayerKicked, m_groupPlayerLeave};
  SetShown(views, false);
  if (std::ranges::count(views, Ref<Object>()) == 0) return true;
  Logger::LogError("One or more of the views of a system message are not assigned");
  return false;
}

Task<> ClanSystemMessageUIElement::SetupAsync(SDK::ChatMessage message) {
  const auto news = SDK::ChatCustomMessageTypes::System::Read(message.content);
  if (!news) co_return Logger::LogError("Unable to deserialize system message!");
  // The name is that of the player the news is about, taken from the content and not from the
  // sender. An empty alias is treated like an unknown one and loaded.
  std::string name = AliasOfMember(news->playFabId).value_or("");
  if (name.empty()) {
    m_playerName->text = LoadingText();
    const std::optional<std::string> alias = co_await LoadAlias(news->playFabId);
    name = alias ? *alias : UnknownPlayerText();
  }
  ShowNews(news->type, name, message);
}

void ClanSystemMessageUIElement::ShowNews(Code code, const std::string& name, const SDK::ChatMessage& message) {
  Logger::Log("System message code: {}", base::NameOf(code));
  const std::map<Code, Ref<Object>> views{{Code::GroupUpdate, m_groupUpdate},
                                          {Code::GroupPlayerJoin, m_groupPlayerJoin},
                                          {Code::GroupPlayerLeave, m_groupPlayerLeave},
                                          {Code::GroupPlayerKicked, m_groupPlayerKicked},
                                          {Code::GroupNewAdmin, m_groupNewAdmin}};
  if (const auto view = views.find(code); view != views.end()) {
    // News of the group itself concerns no single player, so the name is blanked.
    SocialTools::ShowWritten(m_playerName, code == Code::GroupUpdate ? "" : name);
    view->second->SetActive(true);
  }
  // Names the root class on purpose: a virtual call would enter this class's own Setup and start
  // the lookup again. A code without a view still gets its date and text here.
  ClanChatMessageUIElement::Setup(clan, message, *m_clanChatUiController);
}

DEFINE_FIELDS(ZarnClanSystemMessageUIElement, ClanSystemMessageUIElement, m_playerTextStyleTemplate,
              m_messageTextStyleTemplate);

std::string ZarnClanSystemMessageUIElement::LoadingText() const { return ZarnLoc::GetLocalizePleaseWaitMessage(); }

std::string ZarnClanSystemMessageUIElement::UnknownPlayerText() const {
  return ZarnLoc::GetTranslationOrDefault("Social/defaultUnknownPlayerName");
}

// Writes name and news into one text and does not go through the root Setup, so role and date are
// not filled on this path.
void ZarnClanSystemMessageUIElement::ShowNews(Code code, const std::string& name, const SDK::ChatMessage&) {
  constexpr std::pair<Code, std::string_view> kTerms[] = {{Code::GroupUpdate, "Social/system_message_groupupdate"},
                                                          {Code::GroupPlayerJoin, "Social/system_message_join"},
                                                          {Code::GroupPlayerLeave, "Social/system_message_leave"},
                                                          {Code::GroupPlayerKicked, "Social/system_message_kicked"},
                                                          {Code::GroupNewAdmin, "Social/system_message_newadmin"}};
  // A code that is not in the table gives an empty text, and the line then carries the name alone.
  const auto* term = std::ranges::find(kTerms, code, [](const auto& row) { return row.first; });
  const std::string news = term != std::end(kTerms) ? ZarnLoc::GetTranslationOrDefault(term->second) : "";
  // The name passes through InMarkup because it lands inside a template with font tags, where a
  // player's own characters could otherwise be read as markup.
  m_playerName->text = base::Replace(m_playerTextStyleTemplate, "[{PLAYERNAME}]", SocialTools::InMarkup(name)) + " " +
                       base::Replace(m_messageTextStyleTemplate, "[{MESSAGE}]", news);
  m_clanChatUiController->ScheduleScrollToLastPosition();  // the line may have grown
}

}  // namespace Kalvon::ZarnVorda
