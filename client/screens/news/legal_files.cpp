/*
 * Shows one document at a time in a window whose body is built from hidden templates. Show makes
 * the window visible and starts a detached load, which clears the old body, parses the new one and
 * lays it out under mElementsRoot. A failed load is logged and the list is then marked as empty.
 */
#include "client/screens/news/legal_files.h"

#include "client/app/core/app_core.h"
#include "client/ui/popups/please_wait_popup.h"

namespace Kalvon::ZarnVorda {

const bool LegalFilesUIBase::s_known = engine::AddType<LegalFilesUIBase>("LegalFilesUIBase");

void LegalFilesUIBase::Describe(engine::Fields& fields) {
  MonoSingleton::Describe(fields);
  fields.OfClass(typeid(LegalFilesUIBase));
  fields("mVisualRoot, mElementsRoot, mTitle, Hide", mVisualRoot, mElementsRoot, mTitle, &LegalFilesUIBase::Hide);
  fields("mTextElement, mImageElement, mButtonElement, mHorizontalLayoutGroup", m_textElement, m_imageElement,
         m_buttonElement, m_horizontalLayoutGroup);
}

void LegalFilesUIBase::Show(const Document& data) {
  HideTemplates();
  mVisualRoot->SetActive(true);
  base::Detach(LoadLegalFiles(data));
  OnShow.Raise();
}

void LegalFilesUIBase::Hide() {
  mVisualRoot->SetActive(false);
  OnHide.Raise();
}

Task<> LegalFilesUIBase::LoadLegalFiles(Document data) {
  // Nothing suspends between this check and the set, so a second Show during a load still raises
  // OnShow but does not load its document.
  if (m_isFetchingData) co_return;
  m_isFetchingData = true;
  base::OnExit done([this] { m_isFetchingData = false; });
  PleaseWaitPopup::Scope waiting;

  bool isFilled = false;
  try {
    CleanView();
    isFilled = co_await FillView(std::move(data));
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Error while loading LegalFiles:");
  }
  engine::ShowListFilled(*mElementsRoot, !isFilled);
}

Task<bool> LegalFilesUIBase::FillView(Document data) {
  // The title is set before the check, so a missing document also clears the title of the one
  // before.
  mTitle->text = data ? UnityCore::GetTrainingCampLabelLocalized(data->title) : "";
  if (!data) throw std::runtime_error("The document has not been downloaded");
  const std::optional<BodyElements> elements = co_await BodyDeserializer::ParseBodyElements(data->body, true);
  if (!elements) throw std::runtime_error("The document has no body that can be read");

  LayOutElements(*mElementsRoot, *elements);
  mElementsRoot->GetRect()->SetAnchoredPosition(Vec2(0));  // it is read from its beginning
  co_return true;
}

Object* LegalFilesUIBase::SetupElement(const SDK::ContentBodyElement& element, Object& parent) {
  using enum SDK::TitleNewsBodyElementType;
  constexpr std::array kShown{Text, TextLocalized, Image, ImageAddressable, ButtonUri};
  return std::ranges::count(kShown, element.type) ? RichBodyView::SetupElement(element, parent) : nullptr;
}

void LegalFilesUIBase::HideTemplates() {
  m_textElement->SetActive(false);
  m_imageElement->SetActive(false);
  m_buttonElement->SetActive(false);
  m_horizontalLayoutGroup->SetActive(false);
}

void LegalFilesUIBase::CleanView() {
  for (int i = 0; i < mElementsRoot->ChildCount(); ++i) {
    // Show has hidden the templates by the time this runs, so the test for active children spares
    // a template that stands under this root.
    if (mElementsRoot->Child(i)->ActiveSelf()) engine::Destroy(*mElementsRoot->Child(i));
  }
}

}  // namespace Kalvon::ZarnVorda
