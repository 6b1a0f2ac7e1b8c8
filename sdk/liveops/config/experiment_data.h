#pragma once
// The variants of experiments that the backend has put the player in.

#include <map>
#include <vector>

#include "platform/base/value.h"

namespace Kalvon::SDK {

struct ExperimentData {
  struct Experiment {
    std::string experimentName;
    std::string variantId;  // of his first variant; empty without one
  };

  std::vector<Experiment> experimentInfo;
  std::map<std::string, std::string> variables;  // of two experiments with one name the later holds

  ExperimentData() = default;
  explicit ExperimentData(const base::Value& userExperiments);  // the list; a variant without id is an exception
};

}  // namespace Kalvon::SDK
