#pragma once
// The ways to help and to the legal texts: buttons, a menu of them, and links inside a text. All follow the support
// links of the game data.

#include "client/app/core/singleton.h"
#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Beside a button, which does what it was told last.
class SupportMenu_Btn : public Component {
  DECLARE_FIELDS();

 public:
  virtual void SetLink(const std::string& text, const std::string& url);
  virtual void SetAction(const std::string& btnText, std::function<void()> action);  // the text is a term

 protected:
  void Bind(std::function<void()> action);

  Ref<Text> m_text;  // may be absent

 private:
  base::Subscription m_action;
};

// Labelled by the link's id. A link to help opens the questions of customer support instead of its address.
class ZarnSupportMenuBtn : public SupportMenu_Btn {
  DECLARE_FIELDS();

 public:
  static constexpr char kHelpSupportKey[] = "helpAndSupport";

  void SetLink(const std::string& id, const std::string& url) override;

 private:
  std::string m_localizationPrefix = "SettingsMenu/";
  bool m_helpOpensFAQs = true;  // off beside a button that does that already
};

class SupportMenu : public MonoSingleton<SupportMenu> {
  DECLARE_FIELDS();

 public:
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }
  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }
  const Ref<Button>& CloseButton() const { return m_closeBtn; }

  static void OpenLink(const std::string& url);  // a document that the game has fetched opens in the game
  static void ShowFAQs();
  static void ShowContactUs();

 private:
  void OnSingletonAwake() override;

  Ref<Object> m_visualRoot, m_buttonsHolder;
  Ref<Button> m_closeBtn, m_faqsButton, m_supportTicketButton;
  Ref<SupportMenu_Btn> m_buttonPrefab;
};

// Beside a text whose links carry the ids of support links.
class ZarnTMPSupportLink : public Component, public engine::IPointerDown {
  DECLARE_FIELDS();

 public:
  static void ClickedLinkWithID(const std::string& id);
  void OnPointerDown(const engine::PointerEvent& event) override;
};

}  // namespace Kalvon::ZarnVorda
