#pragma once
// One message of the inbox, ready to be shown.

#include <functional>
#include <map>

#include "platform/base/date_time.h"
#include "sdk/gamedata/inbox_defaults.h"
#include "sdk/liveops/inbox/message_rewards.h"

namespace Kalvon::SDK {

struct InboxMessageText {
  std::string id;  // "title", "subtitle", "subject" or "body"
  std::string content;
  bool localized = false;  // the content is the key of a text, to be formatted with the arguments
  InboxTextMode mode = InboxTextMode::PlainText;
  std::vector<std::string> args = {};

  std::string ToHumanReadableString() const;
};

struct InboxMessageButton {
  std::string id;
  std::function<void()> action;

  std::string ToHumanReadableString() const { return "Id: " + id; }
};

struct InboxMessage {
  enum class IconFallbackMode { Disable, PlayerDefault, ClanDefault };  // which picture stands in for a missing icon

  std::string id;
  std::string style;
  std::string icon;  // a player's or a clan's avatar
  IconFallbackMode iconFallback = IconFallbackMode::Disable;
  base::DateTime sent;
  std::optional<base::DateTime> expiry;        // no type of message has one so far
  std::vector<InboxMessageText> textContents;  // those that its type has of title, subtitle, subject and body
  std::shared_ptr<const IMessageReward> rewardContent;
  std::vector<InboxMessageButton> buttons;       // no type of message has any so far
  std::map<std::string, std::string> imageUris;  // by the names that a markup body uses
  Value payload;

  const AdminInboxMessageReward* AdminRewardContent() const;  // null for any other
  std::string ToHumanReadableString() const;
};

}  // namespace Kalvon::SDK
