/*
 * Presents the starter pack on the home screen and keeps in the player's custom data when it was
 * opened. ZarnDummyLoader loads the template that the banner data names, copies it into place and
 * calls its Setup. StarterPackTemplate then shows the lines of the bundle, and its close button
 * opens the offer: the date and the flag are written, and then ActionShowOffer tells the
 * listeners.
 */
#include "client/screens/store/starter_pack.h"

#include "client/screens/news/rich_body.h"
#include "client/screens/store/bundle_contents.h"
#include "client/screens/store/drop_slots.h"
#include "client/screens/store/item_panels.h"
#include "client/screens/store/store_items.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/clock.h"
#include "platform/base/date_time.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/saturate.h"
#include "sdk/store/core_store_item.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr char kCanShowStarterPack[] = "canShowStarterPack", kStarterPackOpenedDate[] = "StarterPackOpenedDate";

// It outlives the banner.
Task<> OpenAndAnnounceStarterPack() {
  // The event waits for both writes, so a listener that asks CanShow does so after them.
  co_await StarterPackOffer::Open();
  StarterPackTemplate::ActionShowOffer.Raise();
}

}  // namespace

bool StarterPackOffer::IsOne(const SDK::CoreStoreItem& item) { return item.CustomData().Find(kDurationKey); }

Task<> StarterPackOffer::Open() {
  // The date goes first: once the flag is set, the time from which the offer counts has already
  // been written.
  co_await SDK::SignedInUser().SetCustomDataByKey(kStarterPackOpenedDate, base::UtcNow());
  co_await SDK::SignedInUser().SetCustomDataByKey(kCanShowStarterPack, true);
}

bool StarterPackOffer::CanShow() {
  // A missing flag, or one that is no boolean, means that the pack is not shown.
  return SDK::SignedInUser().GetCustomData(kCanShowStarterPack).As<bool>().value_or(false);
}

std::int64_t StarterPackOffer::GetElapsedTime() {
  const SDK::User* user = SDK::User::GetInstance();
  // Without a user, or with a date that cannot be read as a number, the result is 0, the same as
  // for a pack not yet opened.
  const std::optional<std::int64_t> opened = user ? ToLong(user->GetCustomData(kStarterPackOpenedDate)) : std::nullopt;
  return opened ? base::DateTime::Now() - base::DateTime::Clamped(*opened) : 0;
}

DEFINE_FIELDS(GameHomeBannerPrefab, Component, m_description);

void GameHomeBannerPrefab::Setup(const StarterPackData& data, Ref<Button> closeButton) {
  HideWith(closeButton);
  SetText(m_description, ZarnLoc::GetTranslationOrDefault(data.description));
}

// Kept apart from Setup so that DefaultGoToStoreTemplate can take the closing alone and leave the
// description as laid out.
void GameHomeBannerPrefab::HideWith(const Ref<Button>& closeButton) {
  OnTap(closeButton, *this, [this] { SetActive(false); });
}

DEFINE_FIELDS(StarterPackTemplate, GameHomeBannerPrefab, m_card, m_coinCurrency, m_gemCurrency, m_cardRarityInfo,
              m_cardRaritySlotPrefab, m_color);

void StarterPackTemplate::Setup(const StarterPackData& data, Ref<Button> closeButton) {
  GameHomeBannerPrefab::Setup(data, closeButton);
  OnTap(closeButton, *this, [] { base::Detach(OpenAndAnnounceStarterPack()); });

  // Each stadium has a bundle of its own: "pack" at stadium index 2 looks up "pack2". If that is
  // unknown, the description and the close button are already set up, but no line is shown.
  const std::string id = data.bundle + std::to_string(SDK::SignedInUser().CurrentStadiumIndex());
  const BundleContentPtr content = BundleUtils::Instance().GetBundleContent(id);
  if (!content) return Logger::LogError("[Starter Pack Home Banner] bundle {} not found", id);
  for (const SDK::BundleContentDefinition& line : content->bundleContentDefinitions) ShowLine(data.bundle, line);
}

void StarterPackTemplate::ShowLine(const std::string& bundleId, const SDK::BundleContentDefinition& line) {
  const int quantity = SDK::Saturate(line.quantity);
  if (line.itemType == "currency") {
    // Any currency other than gems is shown in the coin field.
    const bool isGem = line.itemId == StoreUtilities::kGemID;
    m_gemCurrency->SetActive(isGem);
    m_coinCurrency->SetActive(!isGem);
    (isGem ? m_gemCurrency : m_coinCurrency)->SetCurrencyText(quantity);
  } else if (line.itemType == "card") {
    m_card->SetActive(true);
    m_card->SetContent(line.itemId, quantity);
  } else if (line.itemType == "bundle") {
    BundleUtils& bundles = BundleUtils::Instance();
    // An inner bundle is shown only by its card rarities, not by its own lines. One that is not in
    // the dictionary is passed over without a log.
    const SDK::BundleContents* lines = bundles.GetBundleFromDictionary(line.itemId);
    if (!lines) return;
    const BundleContentPtr inner = bundles.GetBundleContent(bundleId, *lines);
    m_cardRarityInfo->SetActive(true);
    for (const auto& [rarity, drop] : inner->cardRarity) {
      // These slots are fresh copies under the info object, not pooled ones as in RarityPanel.
      Object& slot = engine::Copy(*m_cardRaritySlotPrefab, m_cardRarityInfo);
      ShowRarityDrop(*Ref(slot.Get<ZarnCurrencyText>()), rarity, drop, *m_color);
    }
  }
}

DEFINE_FIELDS(ZarnDummyLoader, Component);

void ZarnDummyLoader::Setup(const StarterPackData& data, Ref<Button> closeButton) {
  // The load may end after Setup has returned, so the data and the button are captured by value.
  // Nothing is shown when no template arrives, and a copy without a GameHomeBannerPrefab gets no
  // Setup.
  m_loader.Load(data.prefabID, [=, this](engine::Asset<engine::Template> banner) {
    if (!banner) return;
    if (auto* view = engine::Copy(*banner->root, GetObject()).Get<GameHomeBannerPrefab>()) {
      view->Setup(data, closeButton);
    }
  });
}

DEFINE_FIELDS(DefaultGoToStoreTemplate, GameHomeBannerPrefab);

}  // namespace Kalvon::ZarnVorda
