/*
 * Runs two flows that share one window: the list of news articles, and single banners over Home.
 * Show starts LoadTitleNews, which rebuilds the list, and a press on an article hides its
 * neighbours until the list is loaded again. TryShowHomebanner asks the SDK for the next banner
 * that ValidateNews accepts, and ShowExpandedNews either fills a view with it or reports it as
 * seen. Both flows set m_isFetchingData but only the news set m_isLoadingNews, so the two flags
 * together tell which one is running.
 */
#include "client/screens/news/news_controller.h"

#include "client/app/core/app_core.h"
#include "client/app/services/rating.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/news/news_view.h"
#include "client/screens/store/store_updater.h"
#include "client/ui/popups/please_wait_popup.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/json_tools.h"
#include "platform/base/main_queue.h"
#include "platform/engine/services/device.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/items.h"
#include "sdk/liveops/content/home_banners.h"
#include "sdk/liveops/content/news_controller.h"
#include "sdk/store/core_store_item.h"
#include "sdk/tutorial/tutorial_manager.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

using ElementType = SDK::TitleNewsBodyElementType;

const SDK::ContentBodyElement* FirstOfType(const BodyElements& elements, std::initializer_list<ElementType> types) {
  // The order of the elements decides, not that of the types: an ImageHeaderAddressable that
  // stands before an ImageHeader is the one returned. The pointer leads into the elements and is
  // valid only as long as they are.
  const auto found = std::ranges::find_first_of(elements, types, {}, &SDK::ContentBodyElement::type);
  return found == elements.end() ? nullptr : &*found;
}

// The first element of these types decides, also when it has no content.
template <class T>
T FirstContent(const BodyElements& elements, std::initializer_list<ElementType> types, T withoutElement = {}) {
  const SDK::ContentBodyElement* element = FirstOfType(elements, types);
  if (!element) return withoutElement;
  // A cast through a pointer gives null for another type instead of throwing. A PrefabId element
  // whose content is no string thus gives an empty id and not "default", and GetPrefab has to fall
  // back.
  const T* content = std::any_cast<T>(&element->bodyObject);
  return content ? *content : T{};
}

std::string GetPrefabId(const BodyElements& elements) {
  return FirstContent<std::string>(elements, {ElementType::PrefabId}, "default");
}

TitleNewsUIElement::Picture GetImageHeader(const BodyElements& elements) {
  return FirstContent<TitleNewsUIElement::Picture>(elements,
                                                   {ElementType::ImageHeader, ElementType::ImageHeaderAddressable});
}

TitleNewsUIElement::Picture GetNewsIcon(const BodyElements& elements) {
  return FirstContent<TitleNewsUIElement::Picture>(elements, {ElementType::NewsIcon});
}

// The view may be destroyed during the two frames of waiting, so the layout is held as a Ref and
// tested before use.
Routine ForceRebuildLayoutImmediate(Ref<Rect> layout) {
  co_await engine::EndOfFrame{};
  co_await engine::EndOfFrame{};
  if (layout) engine::RebuildLayoutNow(*layout);
}

}  // namespace

void TitleNewsController::Prefab::Describe(engine::Fields& fields) { fields("id, element", id, element); }

DEFINE_FIELDS(TitleNewsController, MonoSingleton, titleNewsUIElementPrefabs, homeBanner, starterPack, titleNewsRoot,
              m_headerNewsBannerRoot, m_HeaderNewsTitle, m_visualRoot, m_communityHubRoot, &TitleNewsController::Show,
              &TitleNewsController::Hide, &TitleNewsController::BackButtonPressed);

void TitleNewsController::OnSingletonAwake() {
  // The condition covers the search for a banner as well as its display, so the queue is held
  // before the banner is on the screen.
  PopupQueue::HoldWhile(*this, [this] { return m_isFetchingData || HomeBannerIsActive(); });
  if (StoreUpdater::HasInstance()) {
    // A new stock can hold offers that can be bought, so the banners turned down earlier get
    // another check.
    StoreUpdater::Instance()->OnStoresFetched.Add(*this, [this] { m_bannersWithoutOffer.clear(); });
  }
}

// ---- The news

