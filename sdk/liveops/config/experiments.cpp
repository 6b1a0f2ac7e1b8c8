/*
 * Copies the user's experiment assignment into members that the getters read without waiting.
 * Update fills the members and then logs them, and the getters answer from what its last completed
 * run left.
 */
#include "sdk/liveops/config/experiments.h"

#include "sdk/core/core.h"
#include "sdk/gamedata/rows.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {

void Experiments::Initialize() {
  m_core.OnAuthenticated.Add(*this, [this] { base::Detach(Update()); });
  base::Detach(Update());
}

base::Task<> Experiments::Update() {
  User& user = *m_core.User();
  const services::TreatmentAssignment& assignment = user.TreatmentAssignment();
  if (assignment.variants.empty() && assignment.variables.empty()) co_return;  // he is in no experiment

  // The one wait comes before the first member is written. The steps after it run without a break,
  // so a reader doesn't meet new variants beside old variables.
  m_experimentVariants = co_await user.GetExperimentVariants();
  m_activeVariants = assignment.variants;
  m_experimentValues.clear();
  for (const auto& [name, value] : assignment.variables) {
    // emplace doesn't overwrite: with a=1 and then a=2, a stays 1 and the second value is logged
    // and skipped.
    if (m_experimentValues.emplace(name, value).second) continue;
    Logger::LogException(std::make_exception_ptr(std::invalid_argument("The name is taken")),
                         "Error while setting up experiment variables. Skipping var: {}", name);
  }
  LogState();
}

bool Experiments::CheckIfVariantsContainValue(std::string_view value) const {
  return m_experimentVariants && std::ranges::any_of(m_experimentVariants->variables,
                                                     [&](const auto& variable) { return variable.second == value; });
}

// The pointer goes into the member itself, so a later Update changes what it shows. Fetch it again
// after a wait.
const ExperimentData* Experiments::ExperimentVariants() const {
  return m_experimentVariants ? &*m_experimentVariants : nullptr;
}

std::optional<std::string> Experiments::GetVariable(std::string_view key) const {
  auto found = m_experimentValues.find(key);
  return found == m_experimentValues.end() ? std::nullopt : std::optional(found->second);
}

void Experiments::LogState() const {
  std::string variables;
  for (const auto& [name, value] : m_experimentValues) variables += fmt::format("name: {} value: {}\n", name, value);
  Logger::Log("Experiments state:\nActive variants: {}\nvariables: \n{}", fmt::join(m_activeVariants, "."), variables);
}

}  // namespace Kalvon::SDK
