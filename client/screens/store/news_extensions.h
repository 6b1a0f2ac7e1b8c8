#pragma once
// The game's own news window and article: translated, with links, gifts of currency and the starter pack.

#include "client/screens/news/news_controller.h"
#include "client/screens/news/news_view.h"
#include "client/screens/store/starter_pack.h"

namespace Kalvon::ZarnVorda {

class ZarnTitleNewsController : public TitleNewsController {
  DECLARE_FIELDS();

 public:
  Task<> LoadTitleNews() override;
  bool HomebannerAllowed() override;  // not over a popup or a celebration

 private:
  void OnStart() override;
  void RebuildHomeBannerLayout(TitleNewsUIElement& view) override { view.RebuildLayout(); }

  Ref<Object> m_socialFooter, m_placedFooter;  // a template, and its copy below the articles
  Ref<Button> m_closeButton;
};

class HomeBannerCurrency : public Component {
  DECLARE_FIELDS();

 public:
  void SetQuantity(int quantity);  // below 1 it hides

 private:
  Ref<Text> m_currencyQuantity;
};

class HomeBannerCurrencyInfo : public Component {
  DECLARE_FIELDS();

 public:
  void Show(std::string_view title, int coins, int gems);

 private:
  Ref<Text> m_title;
  Ref<HomeBannerCurrency> m_coins, m_gems;
};

class ZarnTitleNewsUIElement : public TitleNewsUIElement {
  DECLARE_FIELDS();

 public:
  void Setup(const std::string& newsId, const Picture& imageHeader, const std::string& title, base::DateTime date,
             const BodyElements& bodyElements, const Picture& newsIcon, bool isBanner) override;
  std::string GetDateString(base::DateTime date) const override;
  void RebuildLayout() override;

 private:
  Object* SetupElement(const SDK::ContentBodyElement& element, Object& parent) override;
  Object* SetupTextElement(const std::any& content, Object& parent) override;
  Object* SetupOfferItemElement(const std::any& content, Object& parent) override;
  Object* SetupCurrencyElement(const std::any& content);
  Object* SetupStarterPackElement(const std::any& content, Object& parent);

  Ref<Text> m_titleBody, m_dateBody;
  Ref<HomeBannerCurrencyInfo> m_currencyInfoPrefab;
  Ref<Object> m_backImages, m_popupContainer;  // without a header picture the first hides and the second moves
  Vec3 m_popupContainerNewPosition{0};
  std::optional<Vec3> m_popupContainerPosition;
  Ref<Object> m_content;  // emptied for a starter pack
  Ref<ZarnDummyLoader> m_dummyLoader;
};

}  // namespace Kalvon::ZarnVorda
