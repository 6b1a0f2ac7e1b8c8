// Where two devices' frames of one tick part.
//
//   compare_frames FIRST SECOND
//
// Both files hold a frame's bytes, as Frame::Serialize gives them. Prints the first fields that differ. The exit code
// is 0 for equal frames, 1 for different ones, 2 when one cannot be read.

#include <fmt/core.h>

#include <fstream>
#include <iterator>

#include "sim/schema/frame.h"

namespace {

// A frame that is only looked at: no rules run.
class StoredFrame;
struct StoredSchema : Kalvon::ZarnVorda::MatchSchema {
  using System = simulation::SystemOf<StoredFrame>;
  static std::vector<std::unique_ptr<System>> CreateSystems() { return {}; }
};
class StoredFrame : public simulation::FrameOf<StoredFrame, StoredSchema> {};

bool Read(const char* path, StoredFrame& frame) {
  std::ifstream file(path, std::ios::binary);
  if (!file) {
    fmt::print(stderr, "{} cannot be opened\n", path);
    return false;
  }
  simulation::Bytes bytes{std::istreambuf_iterator<char>(file), {}};
  return frame.Deserialize(bytes);
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    fmt::print(stderr, "usage: compare_frames FIRST SECOND\n");
    return 2;
  }
  StoredFrame first, second;
  if (!Read(arguments[1], first) || !Read(arguments[2], second)) return 2;

  if (first.Number() != second.Number()) fmt::print("ticks: {} | {}\n", first.Number(), second.Number());
  auto differences = first.DifferencesTo(second);
  for (const simulation::Difference& difference : differences) {
    fmt::print("{}: {} | {}\n", difference.path, difference.first, difference.second);
  }
  return differences.empty() ? 0 : 1;
}
