/*
 * Dresses the training camp's buttons and runs the slide of lessons. While a finger is down, the
 * slide records the scroll position; after that it glides to the lesson nearest to the last
 * recorded one. When the nearest lesson changes, it is enlarged and made touchable, the others
 * shrink and dim, and the navigation manager turns on the dot of the same index. The dots must
 * therefore stand in the order of the slide's children.
 */
#include "client/tutorial/lesson_slide.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/input_controller.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/tab_button.h"

namespace Kalvon::ZarnVorda {

// ---- Buttons

DEFINE_FIELDS(ZarnTrainingCampNavigationButton, TrainingCampNavigationButton, m_disabled, m_image, m_pictures, m_canvas,
              m_activeButton, m_disabledButton);

// The base goes first: it sets the label to the set's title, which is then replaced by the
// localized label for the id. The closed look gets the same text.
void ZarnTrainingCampNavigationButton::OnSetup() {
  TrainingCampNavigationButton::OnSetup();
  mLabel->text = UnityCore::GetTrainingCampLabelLocalized(Id());
  SetText(m_disabled, mLabel->text);
  // Looked up before it is read, because the index operator of a map would add an empty picture
  // for an unknown id.
  if (m_pictures.contains(Id())) SetupImage(m_pictures[Id()]);
}

void ZarnTrainingCampNavigationButton::Toggle() {
  // The base flips the status that the next two lines read.
  TrainingCampNavigationButton::Toggle();
  SetShown(m_activeButton, ButtonStatus() == Status::Expanded);
  SetShown(m_disabledButton, ButtonStatus() == Status::Closed);
}

void ZarnTrainingCampNavigationButton::SetAlpha(float amount) {
  m_canvas->alpha = amount;
  m_canvas->blocksTouches = amount >= 1;
}

void ZarnTrainingCampNavigationButton::SetupImage(engine::Asset<Sprite> picture) {
  if (m_image) m_image->sprite = std::move(picture);
}

// ---- Dots

const bool ZarnTrainingCampNavigationManager::s_known =
    engine::AddType<ZarnTrainingCampNavigationManager>("ZarnTrainingCampNavigationManager");

void ZarnTrainingCampNavigationManager::Describe(engine::Fields& fields) {
  fields("m_tabTemplate, m_container", m_tabTemplate, m_container);
}

void ZarnTrainingCampNavigationManager::Setup(int length) {
  // A length of 0 leaves the earlier dots in place.
  if (length == 0) return Logger::LogError("[ZarnTrainingCampNavigationManager.Setup] length is invalid...");
  ClearTabs();
  for (int i = 0; i < length; ++i) m_tabs.push_back(engine::Copy(*m_tabTemplate, m_container));
  // A loop of its own, so that each dot counts its siblings when all of them exist.
  for (const Ref<TabButton>& tab : m_tabs) tab->RecalculateSiblings();
}

void ZarnTrainingCampNavigationManager::ClearTabs() {
  m_tabs.clear();
  engine::DestroyChildren(*m_container);
}

void ZarnTrainingCampNavigationManager::SelectTab(int index) {
  // An index beyond the dots is ignored, but a negative one is not caught; OnFrame passes values
  // from 0 up.
  if (index < std::ssize(m_tabs) && !m_tabs[index]->IsOn()) m_tabs[index]->TurnOn();
}

// ---- The slide

DEFINE_FIELDS(ZarnTrainingCampSwipe, Component, m_scrollRect, m_navigationManager);

void ZarnTrainingCampSwipe::OnStart() {
  InputController* input = InputController::Instance();
  if (!input) return;
  input->OnInputDown.Add(*this, [this](Vec2, int) { m_input = true; });
  input->OnInputUp.Add(*this, [this](Vec2, int) { m_input = false; });
}

// Another class begins with its first lesson.
void ZarnTrainingCampSwipe::OnChildrenChanged() {
  // No lesson has the index -1, so the next frame sees a change and calls ShowCurrent even if the
  // first lesson was current before.
  m_currentView = -1;
  m_scrollPos = 0;
  if (m_scrollRect) m_scrollRect->SetHorizontalPosition(0);
}

void ZarnTrainingCampSwipe::OnFrame() {
  const int gaps = GetObject().ChildCount() - 1;
  // One lesson has no gaps, and the division below would be by zero.
  if (gaps < 1) return;
  if (m_input) m_scrollPos = m_scrollRect->HorizontalPosition();
  // Five lessons have 4 gaps. A position of 0.6 gives 2.4, so lesson 2 is nearest and rests at
  // 0.5. The clamp covers positions dragged past either end.
  const int nearest = std::clamp(static_cast<int>(std::lround(m_scrollPos * gaps)), 0, gaps);
  const float rest = static_cast<float>(nearest) / gaps;
  // Each frame covers a tenth of the remaining way, from 0.6 to 0.59 and then 0.581. m_scrollPos
  // stays as the finger left it, so the target doesn't move during the glide.
  if (!m_input) m_scrollRect->SetHorizontalPosition(std::lerp(m_scrollRect->HorizontalPosition(), rest, 0.1f));
  if (std::exchange(m_currentView, nearest) != nearest) ShowCurrent(nearest);
}

void ZarnTrainingCampSwipe::ShowCurrent(int index) {
  for (int i = 0; i < GetObject().ChildCount(); ++i) {
    Object& lesson = *GetObject().Child(i);
    engine::ScaleTo(lesson, Vec3(i == index ? 1 : 0.8f), 0.1f);
    // Children without this button are only scaled.
    if (auto* button = lesson.Get<ZarnTrainingCampNavigationButton>()) button->SetAlpha(i == index ? 1 : 0.7f);
  }
  m_navigationManager->SelectTab(index);
}

}  // namespace Kalvon::ZarnVorda
