// Who plays, and on which build, data and backend. Five taps copy it.

#include "client/app/content/asset_loader.h"
#include "client/app/core/build_manifest.h"
#include "client/ui/controls/buttons.h"
#include "platform/base/profiler.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/links.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/core/version_handler.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

// Shows a text of user, build, data, backend, asset bundle and rating facts, and copies it to the
// clipboard in InvokeAction. RebuildDebugText writes the whole text anew when the object is
// enabled; OnFrame watches the stadium name and the skill rating and rebuilds when one of them
// changes. m_stadium and m_lastSR hold what was last seen and are what the text prints. A change
// in the other facts shows up with the next rebuild.
class ProfileUI : public MultipleClickButton {
  FIELDS(ProfileUI, MultipleClickButton, m_message);

  void OnEnable() override { RebuildDebugText(); }
  void InvokeAction() override { engine::SetClipboard(m_message->text); }

  void OnFrame() override {
    const SDK::User& user = *SDK::User::GetInstance();
    const SDK::StadiumDataObject* stadium = user.CurrentStadium();
    // A missing stadium or an empty name is no change, so the last known name stays in the text.
    const bool hasNewStadium = stadium && !stadium->name.empty() && stadium->name != m_stadium;
    if (!hasNewStadium && user.SkillRating() == m_lastSR) return;
    // Both values are stored before the rebuild, which prints them.
    if (hasNewStadium) m_stadium = stadium->name;
    m_lastSR = user.SkillRating();
    RebuildDebugText();
  }

  void RebuildDebugText() {
    SDK::Core& core = *SDK::Core::Instance();
    const SDK::User& user = *core.User();
    const SDK::CoreConfig& config = core.Config();
    // Offline the loader is not asked; then, or when it has no bucket, the bucket line prints a
    // default BucketInfo.
    const auto* known = config.offlineMode ? nullptr : AssetLoader::Instance()->Bucket();
    const auto bucket = known ? *known : SDK::AssetBundlesConfig::BucketInfo{};

    std::string& text = m_message->text;
    text = fmt::format("User: \n{} / {} / {}", user.Alias(), user.UserID(), user.DeviceIDForLog());
    text += fmt::format("\nClient Session: {}", base::Profiler::ClientSessionId());
    text += fmt::format("\n\nBuild Version: \n{} / {} / {} / CL {} / {}", engine::Device::ProductName(),
                        core.Version()->buildVersion, core.Version()->buildNumber, GetCloudBuildChangelist(),
                        GetCloudBuildVersion());
    text += fmt::format("\n\nData Version: \n{} / CL {}", core.GameData()->dataVersion,
                        core.GameData()->versionDeployNumber);
    text += fmt::format("\n\nBackend: \n{} / {} / {}", config.offlineMode ? "Offline" : config.envName,
                        config.playFabTitleId, config.photonAppId);
    text += fmt::format("\n\nAsset Bundles: \n{} / {} / {}", bucket.bucketId, bucket.badgeName, bucket.catalogName);
    text += fmt::format("\n\nStadium / Skill score: \n{} / {}", m_stadium, m_lastSR ? fmt::to_string(*m_lastSR) : "");
  }

  Ref<Text> m_message;
  std::string m_stadium;
  std::optional<std::int32_t> m_lastSR;
};

}  // namespace Kalvon::ZarnVorda
