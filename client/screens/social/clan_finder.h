#pragma once
// The search for a clan by its name.

#include "client/screens/social/clan_cards.h"
#include "client/ui/common/ui_items.h"

namespace Kalvon::ZarnVorda {

class ClanFinderBaseUI : public Component {
  DECLARE_FIELDS();

 public:
  using Clans = std::vector<std::shared_ptr<SDK::Clan>>;

  void Show();
  void Hide() { m_visualRoot->Hide(); }
  bool IsBeingShown() const { return m_visualRoot->IsBeingShown(); }

  virtual void SearchAsync();

 protected:
  void OnWake() override;
  void Initialize();  // once
  virtual void FillView();

  virtual void OnStartSearch() = 0;
  virtual void OnSuccessSearch(const Clans& clans, const std::string& message) = 0;
  virtual void OnFailSearch(const std::string& message) = 0;

  void UpdateItems(const Clans& clans);
  void CleanResults();

  Ref<Object> m_clanContent;
  Ref<engine::TextInput> m_clanNameInputField;
  // A request has a record of its own, and only the newest one is heard.
  std::shared_ptr<SDK::Clan> m_clan;

 private:
  Ref<UIItemBase> m_visualRoot;
  Ref<ClanItemBase> m_itemTemplate;
  Ref<Button> m_searchBtn;
  bool m_initialized = false;
};

class ClanFinderUI : public ClanFinderBaseUI {
  DECLARE_FIELDS();

  void OnStartSearch() override;
  void OnSuccessSearch(const Clans& clans, const std::string& message) override;
  void OnFailSearch(const std::string& message) override;
};

// While the name is empty it recommends clans that have room.
class ZarnClanFinderUI : public ClanFinderBaseUI {
  DECLARE_FIELDS();

 public:
  void SearchAsync() override;

 private:
  void OnWake() override;
  void FillView() override;
  void OnInputValueChange(const std::string& value);
  Task<> FillRecommendationsAsync();
  void SetLoadingAnimationState(bool state);

  void OnStartSearch() override { SetLoadingAnimationState(true); }
  void OnSuccessSearch(const Clans& clans, const std::string& message) override;
  void OnFailSearch(const std::string& message) override;

  Ref<Object> m_loadAnimation;
  bool m_recommendationsAreDirty = false;  // the list shows something else
  bool m_isRecommending = false;
};

}  // namespace Kalvon::ZarnVorda
