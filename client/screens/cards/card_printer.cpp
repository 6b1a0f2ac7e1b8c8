// A developer's tool that writes the face of every card to a file: game --tool CardPrinter. Only its scene names it.

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/render_object.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/selectable_item.h"
#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

// Lays out a cell for each slot of the signed-in user's deck, for the owned cards outside it and,
// if the scene has a container for them, for the cards not in the collection. Snap photographs the
// cells that exist at that moment, so before Initialize has run it writes nothing.
class ZarnCardPrinter : public Component {
  FIELDS(ZarnCardPrinter, Component, m_selectableItemPrefab, m_deckContainer, m_collectionContainer,
         m_cardsToBeFoundContainer, m_result, &ZarnCardPrinter::Snap);

 public:
  void Snap() {
    constexpr int kLayer = 5, kWidth = 435, kHeight = 510;
    RenderObject& camera = RenderObject::MakeSnapshotCamera(kLayer, "Snapshot Camera");
    // The delay keeps the camera alive for the loop below, which takes its pictures within this
    // same call.
    engine::Destroy(camera.GetObject(), 0.01f);
    for (const Ref<SelectableItemBase>& cell : m_deckCards) {
      const ZarnCardTemplate* card = ZarnCardTemplate::Of(cell->CurrentCard());
      if (!card) continue;
      // Scales the cell until its height fills the picture: a cell 255 high gets 510 / 255 = 2.
      // Its width plays no part.
      const RenderObject::Pose pose{.scale = Vec3(kHeight / cell->GetRect()->Height())};
      const engine::Picture face = camera.TakeObjectSnapshot(cell->GetObject(), {0, 0, 0, 0}, pose, kWidth, kHeight);
      // Each card overwrites the text, so the folder of the last picture is what remains.
      SetText(m_result, RenderObject::SavePNG(face, card->FullName() + "_" + card->CardName()).parent_path().string());
    }
  }

 private:
  void OnStart() override { Run(InitializeWhenReady()); }

  Routine InitializeWhenReady() {
    // Initialize reads the user's deck and collection, so it is held back, a frame at a time,
    // until the SDK and the assets are ready.
    while (!SDK::Core::Instance() || !SDK::Core::Instance()->CoreInitFinished() ||
           !UnityCore::Instance()->AssetsLoaded()) {
      co_await engine::NextFrame{};
    }
    Initialize();
  }

  void Initialize() {
    m_cardsPool = SelectableItemBasePool(m_selectableItemPrefab);
    const SDK::User& user = SDK::SignedInUser();
    for (int slot = 0; slot < user.CurrentDeck().CardsCount(); ++slot) GetItem(*m_deckContainer).SetAsDeckCard(slot);
    for (const SDK::CardTemplate* card : user.CardCollection().GetOwnedCardTemplate()) {
      // The loop above has already made a cell for a card in the deck; a second one would show it
      // twice.
      if (user.CurrentDeck().GetCardSlot(card->CardName()) >= 0) continue;
      SelectableItemBase& cell = GetItem(*m_collectionContainer);
      cell.SetAsCollectionCard(card);
      cell.ItemSelectedEvent.Add(*this, [this](SelectableItemBase& item) { CollectionItemSelected(item); });
    }
    if (!m_cardsToBeFoundContainer) return;
    for (const SDK::CardTemplate* card : CardsUtils::GetCardsNotInCollection()) {
      GetItem(*m_cardsToBeFoundContainer).ChangeCard(card);
    }
  }

  // The cells of all three lists pass through here, which is how Snap finds them. The pool must
  // have its prefab first.
  SelectableItemBase& GetItem(Object& parent) { return *m_deckCards.emplace_back(m_cardsPool.GetElement(parent)); }

  void CollectionItemSelected(SelectableItemBase& item) {
    if (m_collectionItem) m_collectionItem->Highlight(false);
    // Selecting the lit cell again clears the choice; selecting another moves the light there.
    m_collectionItem = m_collectionItem == Ref(item) ? nullptr : &item;
    if (m_collectionItem) item.Highlight(true);
  }

  Ref<SelectableItemBase> m_selectableItemPrefab;
  Ref<Object> m_deckContainer, m_collectionContainer, m_cardsToBeFoundContainer;
  Ref<Text> m_result;  // names the folder

  SelectableItemBasePool m_cardsPool;
  std::vector<Ref<SelectableItemBase>> m_deckCards;  // of all three lists
  Ref<SelectableItemBase> m_collectionItem;
};

}  // namespace Kalvon::ZarnVorda
