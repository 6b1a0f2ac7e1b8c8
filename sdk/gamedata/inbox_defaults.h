#pragma once
// How each type of inbox message looks when the backend sends no texts of its own.

#include <map>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

enum class InboxMessageType {
  UNKNOWN,
  DIVISION_REWARD,
  ACHIEVEMENTS_REWARD,
  DAILY_CHALLENGES_REWARD,
  KALVON_ADMIN_MESSAGE,
  FRIENDS_NEW_FRIEND_ADDED,
  CLANS_PLAYER_LEFT,
  CLANS_PLAYER_KICKED_OUT,
  CLANS_YOU_ARE_KICKED_OUT,
  CLANS_LEADER_MESSAGE,
  CLANS_PLAYER_JOINED,
  KALVON_CS_MESSAGE,
  COMPLETIONIST_REWARD,
};

enum class InboxTextMode {
  PlainText,
  RichText,  // with tags inside the text
  MarkUp,    // the screen makes elements of it
};

class InboxGameData {
 public:
  InboxGameData() = default;
  explicit InboxGameData(const Value& titleData);

  std::string GetStyle(InboxMessageType type) const { return Find(type).style; }  // empty without a row

  // Keys of texts. Where the table has none, the key follows from the type: InboxDivisionRewardTitle.
  std::string GetTitle(InboxMessageType type) const { return KeyOr(Find(type).title, type, "Title"); }
  std::string GetSubTitle(InboxMessageType type) const { return KeyOr(Find(type).subtitle, type, "SubTitle"); }
  std::string GetSubject(InboxMessageType type) const { return KeyOr(Find(type).subject, type, "Subject"); }
  std::string GetBody(InboxMessageType type) const { return KeyOr(Find(type).body, type, "Body"); }

  InboxTextMode GetTitleMode(InboxMessageType type) const { return Find(type).titleMode; }
  InboxTextMode GetSubtitleMode(InboxMessageType type) const { return Find(type).subtitleMode; }
  InboxTextMode GetSubjectMode(InboxMessageType type) const { return Find(type).subjectMode; }
  InboxTextMode GetBodyMode(InboxMessageType type) const { return Find(type).bodyMode; }

  static std::string GetDefaultKey(InboxMessageType type, std::string_view field);

 private:
  struct MessageDefaults {
    std::string style;
    std::string title, subtitle, subject, body;
    InboxTextMode titleMode{}, subtitleMode{}, subjectMode{}, bodyMode{};

    MessageDefaults() = default;
    explicit MessageDefaults(const Value& row);
  };

  const MessageDefaults& Find(InboxMessageType type) const;
  static std::string KeyOr(const std::string& key, InboxMessageType type, std::string_view field) {
    return key.empty() ? GetDefaultKey(type, field) : key;
  }

  std::map<InboxMessageType, MessageDefaults> m_messageDefaults;
};

}  // namespace Kalvon::SDK
