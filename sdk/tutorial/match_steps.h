#pragma once
// The steps that start a match and follow it, and an opponent who waits for the script.

#include "sdk/match/match_bot.h"
#include "sdk/tutorial/tutorial_step.h"

namespace Kalvon::SDK {

// Completes when the match is being played, however long that takes.
class StartMatchStep : public TutorialStep {
 public:
  explicit StartMatchStep(const StepRow& row) : m_matchType(row.GetStringArg(0)) {}

 private:
  void Execute() override;
  void Update() override;

  std::string m_matchType;
};

// Waits for the player to play a card: the one of that name, the one at that place of his hand, or any.
class WaitPlayCard : public TutorialStep {
 public:
  explicit WaitPlayCard(const StepRow& row) : m_address(row.GetStringArg(0)) {}

 private:
  void Execute() override;
  void Update() override;
  std::string AwaitedCard(const MatchController& match) const;

  std::string m_address;
  bool m_listening = false;
};

class BotCommandStep : public TutorialStep {
 public:
  explicit BotCommandStep(const StepRow& row) : m_command(row.GetStringArg(0)) {}

 private:
  void Execute() override;

  std::string m_command;
};

// Plays nothing until it is told "enable".
class DisabledAtStartBot : public RandomBot {
 public:
  using RandomBot::RandomBot;

  void Tick(float deltaTime) override;
  void Command(std::string_view command) override;

 private:
  bool m_enabled = false;
};

}  // namespace Kalvon::SDK
