#pragma once
// The tags of a card as chips, and the overlay that explains one.

#include "client/engine.h"

namespace Kalvon::SDK {
struct TagDefinition;
}

namespace Kalvon::ZarnVorda {

// The tag must live as long as the chip; those of the game data do.
class TagsItem : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Setup(const SDK::TagDefinition& tag);
  virtual void SetAction(std::function<void()> action);  // one more

 protected:
  Ref<Text> m_id, m_description;
  Ref<Button> m_button;
  Ref<Image> m_icon;
  const SDK::TagDefinition* m_definition = nullptr;
};

class TagsContainer : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Set(const std::vector<const SDK::TagDefinition*>& tags);  // a chip for each visible one
  void Show() { visualRoot->SetActive(true); }
  void Hide() { visualRoot->SetActive(false); }

  Ref<Object> visualRoot, container;
  Ref<TagsItem> tagItemPrefab;

 protected:
  std::vector<Ref<TagsItem>> m_tags;
};

class ZarnTagsContainer : public TagsContainer {
  DECLARE_FIELDS();
};

class ZarnLayoutTagsContainer : public Component {
  DECLARE_FIELDS();

 public:
  int elements = 0;
  Ref<ZarnTagsContainer> container;
};

// Covers its parent until it is pressed or deactivated.
class ZarnTagItemOverlay : public Component, public engine::IPointerDown {
  DECLARE_FIELDS();

 public:
  static constexpr char kTapToGoBackKey[] = "Common/tapToClose", kTagsLocSectionKey[] = "Tags/";

  void Setup(const SDK::TagDefinition& tag);
  void OnPointerDown(const engine::PointerEvent&) override;

 private:
  void OnDisable() override { engine::Destroy(GetObject()); }

  Ref<CanvasGroup> m_contentGroup;
  Ref<Text> m_description, m_tapToGoBack;
  Ref<Image> m_icon;
  float m_fadeInDuration = 1.2f, m_fadeOutDuration = 1.2f;
  bool m_clicked = false;
};

// Of the popup in which the chips lie.
class ITagOverlayHost {
 public:
  virtual ~ITagOverlayHost() = default;
  virtual Rect* CardInfoTabContainer() const = 0;
};

// No button: a tap opens its overlay.
class ZarnTagItem : public TagsItem, public engine::IPointerClick {
  DECLARE_FIELDS();

 public:
  void SetAction(std::function<void()>) override;
  void OnPointerClick(const engine::PointerEvent&) override;

 private:
  Ref<ZarnTagItemOverlay> m_overlayPrefab;
  float m_overlaySpawnLockingTime = 0.5f;
  double m_lockedUntil = 0;
};

}  // namespace Kalvon::ZarnVorda
