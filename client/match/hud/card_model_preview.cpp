// Shows the plain models of a dragged card where it would land, and leaves them there until the drop is answered.

#include "client/app/core/app_core.h"
#include "client/match/hud/card_hand.h"
#include "sdk/gamedata/card_definitions.h"

namespace Kalvon::ZarnVorda {

// Keeps the models under the finger in m_preview and moves them to m_queuedPreviews when the card
// is played, so that EventHidePreview cannot remove them before the answer.
class CardPreviewHandler : public Component {
  FIELDS(CardPreviewHandler, Component, m_cardSelector);

  using Card = const SDK::CardTemplate*;

  void OnStart() override {
    m_cardSelector->EventShowPreview.Add(*this, [this](Card card, Vec3 point) {
      // Models are created for the first point only and then just moved, so EventHidePreview has
      // to come between two different cards.
      if (!m_preview && card) m_preview = CreateEntities(*card);
      if (m_preview) m_preview->SetPosition(point);
    });
    m_cardSelector->EventHidePreview.Add(*this, [this] { Remove(m_preview); });
    m_cardSelector->EventCardPlayed.Add(*this, [this](Vec3, Card card, int) {
      if (!card) return;
      Ref<Object>& queued = m_queuedPreviews[card->CardName()];
      // Plays of equally named cards share one entry: the newer preview replaces the older, and
      // the swap leaves m_preview null for the next drag.
      Remove(queued);
      std::swap(queued, m_preview);
    });
    m_cardSelector->EventPlayCardResolved.Add(*this, [this](int, PlayCardType type, Card card) {
      if (card && type != PlayCardType::Queue) Remove(m_queuedPreviews[card->CardName()]);
    });
  }

  static Object& CreateEntities(const SDK::CardTemplate& card) {
    Object& root = engine::CreateObject("Preview");
    for (const SDK::CardUnitsData* entry : card.Data().units) {
      const auto assets = UnityCore::Instance()->UnitAssetsCollection()->GetAsset(entry->unit->visualAssetId);
      if (!assets || !assets->entityPreviewPrefab) continue;
      // The offset lies in the ground plane, so its Y becomes z: (1, 2) is placed at (1, 0, 2).
      engine::Copy(*assets->entityPreviewPrefab->root, root)
          .SetLocalPosition(Vec3(entry->deploymentPositionOffsetX, 0, entry->deploymentPositionOffsetY));
    }
    return root;
  }

  static void Remove(Ref<Object>& models) {
    if (models) engine::Destroy(*std::exchange(models, nullptr));
  }

  Ref<CardSelectorUI> m_cardSelector;
  Ref<Object> m_preview;
  std::map<std::string, Ref<Object>> m_queuedPreviews;  // by the card's name
};

}  // namespace Kalvon::ZarnVorda
