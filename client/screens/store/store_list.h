#pragma once
// Makes the sections of the store page. It lies below the page's visual root, since filling starts the time of the
// offers that run from the player's first look.

#include "client/screens/store/store_section.h"
#include "client/screens/store/store_updater.h"

namespace Kalvon::ZarnVorda {

class PopulateStoreUI : public MonoSingleton<PopulateStoreUI> {
  DECLARE_FIELDS();

 public:
  void FillItems();  // anew, from the updater's stores; not before a purchase that is under way has ended
  std::vector<SectionStorePanel*> Sections() const { return GetObject().GetAllBelow<SectionStorePanel>(); }
  bool IsFilled() const;  // with all cells

 protected:
  virtual const SectionStorePanel* TemplateOf(const SDK::CoreStore&) const { return m_sectionPrefab.Get(); }

 private:
  void OnSingletonAwake() override;
  void OnEnable() override { FillItems(); }
  void OnFrame() override;
  void AddSection(const std::shared_ptr<SDK::CoreStore>& store);

  Ref<SectionStorePanel> m_sectionPrefab;
  StoreList m_shown;
  bool m_fillIsDue = false;
};

// A store's "asset" chooses among the page's kinds of section.
class ZarnPopulateStoreUI : public PopulateStoreUI {
  DECLARE_FIELDS();

  const SectionStorePanel* TemplateOf(const SDK::CoreStore& store) const override;
};

}  // namespace Kalvon::ZarnVorda