void TitleNewsController::Show() {
  m_visualRoot->SetActive(true);
  m_communityHubRoot->SetActive(true);
  // During a load of the news this only makes the window visible. During a look for a banner the
  // load is started all the same and waits for its turn.
  if (!m_isLoadingNews) base::Detach(LoadTitleNews());
}

void TitleNewsController::Hide() {
  m_visualRoot->SetActive(false);
  // Only the banner flow sets the first flag without the second, so a load of the news leaves the
  // wait popup alone.
  if (m_isFetchingData && !m_isLoadingNews) PleaseWaitPopup::SetVisible(false);
}

void TitleNewsController::BackButtonPressed() {
  // The header banner is active only while the list is shown, as LoadHeader switches it off for an
  // article. From an article the list is loaded anew, because its other entries were switched off.
  if (m_headerNewsBannerRoot->ActiveSelf()) return Hide();
  base::Detach(LoadTitleNews());
}

Task<> TitleNewsController::LoadTitleNews() {
  while (m_isFetchingData && !m_isLoadingNews) co_await base::MainQueue::NextFrame();  // a look for a banner is short
  // Tested again after the wait: several calls may have waited for the same banner, and the first
  // to go on takes both flags while the others leave.
  if (m_isLoadingNews) co_return;

  m_isFetchingData = m_isLoadingNews = true;
  base::OnExit done([this] { m_isFetchingData = m_isLoadingNews = false; });
  m_headerNewsBannerRoot->SetActive(true);
  m_HeaderNewsTitle->SetActive(false);
  engine::DestroyChildren(*titleNewsRoot);
  engine::ShowListLoading(*titleNewsRoot);
  try {
    const std::vector<SDK::News> articles =
        co_await SDK::RunningCore().NewsController()->UpdateNewsFromBackend(UnityCore::GetCurrentLanguageCode());
    for (const SDK::News& article : articles) {
      const Ref<TitleNewsUIElement> view = co_await CreateUINewsElement(article);
      view->EventMainButtonPressed.Add(*this, [this](TitleNewsUIElement& it) { ElementMainButtonPressed(it); });
      view->EventCloseButtonPressed.Add(*this, [this](TitleNewsUIElement& it) { ElementCloseButtonPressed(it); });
    }
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while loading TitleNews:");
  }
  // Articles made before an exception stay in the list, and counting the children keeps such a
  // partial list from being marked as empty.
  engine::ShowListFilled(*titleNewsRoot, titleNewsRoot->ChildCount() == 0);
}

Task<Ref<TitleNewsUIElement>> TitleNewsController::CreateUINewsElement(SDK::News news) {
  const std::optional<BodyElements> body = co_await BodyDeserializer::ParseBodyElements(news.body, true);
  // A body that cannot be parsed counts as one without elements, so the article still appears,
  // with the default template and its title.
  const BodyElements elements = body.value_or(BodyElements());
  TitleNewsUIElement& view = engine::Copy(GetPrefab(GetPrefabId(elements)), titleNewsRoot);
  view.SetActive(true);
  view.Setup(news.newsId, GetImageHeader(elements), news.title, news.timestamp, elements, GetNewsIcon(elements), false);
  co_return view;
}

const TitleNewsUIElement& TitleNewsController::GetPrefab(const std::string& id) const {
  const auto found = std::ranges::find(titleNewsUIElementPrefabs, id, &Prefab::id);
  if (found != titleNewsUIElementPrefabs.end()) return *found->element;
  // This ends the recursion below: an unknown id is looked up once more as "default", and without
  // that entry the call throws instead of repeating itself for ever.
  if (id == "default") throw std::runtime_error("The news have no default template");
  Logger::LogError("The news have no template \"{}\"", id);
  return GetPrefab("default");
}

void TitleNewsController::ElementMainButtonPressed(TitleNewsUIElement& view) {
  // The article opens in place, and its neighbours are switched off rather than destroyed. A press
  // on one that is open already only rebuilds the layout and moves the list.
  if (!view.IsExpanded()) {
    view.ExpandedView(false);
    LoadHeader(view.GetTitle());
    for (int i = 0; i < titleNewsRoot->ChildCount(); ++i) {
      titleNewsRoot->Child(i)->SetActive(titleNewsRoot->Child(i) == &view.GetObject());
    }
  }
  Run(ForceRebuildLayoutImmediate(titleNewsRoot->GetRect()));
  if (ScrollView* list = titleNewsRoot->GetAbove<ScrollView>()) list->SetVerticalPosition(1);
}

