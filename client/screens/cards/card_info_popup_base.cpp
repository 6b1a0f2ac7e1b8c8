/*
 * Shows one card with the price of its next level, and runs the upgrade that pays it. Show fills
 * the popup through a fixed series of virtual steps and ends with OnShow; the later work reads the
 * card from m_template, so a card must have been shown before an upgrade or a refresh. Changes in
 * the player's data redraw the price, or the whole card when its level has moved.
 * m_upgradingAndNotClosed links the two paths: it holds such redraws back from the start of a
 * request until Hide, and tells the waiting coroutine whether the popup is still open.
 */
#include "client/screens/cards/card_info_popup_base.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_stat_rows.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/copies_bar.h"
#include "client/ui/common/follow_player.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/selectable_item.h"
#include "client/ui/controls/tags.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/card_upgrade.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// The label shows the required amount, and its colour tells whether the owned amount covers it.
// Equal is enough: with 5 required, 5 owned gives green and 4 gives red.
void ShowRequirement(const Ref<Text>& label, int owned, int required) {
  if (!label) return;
  label->SetActive(true);
  label->text = std::to_string(required);
  label->colour = owned < required ? Colour{1, 0, 0, 1} : Colour{0, 1, 0, 1};
}

}  // namespace

DEFINE_FIELDS(CardInfoPopUp, MonoSingleton, m_visualRoot, m_closePopupButtons, m_upgradeButton, m_infoPanel,
              m_resultPanel, m_result, m_resultDetails, m_cardNameValue, m_cardLevelValue, m_cardTags,
              m_requiredCurrencyName, m_requiredCurrencyValue, m_requiredCardsValue, m_cardsBar);

void CardInfoPopUp::OnSingletonAwake() {
  // The rows are collected once here; later cards only switch them on and refill them.
  for (CardStatUIItem* row : GetObject().GetAllBelow<CardStatUIItem>(true)) m_stats.push_back(row);
  for (const Ref<Button>& button : m_closePopupButtons) OnTap(button, *this, [this] { Hide(); });
  OnTap(m_upgradeButton, *this, [this] { Upgrade(); });
  FollowPlayer(*this, m_visualRoot, [this] {
    // During an upgrade a redraw would swap the card or its price under the request, and
    // afterwards it would disturb the result panel, so the flag blocks it until Hide. An offered
    // card, which is not the player's own, is left alone too.
    if (!m_upgradingAndNotClosed && IsOwnCard()) Refill();
  });
}

void CardInfoPopUp::Show(const SDK::CardTemplate* card) {
  if (!card) return;
  // This has to come before Fill, whose last price step may switch the upgrade button off again.
  // The other way round, an upgrade that cannot be paid would be left enabled.
  EnableButtons(true);
  SetShown(m_infoPanel, true);
  m_resultPanel->SetActive(false);
  Fill(*card);
  OnShow();
}

void CardInfoPopUp::Hide() {
  // Hiding does not cancel a running request. It only clears the flag, and UpgradeAsync then drops
  // the answer without touching the panels.
  m_upgradingAndNotClosed = false;
  m_visualRoot->SetActive(false);
  OnHide();
}

void CardInfoPopUp::EnableButtons(bool enable) {
  for (const Ref<Button>& button : m_closePopupButtons) button->interactable = enable;
  m_upgradeButton->interactable = enable;
}

void CardInfoPopUp::Fill(const SDK::CardTemplate& card) {
  // Set first, because ShowPrice takes the card from here and not from a parameter.
  m_template = &card;
  // A null cost means that there is no further level to pay for, which selects the max level
  // layout.
  const SDK::UpgradeRequirement* cost = card.NextUpgradeCost();
  cost ? SetupCardInfo(card, CardsUtils::GetCopies(card), *cost) : SetupCardInfoAsMaxLevel(card);
  ShowPrice();

  m_visualRoot->SetActive(true);
  // SetStats only switches rows on, so all go off first. Otherwise a card with three stats, shown
  // after one with five, would keep two rows of the earlier card.
  SetShown(m_stats, false);
  SetStats(StatsOf(&card));
  if (m_cardTags) m_cardTags->Set(card.Data().tags);
}

void CardInfoPopUp::ShowPrice() {
  // The currency labels are hidden first, so that a card with fewer currencies, or none at max
  // level, leaves no old price standing.
  CleanCurrencyInfo();
  const SDK::User& user = SDK::SignedInUser();
  if (const SDK::UpgradeRequirement* cost = m_template->NextUpgradeCost()) {
    // SetupCost gets the index by reference and moves it on, so the first currency goes to label 0
    // and the second to label 1.
    std::size_t index = 0;
    for (const auto& [id, price] : cost->resourceCost.GetSortedResources(SDK::LoadedGameData().currency)) {
      SetupCost(index, id, user.Currency().GetCurrencyValue(id), price);
    }
  }
  SetupUpgradeInfo(SDK::CanUpgradeCard(*m_template, user.CardCollection(), user.Currency()));
}

// A card that has another level since is shown from the beginning.
void CardInfoPopUp::Refill() {
  const SDK::CardTemplate* card = CardsUtils::GetOwnedOrLowest(m_template->CardName());
  // Templates belong to one level, so the levels are compared. With the same level only the price
  // and the upgrade button are redone, and the rest of the popup stays as it is.
  card->Level() == m_template->Level() ? ShowPrice() : Show(card);
}

