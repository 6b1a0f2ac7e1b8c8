/*
 * Fills the clan rows of a list and the clan card of a screen, and opens the inspect screen when
 * one is tapped. The shared row class keeps the clan and hands it to FillData, which each row
 * design answers with its own fields. The card does the same in Setup, with its numbers split off
 * so that a variant can show fewer. Taps need the clan stored beforehand, and they all end in one
 * helper that starts the screen without waiting for it.
 */
#include "client/screens/social/clan_cards.h"

#include "client/app/core/app_core.h"
#include "client/screens/social/clan_inspect.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

// Does nothing without a screen or a clan, so a tap on a row that has not been filled yet has no
// effect. The optional callback is handed on to the screen.
void InspectClan(std::shared_ptr<SDK::Clan> clan, ClanInspectBaseUI::OnShown onShown = {}) {
  ClanInspectBaseUI* screen = ClanInspectBaseUI::Instance();
  if (screen && clan) base::Detach(screen->ShowAsync(std::move(clan), std::move(onShown)));
}

}  // namespace

DEFINE_FIELDS(ClanItemBase, Component);

void ClanItemBase::Initialize(std::shared_ptr<SDK::Clan> clan) {
  // Expects a real clan, as it is dereferenced right away. It is stored before FillData so that
  // the tap handler has it.
  m_clan = std::move(clan);
  Logger::Log("clan?.Description {}", SocialTools::Readable(m_clan->Description()));
  FillData(*m_clan);
}

void ClanItemBase::ShowClan() { InspectClan(m_clan); }

DEFINE_FIELDS(ClanItem, ClanItemBase, m_nameItemTxt, m_clanItemTxt, m_itemBtn, m_clanIcon);

void ClanItem::OnStart() {
  OnTap(m_itemBtn, *this, [this] { ShowClan(); });
}

void ClanItem::FillData(const SDK::Clan& clan) {
  SocialTools::ShowWritten(m_nameItemTxt, clan.Name());
  SocialTools::ShowWritten(m_clanItemTxt, SocialTools::CustomValue(clan, "country"));
  m_clanIcon->sprite = UnityCore::Instance()->GetClanIcon(&clan);
}

DEFINE_FIELDS(ZarnClanItem, ClanItemBase, m_nameText, m_countryText, m_trophyReq, m_showClanButton, m_clanImage);

void ZarnClanItem::OnStart() {
  OnTap(m_showClanButton, *this, [this] { ShowClanOnPopup(); });
}

void ZarnClanItem::FillData(const SDK::Clan& clan) {
  const SpriteAddressableCollection& badges = *UnityCore::Instance()->ClanAvatarCollection();
  const std::string avatar = SocialTools::CustomValue(clan, "avatar");
  // A clan that has chosen no avatar gets the first badge of the collection.
  m_clanImage->sprite = avatar.empty() ? badges.GetAsset(0) : badges.GetAsset(avatar);
  SocialTools::ShowWritten(m_nameText, clan.Name());
  SocialTools::ShowCountry(m_countryText, SocialTools::CustomValue(clan, "country"));
  SetText(m_trophyReq, std::to_string(clan.TrophyJoinRequirement()));
}

void ZarnClanItem::ShowClanOnPopup() {
  // A screen that is already open is hidden before it is shown again with this clan.
  if (ClanInspectBaseUI* screen = ClanInspectBaseUI::Instance()) screen->Hide();
  // The response popup is dismissed from the callback and not here, so it is left alone until the
  // screen reports that it is shown.
  InspectClan(m_clan, [](SDK::Clan&) { SocialTools::HideResponse(); });
}

DEFINE_FIELDS(ClanInfoUI, Component, m_clanIcon, m_clanNameText, m_leaguesMemberCount, m_trophyJoinRequirement,
              m_clanCountryText, m_clanDescriptionText, &ClanInfoUI::OnClanClicked);

void ClanInfoUI::Setup(std::shared_ptr<SDK::Clan> clan) {
  m_clan = std::move(clan);
  SocialTools::ShowWritten(m_clanNameText, m_clan->Name());
  SocialTools::ShowLines(m_clanDescriptionText, m_clan->Description(), 4);
  // The member limit comes from the game data and is passed in, so overrides need not look it up.
  ShowNumbers(*m_clan, SDK::LoadedGameData().general.leaguesMemberCountCap);
  if (m_clanIcon) m_clanIcon->sprite = UnityCore::Instance()->GetClanIcon(m_clan.get());
}

// The base prints the member count as it is, even above the limit.
void ClanInfoUI::ShowNumbers(const SDK::Clan& clan, int memberCap) {
  SocialTools::ShowWritten(m_clanCountryText, SocialTools::CustomValue(clan, "country"));
  SetText(m_leaguesMemberCount, fmt::format("Members {}/{}", clan.ClanMembersCount(), memberCap));
  SetText(m_trophyJoinRequirement, fmt::format("Trophy join requirement {}", clan.TrophyJoinRequirement()));
}

void ClanInfoUI::OnClanClicked() { InspectClan(m_clan); }

DEFINE_FIELDS(ZarnClanInfoUI, ClanInfoUI);

void ZarnClanInfoUI::ShowNumbers(const SDK::Clan& clan, int memberCap) {
  // The count is held at the limit: 53 members with a limit of 50 read "50/50".
  SetText(m_leaguesMemberCount, fmt::format("{}/{}", std::min(clan.ClanMembersCount(), memberCap), memberCap));
}

}  // namespace Kalvon::ZarnVorda
