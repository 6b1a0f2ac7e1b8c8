/*
 * Keeps two progress bars for the whole process, one for the app and one for content loading, and
 * logs their movement. Reaching a stage sets both stage and percentage, while moving between two
 * stages changes the percentage alone.
 */
#include "sdk/core/progress.h"

#include <cmath>

#include "platform/base/logger.h"

namespace Kalvon::SDK {
namespace {

template <class Stage>
struct ProgressBar {
  std::string_view label;
  Stage stage = Stage::Idle;
  int percentage = 0;

  // The numeric value of the stage is the percentage, so renumbering the enum changes what is
  // shown.
  void Reach(Stage reached) {
    stage = reached;
    percentage = static_cast<int>(reached);
    base::Logger::Log("[{}] {}% {}", label, percentage, base::NameOf(reached));
  }

  void Move(float share, Stage start, Stage end) {
    int now = CoreProgress::GetProgressPercentage(share, static_cast<int>(start), static_cast<int>(end));
    // Only a change of the whole number is logged. Between 84 and 90, shares of 0.4 and 0.45 both
    // give 86, so the second adds no line.
    if (std::exchange(percentage, now) != now) base::Logger::Log("[{}] {}%", label, now);
  }
};

ProgressBar<ProgressStage> g_appProgress{"CORE STATUS"};
ProgressBar<AssetLoaderProgressStage> g_contentProgress{"ASSET LOADER STATUS"};

}  // namespace

ProgressStage CoreProgress::ProgressStatus() { return g_appProgress.stage; }
int CoreProgress::ProgressPercentage() { return g_appProgress.percentage; }
void CoreProgress::SetProgressStatus(ProgressStage stage) { g_appProgress.Reach(stage); }
// The percentage keeps its old value and nothing is logged, so stage and percentage can differ
// afterwards.
void CoreProgress::SetProgressStatusSilently(ProgressStage stage) { g_appProgress.stage = stage; }

void CoreProgress::SetProgressPercentage(float percentage, ProgressStage startStage, ProgressStage endStage) {
  g_appProgress.Move(percentage, startStage, endStage);
}

AssetLoaderProgressStage CoreProgress::AssetLoaderProgressStatus() { return g_contentProgress.stage; }
int CoreProgress::AssetLoaderProgressPercentage() { return g_contentProgress.percentage; }
void CoreProgress::SetAssetLoaderProgressStatus(AssetLoaderProgressStage stage) { g_contentProgress.Reach(stage); }

void CoreProgress::SetAssetLoaderProgressPercentage(float percentage, AssetLoaderProgressStage startStage,
                                                    AssetLoaderProgressStage endStage) {
  g_contentProgress.Move(percentage, startStage, endStage);
}

// Rounds down: half the way from 84 to 90 is 87, and a share of 0.4 gives 86.4 and so 86.
int CoreProgress::GetProgressPercentage(float percentage, int startPercentage, int endPercentage) {
  float way = static_cast<float>(endPercentage - startPercentage) * percentage;
  return static_cast<int>(std::floor(static_cast<float>(startPercentage) + way));
}

}  // namespace Kalvon::SDK
