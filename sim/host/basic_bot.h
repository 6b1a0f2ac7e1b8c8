#pragma once
// The opponent of local matches: a fixed order of rules, each of which looks for one kind of player.

#include <functional>

#include "sim/host/bot.h"
#include "sim/host/bot_view.h"

namespace Kalvon::ZarnVorda {

class BasicBot : public ZarnBot {
 public:
  BasicBot(HostedMatch& match, std::int32_t player, const SDK::BotData& bot, std::uint32_t seed);

 protected:
  bool CallsPlay(Frame& f) override;
  void OnUpdateOffense(Frame& f) override;
  void OnUpdateDefense(Frame& f) override;
  virtual int GetDownsToKick() const { return 4; }

  // The first card in the hand whose energy is there and whose unit fits.
  std::optional<std::uint8_t> FindCard(const BotView& view,
                                       const std::function<bool(const UnitAttributes&)>& fits) const;

 private:
  void UpdateOnOffense(const BotView& view);
  bool PlayReceiver(const BotView& view);
  void UpdateOnDefense(const BotView& view);
  bool PlayAgainstRunner(const BotView& view);
  bool CoverOpenBand(const BotView& view);

  // ---- Where

  SideOfField GetRandomSide();
  FPVector2 CloseToLine(const BotView& view, SideOfField side, FP distance);
  FPVector2 BetweenLineAndBall(const BotView& view, SideOfField side);
  FPVector2 BetweenGoalAndBall(const BotView& view, SideOfField side);
  FPVector2 CloseTo(const BotView& view, FPVector2 position, FP distance);
  FPVector2 InTheRunnersWay(const BotView& view, const ZarnUnit& runner) const;

  // ---- What. A card counts only when the energy for it is there.

  std::optional<std::uint8_t> GetCardIndexByRole(const BotView& view, ZarnPosition role) const;
  std::optional<std::uint8_t> GetCheapestCard(const BotView& view) const;

  struct Choice {
    ZarnPosition role;
    std::string_view log;
  };
  // Plays the first of the roles that the hand holds; false when it holds none.
  bool TryToPlay(const BotView& view, std::initializer_list<Choice> choices, FPVector2 position,
                 std::string_view logEnd = {});
};

}  // namespace Kalvon::ZarnVorda
