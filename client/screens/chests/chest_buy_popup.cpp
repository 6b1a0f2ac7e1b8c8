/*
 * Fills one popup from two sources: a store item with a buy action, or an event step with a claim
 * action. Both go through Open, which closes the popup first, so the picture, contents and info
 * action of the former chest are gone before new ones are set. The picture is loaded separately
 * and faded in when it comes. A claim saves the currencies and cards first, and then either shows
 * the rewards or resets what was saved.
 */
#include "client/screens/chests/chest_buy_popup.h"

#include "client/screens/chests/chest_answers.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/screens/events/event_reward.h"
#include "client/screens/events/events_utils.h"
#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/buy_buttons.h"
#include "client/screens/store/chest_contents_panel.h"
#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/store/core_store_item.h"

namespace Kalvon::ZarnVorda {
namespace {

void FadeInChestPicture(Image* picture) {
  constexpr float kSeconds = 0.33f;
  if (!picture) return;
  // Starts from transparent, whatever alpha the last fade left behind.
  picture->colour.a = 0;
  FadeTo(*picture, 1, kSeconds);
}

// The events tab claims by itself; a step still waits here when that has failed, or has not had its turn yet.
void ClaimStepChest(const base::Lifetime& owner, const std::string& eventId, int stepIndex, const std::string& chestId,
                    const std::function<void()>& onSuccess) {
  const auto progress = ZarnEventsUtils::GetStepProgress(eventId, stepIndex);
  const Ref<ZarnChestRewardsUI> screen = ZarnChestRewardsUI::Instance();
  // Nothing is claimed when the screen is absent, the step has no progress, or it was claimed
  // since the popup opened, as the progress is read again on the tap.
  if (!screen || !progress || progress->claimed) return;
  screen->SaveCurrenciesAndCardsBeforeShow();  // the claim brings the new profile
  // The waiting scope is held by the callback, so the wait lasts beyond this function until the
  // callback ends it.
  ZarnEventsUtils::ClaimStepReward(
      owner, eventId, stepIndex, [waiting = std::make_shared<PleaseWaitPopup::Scope>()] { waiting->End(); },
      [=](const SDK::ItemCollection& rewards) {
        RunIfSet(onSuccess);
        screen->ShowReward(rewards, chestId);
      },
      [screen] {
        screen->ResetSavedCurrenciesAndCards();
        TellChestNotOpened();
      });
}

}  // namespace

DEFINE_FIELDS(ZarnChestBuyPopup, MonoSingleton, m_root, m_title, m_chestIcon, m_chestIconRoot, m_chestShine,
              m_buyButton, m_claimedMessageHolder, m_claimedMessage, m_fade, m_closeButton, m_infoButton,
              m_popupContent);

void ZarnChestBuyPopup::OnSingletonAwake() {
  OnTap(m_closeButton, *this, [this] { Close(); });
  m_fade->OnPointerUpAction.Add(*this, [this] { Close(); });
  m_buyButton->OnClick = [this] { Close(); };
  Close();
}

std::string ZarnChestBuyPopup::GetTitle(const SDK::CoreStoreItem& coreStoreItem) {
  // An item without a localisation key gets one built from its id: id 7 reads
  // storeItem_chest_7_name.
  if (!AssetsUtils::GetLocKey(coreStoreItem).empty()) return ZarnLoc::GetStoreItemName(coreStoreItem);
  return ZarnLoc::GetStoreLoc("storeItem_chest_" + coreStoreItem.ItemId() + "_name");
}

void ZarnChestBuyPopup::Open(std::string_view title, bool hasPicture) {
  Close();
  m_fade->Show();
  m_root->SetActive(true);
  m_title->text = title;
  m_chestShine->SetActive(hasPicture);
  // Only the store path turns it on again, once its sprite is loaded; an event's picture goes
  // under m_chestIconRoot instead.
  m_chestIcon->SetActive(false);
  m_claimedMessageHolder->SetActive(false);
}

void ZarnChestBuyPopup::Show(const SDK::CoreStoreItem& coreStoreItem, std::function<void()> buy) {
  const std::string picture = AssetsUtils::GetPopupSpriteAddress(coreStoreItem);
  Open(GetTitle(coreStoreItem), !picture.empty());
  EnableCloseButton(true);

  m_buyButton->SetActive(true);
  // An unaffordable chest still shows its button, but it cannot be pressed.
  m_buyButton->SetInteractable(StoreUtilities::GetPrice(coreStoreItem).IsAffordable());
  m_buyButton->UpdateContent(coreStoreItem, std::move(buy));

  m_chestSprite.Load(picture, [this](engine::Asset<Sprite> sprite) {
    if (!sprite) return;
    m_chestIcon->sprite = sprite;
    m_chestIcon->SetActive(true);
    FadeInChestPicture(m_chestIcon.Get());
  });
  if (auto content = BundleUtils::Instance().GetBundleContent(coreStoreItem)) {
    m_popupContent->ProcessBundleContent(*content, "", true);
  }
}

void ZarnChestBuyPopup::SetInfoButton(std::function<void()> onClick) {
  if (!m_infoButton) return;
  m_infoAction = m_infoButton->clicked.Add([onClick = std::move(onClick)] { RunIfSet(onClick); });
  m_infoButton->GetObject().Parent()->SetActive(true);
}

void ZarnChestBuyPopup::Show(const SDK::BundleContents& contentBundle, const EventReward& eventReward,
                             const SDK::EventDefinition& eventDefinition, const SDK::EventStepDefinition& eventStep,
                             std::function<void()> onSuccess) {
  const std::string& chestId = eventReward.AssetID();
  Open(ZarnLoc::GetTranslationOrDefault(eventReward.Name()), !chestId.empty());

  const auto progress = ZarnEventsUtils::GetStepProgress(eventDefinition.id, eventStep.index);
  const bool claimed = progress && progress->claimed;
  // Three cases: a claimed step shows the message, a completed and unclaimed one shows the button
  // without the close button, and a step not completed or without progress shows the contents with
  // the close button.
  const bool claimable = progress && progress->completed && !claimed;
  m_claimedMessageHolder->SetActive(claimed);
  m_claimedMessage->SetTerm("Events/alreadyClaimedEventRewards");
  EnableCloseButton(!claimable);

  m_buyButton->SetActive(claimable);
  m_buyButton->SetInteractable(claimable);
  m_buyButton->SetText(ZarnLoc::GetTranslationOrDefault("Common/ok"));
  // The id, index, chest id and action are copied, since the references last only for this call
  // and the tap comes later.
  m_buyButton->SetupButtonListeners([=, this, eventId = eventDefinition.id, stepIndex = eventStep.index] {
    ClaimStepChest(*this, eventId, stepIndex, chestId, onSuccess);
  });

  if (!chestId.empty()) {
    m_picture.Show(chestId, {m_chestIconRoot}, [](Object& picture) { FadeInChestPicture(picture.GetBelow<Image>()); });
  }
  if (auto content = BundleUtils::Instance().GetBundleContent("", contentBundle)) {
    m_popupContent->ProcessBundleContent(*content, "", true);
  }
}

// Also runs at wake and before each opening, so every step here must bear being repeated on a
// popup that is already closed.
void ZarnChestBuyPopup::Close() {
  m_popupContent->DestroyCurrentChestContent();
  m_root->SetActive(false);
  m_fade->Hide();
  m_chestSprite.Unload();
  m_picture.Clear();
  m_infoAction.End();
  if (m_infoButton) m_infoButton->GetObject().Parent()->SetActive(false);
}

}  // namespace Kalvon::ZarnVorda
