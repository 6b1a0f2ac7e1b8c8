#pragma once
// What every bar of coins and gems does: it knows the two codes, and follows the player's balances.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class BaseResourcesUI : public Component {
  DECLARE_FIELDS();

 public:
  // The first two currencies of the game data, from the first opening of the menu on.
  static void SetCurrencyNames(std::string gold, std::string gems);
  static const std::string& GoldName() { return s_currency1Name; }
  static const std::string& GemsName() { return s_currency2Name; }
  static int GetGold();  // 0 without a player
  static int GetGems();

  bool Initialized() const { return m_initialized; }
  virtual void UpdateValues() = 0;
  virtual void OnItemPurchased(const std::string& /*item*/) { UpdateValues(); }

 protected:
  virtual void OnInitialize() = 0;
  virtual void OnUserDataReceived() { UpdateValues(); }
  virtual void OnMatchFinished() { UpdateValues(); }

 private:
  void OnStart() final;

  static inline std::string s_currency1Name = "BR", s_currency2Name = "SI";
  bool m_initialized = false;
};

}  // namespace Kalvon::ZarnVorda
