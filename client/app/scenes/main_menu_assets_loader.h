#pragma once
// Loads the stadium that stands behind the home page.

#include "client/app/content/addressable_asset.h"
#include "client/app/scenes/scene_loader.h"

namespace Kalvon::ZarnVorda {

class ZarnMainMenuAssetsLoader : public SceneAssetsLoader {
  DECLARE_FIELDS();

 public:
  static ZarnMainMenuAssetsLoader* Instance();  // the app core's

  // The callback ends with its owner, and is not called when the background cannot be loaded.
  void ChangeStadiumBackground(const base::Lifetime& owner, OnAsset<engine::Template> onComplete,
                               bool isAStadiumUpdate);
  void OnStadiumUpdateComplete();
  static std::string GetPreviousStadiumIndex();  // its name

 private:
  using Background = AddressableAsset<engine::Template>;

  Task<> InternalLoad() override { return m_background.LoadAsync(BackgroundAddress()); }
  Task<> InternalUnload() override;
  std::string BackgroundAddress() const;

  Background m_background, m_updatedBackground;
  bool m_thereWasAnStadiumUpdate = false;
};

}  // namespace Kalvon::ZarnVorda
