/*
 * Writes a message and its parts as text for people to read, and gives access to an admin's
 * reward.
 */
#include "sdk/liveops/inbox/inbox_message.h"

namespace Kalvon::SDK {
namespace {

template <class Part>
std::string EachInBraces(const std::vector<Part>& parts) {
  // Buttons "a" and "b" give {Id: a}, {Id: b}; an empty list gives an empty text.
  std::vector<std::string> texts;
  for (const Part& part : parts) texts.push_back("{" + part.ToHumanReadableString() + "}");
  return fmt::to_string(fmt::join(texts, ", "));
}

}  // namespace

std::string InboxMessageText::ToHumanReadableString() const {
  std::string text = fmt::format("Id: {} Localized: {} Content: \"{}\" Mode: {}", id, base::TextOf(Value(localized)),
                                 content, base::NameOf(mode));
  if (!args.empty()) text += fmt::format(" Args: [\"{}\"]", fmt::join(args, "\", \""));
  return text;
}

const AdminInboxMessageReward* InboxMessage::AdminRewardContent() const {
  // A message without a reward also gives null, as dynamic_cast passes a null pointer through. The
  // message keeps ownership.
  return dynamic_cast<const AdminInboxMessageReward*>(rewardContent.get());
}

std::string InboxMessage::ToHumanReadableString() const {
  return fmt::format("Id: {} Style: {} Icon: {} Sent: {} Expiry: {} TextContents: [{}] Buttons: [{}]", id, style,
                     icon.empty() ? base::NameOf(iconFallback) : icon, base::GeneralDateText(sent),
                     expiry ? base::GeneralDateText(*expiry) : "", EachInBraces(textContents), EachInBraces(buttons));
}

}  // namespace Kalvon::SDK
