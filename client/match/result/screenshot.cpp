/*
 * Takes a picture of the screen, blends an optional stamp into it, writes it to a file and hands
 * that file to the share service. The public calls lead into SaveCapture, which starts a routine
 * that waits for the end of the frame, picks a free file name and saves. The callback,
 * ShareCapture when sharing, runs once the file has been written. SharedNotice listens for shares
 * separately and shows a short message for each.
 */
#include "client/match/result/screenshot.h"

#include "platform/base/file.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/input/input.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/links.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/core/core_config.h"

namespace Kalvon::ZarnVorda {
namespace ShareScreen {
namespace {

Vec2 ScreenSize() { return Vec2(engine::Screen::Width(), engine::Screen::Height()); }

// Also makes the picture opaque.
void ApplyOverlay(engine::Picture& picture, const engine::Picture* overlay, OverlayPlace place) {
  const Vec2 size(picture.width, picture.height);
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x) {
      std::uint8_t* pixel = &picture.rgba[static_cast<std::size_t>(y * picture.width + x) * 4];
      pixel[3] = 255;
      // The half moves the sample to the pixel's centre. The result is the position within the
      // stamp, 0 to 1 on both axes.
      const Vec2 share = ((Vec2(x, y) + 0.5f) / size - place.min) / (place.max - place.min);
      // Written as a negation so that NaN, which a place of zero size can produce, is skipped too.
      // The upper bound is exclusive to keep the index inside the stamp.
      if (!overlay || !(share.x >= 0 && share.x < 1 && share.y >= 0 && share.y < 1)) continue;
      const glm::ivec2 at(share * Vec2(overlay->width, overlay->height));
      const std::uint8_t* stamp = overlay->At(at.x, at.y);
      for (int i = 0; i < 3; ++i) {
        // Moves each channel towards the stamp by its alpha: a pixel of 55 under a stamp of 255
        // with alpha 51 becomes 55 + 200 * 51 / 255 = 95.
        pixel[i] = static_cast<std::uint8_t>(pixel[i] + (stamp[i] - pixel[i]) * stamp[3] / 255);
      }
    }
  }
}

Routine Capture(engine::Asset<engine::Texture> overlay, OverlayPlace place, ImageSavedCallback onImageSaved) {
  // The target is read only after this wait, when the frame has been drawn. The path is chosen
  // after it as well, just before writing.
  co_await engine::EndOfFrame{};
  const std::filesystem::path path = GetValidSavePath();
  if (SaveScreen(path, overlay, place) && onImageSaved) onImageSaved(path);
}

}  // namespace

bool SaveScreen(const std::filesystem::path& file, engine::Asset<engine::Texture> overlay, OverlayPlace place) {
  engine::Picture picture = engine::ReadTarget({0, 0, ScreenSize().x, ScreenSize().y});
  ApplyOverlay(picture, overlay ? &overlay->Pixels() : nullptr, place);
  // Any other extension, or none, is written as PNG.
  const auto encode = file.extension() == ".jpg"   ? engine::EncodeJpg
                      : file.extension() == ".bmp" ? engine::EncodeBmp
                                                   : engine::EncodePng;
  const std::vector<std::byte> bytes = encode(picture);
  const bool isSaved = base::WriteFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  if (!isSaved) Logger::LogError("The screenshot could not be written to {}", file.string());
  return isSaved;
}

// On a 1600x800 screen a square stamp has aspect 1 against 2. Fit gives it full height and size
// (0.5, 1), which Bottom places from x 0.25 to 0.75. Fill gives it full width and size (1, 2), so
// its upper half falls outside the screen and is not drawn.
OverlayPlace PlaceOverlay(Vec2 screenSize, Vec2 overlaySize, OverlayAnchor anchor, OverlayScaling scaling) {
  const float screen = screenSize.x / screenSize.y, overlay = overlaySize.x / overlaySize.y;
  const bool fullWidth = (scaling == OverlayScaling::Fill) == (overlay < screen);
  const Vec2 size = fullWidth ? Vec2(1, screen / overlay) : Vec2(overlay / screen, 1);

  // Indexed by OverlayAnchor, so the order must follow that enum.
  static const Vec2 kAnchors[] = {{0, 0.5f}, {1, 0.5f}, {0.5f, 1}, {0.5f, 0}, {0.5f, 0.5f}};
  const Vec2 min = (Vec2(1) - size) * kAnchors[static_cast<int>(anchor)];
  return {min, min + size};
}

void SaveAndShareCapture(engine::Asset<engine::Texture> overlay, OverlayPlace place) {
  SaveCapture(std::move(overlay), place, ShareCapture);
}

void SaveAndShareCapture(engine::Asset<engine::Texture> overlay, OverlayAnchor anchor, OverlayScaling scaling) {
  // The overlay is dereferenced for its size and must not be null here.
  SaveAndShareCapture(overlay, PlaceOverlay(ScreenSize(), Vec2(overlay->Width(), overlay->Height()), anchor, scaling));
}

void SaveCapture(engine::Asset<engine::Texture> overlay, OverlayPlace place, ImageSavedCallback onImageSaved) {
  engine::RunsOnNobody::Run(Capture(std::move(overlay), place, std::move(onImageSaved)));
}

void ShareCapture(const std::filesystem::path& savePath) {
  const SDK::Core* core = SDK::Core::Instance();
  engine::Share(core ? core->Config().deepLinkUri : "", {}, savePath);
}

std::filesystem::path GetValidSavePath() {
  const engine::Clock& clock = engine::Time();
  const std::string name =
      "sharescreen" + engine::FormatTime(clock.utcMilliseconds + clock.zoneMinutes * base::MinuteMs, "yyyyMMddTHHmmss");
  std::filesystem::path path = engine::Device::PersistentFolder() / (name + ".png");
  std::error_code unreadable;
  // Each try is built from the bare name, so numbers do not pile up: name.png, name0.png,
  // name1.png. The error_code overload does not throw, and a failed check ends the loop.
  for (int n = 0; std::filesystem::exists(path, unreadable); ++n) {
    path.replace_filename(fmt::format("{}{}.png", name, n));
  }
  return path;
}

}  // namespace ShareScreen

DEFINE_FIELDS(SharedNotice, Component, m_group, m_duration);

void SharedNotice::OnWake() {
  m_group->alpha = 0;
  engine::Shared().Add(*this, [this](const std::string&) {
    // A fade still under way from an earlier share would otherwise go on dimming the new notice.
    engine::KillTweens(*m_group);
    m_group->alpha = 1;
    engine::FadeTo(*m_group, 0, 0.3f).Delay(m_duration);
  });
}

}  // namespace Kalvon::ZarnVorda
