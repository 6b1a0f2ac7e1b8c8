/*
 * Fills one store's section with its title, countdown and item cells, and removes it when the
 * store closes. Initialize must come first, since the rest reads m_coreStore; until then OnFrame
 * does nothing. The plain section copies its cells at once, while the game's section first loads
 * the templates its items name and then runs the same InstantiateAllItems through its own
 * TemplateOf. Each frame renews the countdown and destroys the section once no time is left and no
 * cell is buying.
 */
#include "client/screens/store/store_section.h"

#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_screen.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/popup_ui.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/clock.h"
#include "sdk/core/core.h"
#include "sdk/store/core_store.h"
#include "sdk/store/store.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(SectionStorePanel, Component, m_titleStorePanelText, m_descriptionStorePanelText, m_countdownValue,
              m_countdowmContainer, m_gridLayoutGroup, m_storeItemPrefab);

void SectionStorePanel::Initialize(std::shared_ptr<SDK::CoreStore> store) {
  m_coreStore = std::move(store);
  FillData();
  InstantiateAllItems();
}

void SectionStorePanel::FillData() {
  LocalizeTitleAndDescription();
  SetCountdown();
}

void SectionStorePanel::LocalizeTitleAndDescription() {
  SetText(m_titleStorePanelText, ZarnLoc::GetStoreLoc(m_coreStore->StoreId() + ZarnLoc::kStoreItemNameSufix));
  if (!m_descriptionStorePanelText) return;
  m_descriptionStorePanelText->text = ZarnLoc::GetStoreLoc(m_coreStore->StoreId() + ZarnLoc::kStoreItemNameDescription);
}

void SectionStorePanel::InstantiateAllItems() {
  for (const SDK::CoreStoreItem& item : m_coreStore->CoreStoreItems()) {
    const StoreItemUIBase* cellTemplate = TemplateOf(item);
    if (!cellTemplate) continue;
    StoreItemUIBase& cell = engine::Copy(*cellTemplate, m_gridLayoutGroup->GetObject());
    // An item that fails costs only its own cell: the copy is destroyed and the loop moves on.
    try {
      cell.Initialize(item, m_coreStore);
    } catch (const std::exception&) {
      Logger::LogException(std::current_exception(), "The store cannot show the item {}", item.ItemId());
      engine::Destroy(cell.GetObject());
    }
  }
}

bool SectionStorePanel::IsBuying() const { return std::ranges::any_of(Cells(), &StoreItemUIBase::IsBuying); }

std::int64_t SectionStorePanel::RemainingTime() const {
  return SDK::RunningCore().Store()->Availability().RemainingTime(m_coreStore->StoreDefinitionData());
}

// A purchase ends with its cell, so a store that closes meanwhile waits for the answer.
void SectionStorePanel::OnFrame() {
  if (!m_coreStore || !SDK::Core::Instance()) return;
  SetCountdown();
  if (RemainingTime() <= 0 && !IsBuying()) engine::Destroy(GetObject());
}

void SectionStorePanel::SetCountdown() {
  SetShown(m_countdowmContainer, m_coreStore->HasClosingTime());
  if (m_coreStore->HasClosingTime()) SetText(m_countdownValue, base::ToTimeText(RemainingTime()));
}

// ---- The game's section

DEFINE_FIELDS(ZarnSectionStorePanel, SectionStorePanel, m_descriptionContainer, m_dailyStoreKey, m_dailyStoreNamePrefix,
              m_dailyStoreExtraPadding, m_dailyTooltip, m_enabledWhenDaily, m_disabledWhenDaily, m_infoButton);

void ZarnSectionStorePanel::Initialize(std::shared_ptr<SDK::CoreStore> store) {
  // The base method is not called, as it would ask for the cells before their templates have
  // loaded.
  m_coreStore = std::move(store);
  FillData();
  base::Detach(LoadCells());
}

void ZarnSectionStorePanel::FillData() {
  Localize();
  SetCountdown();
  engine::Localization::Changed().Add(*this, [this] { Localize(); });

  SetShown(m_enabledWhenDaily, IsDaily());
  SetShown(m_disabledWhenDaily, !IsDaily());
  // This adds to the padding that is already there, so FillData may run only once for each
  // section.
  if (IsDaily()) m_gridLayoutGroup->padding.top += m_dailyStoreExtraPadding;

  const base::Value& data = m_coreStore->StoreDefinitionData().sourceData;
  const std::string description = SDK::ReadText(data, "description", base::EOnNotFound::LogError);
  if (!description.empty()) SetText(m_descriptionStorePanelText, ZarnLoc::GetTranslationOrDefault(description));
  SetShown(m_descriptionContainer, !description.empty());
  OnTap(m_infoButton, *this,
        [] { Ref(ZarnStoreUI::Instance())->InfoMsgAndButtonPopup()->ShowDropInfo("remoteStoreInfo"); });
}

