// What lies over every screen of a test build, so that a picture of it tells whose it is. Each waits for the debug
// configuration, and removes itself unless that asks for it.

#include "client/app/core/app_core.h"
#include "client/devtools/debug_config.h"
#include "client/tutorial/tutorial_utils.h"
#include "sdk/core/core.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

bool HasDebugConfig() { return ZarnConfig::Config() != nullptr; }
bool HasUser() { return SDK::User::GetInstance() != nullptr; }
bool HasUserId() { return HasUser() && !SDK::User::GetInstance()->UserID().empty(); }

}  // namespace

class ProfileIdWatermark : public MonoSingleton<ProfileIdWatermark> {
  FIELDS(ProfileIdWatermark, MonoSingleton, m_text);

  void OnStart() override { Run(ShowUserId()); }

  Routine ShowUserId() {
    co_await engine::Until{HasDebugConfig};
    if (!ZarnConfig::Config()->showProfileWatermark) co_return engine::Destroy(GetObject());
    co_await engine::Until{HasUserId};
    m_text->text = SDK::User::GetInstance()->UserID();
  }

  Ref<Text> m_text;
};

// Until the first-run tutorial is over.
class FTUEWatermark : public Component {
  FIELDS(FTUEWatermark, Component, m_profileId, m_deviceId);

  void OnStart() override { Run(ShowIds()); }

  // The tag comes only when the configuration allows it: it is there first, and every player has one.
  Routine ShowIds() {
    co_await engine::Until{HasDebugConfig};
    if (!ZarnConfig::Config()->showFTUEWatermark) co_return engine::Destroy(GetObject());
    m_deviceId->text = UnityCore::Instance()->RemoteConfigTag();
    co_await engine::Until{HasUser};
    m_deviceId->text = SDK::User::GetInstance()->DeviceIDForLog();
    co_await engine::Until{HasUserId};
    m_profileId->text = SDK::User::GetInstance()->UserID();
    co_await engine::Until{
        [] { return UnityCore::Instance()->MainMenuLoadedOnce() && TutorialUtils::IsFtueComplete(); }};
    engine::Destroy(GetObject());
  }

  Ref<Text> m_profileId, m_deviceId;
};

// Beside the log view, which is off until then.
class RemoveReporter : public Component {
  FIELDS(RemoveReporter, Component);

  void OnFrame() override {
    const SDK::Core* core = SDK::Core::Instance();
    if (!core || !core->GameData() || !HasDebugConfig()) return;
    if (!ZarnConfig::Config()->enableLogsReporter) return engine::Destroy(GetObject());
    GetObject().Get<engine::LogView>()->SetEnabled(true);
    engine::Destroy(*this);
  }
};

}  // namespace Kalvon::ZarnVorda
