#pragma once
// A computer player: looks at the match in every tick, and when it may act, plays cards of its hand as a person would.

#include <random>

#include "sdk/gamedata/bots.h"
#include "sim/host/hosted_match.h"

namespace Kalvon::ZarnVorda {

// How fast and how much a bot plays. A negative limit is none.
struct BotSettings {
  float dropInterval = 0;  // seconds between two cards
  std::int32_t maxUnitCount = 0;
  std::int32_t maxCardsPerDownPreSnap = 0;
  std::int32_t maxCardsPerDownPostSnap = 0;
  bool canPlayOffenseCardOnKickoff = true;
  bool canPlayDefenseCardOnKickoff = true;

  explicit BotSettings(const base::Value& bot);
};

class ZarnBot {
 public:
  // The seed makes its choices the same again. Match and bot stay with their owners.
  ZarnBot(HostedMatch& match, std::int32_t player, const SDK::BotData& bot, std::uint32_t seed);
  virtual ~ZarnBot() = default;

  virtual void Tick(float deltaTime);

 protected:
  virtual bool CallsPlay(Frame&) { return false; }  // a punt or a field goal, whatever the limits for cards are
  virtual void OnUpdateOffense(Frame& f) = 0;
  virtual void OnUpdateDefense(Frame& f) = 0;

  // A card is selected first, and played when the match has confirmed the selection: one tick later. Until then
  // nothing happens, and the bot decides afresh.
  void PlayCard(Frame& f, std::optional<std::uint8_t> handIndex, FPVector2 position);
  void SetSelectedPlayType(PlayType playType) { m_match.SelectPlayType(m_player, playType); }

  User& GetUser(Frame& f) const { return f.GetUser(m_player); }
  const BotSettings& Settings() const { return m_settings; }
  FP Random(FP one, FP two);

  float m_currentDelay = 0;  // seconds until it may act again

 private:
  HostedMatch& m_match;
  std::int32_t m_player;
  BotSettings m_settings;
  std::minstd_rand m_random;
  std::int32_t m_cardsPlayedPreSnap = 0, m_cardsPlayedPostSnap = 0;  // in this down
};

// Stands on the field and plays nothing.
class NormalBot : public ZarnBot {
 public:
  using ZarnBot::ZarnBot;

  // It sees no chance in anything.
  bool IsThereAnUncoveredWR(Frame&, const ListOfUnits&) const { return false; }
  bool IsThereAnOpenRB(Frame&, const ListOfUnits&) const { return false; }
  bool HasLinemenAdvantage(Frame&, const ListOfUnits&) const { return false; }
  bool HasScoreAdvante(Frame&) const { return false; }

 protected:
  void OnUpdateOffense(Frame&) override {}
  void OnUpdateDefense(Frame&) override {}
};

}  // namespace Kalvon::ZarnVorda
