/*
 * Reads the build's JSON manifest from the resources and makes two short texts from its fields.
 * Each call loads and parses it anew, and an absent field leads to a fixed local wording.
 */
#include "client/app/core/build_manifest.h"

#include "client/engine.h"
#include "platform/base/json.h"
#include "platform/base/json_tools.h"

namespace Kalvon::ZarnVorda {

base::Value LoadCloudBuildManifest() {
  auto file = engine::Resource<engine::TextFile>("CloudBuildManifest.json");
  Logger::Log("{} UCB manifest found", file ? "A" : "No");
  // A missing file still fills the optional, with an empty value, so only text that fails to parse
  // logs the error below.
  std::optional<base::Value> manifest = file ? base::ParseJson(file->text, base::JsonRules::Lenient) : base::Value();
  if (!manifest) Logger::LogError("Failed to deserialize UCB manifest");
  return manifest.value_or(base::Value());
}

std::string GetCloudBuildChangelist() {
  const base::Value revision = LoadCloudBuildManifest()["scmCommitId"];
  return revision.IsNone() ? "??? ( Local )" : base::TextOf(revision);
}

std::string GetCloudBuildVersion() {
  const base::Value manifest = LoadCloudBuildManifest();
  const base::Value &number = manifest["buildNumber"], &target = manifest["cloudBuildTargetName"];
  // Number 12 and target "ios" give "#12 ios"; either one alone gives "Local".
  if (number.IsNone() || target.IsNone()) return "Local";
  return fmt::format("#{} {}", base::TextOf(number), base::TextOf(target));
}

}  // namespace Kalvon::ZarnVorda
