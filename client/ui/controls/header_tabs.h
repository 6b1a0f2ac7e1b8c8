#pragma once
// The strip of tabs at the head of a screen, each bound to a panel by an id:
//
//   <HeaderTabs m_bottomTabImage="" m_selectedTabImage="">
//     <m_tabButtonsData>
//       <item id="Daily" holder="DailyTab" button="DailyTab" activeObjectsOnSelected="DailyTab/Mark"/>
//     </m_tabButtonsData>
//     <m_tabContentData> <item id="Daily" content="DailyList"/> </m_tabContentData>
//   </HeaderTabs>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class HeaderTabs : public Component {
 public:
  struct TabButtonVFXData {
    std::string id;
    bool isVisible = true, isActive = false;
    Ref<Rect> holder;
    Ref<Text> text, selectedText;
    std::string localizationKey;
    Ref<Button> button;
    std::vector<Ref<Object>> activeObjectsOnSelected, inactiveObjectsOnSelected;
    std::vector<Ref<ScrollView>> scrollRectsHorizontalToResetOnOpen, scrollRectsVerticalToResetOnOpen;
    float scrollRectsHorizontalDefaultValue = 0, scrollRectsVerticalDefaultValue = 1, scrollRectResetSmoothTime = 0;
    Ref<Rect> selectedPivot;  // where the highlight goes
    RECORD(id, isVisible, holder, text, selectedText, localizationKey, button, activeObjectsOnSelected,
           inactiveObjectsOnSelected, scrollRectsHorizontalToResetOnOpen, scrollRectsVerticalToResetOnOpen,
           scrollRectsHorizontalDefaultValue, scrollRectsVerticalDefaultValue, scrollRectResetSmoothTime, selectedPivot)
  };
  struct TabContentData {
    std::string id;
    Ref<Object> content;
    RECORD(id, content)
  };

  DECLARE_FIELDS();

 public:
  virtual void Initialize();  // once; selects the default tab, else the first
  virtual void Enable() { SetActive(true); }
  virtual void Disable() { SetActive(false); }

  // The open tab is closed first, also when it is the same one.
  virtual void ChangeTab(std::string tabId);
  virtual void AddChangeTabListener(std::string id, const base::Lifetime& owner, std::function<void()> onOpen,
                                    std::function<void()> onClose = {});
  virtual void RemoveChangeTabListener(std::string_view id, const base::Lifetime& owner);

  // An owner calls these in this order.
  void LocalizeAllTabButtons();
  void ToggleTabByID(std::string_view id, bool newVisibility);  // the holder follows with one of the next two
  void SetHolderVisibilityAuto();
  Routine SetButtonSizeByTMPs();  // shares the strip's width by that of the labels

  std::vector<TabButtonVFXData*> GetVisibleButtonsData();

 protected:
  void OnWake() override { Initialize(); }
  virtual void ChangeTabVFX(const std::string& tab);
  virtual void ChangeTabButton(const std::string& tab);
  virtual void ChangeTabContent(const std::string& tab);

  std::vector<TabButtonVFXData> m_tabButtonsData;
  std::vector<TabContentData> m_tabContentData;
  std::string m_defaultTabId;
  Ref<Object> m_bottomTabImage;
  Ref<Rect> m_selectedTabImage;
  float m_selectedTabMoveDuration = 0.2f;
  engine::Ease m_selectedTabMoveEase = engine::Ease::OutCubic;
  float m_spacing = 0;
  bool m_initialized = false;

 private:
  struct Listener {
    std::string id;
    const base::Lifetime* owner;
    std::weak_ptr<const void> life;
    std::function<void()> onOpen, onClose;
  };

  TabButtonVFXData* FindTab(std::string_view id);
  void Select(TabButtonVFXData& tab, bool selected);
  void HideContent(std::string_view id);

  std::vector<Listener> m_listeners;
};

class ZarnTabHeaderButton : public Component {
  DECLARE_FIELDS();

 public:
  engine::Button& Button() const { return *m_button; }
  Object& SelectedImage() const { return *m_selectedImage; }

 private:
  Ref<engine::Button> m_button;
  Ref<Object> m_selectedImage;
};

// Of these buttons the one tapped last shows its image.
class ZarnTabButtons : public Component {
  DECLARE_FIELDS();

 public:
  void SetSelectedButton(ZarnTabHeaderButton& onButton);
  ZarnTabHeaderButton* ActiveButton() const { return m_activeButton.Get(); }

 private:
  void OnWake() override;

  std::vector<Ref<ZarnTabHeaderButton>> m_tabButtons;
  Ref<ZarnTabHeaderButton> m_activeButton;
};

}  // namespace Kalvon::ZarnVorda
