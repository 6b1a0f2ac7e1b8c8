/*
 * Shows a clan member's card request inside the chat and sends the reader's gift for it. The
 * handlers bring the request in first, then SetContent subscribes to the clan's and the user's
 * events and draws it. From then on single updates, polled lists and the answer to a gift lead
 * back to UpdateUI, which redraws everything from one request and keeps it as the latest known
 * state. A request that is finished stays as a full bar with a dead button, and one that has run
 * out removes its view.
 */
#include "client/screens/social/chat_donation.h"

#include "client/app/core/app_core.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "sdk/core/core.h"
#include "sdk/social/clan.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ClanChatDonationMessageUIElement, ClanChatMessageUIElement, m_elementName, m_elementIcon,
              m_ownedCountText, m_toNextLevelCards, m_donatedAmount, m_amountBar, m_actionButton, vfx, toDonateAmount);

// Has to run before Setup: SetContent treats a view without a stored request as an unknown
// donation.
void ClanChatDonationMessageUIElement::SetDonationHandlers(const SDK::DonationRequest& request,
                                                           DonateAction onDonateAction) {
  m_donationInfo = request;
  m_onDonateAction = std::move(onDonateAction);
}

void ClanChatDonationMessageUIElement::SetContent(const std::string& message) {
  // The message is parsed merely as a check. What is shown comes from the stored request, not from
  // the text.
  if (!m_donationInfo || !SDK::ChatCustomMessageTypes::Donation::Read(message)) {
    SetText(txtMessage, "Unknown donation type");
    m_actionButton->interactable = false;
    return;
  }
  m_actionButton->Runs(*this, [this] { return DonateToClan(); });
  // The event covers the clan's requests in general, so the id picks out the one that belongs to
  // this view.
  clan->OnDonationRequestUpdated.Add(*this, [this](const std::string& requestId, const SDK::DonationRequest& request) {
    if (requestId == m_donationInfo->donationId) UpdateUI(request);
  });
  SDK::SignedInUser().UserDataReceivedEvent.Add(*this, [this] {  // with his copies after a gift
    // UpdateUI clears the completed state and sets the button from the stored request, which may
    // date from before completion. The flag is therefore saved and the completed look put back
    // afterwards.
    const bool wasCompleted = m_isCompleted;
    UpdateUI(*m_donationInfo);
    if (wasCompleted) SetAsCompleted();
  });
  UpdateUI(*m_donationInfo);
}

void ClanChatDonationMessageUIElement::FollowList(const std::vector<SDK::DonationRequest>& openRequests) {
  if (!m_donationInfo) return;
  auto request = std::ranges::find(openRequests, m_donationInfo->donationId, &SDK::DonationRequest::donationId);
  if (request == openRequests.end()) {
    // Absence from the list has two meanings: a request that has not run out must have been
    // filled, otherwise it has expired.
    if (!m_donationInfo->HasRunOut()) return SetAsCompleted();
    SetActive(false);
    return engine::Destroy(GetObject());
  }
  // Counts only grow, so a smaller one marks an old poll: with 5 shown, a list that still says 4
  // is ignored, while another 5 redraws the view.
  if (request->donatedAmount >= m_donationInfo->donatedAmount) UpdateUI(*request);  // else older than his own gift
}

// Takes a copy because callers pass *m_donationInfo itself, and the last line moves the argument
// back into it.
void ClanChatDonationMessageUIElement::UpdateUI(SDK::DonationRequest request) {
  m_isCompleted = false;
  SetText(txtMessage, "Requesting Cards!");
  const SDK::CardStatus* owned = SDK::SignedInUser().CardCollection().GetCardStatus(request.cardName);
  SetText(m_ownedCountText, std::to_string(owned ? owned->repetitions : 0));
  if (const SDK::CardTemplate* card = SDK::RunningCore().CardDef()->GetCardTemplate(request.cardName)) {
    const SDK::Rarity& rarity = *card->Data().rarity;
    // Looks up the cost of the next level, held at the rarity's maximum: level 3 of 10 asks for
    // level 4, and level 10 asks for 10 instead of 11. A card the player does not own counts from
    // its template's level.
    const auto* cost =
        rarity.upgrade.GetUpgradeCost(std::min((owned ? owned->level : card->Level()) + 1, rarity.maxLevel));
    SetText(m_toNextLevelCards, cost ? std::to_string(cost->cardCount) : "");
    ConfigureElementIcon(*card);
  } else {
    Logger::LogWarning("Unable to show the requested card {}", request.cardName);
  }

  const int given = request.OwnDonationsCount();
  if (given > 0) m_donatedAmount->text = fmt::format("x{}", given);
  // Without own gifts the text is made transparent and keeps its old content.
  m_donatedAmount->colour.a = given > 0 ? 1 : 0;
  ShowDonationProgress(*m_amountBar, request.donatedAmount, request.requestedAmount);
  m_actionButton->interactable = request.CanCurrentUserDonate();
  m_donationInfo = std::move(request);
}

void ClanChatDonationMessageUIElement::SetAsCompleted() {
  m_isCompleted = true;
  m_actionButton->interactable = false;
  ShowDonationProgress(*m_amountBar, m_donationInfo->requestedAmount, m_donationInfo->requestedAmount);
}

void ClanChatDonationMessageUIElement::ConfigureElementIcon(const SDK::CardTemplate& card) {
  SetText(m_elementName, UnityCore::GetCardLabelLocalized(card));
  ShowCardPicture(m_elementIcon, card.CardName());
}

Task<> ClanChatDonationMessageUIElement::DonateToClan() {
  using enum SDK::DonationRequestResponse::ErrorCodes;
  if (vfx) vfx->Animate();
  // Blocks a second tap while the gift is under way; UpdateUI decides from the answer whether the
  // button comes back.
  m_actionButton->interactable = false;
  const SDK::DonationRequestResponse answer = co_await m_onDonateAction(m_donationInfo->donationId, toDonateAmount);
  if (answer.donationRequest) {
    UpdateUI(*answer.donationRequest);
  } else if (answer.errorCode == donation_does_not_exists_or_completed) {
    // Tested before isValid, so that a request completed by someone else stays visible as filled
    // instead of being removed as invalid.
    SetAsCompleted();
  } else if (!answer.isValid) {
    SetActive(false);
    engine::Destroy(GetObject());
  }
}

DEFINE_FIELDS(ZarnClanChatDonationMessageUIElement, ClanChatDonationMessageUIElement, m_elementRarityBg,
              m_elementGradient, m_color);

std::string ZarnClanChatDonationMessageUIElement::GetDateString(std::int64_t unixTimeStamp) const {
  return SocialTools::TimeAgo(unixTimeStamp);
}

void ZarnClanChatDonationMessageUIElement::ConfigureElementIcon(const SDK::CardTemplate& card) {
  // The base writes name and picture, and the rest adds the rarity's look on top.
  ClanChatDonationMessageUIElement::ConfigureElementIcon(card);
  const std::string& rarity = card.Data().rarity->name;
  const SpriteAddressableCollection& sprites = *UnityCore::Instance()->SpriteCollection();
  const engine::Asset<Sprite> background = sprites.GetAsset(rarity + "_background");
  // A rarity without a background of its own falls back to the common one.
  if (m_elementRarityBg) m_elementRarityBg->sprite = background ? background : sprites.GetAsset("Common_background");
  if (m_elementGradient) m_elementGradient->colour = m_color->GetColorById(rarity);
}

}  // namespace Kalvon::ZarnVorda
