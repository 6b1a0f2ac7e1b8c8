/*
 * Shows one card with its stats and price, and runs its upgrade. The stage in m_cardState steers
 * it: Looking from the moment it opens, Upgrading while the request is out, Upgraded after a
 * success. Hide is refused during Upgrading, and OnHide reads the stage to tell the tutorial how
 * the visit ended. Opening also makes the card the first one of the compare screen and fills the
 * Compare tab. The experience flight is aimed before the request but starts only when the popup
 * closes.
 */
#include "client/screens/cards/card_info_popup.h"

#include "client/app/menu/ui_manager.h"
#include "client/screens/cards/archetype_panel.h"
#include "client/screens/cards/card_cell.h"
#include "client/screens/cards/card_compare.h"
#include "client/screens/cards/card_offer.h"
#include "client/screens/cards/card_stat_list.h"
#include "client/screens/cards/card_upgrade_view.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/cards/copies_bar.h"
#include "client/screens/cards/deck_builder.h"
#include "client/screens/chests/reward_popups.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/progress/level_up_window.h"
#include "client/tutorial/tutorial_ui_manager.h"
#include "client/ui/common/views.h"
#include "client/ui/effects/top_bar_flights.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/popups/response_popup.h"
#include "game/tutorial/handler_lookup.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

// A tutorial step that has been interrupted stays so.
void ReportUpgradeState(UpgradeCardStates state) {
  // There may be no such handler, and then the report is dropped, so callers need not ask first.
  auto* guide = FindTutorialHandler<IUpgradeCard>();
  if (guide && guide->CurrentState() != UpgradeCardStates::Interrupted) guide->SetCurrentState(state);
}

// Empty for a card without unit attributes too. Callers take an empty id to mean that there is no
// ability.
std::string SpecialAbilityOf(const SDK::CardTemplate& card) {
  const UnitAttributes* unit = CardsUtils::GetAttributes(&card);
  return unit ? unit->SpecialAbility() : "";
}

// Null without the deck screen. It is looked up at each use and not kept, so each use that may
// come later has to test it again.
SpawnAndDirectVFXExperienceAfterCardUpgrade* ExperienceFlight() {
  return ZarnManageDeckUI::Instance() ? ZarnManageDeckUI::Instance()->ExperienceSpawnOnUpgradeVFX() : nullptr;
}

}  // namespace

DEFINE_FIELDS(ZarnCardInfoPopUp, CardInfoPopUp, m_card, m_position, m_archetype, m_cardName, m_rarity,
              m_specialAbilityDescription, m_maxLevelCardMessage, m_portrait, m_rarityLabelBg, m_rarityBanner,
              m_raritySeparator, m_typeBanner, m_archetypeBanner, m_useSpecialAbilityWithEmoji, m_archetypeInfo,
              m_cardTagsContainer, m_trophie, m_stadiumLevelValue, m_fadeBackgorund, m_navigationHeaderTabs,
              m_cardInfoTabContainer, m_compareTabContainer, m_statsContainer, m_tooltipToggle, m_buttonsContainer,
              m_shineUpgradeButton, m_useButton, m_upgradeButtonCanvasGroup, m_upgradeExperiencePointsContainer,
              m_upgradeExperiencePointsTitle, m_requiredCurrencyIcon, m_upgradeCurrencyText, m_cardUpgradedTooltip,
              m_upgradeView, m_offer);

void ZarnCardInfoPopUp::OnSingletonAwake() {
  CardInfoPopUp::OnSingletonAwake();
  m_fadeBackgorund->OnPointerUpAction.Add(*this, [this] { Hide(); });
  m_offer->Finished.Add(*this, [this] { Hide(); });
  m_offer->Close();
  m_navigationHeaderTabs->Initialize();
  // The stats are set when this tab is chosen, from the card and the state of the upgrade button
  // at that moment. A card must therefore be set before the tab is opened.
  m_navigationHeaderTabs->AddChangeTabListener(
      "Attributes", *this, [this] { m_statsContainer->SetStats(*m_template, m_upgradeButton->interactable); });
  PopupQueue::HoldWhile(*this, [this] { return IsActive(); });
}

// ---- Showing and hiding

