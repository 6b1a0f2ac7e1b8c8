#pragma once
// Participants whose choices are made by code on this device. They act through the match controller, as a player does.

#include <random>
#include <string_view>

#include "sdk/match/match_user_controller.h"

namespace Kalvon::SDK {

struct BotData;
class MatchController;

// While this program runs as an online bot, its bots carry the signed-in player's id and alias.
class BaseMatchBot : public BaseMatchUserController {
 public:
  BaseMatchBot(Core& core, const BotData& data);

  const BotData& Data() const { return m_data; }

  std::string UserId() const override;
  std::string UserName() const override;
  bool IsBot() const override { return true; }
  std::optional<Cards> DeckCards() const override;  // without the cards that the game data lacks
  std::int32_t ExperienceLevel() const override;

  virtual void Command(std::string_view /*command*/) {}  // a word of the tutorial

 protected:
  Core& m_core;

 private:
  const BotData& m_data;
  std::string m_userId;  // two bots of one definition are two users
};

// Twice a second it selects any card, or drops the selected one anywhere.
// It is made while its match is the current one.
class RandomBot : public BaseMatchBot {
 public:
  static constexpr float MoveWaitTime = 0.5f;

  static const BotData& GetDefaultBotData();

  RandomBot(Core& core, const BotData& data);

  void Tick(float deltaTime) override;

 private:
  void SelectRandomCard();
  void PlayCardAtRandomPos();

  MatchController* m_match;
  float m_timeToNextMove = MoveWaitTime;
  std::minstd_rand m_random;
};

}  // namespace Kalvon::SDK
