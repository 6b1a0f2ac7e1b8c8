/*
 * Builds the store page, one section for each store that has a template, and rebuilds all of it
 * when the fetched stores differ from those shown. A fetch only marks a fill as due; OnFrame then
 * tries FillItems each frame until no purchase or open popup holds it back.
 */
#include "client/screens/store/store_list.h"

#include "client/screens/store/store_assets.h"
#include "client/screens/store/store_screen.h"
#include "client/ui/popups/fade_background.h"
#include "sdk/store/core_store.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(PopulateStoreUI, MonoSingleton, m_sectionPrefab);

// So tomorrow's deals take the place of today's while the player looks on.
void PopulateStoreUI::OnSingletonAwake() {
  if (StoreUpdater* updater = StoreUpdater::Instance()) {
    // The |= keeps a fill due even if a later fetch matches what is shown.
    updater->OnStoresFetched.Add(*this, [this, updater] { m_fillIsDue |= updater->Stores() != m_shown; });
  }
}

void PopulateStoreUI::OnFrame() {
  if (!m_fillIsDue) return;
  if (ZarnStoreUI* page = ZarnStoreUI::Instance()) page->KeepPosition();
  FillItems();
}

// Also an offer that is only open would be lost with its cell.
void PopulateStoreUI::FillItems() {
  // An open popup holds back only a refill: while there are no sections yet, no cell can be lost,
  // so the first fill goes through.
  m_fillIsDue = std::ranges::any_of(GetObject().GetAllBelow<SectionStorePanel>(true), &SectionStorePanel::IsBuying) ||
                (!Sections().empty() && !FadeBackgroundUI::CloseStackIsEmpty());
  if (m_fillIsDue) return;
  Logger::Log("--->>> FillItems ");
  engine::DestroyChildren(GetObject());
  m_shown = StoreUpdater::HasInstance() ? StoreUpdater::Instance()->Stores() : StoreList();
  // Runs over a copy, so a change to m_shown during AddSection cannot upset the loop.
  for (const std::shared_ptr<SDK::CoreStore>& store : StoreList(m_shown)) AddSection(store);
}

void PopulateStoreUI::AddSection(const std::shared_ptr<SDK::CoreStore>& store) {
  const SectionStorePanel* sectionTemplate = TemplateOf(*store);
  if (!sectionTemplate) return;
  SectionStorePanel& section = engine::Copy(*sectionTemplate, GetObject());
  // A section that fails is removed, and the remaining stores are still added.
  try {
    store->StoreSeen();
    section.Initialize(store);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "The store {} cannot be shown", store->StoreId());
    engine::Destroy(section.GetObject());
  }
}

bool PopulateStoreUI::IsFilled() const {
  // all_of also holds for no sections, so an empty page counts as filled once no fill is due.
  return !m_fillIsDue && std::ranges::all_of(Sections(), &SectionStorePanel::IsFilled);
}

DEFINE_FIELDS(ZarnPopulateStoreUI, PopulateStoreUI);

const SectionStorePanel* ZarnPopulateStoreUI::TemplateOf(const SDK::CoreStore& store) const {
  const ZarnStoreUI* page = ZarnStoreUI::Instance();
  const SectionStorePanel* own = page ? page->SectionAsset(AssetsUtils::GetPrefabName(store)) : nullptr;
  return own ? own : PopulateStoreUI::TemplateOf(store);
}

}  // namespace Kalvon::ZarnVorda