void ZarnCardInfoPopUp::Inspect(const SDK::CardTemplate* card, bool isOtherView, bool stadiumUnlocked) {
  if (ZarnCardInfoPopUp* popup = Instance()) popup->Show(card, isOtherView, stadiumUnlocked);
}

// SetupCard turns the buttons on and shows the level, so the changes for a view of someone else's
// card have to come after Show(card).
void ZarnCardInfoPopUp::Show(const SDK::CardTemplate* card, bool isOtherView, bool stadiumUnlocked) {
  Show(card);
  if (!card || !isOtherView) return;
  m_buttonsContainer->SetActive(false);
  ShowStadiumInsteadOfLevel(!stadiumUnlocked);
}

void ZarnCardInfoPopUp::ShowWithBuyOption(ZarnItemShopUI* shopUI, const SDK::CardTemplate* card,
                                          const SDK::CoreStoreItem* item, std::function<void(int)> buy) {
  // Without the shop, the card or the item nothing opens at all, not even the plain popup.
  if (!shopUI || !card || !item) return;
  Show(card);
  m_buttonsContainer->SetActive(false);
  // Opened after Show, because OnShow closes the offer.
  m_offer->Open(*shopUI, *item, std::move(buy));
}

void ZarnCardInfoPopUp::OnShow() {
  // The last visit may have ended as Upgraded, and Upgrade starts only from Looking.
  m_cardState = Stage::Looking;
  m_fadeBackgorund->Show();
  m_offer->Close();
  if (auto* element = GetObject().Get<ZarnRewardsPopUp>()) element->Open();
  ReportUpgradeState(UpgradeCardStates::OpenCardInfo);
  // SetupHeaderTabs turns the Ability tab off for a card without an ability, so such a card opens
  // on its attributes.
  ChangeTab(SpecialAbilityOf(*m_template).empty() ? "Attributes" : "Ability");
  if (ZarnCardCompareInfo* compare = ZarnCardCompareInfo::Instance()) {
    // SelectCard first, since InstatiateCards builds its cells from the list that this call
    // renews. The stats are not compared yet, which also keeps a mere look at a card from being
    // recorded as a comparison.
    compare->SelectCard(m_template, true, false);
    compare->InstatiateCards();
  }
}

void ZarnCardInfoPopUp::Hide() {
  // While the answer to an upgrade is awaited, the popup must stay, as the result is shown in it.
  // This covers the fade background, the offer and the use button, which all close it through
  // here.
  if (IsActive() && m_cardState != Stage::Upgrading) CardInfoPopUp::Hide();
}

void ZarnCardInfoPopUp::OnHide() {
  const bool upgraded = m_cardState == Stage::Upgraded;
  m_tooltipToggle->Clean();
  m_statsContainer->Clear();
  m_resultPanel->SetActive(false);
  m_fadeBackgorund->Hide();
  m_bigCardImage.Unload();
  m_offer->Close();
  ChangeTab("");
  if (auto* element = GetObject().Get<ZarnRewardsPopUp>()) element->Close();
  // Closing without an upgrade takes the tutorial back to the step of the tapped card; only a
  // success completes it.
  ReportUpgradeState(upgraded ? UpgradeCardStates::Completed : UpgradeCardStates::ClickedCard);
  if (ZarnManageDeckUI* deck = ZarnManageDeckUI::Instance(); deck && upgraded) deck->DeselectCards();
  // The exchange clears the flag as it reads it, so one upgrade gives one flight, even if the
  // popup is opened and closed again.
  if (std::exchange(m_experienceIsDue, false) && ExperienceFlight()) ExperienceFlight()->SetupAndRun();
}

void ZarnCardInfoPopUp::ChangeTab(std::string tab) { m_navigationHeaderTabs->ChangeTab(std::move(tab)); }

void ZarnCardInfoPopUp::SetUseButtonAction(const base::Lifetime& owner,
                                           std::function<void(ZarnCardInfoPopUp&)> action) {
  // The action runs before Hide, so it is handed the popup while that is still open on its card.
  OnTap(m_useButton, owner, [this, action = std::move(action)] {
    action(*this);
    Hide();
  });
}

void ZarnCardInfoPopUp::SetLastCardSelectedInDeck(Ref<SelectableItemBase> item) {
  m_lastSelectedCardItem = std::move(item);
}

