/*
 * Builds a table of default texts and text modes from the "inboxMessageTypes" rows and looks
 * entries up by message type. A row with a missing, unknown or repeated type is logged and
 * skipped, and the others still load. Lookups of a type without a row get an empty entry, whose
 * empty texts make the getters derive a key through GetDefaultKey.
 */
#include "sdk/gamedata/inbox_defaults.h"

#include "platform/base/text.h"

namespace Kalvon::SDK {

InboxGameData::MessageDefaults::MessageDefaults(const Value& row) {
  Read(row, "style", style, EOnNotFound::Nothing);
  Read(row, "title", title, EOnNotFound::Nothing);
  Read(row, "subtitle", subtitle, EOnNotFound::Nothing);
  Read(row, "subject", subject, EOnNotFound::Nothing);
  Read(row, "body", body, EOnNotFound::Nothing);
  Read(row, "titleMode", titleMode, EOnNotFound::Warning);
  Read(row, "subtitleMode", subtitleMode, EOnNotFound::Warning);
  Read(row, "subjectMode", subjectMode, EOnNotFound::Warning);
  Read(row, "bodyMode", bodyMode, EOnNotFound::Warning);
}

InboxGameData::InboxGameData(const Value& titleData) {
  for (const Value& row : ReadList(titleData, "inboxMessageTypes", EOnNotFound::Warning).Items()) {
    auto name = row["type"].As<std::string_view>();
    if (!name) {
      Logger::LogWarning("Inbox message type game data did not contain type. ignoring");
      continue;
    }
    auto type = base::EnumOf<InboxMessageType>(*name);
    if (!type) {
      Logger::LogWarning("unrecognized message type \"{}\" in game data. ignoring", *name);
    } else if (!m_messageDefaults.try_emplace(*type, row).second) {
      Logger::LogWarning("duplicate definitions for inbox message type \"{}\". ignoring", *name);
    }
  }
}

std::string InboxGameData::GetDefaultKey(InboxMessageType type, std::string_view field) {
  std::string key = "Inbox";
  // CLANS_PLAYER_LEFT with field "Title" splits into three parts and gives
  // InboxClansPlayerLeftTitle. An empty part would make substr(1) throw.
  for (std::string_view part : base::Split(base::NameOf(type), '_')) {
    key += part.substr(0, 1);
    key += base::ToLower(part.substr(1));
  }
  return key.append(field);
}

const InboxGameData::MessageDefaults& InboxGameData::Find(InboxMessageType type) const {
  // Static because a reference to it is returned and must outlive the call.
  static const MessageDefaults none;
  auto found = m_messageDefaults.find(type);
  return found == m_messageDefaults.end() ? none : found->second;
}

}  // namespace Kalvon::SDK
