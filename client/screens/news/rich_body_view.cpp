/*
 * Lays out a body's elements in a container by copying a template for each and filling it from the
 * element's bodyObject. LayOutElements walks the list in order and SetupElement picks the method
 * for the type; a method that finds no content of its own type gives null, and the element is
 * passed over. An offer store has no view but is remembered for the offer items after it. Taps on
 * buttons end in OpenButtonUri. The two layout classes at the end work out heights for pictures
 * and lists.
 */
#include "client/screens/news/rich_body_view.h"

#include "client/app/core/app_core.h"
#include "client/app/services/menu_links.h"
#include "client/screens/store/store_cell_base.h"
#include "platform/engine/services/links.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"
#include "sdk/store/core_store.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

// For A, then B and C horizontal, then D, then E horizontal, the result is A, row, B, C, D, row,
// E: a row stands before its own elements, and D in between makes E start a second one.
std::vector<Ref<Object>> RichBodyView::LayOutElements(Object& container, const BodyElements& bodyElements) {
  std::vector<Ref<Object>> made;
  Object* row = nullptr;
  for (const SDK::ContentBodyElement& element : bodyElements) {
    if (!element.isHorizontal) {
      // An element that is not horizontal ends the row even if it has no view itself, as with an
      // offer store.
      row = nullptr;
    } else if (!row) {
      row = &engine::Copy(*m_horizontalLayoutGroup, container);
      row->SetActive(true);
      made.push_back(row);
    }
    if (Object* view = SetupElement(element, row ? *row : container)) {
      view->SetActive(true);
      made.push_back(view);
    }
  }
  return made;
}

Object* RichBodyView::SetupElement(const SDK::ContentBodyElement& element, Object& parent) {
  using enum SDK::TitleNewsBodyElementType;
  switch (element.type) {
    case Text:
      return SetupTextElement(element.bodyObject, parent);
    case Image:
    case ImageAddressable:
      return SetupImageElement(element.bodyObject, parent);
    case ButtonUri:
      return SetupButtonUriElement(element.bodyObject, parent);
    case TextLocalized:
      return SetupTextElementLocalized(element.bodyObject, parent);
    case OfferStoreId:
      return SetupOfferStoreElement(element.bodyObject, parent);
    case OfferStoreItemId:
      return SetupOfferItemElement(element.bodyObject, parent);
    default:
      // Currency, StarterPack and ImageHeader, among others, end here; a screen that shows them
      // has to override SetupElement.
      Logger::LogWarning("Unhandled type in ContentBodyElement: {}", base::NameOf(element.type));
      return nullptr;
  }
}

Object* RichBodyView::SetupTextElementLocalized(const std::any& content, Object& parent) {
  // The pointer form of any_cast gives null for an empty any or another type, where the other form
  // would throw. The methods below use it in the same way.
  const auto* term = std::any_cast<std::string>(&content);
  return term ? &AddText(UnityCore::GetTrainingCampLabelLocalized(*term), parent) : nullptr;
}

Object* RichBodyView::SetupTextElement(const std::any& content, Object& parent) {
  const auto* text = std::any_cast<std::string>(&content);
  return text ? &AddText(*text, parent) : nullptr;
}

Object* RichBodyView::SetupImageElement(const std::any& content, Object& parent) {
  const auto* texture = std::any_cast<engine::Asset<engine::Texture>>(&content);
  if (!texture) return nullptr;
  Image& image = engine::Copy(*m_imageElement, parent);
  // The sprite has to be set before UseNativeSize, which takes its size from it.
  image.sprite = Sprite::Whole(*texture);
  image.UseNativeSize();
  return &image.GetObject();
}

Object* RichBodyView::SetupButtonUriElement(const std::any& content, Object& parent) {
  const auto* data = std::any_cast<ButtonData>(&content);
  if (!data) return nullptr;
  Button& button = engine::Copy(*m_buttonElement, parent);
  button.GetObject().GetBelow<Text>(true)->text = data->buttonName;
  // The address is copied, since the element may be gone by the time of the tap. `this` is a bare
  // pointer, so the button must not outlive the view.
  button.clicked.Add(button, [this, uri = data->buttonUri] { OpenButtonUri(uri); });
  return &button.GetObject();
}

Object* RichBodyView::SetupOfferStoreElement(const std::any& content, Object&) {
  const auto* store = std::any_cast<std::shared_ptr<SDK::CoreStore>>(&content);
  // Content that is missing clears the store, so later items are not shown with an earlier one.
  m_offerStore = store ? *store : nullptr;
  return nullptr;
}

Object* RichBodyView::SetupOfferItemElement(const std::any& content, Object& parent) {
  const auto* item = std::any_cast<SDK::CoreStoreItem>(&content);
  if (!m_storeItemUIPrefab) {
    Logger::LogWarning("No store item ui set for offer items");
  } else if (!item) {
    Logger::LogWarning("Can not setup offer item element with null item");
  } else {
    StoreItemUIBase& cell = engine::Copy(*m_storeItemUIPrefab, parent);
    cell.SetActive(true);
    cell.Initialize(*item, m_offerStore);
    return &cell.GetObject();
  }
  return nullptr;
}

// A phone hands the game's own web address back to the game; here nobody would.
void RichBodyView::OpenButtonUri(const std::string& uri) {
  // The slash keeps longer names apart: with "game" as own address, "game/events" opens the place
  // "events", while "games/events" is opened as a link.
  const std::string ownAddress = SDK::RunningCore().Config().deepLinkUri + "/";
  if (uri.starts_with(ownAddress) && ZarnDeepLink::HasInstance()) {
    // Copied before OnLeaveForMenu, because `uri` may belong to a button that goes away with the
    // screen.
    const std::string place = uri.substr(ownAddress.size());
    OnLeaveForMenu();
    ZarnDeepLink::Instance()->Open(place);
  } else if (!uri.empty()) {
    engine::OpenLink(uri);
  }
}

Object& RichBodyView::AddText(std::string text, Object& parent) {
  Text& label = engine::Copy(*m_textElement, parent);
  label.text = std::move(text);
  return label.GetObject();
}

DEFINE_FIELDS(BodyPicture, Image, m_maxHeight);

engine::LayoutSize BodyPicture::SizeOn(int axis) const {
  const Sprite* shown = Shown();
  if (!shown) return {};
  // The width is left to the layout and has to be settled first, as the height below is worked out
  // from it.
  if (axis == 0) return {0, 0, 1};
  // A picture of 1200 x 800 on a width of 600 gets 600 * 800 / 1200 = 400. One of 300 x 900 would
  // need 1800 and is held at m_maxHeight, 900 by default.
  return {0, std::min(GetRect()->Width() * shown->part.height / shown->part.width, m_maxHeight), 0};
}

DEFINE_FIELDS(ListHeight, Component, m_content, m_maxHeight);

engine::LayoutSize ListHeight::SizeOn(int axis) const {
  // With the default limit, content of 400 gives 400 and content of 1500 gives 900.
  return {0, axis == 0 ? 0 : std::min(m_content->Height(), m_maxHeight), 0};
}

}  // namespace Kalvon::ZarnVorda
