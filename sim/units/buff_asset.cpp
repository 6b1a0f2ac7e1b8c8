/*
 * Turns the buff rows of the title data into assets and supplies the conditions that end a buff. A
 * BuffAsset adds its changes to a unit's working attributes and later subtracts the same amounts,
 * worked out afresh from the BuffState both times. Conditions are shared objects without state of
 * their own: Load writes the arguments of one buff into its BuffConditionData, and IsComplete
 * judges by that data, the unit or the match. A buff has to be removed while its BuffState still
 * holds the magnitude with which it was applied.
 */
#include "sim/units/buff_asset.h"

#include "sim/schema/frame.h"
#include "sim/schema/named_asset.h"
#include "sim/units/args_parser.h"
#include "sim/units/card_asset.h"
#include "sim/units/sheet_rows.h"

namespace Kalvon::ZarnVorda {

// ---- Buffs

BuffAsset::BuffAsset(const base::Value& row) {
  const std::string id = RequiredText(row, "id");
  const std::string type = RequiredText(row, "class");
  m_permanent = type == "UnitBuffPermanent";
  if (!m_permanent && type != "UnitBuff") throw UnusableRow("Class not found for buff {}", id);
  guid = GuidOfRow("buff_", id);
  base::TryGetBool(row, "stackable", m_stackable, base::EOnNotFound::LogError);
  for (const auto& [name, entry] : row["attributes"].Entries()) {
    if (entry.Entries().empty()) continue;
    try {
      m_attributes.push_back(ReadAttribute(entry));
    } catch (const std::exception& failure) {  // the buff's other changes remain
      base::Logger::LogError("{} (attribute \"{}\" of buff {})", failure.what(), name, id);
    }
  }
  base::TryGetString(row, "asset", asset, base::EOnNotFound::Nothing);
  base::TryGetString(row, "inverseAsset", inverseAsset, base::EOnNotFound::Nothing);
}

// Throws when the id is outside 0 to UnitAttributeCount - 1 or a word is unknown; the constructor
// catches that and goes on with the next attribute.
BuffAsset::Attribute BuffAsset::ReadAttribute(const base::Value& entry) {
  std::int32_t id = 0;
  base::TryGetInt(entry, "id", id, base::EOnNotFound::LogError);
  const std::string operation = RequiredText(entry, "operator");
  const std::string modifier = RequiredText(entry, "amountModifier");
  if (id < 0 || id >= UnitAttributeCount) throw UnusableRow("There is no attribute {}", id);
  if (operation != "sum" && operation != "percentage") throw UnusableRow("No operator {}", operation);
  if (modifier != "NoModifier" && modifier != "CardLevelModifier" && modifier != "MagnitudeModifier") {
    throw UnusableRow("No class found for modifier {}", modifier);
  }
  return {static_cast<UnitAttributeEnum>(id), HundredthsOf(entry, "amount"), operation == "percentage",
          modifier == "MagnitudeModifier"};
}

BuffAsset* BuffAsset::GetBuffAsset(std::string_view buffId) { return FindAsset<BuffAsset>("buff_{}", buffId); }

// Comes out the same when the buff ends, so that nothing of it remains.
FP BuffAsset::Change(const Attribute& attribute, const ZarnUnit& unit, const BuffState& buff) {
  // With an amount of 20, a magnitude of 2 and a base value of 5, a percentage gives 20 * 2 * 5 *
  // 0.01 = 2, while a sum gives 40 whatever the base value is.
  const FP amount = attribute.byMagnitude ? attribute.amount * buff.buffData.magnitude : attribute.amount;
  if (!attribute.isPercentage) return amount;
  return amount * unit.GetAttributes()->GetBaseAttributeValue(attribute.id, true) * FP_0_01;
}

void BuffAsset::ApplyBuff(ZarnUnit& unit, const BuffState& buff) const {
  for (const Attribute& attribute : m_attributes) {
    // Percentages are taken of the base value, not of the working one, so buffs add up and can end
    // in any order: two of 20 percent on a base of 5 give 7, not 7.2.
    unit.GetMutableAttribute(attribute.id) += Change(attribute, unit, buff);
  }
}

void BuffAsset::RemoveBuff(ZarnUnit& unit, const BuffState& buff) const {
  // BuffManager still empties the slot afterwards; just the change to the attributes stays.
  if (m_permanent) return;
  for (const Attribute& attribute : m_attributes) {
    unit.GetMutableAttribute(attribute.id) -= Change(attribute, unit, buff);
  }
}

// ---- What ends them

namespace {

using Args = std::span<const base::Value>;

class BuffNoneCondition : public AssetOf<BuffNoneCondition, BuffConditionAsset> {
  // Such a buff lasts until RemoveBuff or RemoveAllBuffs takes it.
  bool IsComplete(Frame&, const ZarnUnit&, const BuffState&) const override { return false; }
};

class BuffEndOfPlayCondition : public AssetOf<BuffEndOfPlayCondition, BuffConditionAsset> {
  bool IsComplete(Frame& f, const ZarnUnit&, const BuffState&) const override {
    // Relies on the order of GamePhase: a phase with a higher value than PlayResolution ends the
    // buff, even one that was given in that phase.
    return f.GetGameData().currentState.gamePhase > GamePhase::PlayResolution;
  }
};

class BuffDurationCondition : public AssetOf<BuffDurationCondition, BuffConditionAsset> {
  void Load(Args args, BuffConditionData& data) const override {
    // Hundredths: 250 becomes 2.5, and a buff started at 10 ends at the first check from 12.5 on.
    // A missing argument gives 0, which ends it at the first check.
    data.durationState.duration = ArgsParser::GetFPValue(100, 0, args);
  }
  bool IsComplete(Frame& f, const ZarnUnit&, const BuffState& buff) const override {
    return f.Globals().simulationTime - buff.buffData.startTime >= buff.conditionData.durationState.duration;
  }
};

class BuffNumberOfDownsCondition : public AssetOf<BuffNumberOfDownsCondition, BuffConditionAsset> {
  void Load(Args args, BuffConditionData& data) const override {
    data.numberOfDownsState.numberOfDowns = static_cast<std::uint8_t>(ArgsParser::GetIntValue(0, args));
  }
  bool IsComplete(Frame& f, const ZarnUnit&, const BuffState& buff) const override {
    // Started on down 1 with an argument of 2, the buff ends once the counter shows 3.
    const int downs = f.GetGameData().currentState.downs - buff.buffData.startOnDownNumber;
    return downs >= buff.conditionData.numberOfDownsState.numberOfDowns;
  }
};

class BuffReachLoSCondition : public AssetOf<BuffReachLoSCondition, BuffConditionAsset> {
  bool IsComplete(Frame& f, const ZarnUnit& unit, const BuffState&) const override { return unit.CrossedLoS(f); }
};

class BuffStaminaCondition : public AssetOf<BuffStaminaCondition, BuffConditionAsset> {
  void Load(Args args, BuffConditionData& data) const override {
    // The operator is the first argument and the value, in hundredths, the second, but the struct
    // takes the value first. "Lower" and 3000 end the buff when stamina is below 30.
    data.valueState = {ArgsParser::GetFPValue(100, 1, args), ReadOperator(ArgsParser::GetStringValue(0, args))};
  }
  bool IsComplete(Frame&, const ZarnUnit& unit, const BuffState& buff) const override {
    const FP stamina = UnitStamina::GetCurrentStamina(unit);
    const auto& [value, comparison] = buff.conditionData.valueState;
    switch (comparison) {
      case ConditionOperator::Greater:
        return stamina > value;
      case ConditionOperator::GreaterOrEqual:
        return stamina >= value;
      case ConditionOperator::Lower:
        return stamina < value;
      case ConditionOperator::LowerOrEqual:
        return stamina <= value;
    }
    return false;
  }

