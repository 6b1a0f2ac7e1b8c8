/*
 * The popup is filled by one InstantiateLanguage call for each language and shown or hidden
 * through its visual root. CleanPopup empties the holder; without it, a second filling would put
 * its buttons beside the old ones.
 */
#pragma once
// One button for each language. A choice hides the popup.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ZarnSelectLanguageBtn : public Component {
  DECLARE_FIELDS();

 public:
  using Action = std::function<void(ZarnSelectLanguageBtn&)>;

  void Initialize(int index, std::string_view language, Action actionOnTapped);
  void SetLangButtonAction(Action action);  // one more
  int LangIndex() const { return m_langIndx; }

 private:
  Ref<Button> m_button;
  Ref<Text> m_language;
  // The caller's number for the language, which a tap action reads back through LangIndex to learn
  // what was chosen.
  int m_langIndx = 0;
};

class ZarnSelectLanguagePopup : public Component {
  DECLARE_FIELDS();

 public:
  void InstantiateLanguage(int index, std::string_view langName, ZarnSelectLanguageBtn::Action actionOnTapped);
  void CleanPopup() { DestroyChildren(*m_buttonsHolder, m_title.Get()); }
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }

 private:
  void OnWake() override;

  Ref<Object> m_visualRoot, m_buttonsHolder, m_title;
  Ref<Button> m_closeBtn;
  Ref<ZarnSelectLanguageBtn> m_buttonPrefab;
};

}  // namespace Kalvon::ZarnVorda
