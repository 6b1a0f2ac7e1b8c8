#pragma once
// The game's bots as members of the SDK's match. Each is made while its match is the current one.

#include "platform/base/event.h"
#include "platform/simulation/vectors.h"
#include "sdk/match/match_bot.h"
#include "sim/schema/enumerations.h"

namespace Kalvon::ZarnVorda {

class BotEmojis;
class HostedMatch;
class KalvonGameMatch;
class ZarnBot;
class ZarnCardTemplate;

// The teams are there before the simulation, so a bot wakes up when the match is played. From then on it thinks once
// in every tick, however fast the frames come.
class ZarnMatchBot : public SDK::BaseMatchBot, public base::Lifetime {
 public:
  ZarnMatchBot(SDK::Core& core, const SDK::BotData& data);
  ~ZarnMatchBot() override;

  void Tick(float deltaTime) override;

 protected:
  virtual std::unique_ptr<ZarnBot> CreateMind(HostedMatch& match, std::int32_t player, std::uint32_t seed) = 0;

  KalvonGameMatch& m_match;

 private:
  void WakeUp(HostedMatch& match);

  std::unique_ptr<ZarnBot> m_mind;
  std::unique_ptr<BotEmojis> m_emojis;
};

class BasicMatchBot : public ZarnMatchBot {
 public:
  using ZarnMatchBot::ZarnMatchBot;

 protected:
  std::unique_ptr<ZarnBot> CreateMind(HostedMatch& match, std::int32_t player, std::uint32_t seed) override;
};

// Plays the first such card of its hand that it has the energy for, or nothing.
class IFTUEBot {
 public:
  virtual ~IFTUEBot() = default;
  virtual void TryPlayCard(ZarnPosition role, simulation::FPVector2 position) = 0;
  virtual void TryPlayCard(std::string_view id, simulation::FPVector2 position) = 0;
};

// The opponent of the first matches, which plays only what the tutorial's steps tell it to.
class FTUEBot : public ZarnMatchBot, public IFTUEBot {
 public:
  FTUEBot(SDK::Core& core, const SDK::BotData& data);

  void TryPlayCard(ZarnPosition role, simulation::FPVector2 position) override;
  void TryPlayCard(std::string_view id, simulation::FPVector2 position) override;

 protected:
  std::unique_ptr<ZarnBot> CreateMind(HostedMatch& match, std::int32_t player, std::uint32_t seed) override;

 private:
  void PlayFirst(const std::function<bool(const ZarnCardTemplate&)>& isWanted, std::string_view name,
                 simulation::FPVector2 position);
};

}  // namespace Kalvon::ZarnVorda
