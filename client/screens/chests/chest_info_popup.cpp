/*
 * Fills and runs the popup for one chest, either one held by a slot or a stat chest. Both forms of
 * Show meet in ShowChest, which calls the virtual icon and content hooks; a slot's chest also gets
 * the view for its unlock stage, and OnFrame keeps that view current. The two request buttons go
 * through ChestUI's container, so the popup changes no chest itself. ZarnChestInfoPopup wraps Show
 * and Close with the fade, the tutorial state and a picture that is loaded separately.
 */
#include "client/screens/chests/chest_info_popup.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/chests/chest_container.h"
#include "client/screens/chests/chest_requests.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/chest_contents_panel.h"
#include "client/screens/store/content_rows.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/text/zarn_loc.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/user/chest.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ChestInfoPopup, MonoSingleton, m_root, m_items, m_itemGroupPrefab, m_chestIcon, m_stadiumLabel,
              m_remainingTimeLabel, m_unlockTimeLabel, m_speedUpBtn, m_closeBtn, m_unlockBtn, m_speedUp,
              m_unlockContainer, m_unlockingContainer, m_anotherUnlockingContainer, m_speedUpContainer,
              m_highlightContainer);

void ChestInfoPopup::OnSingletonAwake() {
  OnTap(m_speedUpBtn, *this, [this] { SpeedUpBtnListener(); });
  OnTap(m_unlockBtn, *this, [this] { UnlockBtnListener(); });
  // Close is virtual, so this tap also runs the cleanup of a derived popup.
  OnTap(m_closeBtn, *this, [this] { Close(); });
}

void ChestInfoPopup::Show(ChestUIItem& item, bool anotherChestUnlockInProgress) {
  m_chestItem = item;
  m_showsSlotChest = true;
  SDK::IUnlockable& chest = *item.Unlockable();
  ShowChest(chest.Type(), chest.Stadium(), chest.GetChestContent());
  SetShown(m_highlightContainer, true);
  m_unlockTimeLabel->text = TimeText(chest.UnlockDurationAsString());
  m_remainingTimeLabel->text = TimeText(chest.RemainingTimeAsString());

  // Another chest's unlocking takes precedence over this chest's own stage when the view is
  // picked.
  SetView(anotherChestUnlockInProgress ? m_anotherUnlockingContainer
          : chest.Unlocking()          ? m_unlockingContainer
                                       : m_unlockContainer);
  // Has to follow SetView, which has just hidden m_speedUpContainer along with the other views.
  if (anotherChestUnlockInProgress || chest.Unlocking()) SetSpeedUpUnlockProcess(anotherChestUnlockInProgress);
}

void ChestInfoPopup::Show(const SDK::StatChest& statChest) {
  m_chestItem = nullptr;
  // Without this, OnFrame would take the empty m_chestItem for a vanished chest and close the
  // popup.
  m_showsSlotChest = false;
  ShowChest(statChest.ItemId(), statChest.CustomData().stadium, statChest.GetChestContent());
  SetShown(m_highlightContainer, false);
  SetView(nullptr);
}

void ChestInfoPopup::Close() {
  m_chestItem = nullptr;
  m_root->SetActive(false);
}

void ChestInfoPopup::ShowChest(const std::string& typeChest, int indexStadium,
                               const std::optional<SDK::BundleContents>& lines) {
  m_root->SetActive(true);
  m_stadiumLabel->text = ZarnLoc::GetStadiumName(indexStadium);
  SetChestIcon(typeChest);
  if (lines && !lines->empty()) SetContent(typeChest, *lines);
}

void ChestInfoPopup::SetChestIcon(const std::string& typeChest) {
  m_chestIcon->sprite = CardsUtils::GetChestSprite(typeChest);
}

void ChestInfoPopup::SetContent(const std::string&, const SDK::BundleContents& lines) {
  DestroyChildren(*m_items);
  ItemGroup* group = nullptr;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    // Only neighbours are compared, so the order of the lines decides the groups: types A, A, B, A
    // give three groups with two, one and one lines. The test for i == 0 makes sure that group is
    // set before its first use.
    if (i == 0 || lines[i].itemType != lines[i - 1].itemType) group = &Copy(*m_itemGroupPrefab, m_items);
    group->Initialized(lines[i]);
  }
}

// Shows one of the four containers and hides the rest; null hides them all.
void ChestInfoPopup::SetView(const Ref<Object>& shown) {
  for (const auto& view : {m_unlockContainer, m_unlockingContainer, m_anotherUnlockingContainer, m_speedUpContainer}) {
    view->SetActive(view == shown);
  }
}

