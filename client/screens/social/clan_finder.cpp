/*
 * Searches clans by name and fills a list with the answer, in a plain form and in one that also
 * recommends clans while the name is empty. A search clears the list, lets the subclass show that
 * it waits, and asks through a new record kept in m_clan. That record also serves as the token of
 * the request: a list of clans is used only while m_clan still points to the record it was asked
 * through. Replacing or clearing m_clan is therefore how running recommendations are dropped.
 */
#include "client/screens/social/clan_finder.h"

#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

// Looks for a known phrase anywhere in the message, so "Error: Name field is required" still gets
// its own translation. Whatever matches no phrase goes to TextOfFailure.
std::string TranslateSearchMessage(const std::string& message) {
  constexpr std::pair<std::string_view, std::string_view> kTerms[] = {
      {"Name field is required", "Social/social_search_namerequired"},
      {SDK::Clan::NoResults, "Social/social_search_notresults"}};
  for (auto [part, term] : kTerms) {
    if (message.find(part) != message.npos) return ZarnLoc::GetTranslationOrDefault(term);
  }
  return TextOfFailure(message);
}

}  // namespace

DEFINE_FIELDS(ClanFinderBaseUI, Component, m_visualRoot, m_clanContent, m_itemTemplate, m_clanNameInputField,
              m_searchBtn, &ClanFinderBaseUI::Show, &ClanFinderBaseUI::Hide);

void ClanFinderBaseUI::OnWake() {
  OnTap(m_searchBtn, *this, [this] { SearchAsync(); });
}

void ClanFinderBaseUI::Show() {
  m_visualRoot->Show();
  Initialize();
}

void ClanFinderBaseUI::Initialize() {
  if (!std::exchange(m_initialized, true)) FillView();
}

void ClanFinderBaseUI::FillView() {
  Logger::Log("InitializeAsync Core.Instance.User.Clan.Id: {}", SDK::SignedIn::ClanId());
  // Emptied without the changed event, which ZarnClanFinderUI would otherwise take for the
  // player's own typing.
  m_clanNameInputField->SetWithoutNotify("");
}

void ClanFinderBaseUI::SearchAsync() {
  if (!m_initialized) return;
  CleanResults();
  OnStartSearch();
  m_clan = std::make_shared<SDK::Clan>();
  // A plain pointer, because a shared one inside the record's own event would keep the record
  // alive for good. It is only compared.
  const SDK::Clan* search = m_clan.get();
  m_clan->UpdatedRequestClansListEvent.Add(*this, [=, this](const Clans& clans, const std::string& message) {
    if (search == m_clan.get()) OnSuccessSearch(clans, message);
  });
  m_clan->UpdatedRequestClansListErrorEvent.Add(
      *this, [this](SDK::ResponseCode, const std::string& message) { OnFailSearch(message); });
  // A request that throws raises no event here, so it is reported as a failure with the default
  // text, provided the finder still exists.
  base::Detach(m_clan->GetClansByNameAsync(m_clanNameInputField->GetText()), [finder = Ref(this)](std::exception_ptr) {
    if (finder) finder->OnFailSearch(DefaultErrorText());
  });
}

void ClanFinderBaseUI::UpdateItems(const Clans& clans) {
  engine::FillList(*m_clanContent, *m_itemTemplate, clans,
                   [](ClanItemBase& item, const std::shared_ptr<SDK::Clan>& clan) { item.Initialize(clan); });
}

void ClanFinderBaseUI::CleanResults() {
  engine::DestroyChildren(*m_clanContent, &m_itemTemplate->GetObject());
  engine::ShowListFilled(*m_clanContent, false);
}

// ---- The plain one

DEFINE_FIELDS(ClanFinderUI, ClanFinderBaseUI);

void ClanFinderUI::OnStartSearch() { PleaseWaitPopup::SetVisible(true); }

