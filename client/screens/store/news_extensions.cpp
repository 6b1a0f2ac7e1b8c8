/*
 * Adapts the general news window and its articles to this game by overriding steps of their base
 * classes. The controller lets its base load the news, then keeps one footer below the articles,
 * and it holds the home banner back while something else has the screen. An article takes its
 * heading, date and picture in Setup, and SetupElement sends each body element to a builder by its
 * type. The builders for text, currency and offers return null for content they can't show, while
 * the starter pack's returns its loader in any case.
 */
#include "client/screens/store/news_extensions.h"

#include "client/app/menu/zarn_utils.h"
#include "client/screens/cards/card_info_popup_base.h"
#include "client/screens/chests/chest_info_popup.h"
#include "client/screens/progress/division_popups.h"
#include "client/screens/progress/level_up_window.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/input/input.h"
#include "platform/engine/services/links.h"
#include "sdk/store/core_store_item.h"

namespace Kalvon::ZarnVorda {
namespace {

// The link is looked up at the moment of the call, from where the pointer is then. A tap on words
// without a link does nothing.
void OpenLinkUnderPointer(const Text& text) {
  const std::optional<std::string> link = text.LinkAt(engine::PointerPosition(), nullptr);
  if (!link) return;
  Logger::Log("Link clicked: {}", *link);
  engine::OpenLink(*link);
}

}  // namespace

// ---- The window

DEFINE_FIELDS(ZarnTitleNewsController, TitleNewsController, m_socialFooter, m_closeButton);

void ZarnTitleNewsController::OnStart() {
  OnTap(m_closeButton, *this, [this] { Hide(); });
}

// The base must finish first, since the footer is moved behind what it has loaded. The footer is
// copied once and then kept: a second load finds the copy still under titleNewsRoot and just moves
// it to the end. If the copy has gone or sits under another parent, a new one is made.
Task<> ZarnTitleNewsController::LoadTitleNews() {
  co_await TitleNewsController::LoadTitleNews();
  const bool hasFooter = m_placedFooter && m_placedFooter->Parent() == titleNewsRoot.Get();
  if (!hasFooter && m_socialFooter) m_placedFooter = engine::Copy(*m_socialFooter, titleNewsRoot);
  if (m_placedFooter) m_placedFooter->SetLast();
}

bool ZarnTitleNewsController::HomebannerAllowed() {
  const CardInfoPopUp* card = CardInfoPopUp::Instance();
  const ChestInfoPopup* chest = ChestInfoPopup::Instance();
  return TitleNewsController::HomebannerAllowed() && !(card && card->IsActive()) && !(chest && chest->IsActive()) &&
         !ZarnLevelUpNotificationWindow::IsLevelingUp() && !BaseDivisionsPopup::DivisionPopupIsActive &&
         !SpawnAndDirectVFXExperienceAfterCardUpgrade::IsShowingVFX;
}

// ---- An article

DEFINE_FIELDS(HomeBannerCurrency, Component, m_currencyQuantity);

// The object hides at 0 or below, but the text is written all the same, so 0 leaves a hidden "x0"
// and a later 5 shows "x5".
void HomeBannerCurrency::SetQuantity(int quantity) {
  SetActive(quantity > 0);
  m_currencyQuantity->text = fmt::format("x{}", quantity);
}

DEFINE_FIELDS(HomeBannerCurrencyInfo, Component, m_title, m_coins, m_gems);

void HomeBannerCurrencyInfo::Show(std::string_view title, int coins, int gems) {
  m_title->text = title;
  m_coins->SetQuantity(coins);
  m_gems->SetQuantity(gems);
}

DEFINE_FIELDS(ZarnTitleNewsUIElement, TitleNewsUIElement, m_titleBody, m_dateBody, m_currencyInfoPrefab, m_backImages,
              m_popupContainer, m_popupContainerNewPosition, m_content, m_dummyLoader);

void ZarnTitleNewsUIElement::Setup(const std::string& newsId, const Picture& imageHeader, const std::string& title,
                                   base::DateTime date, const BodyElements& bodyElements, const Picture& newsIcon,
                                   bool isBanner) {
  // An empty title is passed on as it is, without asking for a translation. The base and
  // m_titleBody both get the same translated heading.
  const std::string heading = title.empty() ? title : ZarnLoc::GetTranslationOrDefault(title);
  TitleNewsUIElement::Setup(newsId, imageHeader, heading, date, bodyElements, newsIcon, isBanner);
  SetText(m_titleBody, heading);
  SetText(m_dateBody, GetDateString(date));

  // A banner's view is used again, so it must be able to go back.
  SetShown(m_backImages, imageHeader != nullptr);
  if (!m_popupContainer) return;
  // The first position is saved once, before the container is ever moved here. Saving it at each
  // Setup would store the moved position after an article without a picture, and the next one with
  // a picture could not go back.
  if (!m_popupContainerPosition) m_popupContainerPosition = m_popupContainer->LocalPosition();
  m_popupContainer->SetLocalPosition(imageHeader ? *m_popupContainerPosition : m_popupContainerNewPosition);
}

// Handles the two types that this game adds or treats differently; the rest goes to the base.
// Currency elements ignore the parent and are placed under m_elementsRoot.
Object* ZarnTitleNewsUIElement::SetupElement(const SDK::ContentBodyElement& element, Object& parent) {
  using enum SDK::TitleNewsBodyElementType;
  if (element.type == StarterPack) return SetupStarterPackElement(element.bodyObject, parent);
  if (element.type == Currency) return SetupCurrencyElement(element.bodyObject);
  return TitleNewsUIElement::SetupElement(element, parent);
}

Object* ZarnTitleNewsUIElement::SetupCurrencyElement(const std::any& content) {
  const auto* tag = std::any_cast<CurrencyTagData>(&content);
  if (!tag || !m_currencyInfoPrefab) return nullptr;
  const int coins = tag->QuantityOf(StoreUtilities::kCoinID), gems = tag->QuantityOf(StoreUtilities::kGemID);
  // A gift of 0 coins and 0 gems makes no element. With 50 coins and 0 gems it is made, and the
  // gems hide themselves in SetQuantity.
  if (coins < 1 && gems < 1) return nullptr;
  HomeBannerCurrencyInfo& gift = engine::Copy(*m_currencyInfoPrefab, m_elementsRoot);
  gift.Show(tag->title, coins, gems);
  return &gift.GetObject();
}

Object* ZarnTitleNewsUIElement::SetupStarterPackElement(const std::any& content, Object& parent) {
  // The emptying comes before the loader is copied, so the new loader can't be among the children
  // that are destroyed.
  if (m_content) engine::DestroyChildren(*m_content);
  ZarnDummyLoader& loader = engine::Copy(*m_dummyLoader, parent);
  if (const auto* data = std::any_cast<StarterPackData>(&content)) {
    // The content is const, so the default prefab is filled in on a copy.
    StarterPackData pack = *data;
    if (pack.prefabID.empty()) pack.prefabID = "StarterPack/StarterPackTemplate.prefab";
    loader.Setup(pack, m_closeButton);
  }
  return &loader.GetObject();
}

// The view that AddText makes has to carry both a Button and a Text, because the tap handler is
// put on the one and reads its link from the other.
Object* ZarnTitleNewsUIElement::SetupTextElement(const std::any& content, Object& parent) {
  const auto* words = std::any_cast<std::string>(&content);
  if (!words) return nullptr;
  Object& view = AddText(words->empty() ? *words : ZarnLoc::GetTranslationOrDefault(*words), parent);
  OnTap(view.Get<Button>(), view, [&view] { OpenLinkUnderPointer(*view.Get<Text>()); });
  return &view;
}

Object* ZarnTitleNewsUIElement::SetupOfferItemElement(const std::any& content, Object& parent) {
  // The pointer form of any_cast gives null for another type instead of throwing, so wrong content
  // ends in null here and does not reach the base.
  const bool canShow = m_storeItemUIPrefab && std::any_cast<SDK::CoreStoreItem>(&content);
  return canShow ? TitleNewsUIElement::SetupOfferItemElement(content, parent) : nullptr;
}

std::string ZarnTitleNewsUIElement::GetDateString(base::DateTime date) const {
  return ZarnUtils::GetDateString(base::ToUnixTimestampMiliSeconds(date));
}

void ZarnTitleNewsUIElement::RebuildLayout() {
  TitleNewsUIElement::RebuildLayout();
  // The parent's layout is done after the base has laid out the elements, so that it works with
  // their new sizes.
  if (Rect* around = m_elementsRoot->Parent()->GetRect()) engine::RebuildLayoutNow(*around);
}

}  // namespace Kalvon::ZarnVorda
