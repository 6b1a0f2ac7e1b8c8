// Small components of the menu that only layouts name.

#include "client/app/menu/main_canvas.h"
#include "client/ui/common/screen_fit.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/toast_popup.h"
#include "platform/base/json_tools.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/input/input.h"
#include "platform/engine/services/links.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/notifications/toaster.h"

namespace Kalvon::ZarnVorda {
namespace {

// Both the core and its data may be absent, so callers test for null before they read.
const SDK::GameData* GameDataIfAny() { return SDK::Core::Instance() ? SDK::Core::Instance()->GameData() : nullptr; }

// The answer is false while there is no game data.
bool GeneralSwitch(std::string_view key) {
  bool on = false;
  if (GameDataIfAny()) TryGetBool(GameDataIfAny()->general.sourceData, key, on, base::EOnNotFound::Warning);
  return on;
}

}  // namespace

// Shows the SDK's toasts, one at a time.
class ToastPoller : public Component {
  FIELDS(ToastPoller, Component, m_activeToast);

  void OnFrame() override {
    SDK::Toaster* toaster = SDK::Core::Instance() ? SDK::Core::Instance()->Toaster() : nullptr;
    // The popup is asked before the toaster, so Poll() runs only in a frame whose popup can show
    // the toast at once.
    if (!toaster || !m_activeToast || !m_activeToast->IsReady()) return;
    if (auto toast = toaster->Poll()) m_activeToast->ShowToast(*toast);
  }

  Ref<ToastPopupBase> m_activeToast;
};

class ZarnGradients : public Component {
  FIELDS(ZarnGradients, Component, m_gradients);

  // Read once, at the start: game data that comes later does not bring the gradients back.
  void OnStart() override { m_gradients->SetActive(GeneralSwitch("EnableMainMenuGradient")); }

  Ref<Object> m_gradients;
};

// Keeps a canvas in front of the main camera of whichever scene is open.
class MainCameraCanvasAssigner : public Component {
  FIELDS(MainCameraCanvasAssigner, Component, m_canvas);

  void OnStart() override {
    DefaultToOwn(m_canvas, *this);
    m_canvas->camera = engine::MainCamera();
    // The camera is looked up again at each change of the active scene, since the former one may
    // go with its scene.
    engine::Scenes::ActiveChanged().Add(*this, [this](auto&) { m_canvas->camera = engine::MainCamera(); });
  }

  Ref<engine::Canvas> m_canvas;
};

// Of the notices that are fully shown in one place, the one with the highest priority is drawn on top.
class MenuNotificationsHandler : public Component {
  FIELDS(MenuNotificationsHandler, Component, m_notifications, m_enabledValue);

  struct Notice {
    RECORD(NotificationCanvas, NotificationPriority);
    Ref<CanvasGroup> NotificationCanvas;
    int NotificationPriority = 0;
  };

  // Highest first, because OnFrame() moves each notice to the front of its siblings in turn and
  // the last one moved ends up foremost there. Priorities 3, 2, 1 thus become the sibling order 1,
  // 2, 3, and the 3 is drawn last, over the others. Of two equal ones, the earlier in the list
  // lies on top.
  void OnStart() override { std::ranges::stable_sort(m_notifications, std::greater(), &Notice::NotificationPriority); }
  void OnFrame() override {
    for (const Notice& notice : m_notifications) {
      const CanvasGroup* group = notice.NotificationCanvas.Get();
      // A notice in the middle of a fade keeps its place until its alpha is within 0.001 of the
      // enabled value.
      if (group && std::abs(group->alpha - m_enabledValue) <= 0.001f) group->GetObject().SetFirst();
    }
  }

  std::vector<Notice> m_notifications;
  float m_enabledValue = 1;
};

// Its button opens the support link of that name.
class ZarnSocialButton : public Component {
  FIELDS(ZarnSocialButton, Component, m_socialName);

  // The link is looked up once and copied into the handler, so a tap needs no game data. Without
  // data, or with an empty link, the button gets no handler from here.
  void OnStart() override {
    const std::string* link = GameDataIfAny() ? GameDataIfAny()->supportLinks.GetLink(m_socialName) : nullptr;
    if (!link || link->empty()) return Logger::LogError("No support link {} available in game data!", m_socialName);
    OnTap(GetObject().Get<Button>(), *this, [address = *link] { engine::OpenLink(address); });
  }

  std::string m_socialName;
};

// Beside a text with links.
class OpenHyperlinks : public Component, public engine::IPointerClick {
  FIELDS(OpenHyperlinks, Component);

  void OnPointerClick(const engine::PointerEvent& event) override {
    const auto link = Ref(GetObject().Get<Text>())->LinkAt(event.position, event.camera.Get());
    // A tap on the text beside its links does nothing.
    if (!link) return;
    Logger::Log("Link clicked: {}", *link);
    engine::OpenLink(*link);
  }
};

// Lets the screen turn, when the first game data says that it may.
class ZarnScreenRotationSettings : public Component {
  FIELDS(ZarnScreenRotationSettings, Component, m_screenOrientation, m_autoRotateToPotrait,
         m_autoRotateToPotraitUpsideDown, m_autoRotateToLandscapeLeft, m_autoRotateToLandscapeRight,
         m_allowUpsideDownRotationWhenNotchIsPresent);

  using Screen = engine::Screen;

  void OnStart() override { Run(SetupRotationSettings()); }

  // Waits frame by frame until there is game data, then applies the settings once. With the switch
  // off it ends before it touches the screen's own settings.
  Routine SetupRotationSettings() {
    while (!GameDataIfAny()) co_await engine::EndOfFrame{};
    if (!GeneralSwitch("EnableRotationForAndroid")) co_return;
    Screen::SetOrientation(m_screenOrientation);
    // With a notch, its own flag decides alone: upside down can be refused there although
    // m_autoRotateToPotraitUpsideDown is set.
    Screen::Allow(Screen::Orientation::PortraitUpsideDown,
                  UIUtils::HasNotch() ? m_allowUpsideDownRotationWhenNotchIsPresent : m_autoRotateToPotraitUpsideDown);
    Screen::Allow(Screen::Orientation::Portrait, m_autoRotateToPotrait);
    Screen::Allow(Screen::Orientation::LandscapeLeft, m_autoRotateToLandscapeLeft);
    Screen::Allow(Screen::Orientation::LandscapeRight, m_autoRotateToLandscapeRight);
  }

  Screen::Orientation m_screenOrientation = Screen::Orientation::Auto;
  bool m_autoRotateToPotrait = false, m_autoRotateToPotraitUpsideDown = false, m_autoRotateToLandscapeLeft = false,
       m_autoRotateToLandscapeRight = false, m_allowUpsideDownRotationWhenNotchIsPresent = false;
};

}  // namespace Kalvon::ZarnVorda
