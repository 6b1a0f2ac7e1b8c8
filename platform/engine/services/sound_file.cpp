/*
 * Registers the reader that decodes a whole sound file at once into 16-bit samples for an
 * AudioClip, and gives null when there is nothing to decode.
 */
#include <SDL_mixer.h>

#include "platform/engine/content/content.h"
#include "platform/engine/services/voices.h"

namespace engine {
namespace {

std::shared_ptr<void> ReadSound(std::span<const std::byte> file, std::string name) {
  if (file.empty()) return nullptr;  // there is no source without bytes
  Loudspeakers::OpenForDecoding();
  SDL_RWops* source = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
  Mix_Chunk* chunk = Mix_LoadWAV_RW(source, 0);
  SDL_RWclose(source);  // the decoder forgets it when it finds no sound
  if (!chunk) return nullptr;
  const auto* first = reinterpret_cast<const std::int16_t*>(chunk->abuf);
  AudioClip::Samples samples(first, first + chunk->alen / sizeof(std::int16_t));
  Mix_FreeChunk(chunk);
  // Left and right samples alternate, so two of them make one step of the rate.
  float length = static_cast<float>(samples.size() / 2) / AudioClip::kRate;
  // The samples are moved out, not copied, so this function can deliver them once.
  return std::make_shared<AudioClip>(std::move(name), length,
                                     [samples = std::move(samples)]() mutable { return std::move(samples); });
}

const bool s_reads = AddAssetReader(typeid(AudioClip), &ReadSound);

}  // namespace
}  // namespace engine