void ClanFinderUI::OnSuccessSearch(const Clans& clans, const std::string& message) {
  UpdateItems(clans);
  PleaseWaitPopup::SetVisible(false);
  if (clans.empty()) TellPlayer(message);
}

void ClanFinderUI::OnFailSearch(const std::string& message) {
  PleaseWaitPopup::SetVisible(false);
  TellPlayer(message);
}

// ---- The game's

DEFINE_FIELDS(ZarnClanFinderUI, ClanFinderBaseUI, m_loadAnimation);

void ZarnClanFinderUI::OnWake() {
  ClanFinderBaseUI::OnWake();
  SetLoadingAnimationState(false);
  // A player without a clan gets recommendations at once; for others they wait until the first
  // Show.
  if (SDK::SignedIn::ClanId().empty()) Initialize();
  m_clanNameInputField->changed.Add(*this, [this](const std::string& value) { OnInputValueChange(value); });
}

void ZarnClanFinderUI::FillView() {
  ClanFinderBaseUI::FillView();
  base::Detach(FillRecommendationsAsync());
}

void ZarnClanFinderUI::SearchAsync() {
  // The list is about to hold results, so emptying the name later must bring the recommendations
  // back.
  m_recommendationsAreDirty = true;
  m_isRecommending = false;
  ClanFinderBaseUI::SearchAsync();
}

void ZarnClanFinderUI::OnInputValueChange(const std::string& value) {
  if (value.empty() && m_recommendationsAreDirty) return base::Detach(FillRecommendationsAsync());
  // Typing matters only while recommendations load: clearing m_clan makes the waiting coroutine
  // give up. Results of a search stay as they are.
  if (!std::exchange(m_isRecommending, false)) return;
  m_clan = nullptr;
  SetLoadingAnimationState(false);
}

// Those of a letter that changes with every frame.
Task<> ZarnClanFinderUI::FillRecommendationsAsync() {
  CleanResults();
  SetLoadingAnimationState(true);
  m_isRecommending = m_recommendationsAreDirty = true;
  // Frame 53 gives 53 % 26 = 1, hence 'B'.
  const auto search = m_clan = std::make_shared<SDK::Clan>(std::string(1, 'A' + engine::Time().frame % 26), "");
  // Runs on every way out, exceptions included, but an outdated request must not stop the
  // animation of a newer one.
  base::OnExit finished([&] {
    if (search != m_clan) return;
    m_isRecommending = false;
    SetLoadingAnimationState(false);
  });

  std::optional<Clans> found = co_await search->GetClansByNameAsync();
  if (search != m_clan) co_return;
  Clans clans = found.value_or(Clans());
  // Judged before full clans are removed: an empty answer is asked for again when the name is next
  // emptied, a list of full clans is not.
  m_recommendationsAreDirty = clans.empty();
  std::ranges::stable_sort(
      clans, [](const auto& a, const auto& b) { return engine::Localization::Compare(a->Name(), b->Name()) < 0; });
  const int cap = SDK::LoadedGameData().general.leaguesMemberCountCap;
  // With a cap of 50, a clan of 50 is dropped and one of 49 stays.
  std::erase_if(clans, [cap](const auto& clan) { return clan->ClanMembersCount() >= cap; });
  UpdateItems(clans);
}

void ZarnClanFinderUI::SetLoadingAnimationState(bool state) {
  SetShown(m_loadAnimation, state);
  SetShown(m_clanContent, !state);
}

// A search that has failed is not one that has found nothing.
void ZarnClanFinderUI::OnSuccessSearch(const Clans& clans, const std::string&) {
  SetLoadingAnimationState(false);
  // m_clan is set here, since the base passes on only the answer of the current record.
  m_clan->ActionIsOk() ? UpdateItems(clans) : TellDefaultError();
}

void ZarnClanFinderUI::OnFailSearch(const std::string& message) {
  SetLoadingAnimationState(false);
  TellPlayer(TranslateSearchMessage(message));
}

}  // namespace Kalvon::ZarnVorda