bool ZarnSectionStorePanel::IsDaily() const {
  // The key may stand anywhere in the id, and case matters: with the key "daily", "shop_daily_2"
  // is daily and "shop_Daily" is not.
  return m_coreStore->StoreId().find(m_dailyStoreKey) != std::string::npos;
}

// A daily store has its title from its countdown.
void ZarnSectionStorePanel::Localize() {
  if (!IsDaily()) return LocalizeTitleAndDescription();
  SetText(m_descriptionStorePanelText, ZarnLoc::GetStoreLoc(m_dailyStoreNamePrefix + "description"));
}

// The deals change at the server's midnight, but their title follows the player's calendar.
void ZarnSectionStorePanel::NameDailyStore() {
  const std::int64_t today = base::ToLocalTime(SDK::RunningCore().Clock()->Time()).Day();
  // Monday is 1 and Sunday 7: day 0 gives (0 + 3) % 7 + 1 = 4, a Thursday, and day 4 gives 7 % 7 +
  // 1 = 1, a Monday.
  const std::int64_t weekday = (today + 3) % 7 + 1;  // 1970 began on a Thursday
  SetText(m_titleStorePanelText, ZarnLoc::GetStoreLoc(fmt::format("{}{}_name", m_dailyStoreNamePrefix, weekday)));
}

void ZarnSectionStorePanel::SetCountdown() {
  // Named again on each frame, so the title changes at the player's midnight while the page is
  // open.
  if (IsDaily()) NameDailyStore();
  const bool closes = m_coreStore->StoreDefinitionData().closing.has_value();
  SetShown(m_countdowmContainer, closes);
  if (!closes) return;
  // Kept from going below zero because a section with a purchase under way outlives its closing
  // time. With 5,430,000 ms left this gives 90 minutes, shown as "01h 30m"; hours run past 24
  // instead of turning into days.
  const std::int64_t minutes = std::max<std::int64_t>(RemainingTime(), 0) / base::MinuteMs;
  SetText(m_dailyTooltip,
          fmt::format("{} {:02}h {:02}m", ZarnLoc::GetStoreLoc("Tooltip daily store"), minutes / 60, minutes % 60));
}

Task<> ZarnSectionStorePanel::LoadCells() {
  std::vector<Task<>> loads;
  for (const SDK::CoreStoreItem& item : m_coreStore->CoreStoreItems()) {
    const std::string name = AssetsUtils::GetPrefab(item);
    // Items that share a template load it once. Adding further loaders does not disturb the
    // earlier ones, since a std::map never moves its elements.
    if (name.empty() || m_loaders.contains(name)) continue;
    loads.push_back(m_loaders[name].LoadAsync(fmt::format("Items/{}.prefab", name)));
  }
  for (const Task<>& load : loads) co_await load;
  // No await separates the flag from the cells, so a routine that polls IsFilled by the frame
  // finds them there. A store without items gets here too, with nothing to load.
  m_isFilled = true;
  InstantiateAllItems();
}

const StoreItemUIBase* ZarnSectionStorePanel::TemplateOf(const SDK::CoreStoreItem& item) const {
  auto loader = m_loaders.find(AssetsUtils::GetPrefab(item));
  // LoadCells makes a loader for each name it finds, so a missing one means that the item has no
  // name. A loader without a valid result gives null without this message, and the item gets no
  // cell.
  if (loader == m_loaders.end()) Logger::LogError("The store item {} names no cell in its \"asset\"", item.ItemId());
  if (loader == m_loaders.end() || !loader->second.IsValid()) return nullptr;
  return loader->second.GetResult()->root->Get<StoreItemUIBase>();
}

void ZarnSectionStorePanel::SetEnclosingShown(const Object& part, bool shown) {
  auto* section = part.GetAbove<ZarnSectionStorePanel>();
  if (!section) return;
  section->SetActive(shown);
  if (ZarnStoreUI* store = ZarnStoreUI::Instance()) store->RebuildContent();
}

}  // namespace Kalvon::ZarnVorda