// Needs m_chestItem. While another chest is unlocking the price is the full amount of the instant
// cost, otherwise what remains for this chest.
void ChestInfoPopup::SetSpeedUpUnlockProcess(bool anotherChestUnlockInProgress) {
  const SDK::IUnlockable& chest = *m_chestItem->Unlockable();
  m_speedUpContainer->SetActive(chest.CanSpeedUpUnlockProcess());
  // The cost is dereferenced below, so a chest that can't be sped up must leave here.
  if (!chest.CanSpeedUpUnlockProcess()) return;
  const SDK::InstantUnlockCost& cost = *chest.InstantUnlockCost();
  m_speedUp->SetValue(cost.currency,
                      anotherChestUnlockInProgress ? static_cast<int>(cost.amount) : chest.RemainingUnlockCost());
}

// The chest may also turn out to be unlocking, or to be gone, while the popup is open.
void ChestInfoPopup::OnFrame() {
  if (!IsActive() || !m_showsSlotChest) return;
  // The popup is still open and was showing a slot's chest, so an empty reference means that the
  // item has gone.
  if (!m_chestItem) return Close();
  const SDK::IUnlockable& chest = *m_chestItem->Unlockable();
  if (!chest.Unlocking()) return;
  if (chest.RemainingTime() <= 0) return Close();
  // Reached when the unlocking began after Show. SetView also hides the price, which
  // SetSpeedUpUnlockProcess brings back below.
  if (!m_unlockingContainer->ActiveSelf()) SetView(m_unlockingContainer);
  m_remainingTimeLabel->text = TimeText(chest.RemainingTimeAsString());
  SetSpeedUpUnlockProcess(false);
}

void ChestInfoPopup::UnlockBtnListener() {
  // Close empties m_chestItem, so the item is kept here for the request.
  const Ref<ChestUIItem> item = m_chestItem;
  Close();  // first: the answer may open it again
  if (item) Ref(ChestUI::Instance())->BaseUI().UnlockChest(*item);
}

// Leaves the popup open. For a stat chest there is no item and the tap does nothing.
void ChestInfoPopup::SpeedUpBtnListener() {
  if (m_chestItem) Ref(ChestUI::Instance())->BaseUI().UnlockChestWithCurrencies(*m_chestItem);
}

// ---- The game's

DEFINE_FIELDS(ZarnChestInfoPopup, ChestInfoPopup, m_fade, m_title, m_popupContent, m_chestIconRoot,
              m_showSpecificCardDrops, m_hideCloseButtonOnTutorial);

void ZarnChestInfoPopup::OnSingletonAwake() {
  ChestInfoPopup::OnSingletonAwake();
  m_fade->OnPointerUpAction.Add(*this, [this] { Close(); });
}

void ZarnChestInfoPopup::Show(ChestUIItem& item, bool anotherChestUnlockInProgress) {
  m_fade->Show();
  ChestInfoPopup::Show(item, anotherChestUnlockInProgress);
  const bool isGuided = m_hideCloseButtonOnTutorial && IsTutorialRunning();
  // Hidden only if the option is set, a tutorial is running and no other chest is unlocking.
  m_closeBtn->SetActive(!isGuided || anotherChestUnlockInProgress);
  if (auto* guide = FindTutorialHandler<IOpenChest>()) guide->SetCurrentState(ChestStates::ChestPopUpOpen);
}

void ZarnChestInfoPopup::Show(const SDK::StatChest& statChest) {
  m_fade->Show();
  ChestInfoPopup::Show(statChest);
  // An earlier guided Show may have left the button hidden.
  m_closeBtn->SetActive(true);
}

void ZarnChestInfoPopup::Close() {
  // A repeated Close must not set the tutorial back to Locked a second time.
  if (!IsActive()) return;
  // Also drops a picture still being loaded, which would otherwise be placed in the closed popup.
  m_picture.Clear();
  m_popupContent->DestroyCurrentChestContent();
  if (auto* guide = FindTutorialHandler<IOpenChest>()) guide->SetCurrentState(ChestStates::Locked);
  ChestInfoPopup::Close();
  m_fade->Hide();
}

void ZarnChestInfoPopup::SetChestIcon(const std::string& typeChest) {
  m_title->text = ZarnLoc::GetChestDisplayName(typeChest);
  m_picture.Show(typeChest, {m_chestIconRoot});
}

void ZarnChestInfoPopup::SetContent(const std::string& typeChest, const SDK::BundleContents& lines) {
  const BundleContentPtr content = BundleUtils::Instance().GetBundleContent(typeChest, lines);
  // Without bundle content the panel is left as it is.
  if (content) m_popupContent->ProcessBundleContent(*content, typeChest, m_showSpecificCardDrops);
}

std::string ZarnChestInfoPopup::TimeText(const std::string& time) const {
  return ZarnLoc::GetChestRemainingTimeMsg(time);
}

}  // namespace Kalvon::ZarnVorda
