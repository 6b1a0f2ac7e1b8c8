/*
 * Keeps a bar in step with the player's balances. OnStart subscribes to the events, lets the
 * derived bar set itself up and then draws it for the first time; by default each event draws it
 * again.
 */
#include "client/screens/common/resources_bar_base.h"

#include "sdk/core/core.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

int BalanceOf(const std::string& code) {
  const SDK::UserCurrency* wallet = SDK::UserCurrency::GetInstance();
  return wallet ? wallet->GetCurrencyValue(code) : 0;
}

}  // namespace

DEFINE_FIELDS(BaseResourcesUI, Component);

// The codes are shared by all bars, and changing them redraws none.
void BaseResourcesUI::SetCurrencyNames(std::string gold, std::string gems) {
  s_currency1Name = std::move(gold);
  s_currency2Name = std::move(gems);
}

int BaseResourcesUI::GetGold() { return BalanceOf(GoldName()); }

int BaseResourcesUI::GetGems() { return BalanceOf(GemsName()); }

void BaseResourcesUI::OnStart() {
  if (SDK::User* user = SDK::User::GetInstance()) {
    user->UserDataReceivedEvent.Add(*this, [this] { OnUserDataReceived(); });
    user->Currency().ResourcesChangedEvent.Add(*this, [this] { UpdateValues(); });
    SDK::Core::Instance()->OnMatchFinished.Add(*this, [this] { OnMatchFinished(); });
  }
  OnInitialize();
  // Set after OnInitialize, so Initialized() is still false inside it.
  m_initialized = true;
  UpdateValues();
}

}  // namespace Kalvon::ZarnVorda
