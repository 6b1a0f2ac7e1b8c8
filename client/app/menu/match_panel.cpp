/*
 * Fills Home with the player's name, clan, rating, picture and stadium, and keeps them current by
 * reading the user again every few seconds. The stadium comes from the asset loader, whose
 * template ShowStadium copies and fades in. While won trophies fly, m_trophiesAreFlying keeps
 * UpdateContent off the rating and holds back popups; the end of the flight clears it and lets the
 * stadium road show an upgrade. MatchUI is a separate panel that refreshes when it is shown and
 * when user data arrive.
 */
#include "client/app/menu/match_panel.h"

#include "client/app/core/app_core.h"
#include "client/app/scenes/main_menu_assets_loader.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/common/stadium_render_item.h"
#include "client/screens/progress/stadium_road.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/reward_flights.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/player_progression.h"
#include "sdk/social/clan.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kHomeRefreshSeconds = 5, kStadiumFadeSeconds = 0.5f;

}  // namespace

// Registering the type is a side effect of initialising this constant.
const bool ZarnMatchUI::s_known = engine::AddType<ZarnMatchUI>("ZarnMatchUI");

void ZarnMatchUI::Describe(engine::Fields& fields) {
  MonoSingleton::Describe(fields);
  // The names in the string and the arguments after it run in the same order, so a new field goes
  // into both lists at the same place.
  fields(
      "m_onlineMatchBtn, m_offlineMatchBtn, m_replayMatchBtn, m_settingsBtn, m_communityBtn, m_profileBtn, "
      "m_leaderboardsBtn, m_supportBtn, m_stadiumContainer, m_alias, m_clan, m_skillRating, m_stadiumNumber, "
      "m_stadiumName, m_profilePicture, m_skillRatingVfxSpawner, ReplayMatchBtnListener",
      m_onlineMatchBtn, m_offlineMatchBtn, m_replayMatchBtn, m_settingsBtn, m_communityBtn, m_profileBtn,
      m_leaderboardsBtn, m_supportBtn, m_stadiumContainer, m_alias, m_clan, m_skillRating, m_stadiumNumber,
      m_stadiumName, m_profilePicture, m_skillRatingVfxSpawner, &ZarnMatchUI::ReplayMatchBtnListener);
}

void ZarnMatchUI::OnSingletonAwake() {
  const SDK::Core* core = SDK::Core::Instance();
  if (!core) return;
  UpdateStadiumPreview(false);
  // The queue asks this condition itself, so nothing has to release it when the flight ends.
  PopupQueue::HoldWhile(*this, [this] { return m_trophiesAreFlying; });
  // The end of a first-run tutorial loads the stadium again, this time marked as an update.
  core->TutorialManager()->OnTutorialFinished.Add(*this, [this](const std::string& tutorial) {
    if (TutorialUtils::IsFTUETutorialID(tutorial)) UpdateStadiumPreview(true);
  });
}

Routine ZarnMatchUI::TimeUpdate() {
  while (true) {
    UpdateContent();
    co_await engine::Seconds{kHomeRefreshSeconds};
  }
}

void ZarnMatchUI::UpdateContent() {
  const SDK::User* user = SDK::User::GetInstance();
  if (!user) return;
  m_alias->text = user->Alias();
  m_clan->text = user->HasClan() ? user->Clan()->Name() : "";
  m_clan->SetActive(user->HasClan());
  // A refresh can fall due in the middle of a flight; writing here would jump to the final rating
  // ahead of the trophies.
  if (!m_trophiesAreFlying) m_skillRating->text = std::to_string(user->SkillRating());
  // Indices start at 0, so stadium index 0 is shown as number 1.
  SetText(m_stadiumNumber,
          ZarnLoc::Format("MainMenu/stadium_number", {std::to_string(user->CurrentStadiumIndex() + 1)}));
  SetText(m_stadiumName, ZarnLoc::GetStadiumName(user->CurrentStadiumIndex()));
  UpdateProfileImage();
}

void ZarnMatchUI::UpdateProfileImage() {
  const SDK::User* user = SDK::User::GetInstance();
  const auto* avatars = UnityCore::HasInstance() ? UnityCore::Instance()->ProfileAvatarCollection() : nullptr;
  if (!user || !avatars) return;
  // A user without an avatar gets the first picture of the collection.
  m_profilePicture->sprite = user->Avatar().empty() ? avatars->GetAsset(0) : avatars->GetAsset(user->Avatar());
}