void TitleNewsController::ElementCloseButtonPressed(TitleNewsUIElement&) { base::Detach(LoadTitleNews()); }

// The article's title takes the place of the list's.
void TitleNewsController::LoadHeader(const std::string& title) {
  m_headerNewsBannerRoot->SetActive(false);
  m_HeaderNewsTitle->SetActive(true);
  m_HeaderNewsTitle->text = title;
}

// ---- The banners

bool TitleNewsController::HomeBannerIsActive() const {
  return (homeBanner && homeBanner->GetObject().ActiveSelf()) || (starterPack && starterPack->GetObject().ActiveSelf());
}

void TitleNewsController::HideHomeBanner() { homeBanner->SetActive(false); }

bool TitleNewsController::HomebannerAllowed() {
  const SDK::Core& core = SDK::RunningCore();
  const bool hasMatchRewards = core.LastMatchRewards() && !core.LastMatchRewards()->Empty();
  return !IsTutorialRunning() && !hasMatchRewards && !HomeBannerIsActive() && !m_isFetchingData;
}

Task<bool> TitleNewsController::TryShowHomebanner() {
  if (!HomebannerAllowed()) co_return false;
  // HomebannerAllowed looks at this flag too, but it is virtual and an override may leave that
  // out. Two searches at once would clear each other's flag.
  if (m_isFetchingData) {
    Logger::LogWarning("Attempted to load homebanner while load is already in progress");
    co_return false;
  }
  m_isFetchingData = true;
  base::OnExit done([this] { m_isFetchingData = false; });
  try {
    const SDK::HomeBannerController::Predicate isValid = [self = Ref(this)](Banner candidate) {
      return self->ValidateNews(std::move(candidate));
    };
    const Banner banner = co_await SDK::RunningCore().HomeBannerController()->GetNextVisibleHomeBanner(isValid);
    if (!banner) co_return false;
    Logger::Log("Displaying home banner: {}", TextOf(banner->body));
    co_await ShowExpandedNews(banner);
    // True says that a banner was found, not that it is on the screen: ShowExpandedNews may have
    // reported it as seen without showing it.
    co_return true;
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while showing a home banner:");
    co_return false;
  }
}

Task<bool> TitleNewsController::ValidateNews(std::shared_ptr<const SDK::News> news) {
  if (!news) {
    Logger::Log("News are null");
    co_return false;
  }
  if (news->body.IsNone()) {
    Logger::Log("News lack body {}", news->ToHumanReadableString());
    co_return false;
  }
  // Asked before the parse, so a banner turned down for its offers is not parsed again until the
  // stores are fetched. The other reasons for turning one down are not remembered.
  if (m_bannersWithoutOffer.contains(news->newsId)) co_return false;
  const std::optional<BodyElements> elements = co_await BodyDeserializer::ParseBodyElements(news->body, false);
  if (!elements) {
    Logger::Log("News body has no elements");
    co_return false;
  }
  // Without an offer element the banner passes. With three offers, one that can be bought is
  // enough; an element whose object is no CoreStoreItem counts as one that cannot.
  const bool isValid = !FirstOfType(*elements, {ElementType::OfferStoreItemId}) ||
                       std::ranges::any_of(*elements, [](const SDK::ContentBodyElement& element) {
                         const auto* item = std::any_cast<SDK::CoreStoreItem>(&element.bodyObject);
                         return item && item->CanPurchase();
                       });
  if (!isValid) {
    Logger::Log("News contain offers but none are valid id:{}", news->newsId);
    m_bannersWithoutOffer.insert(news->newsId);
  }
  co_return isValid;
}

