/*
 * Reads three sheets of the game data: the attributes each position shows, the order an archetype
 * prefers and the factors for display. Values pass through two stages. SetValuesToShow turns a
 * unit's base attributes into whole numbers as text, and Standardize later turns such a number
 * into what the player reads. Speed links the two, because the first stage multiplies it by 10 to
 * reach the range that the second stage names.
 */
#include "client/screens/cards/card_stats.h"

#include <ranges>

#include "client/screens/cards/card_utils.h"
#include "client/screens/store/per_game_data.h"
#include "platform/base/json_tools.h"
#include "platform/simulation/float_conversion.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace {

// The five names below stand for the speeds 16 to 20, in this order.
constexpr int kSlowestSpeed = 16;
constexpr std::array kSpeedNames = {"speedVerySlow", "speedSlow", "speedAverage", "speedFast", "speedVeryFast"};

// Nothing for a sheet that is absent as well as for one that is no list, so callers may go through
// Items() without a further check.
std::optional<base::Value> StatSheet(std::string_view name, base::EOnNotFound missing = base::EOnNotFound::Nothing) {
  base::Value sheet;
  if (!TryGetList(SDK::LoadedGameData().sourceData, name, sheet, missing) || !sheet.IsList()) return std::nullopt;
  return sheet;
}

// A missing key is logged and reads as 0. The number is cast without a check that the enum has
// such a value.
template <class E>
E EnumOfRow(const base::Value& row, std::string_view key) {
  int number = 0;
  TryGetInt(row, key, number, base::EOnNotFound::LogError);
  return static_cast<E>(number);
}

struct CardStatInfoData {
  std::map<ZarnPosition, CardStatInfoUtil::Definitions> byRole;

  explicit CardStatInfoData(const SDK::GameData&) {
    const auto sheet = StatSheet("cardStatsInfo");
    if (!sheet) {
      Logger::LogError("[CardStatInfoUtil.Build] sheet is null...");
      return;
    }
    for (const base::Value& row : sheet->Items()) {
      const auto role = EnumOfRow<ZarnPosition>(row, "role_id");
      // The order of the sheet becomes the order of display. A position without rows gets no entry
      // at all, so a list that is found is never empty.
      byRole[role].push_back({role, EnumOfRow<UnitAttributeEnum>(row, "skill_id")});
    }
  }
};

}  // namespace

CardStats SetValuesToShow(const SDK::CardTemplate* card) {
  if (!card) Logger::LogError("[UIManager.SetValuesToShow] CardTemplate is null...");
  const UnitAttributes* unit = CardsUtils::GetAttributes(card);
  if (!unit) return {};
  const CardStatInfoUtil::Definitions* definitions = CardStatInfoUtil::TryGetInfoData(unit->Role());
  if (!definitions) {
    Logger::LogError("[UIManager.SetValuesToShow] cardStatInfoList is empty...");
    return {};
  }
  CardStats stats;
  // Adds one stat for each definition, even if its value is 0. CardStatList matches its rows by
  // index, so leaving one out here would shift all that follow.
  for (const auto& [role, skill] : *definitions) {
    // A base speed of 1.7 becomes 17, which Standardize shows as speedSlow.
    const FP value = unit->GetBaseAttributeValue(skill, true) * (skill == UnitAttributeEnum::Speed ? 10 : 1);
    stats.push_back({ZarnLoc::GetSkillLocalization(skill), fmt::format("{}", std::nearbyint(ToFloat(value)))});
  }
  return stats;
}

// Without an extractor there is no list at all; with one, a card that has no stats gives an empty
// list. Callers can tell the two apart.
std::optional<CardStats> ExtractStats(const CardStatsExtractor& extractor, const SDK::CardTemplate* card) {
  if (extractor) return extractor(card);
  Logger::LogWarning("Card stats extractor not set, nothing will be displayed in the card stats");
  return std::nullopt;
}

// The pointer leads into the shared table, so a caller that wants to reorder the list needs a
// copy, as OfCard returns.
const CardStatInfoUtil::Definitions* CardStatInfoUtil::TryGetInfoData(ZarnPosition id) {
  const auto& cardStatInfoData = PerGameData<CardStatInfoData>().byRole;
  const auto found = cardStatInfoData.find(id);
  return found == cardStatInfoData.end() ? nullptr : &found->second;
}