  // An unknown word is logged and counts as Greater, so the condition still has a defined
  // comparison.
  static ConditionOperator ReadOperator(std::string_view text) {
    if (text == "GraterOrEqual") return ConditionOperator::GreaterOrEqual;  // how older data spell it
    std::optional<ConditionOperator> known = base::EnumOf<ConditionOperator>(text);
    if (!known) SimulationLog().Error("Incorrect Operator Value");
    return known.value_or(ConditionOperator::Greater);
  }
};

}  // namespace

std::vector<std::shared_ptr<Asset>> CreateBuffs(const base::Value& titleData) {
  std::vector<std::shared_ptr<Asset>> assets{
      std::make_shared<BuffNumberOfDownsCondition>(), std::make_shared<BuffDurationCondition>(),
      std::make_shared<BuffEndOfPlayCondition>(),     std::make_shared<BuffNoneCondition>(),
      std::make_shared<BuffReachLoSCondition>(),      std::make_shared<BuffStaminaCondition>()};
  // BuffManager looks conditions up by this guid, so a renamed class is no longer found under its
  // old name.
  for (auto& condition : assets) condition->guid = condition->GetClass().name;
  ForEachGoodRow(titleData, "buffs",
                 [&](const base::Value& row) { assets.push_back(std::make_shared<BuffAsset>(row)); });
  return assets;
}

}  // namespace Kalvon::ZarnVorda
