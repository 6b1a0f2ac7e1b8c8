/*
 * Fills the store's special offers from a ZarnBundleContent. SetSpecialOfferContent can run again
 * on the same cell, so containers are emptied and slots hidden before anything new is put in. The
 * full and medium offers let the small one place the currencies first, then add a sure card and
 * the rarities. The medium one can also serve as the starter pack: OnWake and the item's data give
 * its duration, OnStart decides whether it shows, OnFrame counts down and hides it, and ShowOffer
 * brings it back.
 */
#include "client/screens/store/offer_panels.h"

#include "client/screens/cards/card_utils.h"
#include "client/screens/store/starter_pack.h"
#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_items.h"
#include "client/screens/store/store_section.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// The index starts at 0 and the label at 1, so index 2 reads as stadium 3.
std::string PlayersStadiumLabel() {
  return fmt::format("{} {}", ZarnLoc::GetStoreLoc("stadium"), SDK::SignedInUser().CurrentStadiumIndex() + 1);
}

// Takes the first rarity, in the order of the dictionary, that is possible but not sure. A drop
// with min 0 and maybe 0.2 qualifies; one with min 1 does not, whatever its maybe. The result is
// empty if none qualifies.
std::string FirstRarityByChance(const ZarnBundleContent& content) {
  for (const auto& [rarity, drop] : content.cardRarity) {
    if (drop.min < 1 && drop.maybe > 0) return rarity;
  }
  return {};
}

// Returns a pointer into content.cards, so it must not be kept longer than the content. It is null
// if no card has a min above 0.
const std::pair<const SDK::CardTemplate*, DropInfo>* FirstSureCard(const ZarnBundleContent& content) {
  auto found = std::ranges::find_if(content.cards, [](const auto& entry) { return entry.second.min > 0; });
  return found == content.cards.end() ? nullptr : &*found;
}

void ShowRarityHeading(const Ref<Text>& label, const std::string& rarity, const ZarnUIColor& colours) {
  if (!label) return;
  label->text = ZarnLoc::GetCardRarityLabelLoc(rarity);
  label->outline = colours.GetColorById(rarity);
}

}  // namespace

// ---- An event's

DEFINE_FIELDS(ZarnItemShopContentEvent, ZarnSpecialOffer, m_stadiumLabel, m_resourcesContentParent,
              m_mainCardDropContent, m_currencySlot, m_raritySlot, m_mainRaritySlot, m_color, m_featuredCardHolder,
              m_featuredCardSideMessage, m_featuredCardItem, m_cardSubtitle);

// A featured card and a main rarity share the role of the large prize, so just one of them is
// looked for. Currencies and the other rarities go as small slots under m_resourcesContentParent.
void ZarnItemShopContentEvent::SetSpecialOfferContent(const SDK::CoreStoreItem& item,
                                                      const ZarnBundleContent& content) {
  engine::DestroyChildren(*m_resourcesContentParent);
  engine::DestroyChildren(*m_mainCardDropContent);
  SetText(m_stadiumLabel, PlayersStadiumLabel());

  const bool featuresCard = AssetsUtils::HasAssetExtra(item);
  if (featuresCard) ShowFeaturedCard(item, content);
  for (const auto& [currency, drop] : content.currency) {
    // The chance part is set to 0, so the slot is given the sure amount alone.
    ShowResourceDrop(engine::Copy(*m_currencySlot, m_resourcesContentParent), currency, currency, {drop.min, 0});
  }
  // The search is skipped when a card is featured, because the card has already taken the large
  // place and the subtitle.
  const std::string mainRarity = featuresCard ? "" : FirstRarityByChance(content);
  for (const auto& [rarity, drop] : content.cardRarity) {
    rarity == mainRarity
        ? ShowMainRarity(rarity)
        : ShowRarityDrop(engine::Copy(*m_raritySlot, m_resourcesContentParent), rarity, drop, *m_color);
  }
}

// The rarity also picks the icon by name, "Card" followed by its id, and the same id gives the
// colour of the icon and of the heading's outline.
void ZarnItemShopContentEvent::ShowMainRarity(const std::string& rarity) {
  ZarnCurrencyText& slot = engine::Copy(*m_mainRaritySlot, m_mainCardDropContent);
  slot.SetValue(ZarnLoc::GetStoreLoc("chanceOf"), ZarnLoc::GetCardRarityLabelLoc(rarity), "Card" + rarity, 1);
  slot.SetIconColor(m_color->GetColorById(rarity));
  ShowRarityHeading(m_cardSubtitle, rarity, *m_color);
}