CardStatInfoUtil::Definitions CardStatInfoUtil::OfCard(const SDK::CardTemplate* card, std::string_view asker) {
  if (!card) Logger::LogWarning("[{}] CardTemplate is null...", asker);
  const UnitAttributes* unit = CardsUtils::GetAttributes(card);
  if (!unit) return {};
  if (const Definitions* definitions = TryGetInfoData(unit->Role())) return *definitions;
  Logger::LogWarning("[{}] cardStatInfoList is empty...", asker);
  return {};
}

// True means that the sheet was read, even if no row named the archetype. An empty list answers
// false before the sheet is looked up.
bool CardStatInfoUtil::TrySortAttributesListByArchetype(Definitions& attributes, std::string_view desiredArchetype) {
  if (attributes.empty()) return false;
  const auto sheet = StatSheet("cardAttributesInfoByArchetype");
  if (!sheet) {
    Logger::LogWarning("'cardAttributesInfoByArchetype' sheet is null...");
    return false;
  }
  // Backwards, because each match goes to the very front and the last one moved ends up first.
  // With attributes A B C D and rows for C, then B, the list becomes B A C D and then C B A D.
  for (const base::Value& row : sheet->Items() | std::views::reverse) {
    if (SDK::ReadText(row, "archetype", base::EOnNotFound::LogError) != desiredArchetype) continue;
    const auto skill = EnumOfRow<UnitAttributeEnum>(row, "skill_id");
    const auto found = std::ranges::find(attributes, skill, &CardStatInfoDefinition::skill);
    // Moves one element to the front and shifts those before it by one, so the others keep their
    // order.
    if (found != attributes.end()) std::rotate(attributes.begin(), found, found + 1);
  }
  return true;
}

AttributeStandardization::AttributeStandardization() {
  const auto sheet = StatSheet("attributeStandardization", base::EOnNotFound::LogError);
  if (!sheet) return;
  for (const base::Value& row : sheet->Items()) {
    std::string attribute, value;
    TryGetString(row, "attribute", attribute, base::EOnNotFound::LogError);
    TryGetString(row, "value", value, base::EOnNotFound::LogError);
    // Text that is no number is stored as 0, which Factor treats like a missing entry. Of two rows
    // for one attribute the later counts.
    m_standardizedValues[attribute] = base::ToFloat(value).value_or(0);
  }
}

float AttributeStandardization::Factor(const std::string& name) const {
  const auto found = m_standardizedValues.find(name);
  // Stamina is divided by its factor, so a 0 must not get through. The 1 below leaves the value as
  // it is.
  if (found != m_standardizedValues.end() && found->second != 0) return found->second;
  Logger::LogError("[ZarnCardStatUIItem.StandardizeAttribute] There is no factor for {}", name);
  return 1;
}

StandardizedAttribute AttributeStandardization::Standardize(UnitAttributeEnum attribute, int attValue) const {
  using enum UnitAttributeEnum;
  // Cuts off the fraction instead of rounding: 57 with a skills factor of 0.5 gives 28.5 and shows
  // 28.
  const auto whole = [](float value) {
    return StandardizedAttribute{fmt::format("{}", std::trunc(value)), std::trunc(value)};
  };
  const auto raw = static_cast<float>(attValue);
  if (attValue < 1) {
    Logger::LogWarning("[ZarnCardStatUIItem.StandardizeAttribute] value is invalid...");
    return {};
  }
  if (attribute == Speed) {
    // Keeps the index into the names valid: 12 counts as 16 and 25 as 20. The number returned is
    // the clamped one, so gains are counted within this range too.
    const int speed = std::clamp<int>(attValue, kSlowestSpeed, kSlowestSpeed + kSpeedNames.size() - 1);
    return {ZarnLoc::GetTranslationOrDefault(fmt::format("CardStats/{}", kSpeedNames[speed - kSlowestSpeed])),
            static_cast<double>(speed)};
  }
  if (attribute == Stamina) return whole(raw / Factor("stamina"));
  if (attribute == Power) return whole(Factor("power") * raw);
  // This and the check after next rest on the numeric order of UnitAttributeEnum, so a new value
  // must be placed with care. Speed, Stamina and Power have already returned by now.
  if (attribute <= StrengthSkill) return whole(Factor("skills") * raw);
  if (attribute > CurrentStamina) return whole(raw);
  Logger::LogWarning("[ZarnCardStatUIItem.StandardizeAttribute] The attribute is not found for standardization");
  // Reached by what lies above StrengthSkill and up to CurrentStamina: no text, but the raw
  // number.
  return {"", raw};
}

}  // namespace Kalvon::ZarnVorda
