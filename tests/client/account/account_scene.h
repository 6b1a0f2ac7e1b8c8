/*
 * Starts a client for account tests and opens its settings before each test body runs, with the
 * answers to its requests under the test's control.
 */
#pragma once
// The game with its settings open.

#include "client/app/core/app_core.h"
#include "client/started_client.h"
#include "client/ui/popups/please_wait_popup.h"
#include "platform/services/services.h"
#include "sdk/user/user.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {

struct AccountScene : testing::Test {
  AccountScene() { OpenSettings(); }

  void OpenSettings() { game.Play("tap MenuButton\n tap m_settingsButton\n until m_musicBtn\n wait 0.5"); }

  void Write(std::string_view input, std::string text) {
    game.Find(input).Get<engine::TextInput>()->SetText(std::move(text));
  }

  // Must stay before requests, which is built from it.
  StartedClient game;
  ScriptedAnswers requests{game};
};

}  // namespace Kalvon::ZarnVorda