// ---- The card

void ZarnCardInfoPopUp::SetupCardInfo(const SDK::CardTemplate& card, int, const SDK::UpgradeRequirement&) {
  SetupCard(card, false);
}

void ZarnCardInfoPopUp::SetupCardInfoAsMaxLevel(const SDK::CardTemplate& card) { SetupCard(card, true); }

// Both Setup entries end here. Besides filling in the card it takes back what an earlier visit
// changed: buttons hidden for a foreign card or an offer, the use button disabled by an upgrade,
// the stadium shown in place of the level.
void ZarnCardInfoPopUp::SetupCard(const SDK::CardTemplate& card, bool atMaxLevel) {
  m_buttonsContainer->SetActive(true);
  // A negative slot means that the card is not in the current deck. Slot 0 is a real place, so
  // only cards outside the deck offer the use button.
  m_useButton->SetActive(SDK::SignedInUser().CurrentDeck().GetCardSlot(card.CardName()) < 0);
  m_useButton->interactable = true;
  m_upgradeButton->SetActive(!atMaxLevel);
  m_maxLevelCardMessage->SetActive(atMaxLevel);
  m_maxLevelCardMessage->text = ZarnLoc::GetTranslationOrDefault("Common/maxLevelCardMessage");

  m_cardName->text = CardsUtils::GetTitle(card);
  m_cardLevelValue->text = CardsUtils::GetLevelText(card);
  ShowStadiumInsteadOfLevel(false);
  CardsUtils::ShowPortrait(m_portrait, m_bigCardImage, card);
  SetupCardDescription(card);
  if (m_cardTagsContainer) {
    m_cardTagsContainer->Show();
    m_cardTagsContainer->Set(card.Data().tags);
  }

  const std::string ability = SpecialAbilityOf(card);
  // Without an ability the old text may stay, as its tab is turned off in the next step.
  if (!ability.empty()) SetSpecialAbilityInfo(ability);
  SetupHeaderTabs(!ability.empty());
  m_statsContainer->Build(card);
}

void ZarnCardInfoPopUp::ShowStadiumInsteadOfLevel(bool show) {
  m_trophie->SetActive(show);
  m_stadiumLevelValue->SetActive(show);
  // Written even when it stays hidden, so m_template must be set on each call. Stadium 0 is shown
  // to the player as 1.
  m_stadiumLevelValue->text =
      ZarnLoc::Format("Deck/title_available_in_stadium", {std::to_string(m_template->Data().stadium + 1)});
  m_cardLevelValue->SetActive(!show);
  if (show) m_card->HideCardBar();
}

void ZarnCardInfoPopUp::SetupCardDescription(const SDK::CardTemplate& card) {
  using CardsUtils::GetSprite, CardsUtils::ShowSprite;
  const SDK::Rarity& rarity = *card.Data().rarity;
  SetText(m_rarity, ZarnLoc::GetRarity(rarity.id));
  // The label background is keyed by the rarity's name, the separator and the slots by its id, so
  // both fields are part of sprite ids.
  ShowSprite(m_rarityLabelBg, GetSprite(rarity.name + "_card_popup_rarity_label_bg"));
  ShowSprite(m_raritySeparator, GetSprite(rarity.id + "_card_popup_rarity_separator"));
  for (const Ref<Image>& banner : {m_rarityBanner, m_typeBanner, m_archetypeBanner}) {
    ShowSprite(banner, GetSprite(rarity.id + "_card_popup_slot"));
  }

  const UnitAttributes* unit = CardsUtils::GetAttributes(&card);
  // A card without unit attributes gets dashes, and the archetype panel is left alone.
  m_position->text = unit ? ZarnLoc::GetRole(unit->Role()) : "--";
  m_archetype->text = unit ? ZarnLoc::GetArchetype(unit->Archetype()) : "--";
  if (!unit || !m_archetypeInfo) return;
  m_archetypeInfo->SetArchetypeInfo(unit->Role(), unit->Archetype());
  m_archetypeInfo->BuildTabsTypeInfo(*ZarnCardTemplate::Of(&card));
}

