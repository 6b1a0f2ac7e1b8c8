#pragma once
// What the screens of clans, friends and profiles have in common.

#include "client/engine.h"

namespace Kalvon::SDK {
class Clan;
class PublicUser;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {
class IPopupContent;
}

namespace Kalvon::ZarnVorda::SocialTools {

// What another player wrote, as one paragraph: without control characters and marks that turn the writing direction.
std::string Readable(std::string_view text);
std::string InMarkup(std::string_view text);  // the same for a label that reads markup, where it opens no tag
void ShowWritten(const Ref<Text>& label, std::string_view text);  // nothing without the label
// The lines as they were typed; what is too much follows the last.
void ShowLines(const Ref<Text>& label, std::string_view text, int most);
void ShowCountry(const Ref<Text>& label, std::string_view country);  // one that the game does not know is left out
std::string TimeAgo(std::int64_t unixTimeStamp);

// In the response popup.
void TellFailure(std::string_view sentence);  // as the SDK or the server has put it
void HideResponse();

void ShowSimplePopUp(const std::string& message);   // the tutorial manager's
void CloseContainer(const IPopupContent& content);  // while it holds this, also below something else

void ShareInvitation(const std::string& text, const std::string& subject = {});
std::string InvitationLink(std::string_view command, std::string_view id);

bool IsOwnId(std::string_view playerId);
std::shared_ptr<SDK::PublicUser> PlayerOf(std::string playerId);  // not loaded yet
std::string CustomValue(const SDK::Clan& clan, std::string_view key);
Task<> LoadMembers(std::shared_ptr<SDK::Clan> clan);  // also waits for a load that somebody else has begun

// Which entries of a long list are shown. Pages count from 1.
struct Pages {
  int itemsPerPage = 1;
  int page = 1, maxPage = 1;

  void SetCount(std::size_t items);
  void Turn(int by) { page = std::clamp(page + by, 1, maxPage); }
  bool Shows(int index) const { return index / itemsPerPage == page - 1; }
  void ShowIn(const Ref<Text>& label, const Ref<Button>& down, const Ref<Button>& up) const;
};

}  // namespace Kalvon::ZarnVorda::SocialTools
