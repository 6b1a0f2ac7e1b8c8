#pragma once
// One article or banner: a header that stands in the list, and the body that a tap opens.

#include "client/screens/news/rich_body_view.h"
#include "platform/base/date_time.h"

namespace Kalvon::ZarnVorda {

// Its object carries a button, the main one. A banner's view is set up again and again.
class TitleNewsUIElement : public Component, protected RichBodyView {
  DECLARE_FIELDS();

 public:
  using Picture = engine::Asset<engine::Texture>;  // may be null

  virtual void Setup(const std::string& newsId, const Picture& imageHeader, const std::string& title,
                     base::DateTime date, const BodyElements& bodyElements, const Picture& newsIcon, bool isBanner);
  virtual void OnClose();                                        // tells the listeners and removes the body
  virtual std::string GetDateString(base::DateTime date) const;  // "2 days ago"
  virtual void RebuildLayout();

  void ExpandedView(bool showCloseButton);
  void CompactView();
  bool IsExpanded() const { return m_isExpanded; }

  Button* MainButton() const { return GetObject().Get<Button>(); }
  Button* CloseButton() const { return m_closeButton.Get(); }
  std::string GetTitle() const { return m_titleHeader->text; }

  Event<TitleNewsUIElement&> EventMainButtonPressed, EventCloseButtonPressed;

 protected:
  virtual void SetupElements(const BodyElements& bodyElements);
  void OpenButtonUri(const std::string& uri) override;  // an empty one closes the view
  void OnLeaveForMenu() override;

  Ref<Image> m_imageHeader, m_newsIcon;
  Ref<Text> m_titleHeader, m_dateHeader;
  Ref<Object> m_headerRoot, m_bodyRoot, m_elementsRoot;
  Ref<Button> m_closeButton;

  std::string m_newsId;
  bool m_isBanner = false;

 private:
  void RemoveElements();
  void SetExpanded(bool expanded);

  std::vector<Ref<Object>> m_elementsInstances;
  bool m_isExpanded = false;
  base::Subscription m_mainClick, m_closeClick;
};

}  // namespace Kalvon::ZarnVorda
