#pragma once
// A picture of the screen as it is at the end of this frame, stamped, saved in the player's folder and shared.

#include <filesystem>

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

enum class OverlayAnchor { Left, Right, Top, Bottom, Center };
enum class OverlayScaling { Fit, Fill };

namespace ShareScreen {

using ImageSavedCallback = std::function<void(const std::filesystem::path&)>;

struct OverlayPlace {  // shares of the screen, from its lower left corner
  Vec2 min{0}, max{1};
};
OverlayPlace PlaceOverlay(Vec2 screenSize, Vec2 overlaySize, OverlayAnchor anchor, OverlayScaling scaling);

// In the form that the file's extension names. Only at the end of a frame; false, with an error in the log.
bool SaveScreen(const std::filesystem::path& file, engine::Asset<engine::Texture> overlay = {},
                OverlayPlace place = {});

void SaveAndShareCapture(engine::Asset<engine::Texture> overlay = {}, OverlayPlace place = {});
void SaveAndShareCapture(engine::Asset<engine::Texture> overlay, OverlayAnchor anchor, OverlayScaling scaling);

// A file that cannot be written is an error in the log, and nobody is called.
void SaveCapture(engine::Asset<engine::Texture> overlay, OverlayPlace place, ImageSavedCallback onImageSaved);
void ShareCapture(const std::filesystem::path& savePath);
std::filesystem::path GetValidSavePath();

}  // namespace ShareScreen

// A desktop shares through the clipboard, where nobody sees it. This says so for a moment.
class SharedNotice : public Component {
  DECLARE_FIELDS();

  void OnWake() override;

  Ref<CanvasGroup> m_group;
  float m_duration = 2;
};

}  // namespace Kalvon::ZarnVorda