void ZarnItemShopContentEvent::ShowFeaturedCard(const SDK::CoreStoreItem& item, const ZarnBundleContent& content) {
  const std::optional<StoreItemExtraData> extra = AssetsUtils::GetAssetExtraData(item);
  // The holder, the item and the message are needed together; if one is not set, nothing of the
  // featured card is touched.
  if (!extra || !m_featuredCardHolder || !m_featuredCardItem || !m_featuredCardSideMessage) return;
  const bool named = !extra->card.empty() && extra->card != "GetLeastFrequent";
  const SDK::CardTemplate* card = CardsUtils::GetCardTemplate(named ? extra->card : FirstRarityByChance(content));
  // Without a card the holder is made transparent rather than inactive. Either way it takes no
  // touches, so it can't block a button behind it.
  m_featuredCardHolder->alpha = card ? 1 : 0;
  m_featuredCardHolder->interactable = m_featuredCardHolder->blocksTouches = false;
  if (!card) return;
  m_featuredCardItem->UpdateContent(card, false);
  m_featuredCardItem->HideCardBar();
  m_featuredCardSideMessage->text = ZarnLoc::GetStoreLoc("chanceAtGettingFeaturedCard");
  ShowRarityHeading(m_cardSubtitle, card->Data().rarity->id, *m_color);
}

// ---- Small and full

DEFINE_FIELDS(ZarnItemShopContentSpecialOfferSmall, ZarnSpecialOffer, m_coinCurrencyList, m_gemCurrencyList,
              m_hideCurrencyOfInternalBundles);

// Places each currency in the next free slot of its kind. Slots are hidden first, so those left
// over from an earlier, richer offer don't stay visible.
void ZarnItemShopContentSpecialOfferSmall::SetSpecialOfferContent(const SDK::CoreStoreItem&,
                                                                  const ZarnBundleContent& content) {
  SetShown(m_coinCurrencyList, false);
  SetShown(m_gemCurrencyList, false);
  std::size_t coinSlots = 0, gemSlots = 0;
  for (const auto& [currency, drop] : content.currency) {
    // What the inner bundles bring can be taken off the total. With 500 coins in all and an inner
    // bundle of 100 coins that drops twice, 500 - 100 * 2 leaves 300 to show. Each inner bundle
    // that holds the currency must have its entry in internalBundlesDrop, as the result of Find is
    // used at once.
    int quantity = drop.min;
    for (const auto& [id, inner] : content.internalBundles) {
      const DropInfo* innerDrop = inner->currency.Find(currency);
      if (m_hideCurrencyOfInternalBundles && innerDrop) {
        quantity -= innerDrop->min * content.internalBundlesDrop.Find(id)->min;
      }
    }
    const bool isCoin = currency == StoreUtilities::kCoinID;
    const auto& slots = isCoin ? m_coinCurrencyList : m_gemCurrencyList;
    // The counter goes up even when the slots have run out. With two gem slots, a third currency
    // that is no coin gets index 2 and is skipped.
    const std::size_t index = (isCoin ? coinSlots : gemSlots)++;
    if (index >= slots.size()) continue;
    slots[index]->SetActive(true);
    slots[index]->SetCurrencyText(quantity);
  }
}

DEFINE_FIELDS(ZarnItemShopContentSpecialOfferFull, ZarnItemShopContentSpecialOfferSmall, m_cardContent, m_chestContent,
              m_raritySlot, m_mainItemNameLabel, m_cardRarityContainer, m_color);

// The small offer runs first for the currencies. Chest images stay hidden in this size, and
// without a sure card both the card and its heading are hidden too.
void ZarnItemShopContentSpecialOfferFull::SetSpecialOfferContent(const SDK::CoreStoreItem& item,
                                                                 const ZarnBundleContent& content) {
  ZarnItemShopContentSpecialOfferSmall::SetSpecialOfferContent(item, content);
  engine::DestroyChildren(*m_cardRarityContainer);
  SetShown(m_chestContent, false);

  const auto* card = FirstSureCard(content);
  m_cardContent->SetActive(card);
  SetShown(m_mainItemNameLabel, card);
  if (card) {
    m_cardContent->UpdateContent(card->first, false);
    ShowRarityHeading(m_mainItemNameLabel, card->first->Data().rarity->id, *m_color);
  }
  for (const auto& [rarity, drop] : content.cardRarity) {
    ShowRarityDrop(engine::Copy(*m_raritySlot, m_cardRarityContainer), rarity, drop, *m_color);
  }
}

// ---- Medium

DEFINE_FIELDS(ZarnChestContent, Component, m_chestUI, m_chestTitle, m_stadiumLabel);

void ZarnChestContent::SetContent(const std::string& chestId, std::string_view locKey) {
  m_chestUI->SetContent(chestId);
  SetText(m_chestTitle, ZarnLoc::GetChestDisplayName(locKey));
  SetText(m_stadiumLabel, PlayersStadiumLabel());
}

