/*
 * Reads the whole screen into a picture, encodes it by the file's extension and writes the bytes.
 * SaveScreen returns what the write returned, and a failed write also leaves an error in the log.
 */
#include "client/devtools/screen_file.h"

#include "client/engine.h"
#include "platform/base/file.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/input/input.h"

namespace Kalvon::ZarnVorda {

bool SaveScreen(const std::filesystem::path& file) {
  const engine::Picture picture = engine::ReadTarget(
      {0, 0, static_cast<float>(engine::Screen::Width()), static_cast<float>(engine::Screen::Height())});
  // Anything but .jpg and .bmp, compared exactly, is encoded as PNG.
  const auto encode = file.extension() == ".jpg"   ? engine::EncodeJpg
                      : file.extension() == ".bmp" ? engine::EncodeBmp
                                                   : engine::EncodePng;
  const std::vector<std::byte> bytes = encode(picture);
  const bool isSaved = base::WriteFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  if (!isSaved) Logger::LogError("Could not write {}", file.string());
  return isSaved;
}

}  // namespace Kalvon::ZarnVorda
