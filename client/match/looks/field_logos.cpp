/*
 * Dresses the field in the players' favourite teams and tints effects in a favourite team's
 * colour. For the field, a routine waits for the players' data, settles on catalogue teams and
 * requests their assets: the home team supplies flags, banners and an end zone, the other team
 * only an end zone. Each texture fades in when its own load completes, so the order may vary. The
 * loads are kept in one list and unloaded on destruction. The effects stay hidden until a colour
 * arrives.
 */
#include "client/match/looks/field_logos.h"

#include "client/app/content/addressable_loader.h"
#include "client/match/hud/match_helpers.h"
#include "client/match/looks/match_assets_loader.h"
#include "client/match/looks/match_colours.h"
#include "client/match/units/followers.h"
#include "client/screens/social/profile_screen.h"
#include "client/ui/common/timed_routines.h"
#include "sdk/core/core.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kLogoFadeSeconds = 0.5f;

void LoadTeamAssets(const base::Lifetime& owner, const std::string& teamId, OnAsset<FavoriteTeamAssetsSet> onComplete) {
  // Without a loader the request is dropped and onComplete is never called, so callers must first
  // put themselves in a state that can last.
  if (auto* loader = ZarnAddressableLoader::Instance()) {
    loader->GetFavoriteTeamAssets(owner, teamId, std::move(onComplete));
  }
}

}  // namespace

// ---- ZarnTeamLogoOnField

DEFINE_FIELDS(ZarnTeamLogoOnField, Component, m_localEndZone, m_opponentEndZone, m_localDefaultEndZone,
              m_opponentDefaultEndZone);

void ZarnTeamLogoOnField::OnWake() {
  // Made transparent, not inactive: FadeIn raises the alpha but does not activate the object.
  SetRendererAlpha(*m_localEndZone, 0);
  SetRendererAlpha(*m_opponentEndZone, 0);
  // Whoever comes back into a match looks at the field at once, where the default art would only flash up.
  if (const SDK::MatchController* match = MatchHelpers::GetMatch(); match && match->RejoinReplay()) {
    m_localDefaultEndZone->SetActive(false);
    m_opponentDefaultEndZone->SetActive(false);
  }
}

void ZarnTeamLogoOnField::OnDestroy() {
  for (const auto& texture : std::exchange(m_listTexture2D, {})) texture->Unload();
}

// Online the scene starts before the members have said who they are.
Routine ZarnTeamLogoOnField::Decorate() {
  while (!ZarnMatchAssetsLoader::PlayersDecksInSync()) co_await engine::NextFrame{};
  const int home = MatchColours::HomeTeamIndex();
  const FavoriteTeamData::Team* local = MatchColours::FavoriteTeamOf(home);
  if (!local) local = MatchColours::Catalogue().GetRandomTeam();
  if (!local) co_return;
  const FavoriteTeamData::Team* opponent = MatchColours::FavoriteTeamOf(1 - home);
  if (!opponent) opponent = MatchColours::Catalogue().GetRandomTeam({&local->id, 1});

  // This compares addresses, so it holds when both sides have the same catalogue entry. One load
  // then fills both end zones and the second request is skipped.
  const bool bothTeamIsSame = opponent == local;
  LoadTeamAssets(*this, local->id,
                 [this, bothTeamIsSame](auto team) { OnLocalFavoriteTeamLoaded(*team, bothTeamIsSame); });
  if (!opponent || bothTeamIsSame) co_return;
  LoadTeamAssets(*this, opponent->id, [this](auto team) {
    m_listTexture2D.push_back(team->LoadTextureEndZone(
        *this, [this](Picture texture) { SetEndZone(texture, *m_localEndZone, *m_opponentDefaultEndZone); }));
  });
}

void ZarnTeamLogoOnField::OnLocalFavoriteTeamLoaded(FavoriteTeamAssetsSet& team, bool bothTeamIsSame) {
  m_listTexture2D.push_back(team.LoadTextureFlag(*this, [this](Picture texture) {
    SetRendererWithTag("TeamFlag", texture);
    SetRendererWithTag("TeamFlagCrowd", texture);
  }));
  m_listTexture2D.push_back(
      team.LoadTextureBannerLong(*this, [this](Picture texture) { SetRendererWithTag("TeamBannerLong", texture); }));
  m_listTexture2D.push_back(
      team.LoadTextureBannerShort(*this, [this](Picture texture) { SetRendererWithTag("TeamBannerShort", texture); }));
  m_listTexture2D.push_back(team.LoadTextureEndZone(*this, [this, bothTeamIsSame](Picture texture) {
    // The names cross here: the home team's picture goes on m_opponentEndZone and replaces
    // m_localDefaultEndZone, while the other team's goes on m_localEndZone and replaces
    // m_opponentDefaultEndZone. Change one pairing and the other has to follow, or both pictures
    // land in the same zone.
    SetEndZone(texture, *m_opponentEndZone, *m_localDefaultEndZone);
    if (bothTeamIsSame) SetEndZone(texture, *m_localEndZone, *m_opponentDefaultEndZone);
  }));
}

