#pragma once
// Which side of each A/B test the player is on. Stores and banners follow the backend's list of his experiments,
// variables the assignment that came with his sign-in.

#include <optional>

#include "platform/base/task.h"
#include "sdk/liveops/config/experiment_data.h"

namespace Kalvon::SDK {

class Core;

class Experiments : public base::Lifetime {
 public:
  explicit Experiments(Core& core) : m_core(core) {}
  ~Experiments() { EndLifetime(); }

  void Initialize();  // updates now and after every later sign-in
  base::Task<> Update();

  bool CheckIfVariantsContainValue(std::string_view value) const;
  const ExperimentData* ExperimentVariants() const;  // null before the first answer

  std::optional<std::string> GetVariable(std::string_view key) const;
  const std::vector<std::string>& ActiveVariants() const { return m_activeVariants; }

  void LogState() const;

 private:
  Core& m_core;
  std::optional<ExperimentData> m_experimentVariants;
  std::vector<std::string> m_activeVariants;
  std::map<std::string, std::string, std::less<>> m_experimentValues;
};

}  // namespace Kalvon::SDK