void CardInfoPopUp::CleanCurrencyInfo() {
  SetShown(m_requiredCurrencyName, false);
  SetShown(m_requiredCurrencyValue, false);
}

void CardInfoPopUp::SetupCost(std::size_t& index, const std::string& id, int userAmount, int requiredAmount) {
  // Names and values are separate lists and may differ in length. A currency beyond the end of a
  // list is not drawn there, but the index still advances.
  if (index < m_requiredCurrencyName.size()) {
    m_requiredCurrencyName[index]->SetActive(true);
    m_requiredCurrencyName[index]->text = id;
  }
  if (index < m_requiredCurrencyValue.size()) {
    ShowRequirement(m_requiredCurrencyValue[index], userAmount, requiredAmount);
  }
  ++index;
}

void CardInfoPopUp::SetupCardInfo(const SDK::CardTemplate& card, int repetitions, const SDK::UpgradeRequirement& cost) {
  // Label and bar use the same two numbers: 3 copies of 10 needed gives a red "10" and a bar at 3
  // with a maximum of 10.
  ShowRequirement(m_requiredCardsValue, repetitions, cost.cardCount);
  m_cardsBar->SetMaxValue(cost.cardCount);
  m_cardsBar->SetValue(repetitions);
  m_cardNameValue->text = UnityCore::GetCardLabelLocalized(card);
  m_cardLevelValue->text = std::to_string(card.Level());
}

void CardInfoPopUp::SetupCardInfoAsMaxLevel(const SDK::CardTemplate& card) {
  m_requiredCardsValue->text = m_cardLevelValue->text = "Max Level";
  m_cardNameValue->text = UnityCore::GetCardLabelLocalized(card);
  m_cardsBar->SetAsMaxLevel();
}

void CardInfoPopUp::SetupUpgradeInfo(bool canUpgrade) { m_upgradeButton->interactable = canUpgrade; }

void CardInfoPopUp::SetStats(const std::optional<CardStats>& levelStats) {
  // Missing stats end the loop before their size is read. Otherwise the shorter side decides: six
  // stats on four rows show the first four.
  for (std::size_t i = 0; levelStats && i < std::min(levelStats->size(), m_stats.size()); ++i) {
    m_stats[i]->SetActive(true);
    m_stats[i]->UpdateValue({(*levelStats)[i].key, (*levelStats)[i].value});
  }
}

// ---- The upgrade

bool CardInfoPopUp::HasNextLevel() const {
  // At level 9 of 10 this is true; at level 10 it logs that level 11 is not defined and refuses.
  if (m_template->Level() < m_template->Data().MaxDefinedLevel()) return true;
  Logger::LogError("Card template: {} has no definition for level: {}", m_template->CardName(),
                   m_template->Level() + 1);
  return false;
}

void CardInfoPopUp::Upgrade() {
  if (HasNextLevel()) base::Detach(UpgradeAsync());
}

Task<SDK::UpgradeCardResult> CardInfoPopUp::RequestUpgrade() {
  // Set before the wait, since player updates may arrive while it lasts.
  m_upgradingAndNotClosed = true;
  EnableButtons(false);
  const SDK::CardTemplate& card = *CardsUtils::GetOwnedOrLowest(m_template->CardName());  // the shown one may be older
  SDK::UpgradeCardResult result;
  try {
    result = co_await SDK::SignedInUser().CardCollection().UpgradeCardAsync(card.CardName());
    if (result.success) co_return result;
    // Here card is still the template from before the request, so a collection that moved from
    // level 4 to 5 turns a reported failure into a success.
    result.fromLevel = card.Level();  // a request that was given up may have arrived
    result.toLevel = CardsUtils::GetOwnedOrLowest(card.CardName())->Level();
    result.success = result.toLevel > result.fromLevel;
  } catch (const std::exception&) {
    // The exception ends here, so the awaiting code gets a result to show instead of an error.
    Logger::LogException(std::current_exception(), "The card's upgrade has broken down");
  }
  co_return result;
}

Task<> CardInfoPopUp::UpgradeAsync() {
  const SDK::UpgradeCardResult result = co_await RequestUpgrade();
  if (!m_upgradingAndNotClosed) co_return;
  SetShown(m_infoPanel, false);
  m_resultPanel->SetActive(true);
  EnableButtons(true);
  m_result->text = result.success ? "Result: Success" : "Result: Failure";
  // Cleared first, so that a failure does not keep the details of an earlier success.
  m_resultDetails->text.clear();
  if (!result.success) co_return;
  m_resultDetails->text = fmt::format("Upgraded {} from lvl {} to lvl {}",
                                      UnityCore::GetCardLabelLocalized(*m_template), result.fromLevel, result.toLevel);
}

DEFINE_FIELDS(CardInfo, Component, m_item, m_infoButton);

void CardInfo::OnStart() {
  OnTap(m_infoButton, *this, [this] {
    // The card is read at the tap and not at the start, so a cell that was given another card
    // opens that one. The event is raised even when there is no popup.
    if (CardInfoPopUp* popup = CardInfoPopUp::Instance()) popup->Show(m_item->CurrentCard());
    CardInfoDisplayedEvent.Raise();
  });
}

}  // namespace Kalvon::ZarnVorda
