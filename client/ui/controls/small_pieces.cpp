/*
 * Implements small components that screens share: objects switched by tap and hold, colours and
 * materials looked up by id, a mirrored label and a limit on visible children. The input component
 * is a state machine driven by pointer events, with OnFrame measuring how long a press lasts.
 */
#include "client/ui/controls/small_pieces.h"

#include "client/ui/common/views.h"

namespace Kalvon::ZarnVorda {

void StateUIObjects::ActivateState(bool revert) const {
  // An object in both lists ends up hidden when the state begins and shown when it is reverted,
  // since the second call wins.
  SetShown(showOnState, !revert);
  SetShown(hideOnState, revert);
}

DEFINE_FIELDS(ZarnInputStateUI, Component, m_holdStart, m_tapStateObjects, m_holdStateObjects,
              &ZarnInputStateUI::ResetToDefaultState);

void ZarnInputStateUI::ResetToDefaultState() {
  m_holdTime.reset();
  ChangeState(UIInputState::Default);
}

void ZarnInputStateUI::ChangeState(UIInputState newState) {
  // The old state must be undone while m_currentState still names it; the new one is applied
  // afterwards, so it prevails for objects that both states use.
  SetCurrentState(true);
  m_currentState = newState;
  SetCurrentState(false);
}

void ZarnInputStateUI::SetCurrentState(bool revert) {
  if (m_currentState == UIInputState::Tap) m_tapStateObjects.ActivateState(revert);
  if (m_currentState == UIInputState::Hold) m_holdStateObjects.ActivateState(revert);
}

void ZarnInputStateUI::OnPointerDown(const engine::PointerEvent&) {
  if (m_currentState != UIInputState::Hold) m_holdTime = 0;
}

void ZarnInputStateUI::OnFrame() {
  if (!m_holdTime) return;
  // With m_holdStart at 2, steps add up until they reach 2 seconds, and the following frame
  // switches to Hold. The timer is cleared first, so this happens once per press.
  if (*m_holdTime < m_holdStart) {
    *m_holdTime += engine::Time().step;
  } else {
    m_holdTime.reset();
    ChangeState(UIInputState::Hold);
  }
}

void ZarnInputStateUI::OnPointerUp(const engine::PointerEvent&) {
  m_holdTime.reset();
  // A hold that began in Tap also ends in Default, because the earlier state is not remembered.
  if (m_currentState == UIInputState::Hold) ChangeState(UIInputState::Default);
}

void ZarnInputStateUI::OnPointerClick(const engine::PointerEvent&) {
  if (m_currentState == UIInputState::Default) {
    ChangeState(UIInputState::Tap);
  } else if (m_currentState == UIInputState::Tap) {
    ResetToDefaultState();
  }
}

DEFINE_FIELDS(ZarnUIColor, DataAsset, m_colors, m_materials);

Colour ZarnUIColor::GetColorById(std::string_view id) const {
  auto found = std::ranges::find(m_colors, id, &ColorDictionary::id);
  return found == m_colors.end() ? Colour{} : found->color;
}

engine::Asset<engine::Material> ZarnUIColor::GetMaterialById(std::string_view id) const {
  auto found = std::ranges::find(m_materials, id, &MaterialDictionary::id);
  return found == m_materials.end() ? nullptr : found->material;
}

DEFINE_FIELDS(ZarnUILabelMask, Component, m_maskParent, m_textLabel, update);

void ZarnUILabelMask::OnFrame() {
  if (update) Mirror();
}

void ZarnUILabelMask::Mirror() {
  if (m_maskParent) SetText(GetObject().Get<Text>(), m_maskParent->text);
}

DEFINE_FIELDS(HideChilds, Component, m_maxNumbersOfChilds);

void HideChilds::OnLateFrame() {
  // Applied again in every late frame, so children added later are covered too. A limit of 3
  // leaves indices 0 to 2 active; 0 hides them all.
  for (int i = 0; i < GetObject().ChildCount(); ++i) GetObject().Child(i)->SetActive(i < m_maxNumbersOfChilds);
}

DEFINE_FIELDS(ZarnShadowImageUI, Component, m_content, m_shadow);

DEFINE_FIELDS(ButtonSimpleAnimation, Component);

DEFINE_FIELDS(SelectionUI, Component);

}  // namespace Kalvon::ZarnVorda