// The short text in bold, then the full one. For the id "dash" these are "dash_shortDesc" and
// either "dash_withemoji" or "dash".
void ZarnCardInfoPopUp::SetSpecialAbilityInfo(const std::string& id) {
  m_specialAbilityDescription->text =
      fmt::format("<b>{}</b>\n\n{}", ZarnLoc::GetSpecialAbilityDescription(id + "_shortDesc"),
                  ZarnLoc::GetSpecialAbilityDescription(m_useSpecialAbilityWithEmoji ? id + "_withemoji" : id));
}

void ZarnCardInfoPopUp::SetupHeaderTabs(bool hasAbility) {
  // Translated before the buttons are sized, because their size follows from the text.
  m_navigationHeaderTabs->LocalizeAllTabButtons();
  m_navigationHeaderTabs->ToggleTabByID("Ability", hasAbility);
  Run(m_navigationHeaderTabs->SetButtonSizeByTMPs());
}

// ---- The price of the next level

void ZarnCardInfoPopUp::CleanCurrencyInfo() {
  CardInfoPopUp::CleanCurrencyInfo();
  // SetupCost only turns icons on. Without this, a card with fewer costs would keep an icon of the
  // card before it.
  SetShown(m_requiredCurrencyIcon, false);
}

// Puts one cost into the next free slot. The index moves on only for a cost of at least 1, so free
// ones leave no gap: costs of 0 and 500 put the 500 into slot 0. A cost beyond the last icon or
// label is counted but not drawn there.
void ZarnCardInfoPopUp::SetupCost(std::size_t& index, const std::string& id, int userAmount, int requiredAmount) {
  constexpr Colour kEnough{1, 1, 1, 1}, kTooLittle{1, 0, 0, 1};
  if (requiredAmount < 1) return;
  if (m_upgradeCurrencyText) m_upgradeCurrencyText->SetValue(id, requiredAmount);
  if (index < m_requiredCurrencyIcon.size()) {
    m_requiredCurrencyIcon[index]->SetActive(true);
    m_requiredCurrencyIcon[index]->sprite = CardsUtils::GetSprite("currency" + id);
  }
  if (index < m_requiredCurrencyValue.size()) {
    Text& label = *m_requiredCurrencyValue[index];
    label.SetActive(true);
    label.text = CurrencyText::ToNumberFormat(requiredAmount);
    // Having exactly enough counts as enough: 500 of 500 is white, 499 of 500 is red.
    label.colour = userAmount < requiredAmount ? kTooLittle : kEnough;
  }
  ++index;
}

void ZarnCardInfoPopUp::SetupUpgradeInfo(bool canUpgrade) {
  CardInfoPopUp::SetupUpgradeInfo(canUpgrade);
  // The cell is filled before the shine is decided, since UpgradeAvailable asks the cell's bar.
  m_card->UpdateContent(m_template, false);
  m_upgradeButtonCanvasGroup->alpha = canUpgrade ? 1 : 0.5f;
  m_shineUpgradeButton->SetActive(UpgradeAvailable());
  const std::optional<int> experience = CardTemplateExtensions::TryGetExperienceRewardFromNextUpgrade(*m_template);
  m_upgradeExperiencePointsContainer->SetActive(experience.has_value());
  m_upgradeExperiencePointsTitle->text =
      fmt::format(R"({} <size=90%><sprite name="LevelEmpty"></size> +{})",
                  ZarnLoc::GetTranslationOrDefault("Common/upgradeGives"), experience.value_or(0));
  // ReportUpgradeState leaves an interrupted step alone, so once this is set the later reports
  // from here, such as the one on closing, change nothing.
  if (!canUpgrade) ReportUpgradeState(UpgradeCardStates::Interrupted);
}

bool ZarnCardInfoPopUp::UpgradeAvailable() const {
  // The cast gives null for a missing bar as well as for one of another type; both are logged and
  // count as no upgrade.
  const auto* bar = dynamic_cast<const ZarnCardsBarUI*>(m_card->CardBar());
  if (!bar) Logger::LogWarning("[ZarnCardInfoPopUp.UpgradeAvailable] ZarnCardsBarUI is null...");
  return bar && bar->UpgradeAvailable();
}

// ---- The upgrade

