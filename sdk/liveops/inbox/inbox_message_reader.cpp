/*
 * Builds a message for display from an entry of the backend. ReadMessage reads what all types
 * share, then fills in texts, reward and icon by type. The texts start as keys from the game
 * data's defaults, and ShowAsSent replaces those that the backend or another player supplies with
 * plain content. Friend and clan messages also need the records of players and clans, which
 * GetUser and GetClan fetch once per reader and keep in m_users and m_clans.
 */
#include "sdk/liveops/inbox/inbox_message_reader.h"

#include "platform/base/text.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/user/public_user.h"

namespace Kalvon::SDK {
namespace {

// Indices into the list that DefaultTexts returns; the order there has to match this one.
enum TextPlace { TitlePlace, SubtitlePlace, SubjectPlace, BodyPlace };  // among the default texts

void ShowAsSent(InboxMessageText& text, std::string content) {
  text.content = std::move(content);
  // Otherwise the content would be taken for the key of a text.
  text.localized = false;
}

std::string ReadOrWarn(const Value& map, std::string_view key) {
  std::string text;
  Read(map, key, text, EOnNotFound::Warning);
  return text;
}

base::DateTime ReadSentTime(const Value& entry) {
  std::string text;
  // A missing or unreadable date gives the default DateTime with a warning, and the message is
  // still read.
  if (!Read(entry, "createdAt", text, EOnNotFound::Warning)) return {};
  const std::optional<base::DateTime> sent = base::ToDatimeOrNull(text, true);
  if (!sent) Logger::LogWarning("Inbox message has an unreadable date: {}", text);
  return sent.value_or(base::DateTime());
}

std::map<std::string, std::string> ReadImages(const Value& images) {
  std::map<std::string, std::string> uris;
  for (const Value& image : images.Items()) {
    const std::string name = ReadOrWarn(image, "name"), url = ReadOrWarn(image, "url");
    if (name.empty() || url.empty()) {
      Logger::LogError("incomplete image definition cannot be added to dictionary. name: {} url: {}", name, url);
    } else if (!uris.emplace(name, url).second) {
      Logger::LogWarning("Conflicting or duplicate urls for image {}. kept: {} ignored: {}", name, uris[name], url);
    }
  }
  return uris;
}

template <class Reward>
std::shared_ptr<Reward> ReadFirstReward(Core& core, const Value& payload, std::string_view kindOfMessage) {
  const Value& rewards = payload["rewards"];
  if (!rewards.IsList()) Logger::LogWarning("{} message did not include reward payload", kindOfMessage);
  // Only the first reward is read. An empty list gives null without a warning.
  return rewards.Items().empty() ? nullptr : std::make_shared<Reward>(core, rewards.Items().front());
}

}  // namespace

InboxMessageReader::InboxMessageReader(Core& core) : m_core(core), m_defaults(core.GameData()->inbox) {}

base::Task<InboxMessage> InboxMessageReader::ReadMessage(Value entry) {
  using enum InboxMessageType;
  InboxMessage message;
  message.id = ReadOrWarn(entry, "_id");
  InboxMessageType type = UNKNOWN;
  if (!Read(entry, "type", type, EOnNotFound::Warning)) Logger::LogWarning("Inbox message did not define type");
  message.sent = ReadSentTime(entry);
  message.style = m_defaults.GetStyle(type);

  const Value payload = entry["payload"];
  // Without a payload map the message keeps just its id, date and style, and has no texts.
  if (!payload.IsMap()) co_return message;
  message.payload = payload;
  message.imageUris = ReadImages(payload["images"]);

  switch (type) {
    case ACHIEVEMENTS_REWARD:
    case DAILY_CHALLENGES_REWARD:
      message.textContents = DefaultTexts(type);
      break;
    case DIVISION_REWARD:
      message.textContents = DefaultTexts(type);
      message.rewardContent = ReadFirstReward<DivisionInboxMessageReward>(m_core, payload, "Division reward inbox");
      break;
    case COMPLETIONIST_REWARD:
      message.textContents = DefaultTexts(type);
      message.rewardContent = ReadFirstReward<CompletionistInboxMessageReward>(m_core, payload, "Completionist reward");
      break;
    case KALVON_ADMIN_MESSAGE:
      FillAdminMessage(message);
      break;
    case KALVON_CS_MESSAGE:
      message.textContents = OperatorTexts(type, payload);
      break;
    case FRIENDS_NEW_FRIEND_ADDED:
      co_return co_await FillFriendAddedMessage(message);
    case CLANS_PLAYER_LEFT:
    case CLANS_PLAYER_KICKED_OUT:
    case CLANS_YOU_ARE_KICKED_OUT:
    case CLANS_LEADER_MESSAGE:
    case CLANS_PLAYER_JOINED:
      co_return co_await FillClanMessage(message, type);
    case UNKNOWN:
      // A message of unknown type still shows its text as it was sent, if it has one, as a body
      // alone.
      if (auto body = payload["message"].As<std::string>()) message.textContents.push_back({"body", *body});
      break;
  }
  co_return message;
}

std::vector<InboxMessageText> InboxMessageReader::DefaultTexts(InboxMessageType type) const {
  // Each content is a key, hence localized is true; callers replace single texts by their place.
  return {{"title", m_defaults.GetTitle(type), true, m_defaults.GetTitleMode(type)},
          {"subtitle", m_defaults.GetSubTitle(type), true, m_defaults.GetSubtitleMode(type)},
          {"subject", m_defaults.GetSubject(type), true, m_defaults.GetSubjectMode(type)},
          {"body", m_defaults.GetBody(type), true, m_defaults.GetBodyMode(type)}};
}

std::vector<InboxMessageText> InboxMessageReader::OperatorTexts(InboxMessageType type, const Value& payload) const {
  std::vector<InboxMessageText> texts = DefaultTexts(type);
  std::string title, body;
  // A title that is not sent leaves the default one, while the body is always replaced, if need be
  // by an empty text. A payload with only the message "Hi" keeps the default title, subtitle and
  // subject and has "Hi" as its body.
  if (Read(payload, "title", title, EOnNotFound::Nothing)) ShowAsSent(texts[TitlePlace], title);
  if (!Read(payload, "message", body, EOnNotFound::Nothing)) {
    Logger::LogWarning("{} inbox message did not include message payload",
                       type == InboxMessageType::KALVON_ADMIN_MESSAGE ? "Admin" : "Customer support");
  }
  ShowAsSent(texts[BodyPlace], body);
  return texts;
}

void InboxMessageReader::FillAdminMessage(InboxMessage& message) const {
  message.textContents = OperatorTexts(InboxMessageType::KALVON_ADMIN_MESSAGE, message.payload);
  const Value& rewards = message.payload["rewards"];
  if (!rewards.IsList()) Logger::LogWarning("Admin inbox message did not include reward payload");
  if (rewards.Items().empty()) return;
  bool autoClaim = false;
  Read(message.payload, "autoClaim", autoClaim, EOnNotFound::Nothing);
  // Takes the whole list, where the other kinds of reward take only the first entry. Without
  // entries rewardContent stays null.
  message.rewardContent = std::make_shared<AdminInboxMessageReward>(m_core, rewards, autoClaim);
}

base::Task<InboxMessage> InboxMessageReader::FillFriendAddedMessage(InboxMessage message) {
  std::string name, clanName;
  // Without a player id the message is still made, with empty name and clan and with no fallback
  // icon.
  if (const std::string playerId = ReadOrWarn(message.payload, "playerId"); playerId.empty()) {
    Logger::LogWarning("Cant get player info for added friend. null or empty player id");
  } else {
    const std::shared_ptr<PublicUser> player = co_await GetUser(playerId);
    co_await player->GetClanAsync();
    message.icon = player->Avatar();
    message.iconFallback = InboxMessage::IconFallbackMode::PlayerDefault;
    name = player->Alias();
    if (player->HasClan()) clanName = player->Clan()->Name();
  }

  std::vector<InboxMessageText>& texts = message.textContents;
  texts = DefaultTexts(InboxMessageType::FRIENDS_NEW_FRIEND_ADDED);
  ShowAsSent(texts[TitlePlace], name);
  ShowAsSent(texts[SubtitlePlace], clanName);
  // The body stays a localized text, and the name becomes its first argument.
  texts[BodyPlace].args.push_back(name);
  co_return message;
}

base::Task<InboxMessage> InboxMessageReader::FillClanMessage(InboxMessage message, InboxMessageType type) {
  const std::string clanId = ReadOrWarn(message.payload, "clanId");
  const std::string playerId = ReadOrWarn(message.payload, "playerId");

  std::string leaderName;
  if (playerId.empty()) {
    Logger::LogWarning("Cant get clan leader for message. null or empty playerId");
  } else {
    const std::shared_ptr<PublicUser> leader = co_await GetUser(playerId);
    leaderName = leader->Alias();
  }

  std::shared_ptr<Clan> clan;
  // An empty id is not searched for; clan then stays null, as it does when the search finds
  // nothing.
  if (!clanId.empty()) clan = co_await GetClan(clanId);
  if (clan) {
    message.icon = base::Trim(base::TextOf(clan->Metadata()["avatar"]));
  } else {
    Logger::LogWarning("Cant get clan icon or name for message. {}",
                       clanId.empty() ? "null or empty clanId" : "clan not found");
  }
  // Set with or without a clan, so a message whose clan was not found still asks for the default
  // picture.
  message.iconFallback = InboxMessage::IconFallbackMode::ClanDefault;

  std::vector<InboxMessageText>& texts = message.textContents;
  texts = DefaultTexts(type);
  ShowAsSent(texts[TitlePlace], leaderName);
  ShowAsSent(texts[SubtitlePlace], clan ? clan->Name() : "");
  texts[BodyPlace].args.push_back(leaderName);
  // A player's own words are never the key of one of our texts, nor a pattern to format. A title comes before "<br>".
  if (type == InboxMessageType::CLANS_LEADER_MESSAGE) {
    std::string words = ReadOrWarn(message.payload, "message");
    constexpr std::string_view AfterTitle = "<br>";
    const std::size_t titleEnd = words.find(AfterTitle);
    // Only the first one is replaced. After a title of five characters it is found at 5, and the
    // four characters from there give way to one line break; later ones stay as they are.
    if (titleEnd != words.npos) words.replace(titleEnd, AfterTitle.size(), "\n");
    ShowAsSent(texts[BodyPlace], std::move(words));
  }
  // Clan messages go without a subject. Erasing it moves the body from index 3 to 2, so the places
  // in TextPlace no longer hold and this has to come last.
  texts.erase(texts.begin() + SubjectPlace);
  co_return message;
}

base::Task<std::shared_ptr<PublicUser>> InboxMessageReader::GetUser(std::string playerId) {
  // A reference into the map, so assigning player also stores the record. It is kept whatever the
  // fetch brings, and the result is never null.
  std::shared_ptr<PublicUser>& player = m_users[playerId];
  if (!player) {
    player = std::make_shared<PublicUser>(m_core, playerId);
    co_await player->TryGetUserDataFromPlayFab(false);
  }
  co_return player;
}

base::Task<std::shared_ptr<Clan>> InboxMessageReader::GetClan(std::string clanId) {
  // Asks for the key and not for the value, as a clan that was not found is kept as null and need
  // not be searched for again.
  if (!m_clans.contains(clanId)) {
    const auto finder = std::make_shared<Clan>();  // the outcome of a search is left on the record that has asked
    const std::shared_ptr<Clan> found = co_await finder->GetClansByIdAsync(clanId);
    m_clans[clanId] = found;
  }
  co_return m_clans[clanId];
}

}  // namespace Kalvon::SDK
