/*
 * Binds buttons and text links to the support links of the game data. A button is given an id and
 * an address; a tap then opens the questions of customer support, a document shown in the game, or
 * the address itself. SupportMenu creates a button for each link that has an address, while
 * ZarnTMPSupportLink starts from the id inside a text.
 */
#include "client/screens/account/support_links.h"

#include "client/app/services/customer_support.h"
#include "client/screens/news/legal_files.h"
#include "client/ui/common/views.h"
#include "platform/engine/services/links.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/content/rich_text_provider.h"

namespace Kalvon::ZarnVorda {
namespace {

// Gives an empty set when the core or its game data is missing, so callers can look up or loop
// without a check. The set is static because a reference to it is returned.
const SDK::SupportLinks& LinksOfGameData() {
  static const SDK::SupportLinks none;
  const SDK::Core* core = SDK::Core::Instance();
  return core && core->GameData() ? core->GameData()->supportLinks : none;
}

}  // namespace

DEFINE_FIELDS(SupportMenu_Btn, Component, m_text);

void SupportMenu_Btn::SetLink(const std::string& text, const std::string& url) {
  SetText(m_text, text);
  Bind([url] { SupportMenu::OpenLink(url); });
}

void SupportMenu_Btn::SetAction(const std::string& btnText, std::function<void()> action) {
  if (m_text) m_text->SetTerm(btnText);
  Bind(std::move(action));
}

void SupportMenu_Btn::Bind(std::function<void()> action) {
  // Assigning the new subscription replaces the one held before, which is how the earlier action
  // is dropped. Without keeping it in the field, taps would add up.
  m_action = Ref(GetObject().Get<Button>())->clicked.Add(std::move(action));
}

DEFINE_FIELDS(ZarnSupportMenuBtn, SupportMenu_Btn, m_localizationPrefix, m_helpOpensFAQs);

void ZarnSupportMenuBtn::SetLink(const std::string& id, const std::string& url) {
  // Looks for the key anywhere in the id, so the variants per language, such as
  // "helpAndSupport_2", open the questions too.
  if (m_helpOpensFAQs && id.find(kHelpSupportKey) != id.npos) {
    Bind(SupportMenu::ShowFAQs);
  } else {
    SupportMenu_Btn::SetLink(id, url);
  }
  // Adds a slash unless the prefix has one: both "SettingsMenu/" and "SettingsMenu" make
  // "SettingsMenu/legalInfo" of the id "legalInfo". The term is set last because the base class
  // has just written the bare id into the same text.
  const bool hasCategory = m_localizationPrefix.find('/') != std::string::npos;
  if (m_text) m_text->SetTerm(m_localizationPrefix + (hasCategory ? "" : "/") + id);
}

DEFINE_FIELDS(SupportMenu, MonoSingleton, m_visualRoot, m_closeBtn, m_buttonPrefab, m_buttonsHolder, m_faqsButton,
              m_supportTicketButton);

void SupportMenu::OnSingletonAwake() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
  for (const auto& [id, url] : LinksOfGameData().links) {
    if (!url.empty()) Copy(*m_buttonPrefab, m_buttonsHolder).SetLink(id, url);
  }
  // The two buttons are wired together or not at all. They are moved to the end after the copies
  // were made, so that they follow the links.
  if (!m_faqsButton || !m_supportTicketButton) return;
  OnTap(m_faqsButton, *this, ShowFAQs);
  OnTap(m_supportTicketButton, *this, ShowContactUs);
  m_faqsButton->GetObject().SetLast();
  m_supportTicketButton->GetObject().SetLast();
}

void SupportMenu::OpenLink(const std::string& url) {
  const SDK::Core* core = SDK::Core::Instance();
  LegalFilesUIBase* viewer = LegalFilesUIBase::Instance();
  if (core && viewer) {
    // The documents are keyed by their address, and the match must be exact. Without a match, a
    // core or a viewer, the address is opened outside the game.
    const auto& documents = core->WWWTextProvider()->TextContent();
    if (auto found = documents.find(url); found != documents.end()) return viewer->Show(found->second);
  }
  engine::OpenLink(url);
}

void SupportMenu::ShowFAQs() { Ref(HelpshiftScript::Instance())->OnShowFaQsClick(true); }
void SupportMenu::ShowContactUs() { Ref(HelpshiftScript::Instance())->OnShowConversationClick(); }

DEFINE_FIELDS(ZarnTMPSupportLink, Component);

void ZarnTMPSupportLink::OnPointerDown(const engine::PointerEvent& event) {
  const Ref<Text> text = GetObject().Get<Text>();
  // A press beside the links finds no id and is ignored.
  if (auto id = text->LinkAt(event.position, event.camera.Get())) ClickedLinkWithID(*id);
}

void ZarnTMPSupportLink::ClickedLinkWithID(const std::string& id) {
  const std::string* url = LinksOfGameData().GetLink(id);
  if (!url) return Logger::LogError("[ZarnTMPLink] Couldn't find link for id: {}", id);
  engine::OpenLink(*url);
}

}  // namespace Kalvon::ZarnVorda
