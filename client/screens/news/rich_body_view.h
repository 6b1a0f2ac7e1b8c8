#pragma once
// What every screen that shows a rich body does: one view for each element, copied from its templates. A component
// derives from it as its second base, and lists the templates among its fields.

#include <any>

#include "client/screens/news/rich_body.h"

namespace Kalvon::ZarnVorda {

class StoreItemUIBase;

class RichBodyView {
 public:
  virtual ~RichBodyView() = default;

 protected:
  // Horizontal elements that follow each other share a row. Gives what it has made, rows included, all of it shown.
  std::vector<Ref<Object>> LayOutElements(Object& container, const BodyElements& bodyElements);

  // Each gives the element's view, or null. An element whose content is missing has none.
  virtual Object* SetupElement(const SDK::ContentBodyElement& element, Object& parent);  // another type is a warning
  virtual Object* SetupTextElementLocalized(const std::any& content, Object& parent);    // a term of "TrainingCamp/"
  virtual Object* SetupTextElement(const std::any& content, Object& parent);
  virtual Object* SetupImageElement(const std::any& content, Object& parent);
  virtual Object* SetupButtonUriElement(const std::any& content, Object& parent);
  virtual Object* SetupOfferStoreElement(const std::any& content, Object& parent);
  virtual Object* SetupOfferItemElement(const std::any& content, Object& parent);

  // A page outside, or a place in the menu: "play.example/events". Nothing for an empty one.
  virtual void OpenButtonUri(const std::string& uri);
  virtual void OnLeaveForMenu() {}  // the screen gets out of the way

  Object& AddText(std::string text, Object& parent);

  Ref<Text> m_textElement;
  Ref<Image> m_imageElement;
  Ref<Button> m_buttonElement;
  Ref<Object> m_horizontalLayoutGroup;
  Ref<StoreItemUIBase> m_storeItemUIPrefab;  // may be absent
  std::shared_ptr<SDK::CoreStore> m_offerStore;
};

// In a list: as high as its picture needs at the width that it gets, whatever the picture's size in pixels.
class BodyPicture : public Image {
  DECLARE_FIELDS();

 public:
  engine::LayoutSize SizeOn(int axis) const override;

 private:
  float m_maxHeight = 900;
};

// On a list in a popup: it is as high as its content, and scrolls beyond a limit.
class ListHeight : public Component, public engine::ILayoutSource {
  DECLARE_FIELDS();

 public:
  engine::LayoutSize SizeOn(int axis) const override;

 private:
  Ref<Rect> m_content;
  float m_maxHeight = 900;
};

}  // namespace Kalvon::ZarnVorda
