/*
 * Lists the player's experiments and gathers the variables of each one's first variant into one
 * map.
 */
#include "sdk/liveops/config/experiment_data.h"

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

ExperimentData::ExperimentData(const Value& userExperiments) {
  for (const Value& row : userExperiments.Items()) {
    Experiment& experiment = experimentInfo.emplace_back();
    Read(row, "Name", experiment.experimentName, EOnNotFound::LogError);
    const std::vector<Value>& variants = row["Variants"].Items();
    // The experiment is already in the list by now, so one without variants stays there with an
    // empty variantId.
    if (variants.empty()) continue;
    Read(variants.front(), "Id", experiment.variantId);
    for (const Value& variable : variants.front()["Variables"].Items()) {
      variables[base::TextOf(variable["Name"])] = base::TextOf(variable["Value"]);
    }
  }
}

}  // namespace Kalvon::SDK
