// Writes a picture of every card's popup at its highest level, into the folder "captures" of the profile.

#include "client/match/result/screenshot.h"
#include "client/screens/cards/card_info_popup_base.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/common/views.h"
#include "platform/engine/services/device.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"

namespace Kalvon::ZarnVorda {

// Takes the pictures in one routine that hides other views, shows the cards one after another and
// then brings the views back. The handle tells whether it is running, and the hidden views are
// kept in a member so that a stop halfway can restore them.
class CardInfoPopupScreenCapture : public Component {
  FIELDS(CardInfoPopupScreenCapture, Component, m_disableViews, m_fileExtension,
         &CardInfoPopupScreenCapture::TakeScreenshots, &CardInfoPopupScreenCapture::StopCapture);

 public:
  enum class ImageExtension { JPG, PNG, BMP };

  bool IsBusy() const { return m_takeScreenShotsRoutine.Running(); }

  void TakeScreenshots() {
    if (IsBusy()) return;
    m_takeScreenShotsRoutine =
        Run(TakeScreenshotsRoutine(engine::Device::PersistentFolder() / "captures", GetFileExtension()));
  }

  // A stopped routine does not reach its own EnableObjects, so it is called here.
  void StopCapture() {
    Stop(m_takeScreenShotsRoutine);
    EnableObjects();
  }

 private:
  // PNG becomes ".png".
  std::string GetFileExtension() const { return "." + base::ToLower(base::NameOf(m_fileExtension)); }

  Routine TakeScreenshotsRoutine(std::filesystem::path savePath, std::string ext) {
    DisableObstructionObjects();
    co_await engine::NextFrame{};
    int number = 0;
    for (const SDK::CardTemplate* card : SDK::GetCardTemplateByMaxLevel(SDK::Core::Instance()->CardDef()->All())) {
      if (!CardsUtils::CanBeFound(*card)) continue;
      CardInfoPopUp::Instance()->Show(card);  // its bar of copies says "MAX" at this level
      // The popup gets this time to settle, and the picture waits for the end of the frame.
      co_await engine::Seconds{0.35f};
      co_await engine::EndOfFrame{};
      // A slash in a card's name would be read as a folder.
      const std::string name = base::Replace(base::Replace(card->CardName(), "/", "_"), "\\", "_");
      // The number keeps cards of the same name apart, and skipped cards use none up.
      ShareScreen::SaveScreen(savePath / fmt::format("{}{}{}", number++, name, ext));
      co_await engine::Seconds{0.25f};
    }
    CardInfoPopUp::Instance()->Hide();
    EnableObjects();
    Logger::Log("Captured {} cards in {}", number, savePath.string());
  }

  void DisableObstructionObjects() {
    // Begun anew from the fixed list, so that a second capture does not add the named objects
    // twice.
    m_disableObj = m_disableViews;
    for (const char* name : {"Watermark", "NavigationBar", "ZarnDeckUI"}) {
      m_disableObj.push_back(engine::FindByName(name));
    }
    SetShown(m_disableObj, false);
  }

  void EnableObjects() { SetShown(m_disableObj, true); }

  std::vector<Ref<Object>> m_disableViews, m_disableObj;
  ImageExtension m_fileExtension = ImageExtension::PNG;
  engine::RoutineHandle m_takeScreenShotsRoutine;
};

}  // namespace Kalvon::ZarnVorda
