#pragma once
// One store on the page: its title, how long it stays, and a cell for each item.

#include "client/app/content/addressable_asset.h"
#include "client/screens/store/store_cell_base.h"

namespace Kalvon::ZarnVorda {

// The plain form: all cells at once, from one template.
class SectionStorePanel : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Initialize(std::shared_ptr<SDK::CoreStore> store);
  const std::shared_ptr<SDK::CoreStore>& CoreStore() const { return m_coreStore; }
  std::vector<StoreItemUIBase*> Cells() const {
    return m_gridLayoutGroup->GetObject().GetAllBelow<StoreItemUIBase>(true);
  }
  virtual bool IsFilled() const { return true; }
  bool IsBuying() const;
  std::int64_t RemainingTime() const;  // of its store, in milliseconds

 protected:
  void OnFrame() override;
  virtual void FillData();
  virtual void SetCountdown();
  virtual const StoreItemUIBase* TemplateOf(const SDK::CoreStoreItem&) const { return m_storeItemPrefab.Get(); }
  void LocalizeTitleAndDescription();
  void InstantiateAllItems();

  Ref<Text> m_titleStorePanelText, m_descriptionStorePanelText, m_countdownValue;
  Ref<Object> m_countdowmContainer;
  Ref<engine::LayoutGroup> m_gridLayoutGroup;
  std::shared_ptr<SDK::CoreStore> m_coreStore;

 private:
  Ref<StoreItemUIBase> m_storeItemPrefab;
};

// Each item names the template of its cell, and the cells come when all of those have loaded.
class ZarnSectionStorePanel : public SectionStorePanel {
  DECLARE_FIELDS();

 public:
  void Initialize(std::shared_ptr<SDK::CoreStore> store) override;
  bool IsFilled() const override { return m_isFilled; }

  // The section in which the part lies, when there is one. The list closes or opens the gap at once.
  static void SetEnclosingShown(const Object& part, bool shown);

 private:
  void FillData() override;
  void SetCountdown() override;
  const StoreItemUIBase* TemplateOf(const SDK::CoreStoreItem& item) const override;
  bool IsDaily() const;
  void Localize();
  void NameDailyStore();
  Task<> LoadCells();

  Ref<Object> m_descriptionContainer;
  std::string m_dailyStoreKey = "daily";  // part of the id of a daily store, whose title is the weekday's
  std::string m_dailyStoreNamePrefix = "dailyStore_";
  int m_dailyStoreExtraPadding = 0;
  Ref<Text> m_dailyTooltip;
  std::vector<Ref<Object>> m_enabledWhenDaily, m_disabledWhenDaily;
  Ref<Button> m_infoButton;

  std::map<std::string, AddressableAsset<engine::Template>> m_loaders;  // by the name of a cell's template
  bool m_isFilled = false;
};

}  // namespace Kalvon::ZarnVorda
