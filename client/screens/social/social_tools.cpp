/*
 * Gives the social screens their common helpers for showing foreign text, telling failures,
 * linking, loading members and paging. What players wrote passes through Readable before it
 * reaches a label: ShowWritten and ShowLines also switch markup off, while InMarkup breaks up tags
 * for labels that need it on.
 */
#include "client/screens/social/social_tools.h"

#include "client/app/menu/zarn_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/popup_container.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/json_tools.h"
#include "platform/base/main_queue.h"
#include "platform/base/utf8.h"
#include "platform/engine/services/links.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/tutorial/tutorial_handlers.h"
#include "sdk/user/public_user.h"

namespace Kalvon::ZarnVorda::SocialTools {

// Control characters and line breaks become one space, so "a\r\nb" gives "a b". Invisible marks
// and those that steer the writing direction vanish without a space.
std::string Readable(std::string_view text) {
  std::string readable;
  while (!text.empty()) {
    const std::uint32_t sign = base::TakeUtf8(text);
    auto within = [sign](std::uint32_t first, std::uint32_t last) { return sign >= first && sign <= last; };
    if (sign < ' ' || within(0x7F, 0x9F) || within(0x2028, 0x2029)) {
      if (!readable.ends_with(' ')) readable += ' ';
    } else if (!within(0x200B, 0x200F) && !within(0x202A, 0x202E) && !within(0x2066, 0x2069) && sign != 0x061C) {
      base::AppendUtf8(readable, sign);
    }
  }
  return readable;
}

// Markup has no escape; an empty pair of tags after each "<" keeps it from beginning one.
std::string InMarkup(std::string_view text) { return base::Replace(Readable(text), "<", "<<b></b>"); }

void ShowWritten(const Ref<Text>& label, std::string_view text) {
  if (!label) return;
  label->markup = false;
  label->text = Readable(text);
}

// Splits before Readable, which would turn the breaks into spaces. Blank lines are left out and do
// not count. With most = 3 the lines a, b, c, d show as a, b and "c d": the counter falls to 2, 1
// and 0, and at 0 a space joins instead of a break.
void ShowLines(const Ref<Text>& label, std::string_view text, int most) {
  if (!label) return;
  std::string lines;
  for (std::string_view line : base::Split(text, '\n')) {
    const std::string readable = Readable(line);
    if (base::IsBlank(readable)) continue;
    if (!lines.empty()) lines += --most > 0 ? '\n' : ' ';
    lines += readable;
  }
  label->markup = false;
  label->text = lines;
}

void ShowCountry(const Ref<Text>& label, std::string_view country) {
  const std::string term = ZarnLoc::GetCountryNameKey(country);
  // Emptied first, or an unknown country would leave the one shown before.
  SetText(label, "");
  if (label && engine::Localization::Find(term)) label->SetTerm(term);
}

// Below a second the game's text is a bare "ago".
std::string TimeAgo(std::int64_t unixTimeStamp) {
  // A time stamp ahead of the clock gives a negative difference and so counts as new too.
  const bool isNew = SDK::SignedIn::TheCore().Clock()->Time() - base::DateTime::Clamped(unixTimeStamp) < 1000;
  return isNew ? ZarnLoc::GetTranslationOrDefault("Social/just_now") : ZarnUtils::GetDateString(unixTimeStamp);
}

void TellFailure(std::string_view sentence) { TellPlayer(InMarkup(TextOfFailure(sentence))); }

// The popup runs its last close action at every Hide, and that may be another screen's.
void HideResponse() {
  ResponsePopup* popup = ResponsePopup::Instance();
  if (popup && popup->IsBeingShown()) popup->Hide();
}

void ShowSimplePopUp(const std::string& message) {
  if (auto* popups = FindTutorialHandler<SDK::IShowPopUp>()) {
    popups->ShowSimplePopUp("SimplePopUp", InMarkup(message), "");
  }
}

void CloseContainer(const IPopupContent& content) {
  PopupContainerBaseUI* container = PopupContainerBaseUI::Instance();
  if (container && container->Holds(content)) container->InternalHide();
}

void ShareInvitation(const std::string& text, const std::string& subject) {
  engine::Share(text, subject);
  Logger::Log("Sharing: {}{}", subject.empty() ? "" : subject + " / ", text);
}

std::string InvitationLink(std::string_view command, std::string_view id) {
  const std::string& address = SDK::SignedIn::TheCore().Config().deepLinkUri;
  return std::string(base::Trim(fmt::format("https://{}?command=/{}/{}", address, command, id)));
}

// An empty id is nobody's, even while the signed-in id is empty as well.
bool IsOwnId(std::string_view playerId) { return !playerId.empty() && playerId == SDK::SignedIn::PlayerId(); }

std::shared_ptr<SDK::PublicUser> PlayerOf(std::string playerId) {
  return std::make_shared<SDK::PublicUser>(SDK::SignedIn::TheCore(), std::move(playerId));
}

std::string CustomValue(const SDK::Clan& clan, std::string_view key) { return base::TextOf(clan.Metadata()[key]); }

// Holds the clan by value, which keeps it alive across the waits.
Task<> LoadMembers(std::shared_ptr<SDK::Clan> clan) {
  co_await clan->ListMembersAsync();
  while (clan->IsRunningSearchMembers()) co_await base::MainQueue::Delay(50);
}

// Rounds up: 21 items at 10 a page make 3 pages, and an empty list still has 1. itemsPerPage must
// not be 0. Turn(0) moves nothing but pulls the page back into range when the list has become
// shorter.
void Pages::SetCount(std::size_t items) {
  maxPage = std::max(1, (static_cast<int>(items) + itemsPerPage - 1) / itemsPerPage);
  Turn(0);
}

// Each button is live only while there is a page in its direction.
void Pages::ShowIn(const Ref<Text>& label, const Ref<Button>& down, const Ref<Button>& up) const {
  SetText(label, fmt::format("{}/{}", page, maxPage));
  if (down) down->interactable = page > 1;
  if (up) up->interactable = page < maxPage;
}

}  // namespace Kalvon::ZarnVorda::SocialTools
