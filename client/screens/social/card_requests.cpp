/*
 * Lets the player pick one of his own cards to ask his clan for. Showing the window updates its
 * controls and then makes one item for each card that FilterItem lets through; a tap on an item
 * sends the request and closes the window. The paged window reuses this path: turning a page
 * updates the controls and fills the list again.
 */
#include "client/screens/social/card_requests.h"

#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/social/clan.h"
#include "sdk/social/donation_records.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardDonationUIItem, Component, m_cardUIItem);

void CardDonationUIItem::Setup(const std::string& cardId, std::function<void(const std::string&)> onDonateCb) {
  m_cardUIItem->ChangeCard(SDK::SignedInUser().CardCollection().GetCurrentlyOwnedCardTemplate(cardId));
  // The id and the callback are copied into the handler, since both parameters may be gone by the
  // time of a tap. An empty callback is allowed and makes the tap do nothing.
  m_cardUIItem->ItemSelectedEvent.Add(*this, [cardId, onDonateCb](SelectableItemBase&) {
    if (onDonateCb) onDonateCb(cardId);
  });
}

DEFINE_FIELDS(ClanDonationRequestBaseUI, MonoSingleton, m_visualRoot, listContainer, m_itemTemplate, m_isPopup);

void ClanDonationRequestBaseUI::Show() {
  if (IsBeingShown()) return;
  if (PopupContainerBaseUI* container = PopupContainerBaseUI::Instance()) container->Show(*this);
  // Works with or without a container: if the container has already shown the content, the check
  // in OnShowContent turns this call into nothing.
  OnShowContent();
}

void ClanDonationRequestBaseUI::Hide() {
  OnHideContent();
  SocialTools::CloseContainer(*this);
}

void ClanDonationRequestBaseUI::OnShowContent() {
  if (IsBeingShown()) return;
  m_visualRoot->Show();
  // Comes before the cards, because the paged window sets its page count here.
  UpdateMainUI();
  InstantiateCardsToDonate();
}

void ClanDonationRequestBaseUI::OnHideContent() {
  m_visualRoot->Hide();
  // The template sits in the list itself and is spared, as the next showing copies it.
  engine::DestroyChildren(*listContainer, &m_itemTemplate->GetObject());
}

void ClanDonationRequestBaseUI::InstantiateCardsToDonate() {
  std::vector<std::string> offered;
  for (int index = 0; const std::string& cardId : SDK::SignedInUser().CardCollection().OwnedCardsList()) {
    // The index counts refused cards too, so it is the place in the whole collection and not among
    // those offered.
    if (FilterItem(cardId, index++)) offered.push_back(cardId);
  }
  engine::FillList(*listContainer, *m_itemTemplate, offered, [this](CardDonationUIItem& item, const auto& cardId) {
    item.Setup(cardId, [this](const std::string& chosen) { base::Detach(HandleOnDonateCb(chosen)); });
  });
}

// Whatever the answer: a request that was accepted the player sees in the chat.
Task<> ClanDonationRequestBaseUI::HandleOnDonateCb(std::string cardId) {
  PleaseWaitPopup::Scope waiting;
  co_await SDK::SignedIn::OwnClan()->RequestCard(cardId);
  Hide();
}

DEFINE_FIELDS(ZarnClanDonationRequestUI, ClanDonationRequestBaseUI, m_pageDownBtn, m_pageUpBtn, m_pagesLabel);

void ZarnClanDonationRequestUI::OnSingletonAwake() {
  OnTap(m_pageDownBtn, *this, [this] { PageDownBtnListener(); });
  OnTap(m_pageUpBtn, *this, [this] { PageUpBtnListener(); });
}

void ZarnClanDonationRequestUI::UpdateMainUI() {
  // Counted again at each showing and each page turn, so the pages follow a collection that has
  // grown.
  m_pages.SetCount(SDK::SignedInUser().CardCollection().OwnedCardsList().size());
  m_pages.ShowIn(m_pagesLabel, m_pageDownBtn, m_pageUpBtn);
}

void ZarnClanDonationRequestUI::TurnPage(int by) {
  // The page changes first, since the label, the buttons and then the cards are all made for the
  // new one.
  m_pages.Turn(by);
  UpdateMainUI();
  InstantiateCardsToDonate();
}

std::string ZarnClanDonationRequestUI::GetTitle() { return ZarnLoc::GetTranslationOrDefault("Social/request_title"); }

DEFINE_FIELDS(ClanDonationRequestUI, ClanDonationRequestBaseUI);

}  // namespace Kalvon::ZarnVorda
