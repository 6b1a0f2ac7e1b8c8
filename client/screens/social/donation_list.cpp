/*
 * Lists the clan's requests for cards and lets the player give to them. Opening the list loads the
 * requests and makes one row for each. A tap switches the row's button off and raises its event;
 * the list then sends the gift and puts the answer back into the row, which sets the button anew.
 * Independently, the donations listener pushes fresh lists, which are matched to the rows by
 * donation id or cause a full reload. The same listener drives the notice of new copies.
 */
#include "client/screens/social/donation_list.h"

#include "client/app/content/addressable_loader.h"
#include "client/app/core/app_core.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "sdk/core/core.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/social/user_donations_listener.h"
#include "sdk/user/public_user.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

std::string AliasOfRequester(const std::string& playerId) {
  const SDK::ClanMember* member = SDK::SignedIn::OwnClan()->GetMember(playerId);
  // The alias is in the member's profile, which may not be loaded even if the member is known;
  // both cases fall through to the substitute name.
  if (member && member->ProfileIsLoad()) return member->member->Alias();
  Logger::LogError("Couldn't find member in clan with playfabId{}", playerId);
  return "Anonymouse";
}

std::string NameOfRequestedCard(const std::string& cardName) {
  const SDK::CardTemplate* card = SDK::RunningCore().CardDef()->GetCardTemplate(cardName);
  // A card without a template is shown under its raw name.
  return card ? UnityCore::GetCardLabelLocalized(*card) : cardName;
}

}  // namespace

Task<SDK::DonationRequestResponse> DonateOrTellWhyNot(std::string donationId, int amount) {
  // Starts as a refusal without a request, so an exception takes the same path below as a refusal
  // that was answered.
  SDK::DonationRequestResponse answer(false, "");
  try {
    answer = co_await SDK::SignedIn::OwnClan()->DonateCard(donationId, amount);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Couldn't donate a card");
  }
  if (!answer.donationRequest) {
    // The name of the error code is part of the term, so a new code needs a translation under its
    // own name.
    const std::string term = fmt::format("tf_donation_request_failed_{}", base::NameOf(answer.errorCode));
    TellPlayer(ZarnLoc::GetTranslationOrDefault(term));
  }
  co_return answer;
}

void ShowDonationProgress(BarUI& bar, int donated, int requested) {
  bar.SetMaxValue(requested);
  bar.SetValue(donated);
  bar.SetMaxLabelText(std::to_string(requested));
  bar.SetMainLabelText(std::to_string(donated));
}

void ShowCardPicture(const Ref<Image>& image, const std::string& cardName) {
  ZarnAddressableLoader* loader = ZarnAddressableLoader::Instance();
  // The lambda holds its own copy of the Ref, because the picture may come after the caller's
  // reference has ended.
  if (image && loader) loader->GetCardSprite(*image, cardName, [image](auto picture) { image->sprite = picture; });
}

// ---- One request

DEFINE_FIELDS(ClanDonationsUIItem, Component, m_aliasValue, m_cardNameValue, m_cardOwnedCountValue, m_collectedCardsBar,
              m_donateButton);

void ClanDonationsUIItem::OnWake() {
  OnTap(m_donateButton, *this, [this] {
    // Switched off before the event goes out, so a quick second tap can't send a second gift.
    m_donateButton->interactable = false;
    DonationRequestedEvent.Raise(*this);
  });
}

void ClanDonationsUIItem::SetRequest(SDK::DonationRequest request) {
  const SDK::CardStatus* owned = SDK::SignedInUser().CardCollection().GetCardStatus(request.cardName);
  const int copies = owned ? owned->repetitions : 0;
  // Three conditions must hold. With 2 copies and a clanmate's request at 4 of 10 the button is
  // on; with no copies, a complete request or one of the player's own it is off.
  m_donateButton->interactable = copies != 0 && !request.IsComplete() && !request.WasMadeByOwnUser();
  m_cardOwnedCountValue->text = std::to_string(copies);
  // The request is moved away here, so whatever is read from the parameter has to be read above.
  // SetRequestData then works on the stored one and must not run before it is set.
  m_donationRequest = std::move(request);
  SetRequestData();
}

void ClanDonationsUIItem::SetRequestData() {
  SocialTools::ShowWritten(m_aliasValue, AliasOfRequester(m_donationRequest->userId));
  m_cardNameValue->text = m_donationRequest->cardName;
  ShowDonationProgress(*m_collectedCardsBar, m_donationRequest->donatedAmount, m_donationRequest->requestedAmount);
}

void ClanDonationsUIItem::SetAsCompleted() {
  m_donateButton->interactable = false;
  // Fills the bar without touching the stored request: one last known at 9 of 10 is shown as 10 of
  // 10.
  ShowDonationProgress(*m_collectedCardsBar, m_donationRequest->requestedAmount, m_donationRequest->requestedAmount);
}

DEFINE_FIELDS(ZarnClanDonationsUIItem, ClanDonationsUIItem, m_cardImage);

void ZarnClanDonationsUIItem::SetRequestData() {
  ClanDonationsUIItem::SetRequestData();
  // Replaces the raw card name that the base class has just written.
  m_cardNameValue->text = NameOfRequestedCard(DonationRequest().cardName);
  Logger::LogWarning("GETTING ASSET FROM COLLECTION USING CARDNAME NOT VISUAL ID");
  ShowCardPicture(m_cardImage, DonationRequest().cardName);
}