void ZarnTeamLogoOnField::SetRendererWithTag(std::string_view tag, const Picture& texture) {
  if (!texture) return Logger::LogWarning("[ZarnTeamLogoOnField.SetZone] Texture is null...");
  for (const Object* tagged : engine::FindByTag(tag)) {
    if (auto* zone = tagged->Get<Zone>()) FadeIn(*zone, texture);
  }
}

void ZarnTeamLogoOnField::SetEndZone(const Picture& texture, Zone& endZone, Zone& defaultEndZone) {
  if (!texture) return Logger::LogWarning("[ZarnTeamLogoOnField.SetEndZone] Texture is null...");
  FadeIn(endZone, texture);
  // The fade runs on after this call has returned, so the zone is held through a Ref. The default
  // art is switched off only when its half second is over.
  Run(CoroutinesUtils::Lerp(
      kLogoFadeSeconds, 1, 0, [zone = Ref(defaultEndZone)](float alpha) { SetRendererAlpha(*zone, alpha); },
      [zone = Ref(defaultEndZone)] { zone->SetActive(false); }));
}

void ZarnTeamLogoOnField::FadeIn(Zone& zone, const Picture& texture) {
  engine::MaterialBlock block;
  // The zone's present block is read first, so that writing it back keeps the values other than
  // texture and colour.
  zone.GetBlock(block);
  block.SetTexture("_MainTex", texture);
  block.SetColour("_Color", {});
  zone.SetBlock(block);
  Run(CoroutinesUtils::Lerp(kLogoFadeSeconds, 0, 1,
                            [zone = Ref(zone)](float alpha) { SetRendererAlpha(*zone, alpha); }));
}

// ---- GameplayFavoriteTeamVfx

DEFINE_FIELDS(GameplayFavoriteTeamVfx, Component, m_particleSystemArray);

void GameplayFavoriteTeamVfx::OnStart() {
  if (auto* profile = ZarnProfileInspectUI::Instance()) {
    profile->OnSetFavoriteTeam.Add(*this, [this](const std::string& teamId) { SetFavoriteTeam(teamId); });
  }
  const SDK::Core* core = SDK::Core::Instance();
  // With no user the id is empty, which leaves the effects hidden.
  SetFavoriteTeam(core && core->User() ? MatchColours::Catalogue().GetFavoriteTeamId(core->User()->CustomData()) : "");
}

void GameplayFavoriteTeamVfx::SetFavoriteTeam(const std::string& teamId) {
  // Hidden first, so the old colour is not seen while the new one loads. An empty id or a failed
  // load brings no callback, and the object then stays hidden.
  SetActive(false);
  GetFavoriteTeamVfxColor(*this, teamId, [this](Colour colour) { SetVfxColor(colour); });
}

void GameplayFavoriteTeamVfx::GetFavoriteTeamVfxColor(const base::Lifetime& owner, const std::string& favoriteTeamId,
                                                      std::function<void(Colour)> onComplete) {
  if (favoriteTeamId.empty()) return;
  LoadTeamAssets(owner, favoriteTeamId, [favoriteTeamId, onComplete](engine::Asset<FavoriteTeamAssetsSet> team) {
    if (team) return onComplete(team->GetVfxColor());
    Logger::LogWarning("[FavoriteTeamVfx.GetFavoriteTeamPrimaryColor] failed to get favorite team color for id {}",
                       favoriteTeamId);
  });
}

void GameplayFavoriteTeamVfx::SetVfxColor(Colour favoriteColor) {
  // Colours are set before the object is activated, so the effects do not reappear in the previous
  // one. Empty slots are skipped.
  for (const Ref<engine::Particles>& particles : m_particleSystemArray) {
    if (particles) particles->colour = favoriteColor;
  }
  SetActive(true);
}

}  // namespace Kalvon::ZarnVorda