void ZarnMatchUI::UpdateStadiumPreview(bool isAnStadiumUpdate) {
  ZarnMainMenuAssetsLoader* loader = ZarnMainMenuAssetsLoader::Instance();
  if (!loader) {
    return Logger::LogError(
        "[ZarnMatchUI.UpdateStadiumPreview] Error updating stadium preview on the main menu. The asset loader is null");
  }
  auto show = [this](engine::Asset<engine::Template> stadium) {
    if (!stadium) return Logger::LogError("[ZarnMatchUI.UpdateStadiumPreview] Stadium Background prefab no found!");
    ShowStadium(*stadium->root);
  };
  loader->ChangeStadiumBackground(*this, show, isAnStadiumUpdate);
}

void ZarnMatchUI::ShowStadium(const Object& stadium) {
  // The new copy is in place before the old one goes, so the container is not empty in between.
  // The closure owns the duty to destroy the former stadium; on the first call there is none and
  // it does nothing.
  auto dropFormer = [former = std::exchange(m_stadium, Copy(stadium, m_stadiumContainer))] {
    if (former) Destroy(*former);
  };
  m_stadiumPreviewInstance = m_stadium->Get<GameStadiumRenderItem>();
  // Without a render item the new stadium appears at once, unfaded, and the old one has no reason
  // to stay.
  if (!m_stadiumPreviewInstance) return dropFormer();
  CanvasGroup& group = m_stadium->Add<CanvasGroup>();
  // Invisible from the start, or the new stadium would flash at full strength before the fade
  // begins.
  group.alpha = 0;
  FadeTo(group, 1, kStadiumFadeSeconds).OnEnd([dropFormer] {
    dropFormer();
    // Looked up again because the loader may have gone while the fade ran.
    if (ZarnMainMenuAssetsLoader* loader = ZarnMainMenuAssetsLoader::Instance()) loader->OnStadiumUpdateComplete();
  });
}

void ZarnMatchUI::ShowWonTrophies(int lastSkillRating, int obtained) {
  // Set before the spawner starts, so that no refresh or popup comes between; the callback below
  // resets it.
  m_trophiesAreFlying = true;
  m_skillRatingVfxSpawner->SetLastSkillRating(lastSkillRating, obtained);
  m_skillRatingVfxSpawner->SetupAndRun(obtained, [this] {
    m_trophiesAreFlying = false;
    if (ZarnStadiumProgression* road = ZarnStadiumProgression::Instance()) road->ShowStadiumUpgrade();
  });
}

void ZarnMatchUI::ReplayMatchBtnListener() {
  SDK::Core* core = SDK::Core::Instance();
  if (core && core->LastMatchReplay()) core->ReplayMatch(core->LastMatchReplay());
}

DEFINE_FIELDS(MatchUI, Component, m_arenaIndexLabel, m_trophiesLabel, m_highestArena, m_winMatchbutton,
              m_loseMatchButton, &MatchUI::Show);

void MatchUI::OnStart() {
  if (SDK::User* user = SDK::User::GetInstance()) user->UserDataReceivedEvent.Add(*this, [this] { UpdateLabels(); });
}

void MatchUI::Show(bool show) {
  if (show) UpdateLabels();
  // Switches the children and not the object itself, so the one that carries this component stays
  // active.
  for (int i = 0; i < GetObject().ChildCount(); ++i) GetObject().Child(i)->SetActive(show);
}

void MatchUI::UpdateLabels() {
  const SDK::User* user = SDK::User::GetInstance();
  if (user) m_trophiesLabel->text = std::to_string(user->SkillRating());
  // The trophies are already written at this point, so they stay current even when a stadium is
  // missing.
  if (!user || !user->CurrentStadium() || !user->HighestStadium()) return Logger::LogError("Couldn't set match labels");
  m_arenaIndexLabel->text = std::to_string(user->CurrentStadium()->index);
  m_highestArena->text = std::to_string(user->HighestStadium()->index);
}

}  // namespace Kalvon::ZarnVorda