DEFINE_FIELDS(ZarnItemShopContentSpecialOfferMedium, ZarnItemShopContentSpecialOfferSmall, m_chestContent,
              m_cardRarityContent, m_cardContent, m_cardAmount, m_customRemainingTime, m_color, m_useStarterPackLogic,
              m_chestId, m_chestLocKey);

// Listens from waking on, so the banner's signal can reach the offer before OnStart has decided
// whether it shows. The duration read here comes from the general game data;
// SetSpecialOfferContent reads the item's own afterwards.
void ZarnItemShopContentSpecialOfferMedium::OnWake() {
  if (!m_useStarterPackLogic) return;
  StarterPackTemplate::ActionShowOffer.Add(*this, [this] { ShowOffer(); });
  TryGetLong(SDK::LoadedGameData().general.sourceData, "starterpackTime", m_durationSpan, base::EOnNotFound::Warning);
}

void ZarnItemShopContentSpecialOfferMedium::OnStart() {
  ZarnSpecialOffer::OnStart();
  if (!m_useStarterPackLogic) return;
  const bool canShow = StarterPackOffer::CanShow();
  const auto* section = GetObject().GetAbove<ZarnSectionStorePanel>();
  SetActive(canShow);
  // If this is the section's sole cell, the section is hidden as well, or it would stand there
  // empty. With two or more cells it stays for the others.
  if (!canShow && section && section->Cells().size() == 1) ZarnSectionStorePanel::SetEnclosingShown(GetObject(), false);
  HideOnExpiration();
}

void ZarnItemShopContentSpecialOfferMedium::SetSpecialOfferContent(const SDK::CoreStoreItem& item,
                                                                   const ZarnBundleContent& content) {
  ZarnItemShopContentSpecialOfferSmall::SetSpecialOfferContent(item, content);
  // Reads the duration from the item itself, for the starter pack's item alone, into the same
  // field that OnWake uses.
  if (StarterPackOffer::IsOne(item)) TryGetLong(item.CustomData(), StarterPackOffer::kDurationKey, m_durationSpan);
  // Without a bundle id the offer stops at its currencies, and the chest, card and rarities stay
  // as they were.
  if (content.bundleId.empty()) return;

  if (m_chestContent) m_chestContent->SetContent(m_chestId, m_chestLocKey);
  const auto* card = FirstSureCard(content);
  m_cardContent->SetActive(card);
  if (card) {
    m_cardContent->UpdateContent(card->first, false);
    m_cardAmount->text = fmt::format("x{}", card->second.min);
    m_cardAmount->colour = m_color->GetColorById(card->first->Data().rarity->id);
  }
  if (!m_cardRarityContent) return;
  // Works on a copy, so the content stays whole for later use. The shown card is taken out of its
  // rarity to avoid counting it twice: if 3 of it are sure, -3 is added to that rarity.
  GameItemDictionary<std::string> others = content.cardRarity;  // than the cards that are shown
  if (card) others.ParseDrop(card->first->Data().rarity->id, -card->second.min, false);
  m_cardRarityContent->SetContent(others);
}

// The data says "for ever" by minus one hour.
bool ZarnItemShopContentSpecialOfferMedium::HasDuration() const { return m_durationSpan / base::HourMs % 24 != -1; }

// An offer for ever has no countdown and returns here: minus one hour divided by HourMs is -1, and
// -1 % 24 is still -1.
void ZarnItemShopContentSpecialOfferMedium::OnFrame() {
  if (!m_useStarterPackLogic || !HasDuration()) return;
  SetText(m_customRemainingTime, ZarnLoc::GetRemainingTime(m_durationSpan - StarterPackOffer::GetElapsedTime()));
  HideOnExpiration();
}

void ZarnItemShopContentSpecialOfferMedium::HideOnExpiration() {
  const std::int64_t elapsed = StarterPackOffer::GetElapsedTime();
  // An elapsed time of 0 does not count as expired, even if the duration is 0 too. From there on
  // the offer ends as soon as the elapsed time reaches the duration, not one step later.
  if (!HasDuration() || elapsed == 0 || elapsed < m_durationSpan) return;
  ZarnSectionStorePanel::SetEnclosingShown(GetObject(), false);
  SetActive(false);
}

// Undoes both hidings of HideOnExpiration and OnStart, the cell's own and that of what encloses
// it.
void ZarnItemShopContentSpecialOfferMedium::ShowOffer() {
  SetActive(true);
  ZarnSectionStorePanel::SetEnclosingShown(GetObject(), true);
}

}  // namespace Kalvon::ZarnVorda