bool TitleNewsController::CanShowHomeBanner(const SDK::News& news) {
  const BodyElements elements =
      SDK::NewsBodyDeserializer::ParseBodyElements(news.body, news.bodyType).value_or(BodyElements());
  // The expiration is compared in Unix seconds with the article's own timestamp. For a timestamp
  // of 1000 an expiration of "1001" passes and "1000" does not; without the element the banner
  // passes.
  const SDK::ContentBodyElement* expiration = FirstOfType(elements, {ElementType::Expiration});
  // One that cannot be read counts as passed, or this banner would stand before all others for ever.
  return !expiration || ToLong(expiration->rawContent).value_or(0) > ToUnixTimestampSeconds(news.timestamp);
}

Task<> TitleNewsController::ShowExpandedNews(Banner news) {
  const std::optional<BodyElements> elements = co_await BodyDeserializer::ParseBodyElements(news->body, false);
  if (!elements) {
    Logger::Log("Discarded news, no body elements");
    co_return;
  }
  // The first of the two types in the body chooses the view: a StarterPack gets its own, a RateApp
  // gets none, and a banner with neither goes into homeBanner.
  const SDK::ContentBodyElement* special = FirstOfType(*elements, {ElementType::StarterPack, ElementType::RateApp});
  Ref<TitleNewsUIElement> view = special ? starterPack : homeBanner;
  if (special && special->type == ElementType::RateApp) {
    if (const auto* data = std::any_cast<RateAppData>(&special->bodyObject)) ShowRateApp(*data);
    // The null view leads the next call to report the banner as seen, so the request for a rating
    // is done with after this one time.
    view = nullptr;
  }
  co_await ShowExpandedNews(news, view);
}

Task<> TitleNewsController::ShowExpandedNews(Banner news, Ref<TitleNewsUIElement> view) {
  PleaseWaitPopup::Scope waiting;
  bool isFilled = false;
  if (view && CanShowHomeBanner(*news)) isFilled = co_await FillHomeBanner(news, view);
  // Whatever could not be shown is reported as seen, so that it does not keep its place before the
  // banners after it.
  if (!isFilled) {
    SDK::RunningCore().HomeBannerController()->BannerSeen(news);
    co_return;
  }

  // The handler holds the banner by shared pointer until the view is closed, and only then is it
  // reported as seen. Hide and HideHomeBanner alone do not report it.
  m_bannerClosed = view->EventCloseButtonPressed.Add([this, news](TitleNewsUIElement& closed) {
    Hide();
    closed.SetActive(false);
    SDK::RunningCore().HomeBannerController()->BannerSeen(news);
  });
  view->ExpandedView(true);
  // The banner stands in the same window as the news, so the hub is switched off here and Show
  // switches it on again.
  m_communityHubRoot->SetActive(false);
  m_visualRoot->SetActive(true);
  view->SetActive(true);
  RebuildHomeBannerLayout(*view);
}

Task<bool> TitleNewsController::FillHomeBanner(Banner news, Ref<TitleNewsUIElement> view) {
  const std::optional<BodyElements> elements = co_await BodyDeserializer::ParseBodyElements(news->body, true);
  // The view may have been destroyed during the parse, so it is tested only now. The caller relies
  // on this: a result of true means that there is a view to use.
  if (!view) {
    Logger::LogError("Home Banner object is null!");
  } else if (!elements) {
    Logger::LogError("Failed to deserialize body elements");
  } else {
    // The null icon leaves the view's own icon as it is. The last argument makes leaving for a
    // menu close the view, which also reports the banner as seen.
    view->Setup(news->newsId, GetImageHeader(*elements), news->title, news->timestamp, *elements, nullptr, true);
    co_return true;
  }
  co_return false;
}

void TitleNewsController::RebuildHomeBannerLayout(TitleNewsUIElement& view) {
  Run(ForceRebuildLayoutImmediate(view.GetRect()));
}

void TitleNewsController::ShowRateApp(const RateAppData& data) {
  using enum engine::Device::Platform;
  const auto platform = engine::Device::GetPlatform();
  const bool asksFirst = platform == Android  ? data.showRateUIAndroid
                         : platform == IPhone ? data.showRateUIiOS
                                              : data.showRateUIDefault;
  asksFirst ? UnityCore::Instance()->PreRateApp() : RateApplication::RateNow();
}

}  // namespace Kalvon::ZarnVorda