void ZarnCardInfoPopUp::Upgrade() {
  // A second tap during the request finds Upgrading, and one after a success finds Upgraded, so
  // neither starts another request.
  if (m_cardState == Stage::Looking && HasNextLevel()) base::Detach(UpgradeAndCelebrate());
}

Task<> ZarnCardInfoPopUp::UpgradeAndCelebrate() {
  // Bound to the template itself and not to the pointer: should m_template move to the new level
  // during the request, the title and the animation still start from the old one.
  const SDK::CardTemplate& before = *m_template;
  m_tooltipToggle->Clean();
  // Set before the first co_await, because from there on other input can arrive, and this stage is
  // what holds back Hide and another Upgrade.
  m_cardState = Stage::Upgrading;
  m_useButton->interactable = false;
  AimExperienceFlight();
  ReportUpgradeState(UpgradeCardStates::Upgrading);

  PleaseWaitPopup::Scope waiting;
  const SDK::UpgradeCardResult result = co_await RequestUpgrade();
  // Ended by hand as soon as the answer is in. Left to the end of the scope, the wait would still
  // be up while the failure message or the result is brought in.
  waiting.End();
  EnableButtons(true);
  if (!result.success) co_return OnUpgradeFailed();

  // From here Hide works again, and OnHide will report the tutorial step as completed and deselect
  // the cards in the deck.
  m_cardState = Stage::Upgraded;
  SetShown(m_infoPanel, false);
  m_resultPanel->SetActive(true);
  m_result->text = ZarnLoc::GetTranslationOrDefault(m_cardUpgradedTooltip);
  m_resultDetails->text = CardsUtils::GetTitle(before);
  m_upgradeView->Play(before);
}

// Before the request, whose answer brings the experience and perhaps a level: that must wait for the flight.
void ZarnCardInfoPopUp::AimExperienceFlight() {
  if (const UIManager* menu = UIManager::Instance(); menu && menu->LevelUpNotificationWindow()) {
    menu->LevelUpNotificationWindow()->ResetDeliverExperience();
  }
  const std::optional<int> experience = CardTemplateExtensions::TryGetExperienceRewardFromNextUpgrade(*m_template);
  // An empty optional compares as less than 0, so no reward and a reward of 0 both mean no flight.
  // The dereference below is reached only with a value.
  m_experienceIsDue = experience > 0 && ExperienceFlight();
  if (!m_experienceIsDue) return;
  ExperienceFlight()->SetData(*experience);
  // Without a selected cell the flight keeps the spawn position that it has.
  if (m_lastSelectedCardItem) ExperienceFlight()->SetSpawnPosition(m_lastSelectedCardItem->GetObject());
}

void ZarnCardInfoPopUp::OnUpgradeFailed() {
  constexpr char kPopup[] = "ZarnSimplePopUp";
  // The order matters: the flag is cleared so that OnHide starts no flight for experience that was
  // not earned, and the stage goes back to Looking because Hide does nothing during Upgrading.
  m_experienceIsDue = false;
  m_cardState = Stage::Looking;
  Hide();

  const std::string message = ZarnLoc::GetError(ZarnLoc::kErrorsUpgradeCard_Msg);
  auto* popups = FindTutorialHandler<ZarnPopUp>();
  // Without a handler for tutorial popups the plain message has to do, and no tutorial step
  // follows it.
  if (!popups) {
    TellPlayer(message);
    return;
  }
  popups->ZarnShowPopUp(kPopup, message, ZarnLoc::GetError(ZarnLoc::kErrorsUpgradeCard_Title),
                        ZarnLoc::GetTranslationOrDefault(ZarnLoc::kOk), false, false);
  ZarnTutorialUIManager* tutorial = ZarnTutorialUIManager::Instance();
  // Found by the same name under which it was just shown. When the player closes it, the tutorial
  // returns to highlighting the card, so that he can try again.
  if (UIElement* popup = tutorial ? tutorial->GetActiveUIElement(kPopup) : nullptr) {
    popup->CloseEvent.Add(*this, [](UIElement&) { ReportUpgradeState(UpgradeCardStates::HighlightCard); });
  }
}

DEFINE_FIELDS(ZarnCardInfoHeaderTabs, HeaderTabs);

}  // namespace Kalvon::ZarnVorda
