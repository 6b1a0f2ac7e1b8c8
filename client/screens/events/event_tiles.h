#pragma once
// Small pieces for screens of events that the shipped layouts do not use.

#include "client/app/content/asset_sets.h"

namespace Kalvon::SDK {
struct EventDefinition;
}

namespace Kalvon::ZarnVorda {

// An event with a button that plays its match.
class ZarnEventItem : public Component {
  DECLARE_FIELDS();

 public:
  void SetEventData(const SDK::EventDefinition& event, const std::string& matchTypeId);
  void SetBackground(engine::Asset<Sprite> sprite) { m_background->sprite = std::move(sprite); }
  static void PlayEventMatch(const std::string& matchTypeId);

 private:
  Ref<Button> m_playButton;
  Ref<Image> m_background;
  Ref<Text> m_eventName, m_eventDescription;
  base::Subscription m_playEventAction;
};

// A card with one instruction. Its pictures are its template's.
class ZarnEventsInstruction : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(std::string title, std::string message);

 private:
  Ref<Text> m_title, m_message;
};

// The view template of one event.
class EventAssetsSet : public AssetsSet {
  DECLARE_FIELDS();

 public:
  Loader<engine::Template> LoadPrefab(const base::Lifetime& holder, OnAsset<engine::Template> onComplete);

 private:
  engine::ContentRef<engine::Template> m_prefab;
};

using EventAssetsSetAddressableDictionary = AddressableDictionary<EventAssetsSet>;

}  // namespace Kalvon::ZarnVorda
