/*
 * Carries writes made to a frame between two ticks through the input stream. While recording, one
 * callback keeps the checksum that a tick leaves behind and the other compares it at the next
 * input poll; a difference appends the serialized frame to that input. On playback, the bytes
 * behind the record overwrite the frame.
 */
#include "sim/host/written_frames.h"

namespace Kalvon::ZarnVorda {

using simulation::FrameBase;

// The next tick's input brings the whole frame along, behind its record.
void RecordWrittenFrames(HostedMatch& match) {
  auto left = std::make_shared<std::optional<std::uint64_t>>();  // the frame's checksum as the last tick has left it
  if (const Frame* frame = match.CurrentFrame()) *left = frame->Checksum();
  match.Callbacks().OnSimulateFinished.Add(
      match, [left](simulation::Game&, const FrameBase& frame) { *left = frame.Checksum(); });
  match.Callbacks().OnPollInput.Add(match, [left](simulation::Game& game, std::int32_t player, PolledInput& polled) {
    // One copy per tick is enough; playback looks for it in the first input of the set.
    if (player != 0 || !*left) return;
    const std::shared_ptr<FrameBase> frame = game.VerifiedFrameBase();
    if (frame->Checksum() == *left) return;
    const simulation::Bytes bytes = frame->Serialize();
    polled.data.insert(polled.data.end(), bytes.begin(), bytes.end());
  });
}

void TakeWrittenFrames(GameCallbacks& callbacks, const base::Lifetime& owner, std::shared_ptr<InputStore> inputs) {
  const std::size_t record = EncodeRecord(Input{}).size();
  callbacks.OnSimulateFinished.Add(owner, [inputs, record](simulation::Game&, FrameBase& frame) {
    // A write made after tick 7 travels in the input of tick 8, so it must be restored once 7 has
    // finished and before 8 runs.
    const auto next = inputs->Sets().find(frame.Number() + 1);
    if (next == inputs->Sets().end()) return;
    const std::optional<simulation::Bytes>& input = next->second.inputs.front()->dataArray;
    if (input && input->size() > record) frame.Deserialize(std::span(*input).subspan(record));
  });
}

}  // namespace Kalvon::ZarnVorda
