/*
 * Chooses the prefab of the stadium behind the main menu and loads it into one of two slots. The
 * usual background has its own slot, and a stadium update loads into the second, so the former one
 * stays loaded meanwhile. BackgroundAddress decides for both the first load and later changes
 * which stadium is shown.
 */
#include "client/app/scenes/main_menu_assets_loader.h"

#include "client/app/core/app_core.h"
#include "client/screens/progress/stadium_road.h"
#include "client/tutorial/tutorial_utils.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnMainMenuAssetsLoader, SceneAssetsLoader);

ZarnMainMenuAssetsLoader* ZarnMainMenuAssetsLoader::Instance() {
  UnityCore* app = UnityCore::Instance();
  // Null without an app core, and also when its menu loader is of another type.
  return app ? dynamic_cast<ZarnMainMenuAssetsLoader*>(app->MainMenuSceneAssetsLoader()) : nullptr;
}

void ZarnMainMenuAssetsLoader::ChangeStadiumBackground(const base::Lifetime& owner,
                                                       OnAsset<engine::Template> onComplete, bool isAStadiumUpdate) {
  // Remembered for OnStadiumUpdateComplete, which unloads the second slot only if the latest
  // change was an update.
  m_thereWasAnStadiumUpdate = isAStadiumUpdate;
  (isAStadiumUpdate ? m_updatedBackground : m_background)
      .Load(BackgroundAddress(), [life = owner.Token(), onComplete = std::move(onComplete)](auto background) {
        // The load may outlast the owner, so its token is tested when the background arrives.
        if (background && !life.expired()) onComplete(background);
      });
}

void ZarnMainMenuAssetsLoader::OnStadiumUpdateComplete() {
  if (m_thereWasAnStadiumUpdate) m_updatedBackground.Unload();
}

Task<> ZarnMainMenuAssetsLoader::InternalUnload() {
  m_background.Unload();
  m_updatedBackground.Unload();
  co_return;
}

static std::string CurrentStadiumName() {
  const SDK::StadiumDataObject* stadium = SDK::SignedInUser().CurrentStadium();
  return stadium ? stadium->name : "";
}

std::string ZarnMainMenuAssetsLoader::GetPreviousStadiumIndex() {
  const std::string current = CurrentStadiumName();
  // Starts as the current name, so the first stadium is its own predecessor. With rows A, B, C, a
  // current C gives B and a current A gives A. A name that is not in the sheet comes back
  // unchanged.
  std::string previous = current;
  for (const base::Value& row : SDK::LoadedGameData().sourceData["stadiums"].Items()) {
    std::string name = SDK::ReadText(row, "idName", base::EOnNotFound::LogError);
    if (name == current) return previous;
    previous = std::move(name);
  }
  return current;
}

std::string ZarnMainMenuAssetsLoader::BackgroundAddress() const {
  // Until the tutorial is complete the stadium is fixed, whatever the user's own one is.
  if (!TutorialUtils::IsFtueComplete()) return "StadiumMainMenu/stadium_Stadium FTUE.prefab";
  // The road is to present a new one.
  const bool showsFormer = ZarnStadiumProgression::ItHasBeenAnStadiumUpgradeAfterLastMatch();
  const std::string name = showsFormer ? GetPreviousStadiumIndex() : CurrentStadiumName();
  return "StadiumMainMenu/stadium_" + name + ".prefab";
}

}  // namespace Kalvon::ZarnVorda
