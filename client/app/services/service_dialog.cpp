/*
 * Shows one shared popup and gives back what the player answered. Show loads the template, copies
 * it and awaits Ask, which fills in the texts, waits for a button and destroys the copy;
 * AskInDialog and TellInDialog differ in the arguments they hand to Show. An empty optional stands
 * for a cancel as well as for a popup that could not be shown.
 */
#include "client/app/services/service_dialog.h"

#include "client/app/core/app_core.h"
#include "client/app/core/client_program.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

class ServiceDialog : public Component {
  FIELDS(ServiceDialog, Component, m_title, m_text, m_input, m_okButton, m_cancelButton);

 public:
  using Answer = std::optional<std::string>;

  Task<Answer> Ask(std::string title, std::string text, std::string proposal, bool canCancel) {
    m_title->text = ZarnLoc::GetTranslationOrDefault(title);
    // Without a line break find gives npos, and min turns that into the whole length. What comes
    // before the break is translated, and the rest is added as it is.
    const std::size_t sentenceEnd = std::min(text.find('\n'), text.size());  // data may follow it
    m_text->text = ZarnLoc::GetTranslationOrDefault(text.substr(0, sentenceEnd)) + text.substr(sentenceEnd);
    m_input->SetActive(!proposal.empty());
    m_input->placeholder = proposal;
    m_input->Focus();
    m_cancelButton->SetActive(canCancel);

    // It would stay for some frames after the core has gone, which whoever has asked needs for the answer.
    if (UnityCore* app = UnityCore::Instance()) app->BeforeResetGame.Add(*this, [this] { SetActive(false); });

    // Each handler has its own copy of the source, and a tap on either button must end the wait
    // below.
    base::TaskSource<bool> choice;
    OnTap(m_okButton, *this, [choice]() mutable { choice.Set(true); });
    OnTap(m_cancelButton, *this, [choice]() mutable { choice.Set(false); });
    const bool accepted = co_await choice.GetTask();
    Destroy(GetObject());
    if (!accepted) co_return std::nullopt;
    // A field left empty accepts the proposal.
    co_return m_input->GetText().empty() ? proposal : m_input->GetText();
  }

 private:
  Ref<Text> m_title, m_text;
  Ref<engine::TextInput> m_input;
  Ref<Button> m_okButton, m_cancelButton;
};

static Task<std::optional<std::string>> Show(std::string title, std::string text, std::string proposal,
                                             bool canCancel) {
  const engine::Load<engine::Template> load = engine::Content::Get<engine::Template>("popups/shared/ServiceDialog");
  co_await load.Wait();
  // Checked after the wait, since a reset may have begun while the template was loading.
  if (!load.Result() || ClientProgram::Get().resetting) co_return std::nullopt;
  const Ref<ServiceDialog> dialog = Copy(*load.Result()->root).Get<ServiceDialog>();
  co_return co_await dialog->Ask(title, text, proposal, canCancel);
}

Task<std::optional<std::string>> AskInDialog(std::string title, std::string text, std::string proposal) {
  return Show(std::move(title), std::move(text), std::move(proposal), true);
}

Task<> TellInDialog(std::string title, std::string text) {
  return base::WithoutResult(Show(std::move(title), std::move(text), "", false));
}

}  // namespace Kalvon::ZarnVorda
