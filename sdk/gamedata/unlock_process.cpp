#include "sdk/gamedata/unlock_process.h"

#include "platform/base/clock.h"
#include "sdk/gamedata/saturate.h"

namespace Kalvon::SDK {
namespace {

using Wide = unsigned __int128;
constexpr Wide Tera100 = 100'000'000'000'000;  // 10^14, half of the digits behind the point

// amount ÷ total × part to the nearest whole number, halves upwards. The backend divides first and keeps 28 digits
// behind the point, so that 5 ÷ 6 × 3 stays just below 2.5 and costs 2. This price must be the same.
std::int64_t Proportion(std::uint64_t amount, std::uint64_t total, std::uint64_t part) {
  Wide whole = amount / total;
  Wide rest = amount % total;
  // Two steps of 14 digits each, since a remainder times 10^28 has no room.
  Wide high = rest * Tera100 / total;
  rest = rest * Tera100 % total;
  Wide low = rest * Tera100 / total;
  rest = rest * Tera100 % total;
  if (rest * 2 >= total) ++low;  // a carry into "high" comes by itself below

  Wide highPart = high * part;
  Wide fraction = highPart % Tera100 * Tera100 + low * part;
  Wide value = whole * part + highPart / Tera100 + fraction / (Tera100 * Tera100);
  if (fraction % (Tera100 * Tera100) * 2 >= Tera100 * Tera100) ++value;
  return static_cast<std::int64_t>(std::min<Wide>(value, INT64_MAX));
}

bool ReadUnlocking(const Value& data) {
  const Value& value = data["unlocking"];
  if (value.IsNone()) return false;
  bool unlocking = false;
  if (!Read(data, "unlocking", unlocking, EOnNotFound::Nothing)) {
    Logger::LogError("Trying to parse data key unlocking chest");
  }
  return unlocking;
}

// The backend sends the price as an object, or as the JSON text of one.
std::optional<InstantUnlockCost> ReadCost(const Value& data) {
  Value cost = data["unlockCost"];
  if (auto text = cost.As<std::string_view>()) {
    Logger::LogWarning("Received instant unlock cost as a string format");
    cost = base::DeserializeDictionary(*text);
  }
  return cost.IsMap() ? std::optional<InstantUnlockCost>(cost) : std::nullopt;
}

}  // namespace

BaseUnLockProcess::BaseUnLockProcess(Surroundings surroundings, UnixMs start, UnixMs end, std::string id,
                                     std::int32_t index)
    : m_surroundings(surroundings), m_id(std::move(id)), m_unlocking(true), m_index(index) {
  SetTimes(start, end, end - start);
}

BaseUnLockProcess::BaseUnLockProcess(Surroundings surroundings, const Value& data, std::int32_t index)
    : m_surroundings(surroundings) {
  if (!data.IsMap()) return;
  m_index = index;
  Read(data, "unlockEnd", m_unlockEnd, EOnNotFound::Nothing);
  Read(data, "unlockStart", m_unlockStart, EOnNotFound::Nothing);
  Read(data, "stadium", m_stadium, EOnNotFound::Nothing);
  m_unlocking = ReadUnlocking(data);
  Read(data, "unlockTime", m_processTotalTime, EOnNotFound::Nothing);
  m_instantUnlockCost = ReadCost(data);
}

void BaseUnLockProcess::SetTimes(UnixMs start, UnixMs end, std::int64_t totalTime) {
  m_unlockStart = start;
  m_unlockEnd = end;
  m_processTotalTime = totalTime;
}

std::int64_t BaseUnLockProcess::RemainingTime() const {
  auto until = [&](UnixMs now) { return std::max<std::int64_t>(0, UnlockEnd() - now / 1000 * 1000); };
  std::int64_t remaining = until(m_surroundings.clock.ServerTime());
  // More than the whole time cannot be left: then the server's clock is out of step.
  if (remaining > ProcessTotalTime() && remaining > UnlockEnd() - UnlockStart()) {
    remaining = until(base::UtcNow());
  }
  return remaining - m_surroundings.clock.Warp();
}

std::int32_t BaseUnLockProcess::RemainingUnlockCost() const {
  if (!m_instantUnlockCost) return 0;
  std::int64_t remaining = RemainingTime();
  if (remaining <= 0) return 0;
  std::int64_t amount = std::max<std::int64_t>(0, m_instantUnlockCost->amount);
  if (ProcessTotalTime() <= 0) return Saturate(amount);
  auto price = Proportion(static_cast<std::uint64_t>(amount), static_cast<std::uint64_t>(ProcessTotalTime()),
                          static_cast<std::uint64_t>(remaining));
  return std::max(1, Saturate(price));
}

Value BaseUnLockProcess::RemainingUnlockDataToDictionary() const {
  if (!m_instantUnlockCost || m_instantUnlockCost->amount == 0) return {};
  return Value::Map(
      {{"amount", RemainingUnlockCost()}, {"currency", m_instantUnlockCost->currency}, {"time", RemainingTime()}});
}

const std::optional<BundleContents>& BaseUnLockProcess::GetChestContent() {
  if (!m_bundleContentDefinitions) {
    m_bundleContentDefinitions = m_surroundings.chests.GetBundleContentDefinition(Type(), m_stadium);
  }
  return m_bundleContentDefinitions;
}

Value BaseUnLockProcess::Tserialize() const {
  return Value::Map({{"m_id", m_id},
                     {"m_unlockStart", m_unlockStart},
                     {"m_unlockEnd", m_unlockEnd},
                     {"m_unlocking", m_unlocking},
                     {"m_processTotalTime", m_processTotalTime},
                     {"m_index", m_index},
                     {"m_stadium", m_stadium}});
}

}  // namespace Kalvon::SDK
