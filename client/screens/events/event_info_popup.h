#pragma once
// What an event is about, in rows from the game data's table "eventsInfo".

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
struct EventDefinition;
}

namespace Kalvon::ZarnVorda {

class ZarnDeepLinkButton;

struct EventInfoDefinition {
  explicit EventInfoDefinition(const base::Value& row);  // a missing key leaves its text empty

  std::string id, eventId, titleLocKey, descriptionLocKey, iconId, itemType;
};

namespace EventInfoUtil {
std::vector<EventInfoDefinition> TryGetInfoData(std::string_view eventId);  // in the table's order; there may be none
}

class ZarnEventInfoIcon : public Component {
  DECLARE_FIELDS();

 public:
  void SetIconId(const EventInfoDefinition& row);
  void SetIconId(const std::string& id);

 private:
  Ref<Image> m_image;
};

// Rows alternate in shade.
class ZarnEventInfoView : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(const EventInfoDefinition& row);

 private:
  static constexpr float kMinOpacity = 0.1f, kMaxOpacity = 0.2f;

  Ref<CanvasGroup> m_cg;
  Ref<ZarnEventInfoIcon> m_eventIcon;
  Ref<Text> m_titleLabel, m_descriptionLabel;
};

class ZarnEventsPopup : public MonoSingleton<ZarnEventsPopup> {
  DECLARE_FIELDS();

 public:
  void ShowInstructions(const SDK::EventDefinition& event);  // fills it, and does not show it
  void Show() { m_root->SetActive(true); }
  void DelayedShow(float delay);
  void Hide();

  std::function<void()> OnHide;

 private:
  void OnSingletonAwake() override;

  Ref<Object> m_root, m_eventInfoHolder;
  Ref<Button> m_closeButton;
  Ref<Text> m_popupTitle, m_description;  // the second may be absent
  Ref<ZarnEventInfoView> m_eventInfoViewPrefab;
  Ref<ZarnDeepLinkButton> m_deepLinkButton;
};

}  // namespace Kalvon::ZarnVorda