DEFINE_FIELDS(ClanDonationsUIItemVisualFX, Component, m_animator, m_animatorFlag);

void ClanDonationsUIItemVisualFX::OnWake() {
  auto* item = GetObject().Get<ClanDonationsUIItem>();
  if (item) item->DonationRequestedEvent.Add(*this, [this](ClanDonationsUIItem&) { Animate(); });
}

// ---- The list

DEFINE_FIELDS(BaseClanDonationsUI, MonoSingleton, m_visualRoot, m_closeUIButtons, m_itemTemplate, m_itemContainer);

void BaseClanDonationsUI::OnSingletonAwake() {
  for (const Ref<Button>& button : m_closeUIButtons) OnTap(button, *this, [this] { Close(); });
  SDK::RunningCore().UserDonationsListener()->UpdatedDonationsListEvent.Add(
      *this, [this](const std::vector<SDK::DonationRequest>& requests) { UpdateItems(requests); });
}

void BaseClanDonationsUI::Show(bool show) {
  m_visualRoot->SetActive(show);
  // The template is spared, as the new rows are copied from it. Clearing comes first on every
  // call, so Show(true) on an open list rebuilds it.
  engine::DestroyChildren(*m_itemContainer, &m_itemTemplate->GetObject());
  engine::ShowListFilled(*m_itemContainer, false);
  if (show) base::Detach(InitializeAsync());
}

Task<> BaseClanDonationsUI::InitializeAsync() {
  PleaseWaitPopup::Scope waiting;
  const std::shared_ptr<SDK::Clan> clan = SDK::SignedIn::OwnClan();
  const std::vector<SDK::DonationRequest> requests = co_await clan->GetListOfRequestedDonationsAsync();
  auto isOfKnownMember = [&](const SDK::DonationRequest& request) { return clan->ExistsMember(request.userId); };
  // The names in the rows come from the member list, so one unknown requester is enough to have it
  // loaded before any row is filled.
  if (!std::ranges::all_of(requests, isOfKnownMember)) co_await SocialTools::LoadMembers(clan);
  // The player may have closed the list during the awaits above.
  if (!Shown()) co_return;
  engine::FillList(*m_itemContainer, *m_itemTemplate, requests, [this](auto& item, const auto& request) {
    item.SetRequest(request);
    item.DonationRequestedEvent.Add(*this, [this](ClanDonationsUIItem& tapped) { base::Detach(DonateToClan(tapped)); });
  });
}

void BaseClanDonationsUI::UpdateItems(const std::vector<SDK::DonationRequest>& requests) {
  const std::vector<ClanDonationsUIItem*> items = m_itemContainer->GetAllBelow<ClanDonationsUIItem>();
  auto hasRow = [&](const SDK::DonationRequest& request) {
    return std::ranges::any_of(items,
                               [&](auto* item) { return item->DonationRequest().donationId == request.donationId; });
  };
  // A request without a row means the list has grown, and it is loaded anew. An empty list passes
  // this test and goes on to the rows.
  if (Shown() && !std::ranges::all_of(requests, hasRow)) return base::Detach(InitializeAsync());
  for (ClanDonationsUIItem* item : items) {
    auto request = std::ranges::find(requests, item->DonationRequest().donationId, &SDK::DonationRequest::donationId);
    if (request != requests.end()) {
      // If a gift has brought the row to 5 and the pushed list still says 4, the row stays at 5.
      const bool isOlder = request->donatedAmount < item->DonationRequest().donatedAmount;
      if (!isOlder) item->SetRequest(*request);  // else it does not know of his own gift
    } else if (item->DonationRequest().HasRunOut()) {
      // Rebuilding destroys the rows that items points to, so the loop must not continue after it.
      return Show(true);
    } else {
      // The request has vanished before its time was up, which is taken to mean that it was
      // fulfilled.
      item->SetAsCompleted();
    }
  }
}

Task<> BaseClanDonationsUI::DonateToClan(Ref<ClanDonationsUIItem> item) {
  PleaseWaitPopup::Scope waiting;
  const SDK::DonationRequestResponse answer = co_await DonateOrTellWhyNot(item->DonationRequest().donationId, 1);
  // The row can be destroyed while the gift is on its way, so the Ref is tested again. A refusal
  // carries no request, and the player has already been told.
  if (item && answer.donationRequest) item->SetRequest(*answer.donationRequest);
}

// ---- The notice

DEFINE_FIELDS(DonationsNotifier, Component, m_animator, m_animatorFlag, m_notificationLabel, m_labelFormat);

void DonationsNotifier::OnWake() {
  SDK::RunningCore().UserDonationsListener()->NewDonationEvent.Add(
      *this, [this](const SDK::DonationRequest& request) { ShowNotification(request); });
}

void DonationsNotifier::ShowNotification(const SDK::DonationRequest& request) {
  m_animator->SetTrigger(m_animatorFlag);
  SetText(m_notificationLabel, ZarnLoc::Format(m_labelFormat, {NameOfRequestedCard(request.cardName)}));
}

DEFINE_FIELDS(ClanDonationsUI, BaseClanDonationsUI);

}  // namespace Kalvon::ZarnVorda
