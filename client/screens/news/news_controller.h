#pragma once
// The news window, and the banners that come over Home by themselves.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
struct HomeBanner;
struct News;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

struct RateAppData;
class TitleNewsUIElement;

class TitleNewsController : public MonoSingleton<TitleNewsController> {
  DECLARE_FIELDS();

 public:
  // ---- The news
  void Show();
  void Hide();
  void BackButtonPressed();  // from an article to the list, and from the list out
  virtual Task<> LoadTitleNews();
  bool IsFetchingData() const { return m_isFetchingData; }  // news or a banner; one at a time

  // ---- The banners
  virtual Task<bool> TryShowHomebanner();  // whether there was one
  virtual bool HomebannerAllowed();
  virtual Task<bool> ValidateNews(std::shared_ptr<const SDK::News> news);  // not when none of its offers can be bought
  static bool CanShowHomeBanner(const SDK::News& news);                    // not when it expires before its own date
  bool HomeBannerIsActive() const;
  void HideHomeBanner();

 protected:
  void OnSingletonAwake() override;
  virtual void RebuildHomeBannerLayout(TitleNewsUIElement& view);

  Ref<Object> titleNewsRoot;

 private:
  using Banner = std::shared_ptr<SDK::HomeBanner>;
  struct Prefab {
    std::string id;
    Ref<TitleNewsUIElement> element;

    void Describe(engine::Fields& fields);
  };

  Task<Ref<TitleNewsUIElement>> CreateUINewsElement(SDK::News news);
  const TitleNewsUIElement& GetPrefab(const std::string& id) const;
  void ElementMainButtonPressed(TitleNewsUIElement& view);
  void ElementCloseButtonPressed(TitleNewsUIElement& view);
  void LoadHeader(const std::string& title);

  Task<> ShowExpandedNews(Banner news);
  Task<> ShowExpandedNews(Banner news, Ref<TitleNewsUIElement> view);
  static void ShowRateApp(const RateAppData& data);
  Task<bool> FillHomeBanner(Banner news, Ref<TitleNewsUIElement> view);

  std::vector<Prefab> titleNewsUIElementPrefabs;
  Ref<TitleNewsUIElement> homeBanner, starterPack;
  Ref<Object> m_headerNewsBannerRoot, m_visualRoot, m_communityHubRoot;
  Ref<Text> m_HeaderNewsTitle;

  bool m_isFetchingData = false, m_isLoadingNews = false;
  std::set<std::string> m_bannersWithoutOffer;  // until the stores change, by the article's id
  base::Subscription m_bannerClosed;
};

}  // namespace Kalvon::ZarnVorda
