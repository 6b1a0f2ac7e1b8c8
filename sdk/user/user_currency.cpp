/*
 * Lists what the player owns in the order of the game data and works out balances after a cost or
 * gain. The arithmetic is left to the table in m_owned, which is exchanged as a whole when backend
 * data arrives, while the currency definitions are fetched from the core on each call.
 */
#include "sdk/user/user_currency.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

const CurrencyGameData& CurrenciesOf(const Core& core) {
  // Stands in until game data is loaded, so callers need no null check. It is static because a
  // reference to it is returned.
  static const CurrencyGameData none;
  return core.GameData() ? core.GameData()->currency : none;
}

}  // namespace

UserCurrency* UserCurrency::GetInstance() {
  User* user = User::GetInstance();
  return user ? &user->Currency() : nullptr;
}

CurrencyData::Amounts UserCurrency::SortedResources() const {
  return m_owned->GetSortedResources(CurrenciesOf(m_core));
}

Value UserCurrency::SortedResourcesValue() const { return ToDictionary(SortedResources()); }

std::string UserCurrency::SerializedSortedResources() const { return base::WriteJson(SortedResourcesValue()); }

CurrencyData::Amounts UserCurrency::SubtractResourcesResult(const CurrencyData::Amounts& cost) const {
  return m_owned->SubtractResourcesResult(CurrenciesOf(m_core), cost);
}

CurrencyData::Amounts UserCurrency::AddResourcesResult(const CurrencyData::Amounts& gain) const {
  return m_owned->AddResourcesResult(CurrenciesOf(m_core), gain);
}

void UserCurrency::ProcessBackendData_Resources(std::shared_ptr<const CurrencyData> owned) {
  // Stored before the event, so that listeners read the new amounts.
  m_owned = std::move(owned);
  try {
    ResourcesChangedEvent.Raise();
  } catch (const std::exception&) {
    // A listener's exception ends here, and the new table stays in place.
    Logger::LogException(std::current_exception(), "Error while generating Resource objects");
  }
}

Value ToDictionary(const CurrencyData::Amounts& amounts) { return Value::Map({amounts.begin(), amounts.end()}); }

}  // namespace Kalvon::SDK
