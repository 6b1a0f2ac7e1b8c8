// Pictures of screens that are not built yet, to click through. Its operations are bound to the scene's buttons.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Steps through the Image components found below its object, turning the old slide off and the new
// one on. OnStart collects them, and m_currentSlide is the index of the current one. Stepping past
// the last slide loads the CardSelection scene.
class MockupsSlideshow : public Component {
  FIELDS(MockupsSlideshow, Component, &MockupsSlideshow::ShowSlide, &MockupsSlideshow::ShowPrevSlide,
         &MockupsSlideshow::PlayGame, &MockupsSlideshow::LoadDeckManagerScene, &MockupsSlideshow::LoadGameScene);

 public:
  void ShowSlide() { m_currentSlide + 1 < m_slides.size() ? GoTo(m_currentSlide + 1) : LoadDeckManagerScene(); }
  void ShowPrevSlide() { GoTo(m_currentSlide > 0 ? m_currentSlide - 1 : 0); }
  void PlayGame() { m_currentSlide == 0 ? ShowSlide() : LoadDeckManagerScene(); }
  void LoadDeckManagerScene() { engine::Scenes::Load("scenes/tools/CardSelection"); }
  void LoadGameScene() { engine::Scenes::Load("scenes/tools/DragDrop"); }

 private:
  void OnStart() override {
    for (Image* slide : GetObject().GetAllBelow<Image>(true)) m_slides.push_back(slide);
  }

  void GoTo(std::size_t slide) {
    if (m_slides.empty()) return;
    // Off comes before on, so that going to the current slide, as ShowPrevSlide does at index 0,
    // leaves it shown.
    m_slides[std::exchange(m_currentSlide, slide)]->SetActive(false);
    m_slides[slide]->SetActive(true);
  }

  std::vector<Ref<Image>> m_slides;
  std::size_t m_currentSlide = 0;
};

}  // namespace Kalvon::ZarnVorda
