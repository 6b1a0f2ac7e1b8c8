#pragma once
// The game with its settings open.

#include "client/app/core/app_core.h"
#include "client/started_client.h"
#include "client/ui/popups/please_wait_popup.h"
#include "platform/base/file.h"
#include "platform/services/services.h"
#include "sdk/user/user.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {

// Of the one mail in this machine's mailbox.
inline std::string TakeMailedCode() {
  const auto mail = std::filesystem::directory_iterator(UnityCore::Services().Options().stateFolder / "outbox")->path();
  const std::string text = base::ReadFile(mail).value();
  std::filesystem::remove(mail);
  return text.substr(text.size() - 7, 6);
}

struct AccountScene : testing::Test {
  AccountScene() { OpenSettings(); }

  template <class T>
  T Await(Task<T> task) {
    return game.Await(std::move(task));
  }

  void OpenSettings() { game.Play("tap MenuButton\n tap m_settingsButton\n until m_musicBtn\n wait 0.5"); }
  void AwaitRestart() {
    const Ref<UnityCore> former = UnityCore::Instance();
    ASSERT_TRUE(game.WaitUntil([&] { return !former; }));
    game.AwaitMenu();
  }
  void Restart() {
    base::Detach(UnityCore::ResetGame());
    AwaitRestart();
  }

  void Write(std::string_view input, std::string text) {
    game.Find(input).Get<engine::TextInput>()->SetText(std::move(text));
  }
  std::string Words(std::string_view name) { return game.Find(name).GetBelow<Text>()->Plain(); }
  static bool IsWaiting() { return PleaseWaitPopup::Instance()->IsVisible(); }

  StartedClient game;
  ScriptedAnswers requests{game};
};

}  // namespace Kalvon::ZarnVorda
