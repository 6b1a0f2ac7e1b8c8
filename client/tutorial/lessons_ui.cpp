/*
 * Loads the lesson data, lists the lesson sets as buttons and lays out the pages of the chosen
 * set. Show fetches the content, hands it to the core's training camp controller and only then
 * calls OnShow, which lists the root sets and opens the first page. A tap goes through
 * ToggleNavButton to LoadLesson, which lists the children of that set and fills its first page.
 * Page fills wait for parsing and may overlap, so each one takes a number and gives up when a
 * later one has started.
 */
#include "client/tutorial/lessons_ui.h"

#include "client/ui/common/views.h"
#include "client/ui/popups/please_wait_popup.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

// The controller gives sets and pages last first.
std::vector<SDK::LessonSetEntry> InDataOrder(std::vector<SDK::LessonSetEntry> sets) {
  // Sets B, A, where A holds pages 2, 1, become A, B with pages 1, 2. Both levels have to be
  // turned, and the work is done on the function's own copy.
  std::ranges::reverse(sets);
  for (SDK::LessonSetEntry& set : sets) std::ranges::reverse(set.entries);
  return sets;
}

// A text of markup, or one that holds the list form.
base::Value BodyOf(const SDK::LessonEntry& page) {
  // Only a body that begins with "[{" after trimming is read as a list. A text such as "[Note] Aim
  // first" stays plain markup.
  return base::Trim(page.body).starts_with("[{") ? base::DeserializeList(page.body) : base::Value(page.body);
}

}  // namespace

// ---- Buttons

DEFINE_FIELDS(TrainingCampNavigationButtonBase, Component);

void TrainingCampNavigationButtonBase::Setup(SDK::LessonSetEntry lessonSetEntry, TrainingCampUI& trainingCampUi) {
  // Read before the entry is moved from on the next line. OnSetup comes last because overrides use
  // the entry.
  m_parent = lessonSetEntry.GetParent().value_or("");
  m_lessonSetEntry = std::move(lessonSetEntry);
  m_trainingCampUi = trainingCampUi;
  OnSetup();
}

DEFINE_FIELDS(TrainingCampNavigationButton, TrainingCampNavigationButtonBase, mLabel);

void TrainingCampNavigationButton::OnSetup() {
  OnTap(GetObject().Get<Button>(), *this, [this] {
    // The list is toggled first, so listeners of onToggle find the new status.
    m_trainingCampUi->ToggleNavButton(*this);
    onToggle.Raise(*this);
  });
  m_status = Status::Closed;
  mLabel->text = m_lessonSetEntry.GetTitle(0).value_or("");
}

// ---- Loading

DEFINE_FIELDS(TrainingCampUIBase, Component, mRoot, &TrainingCampUIBase::Show, &TrainingCampUIBase::Hide);

void TrainingCampUIBase::Hide() {
  mRoot->SetActive(false);
  OnHide();
}

Task<base::Value> TrainingCampUIBase::GetTrainingModeData() {
  const engine::Load<engine::TextFile> load = engine::Content::Get<engine::TextFile>("trainingModeData");
  co_await load.Wait();
  // Missing content is not an error for the caller: it gets an empty list and carries on with no
  // lessons.
  if (!load.Result()) {
    Logger::LogWarning("Failed to get training mode data!");
    co_return base::Value::List();
  }
  const base::Value pages = base::DeserializeList(load.Result()->text);
  Logger::Log("Get training mode data succeed! {} entries found!", pages.Items().size());
  co_return pages;
}

Task<> TrainingCampUIBase::LoadTrainingModeData() {
  // A second Show during the load returns here, so the data is fetched and listed once.
  if (std::exchange(m_isFetchingData, true)) co_return;
  // Resets the flag on every way out, including an exception. It has to stand after the check
  // above, or a call that was turned away would clear the flag of the one still loading.
  base::OnExit done([this] { m_isFetchingData = false; });
  PleaseWaitPopup::Scope waiting;
  try {
    const base::Value pages = co_await GetTrainingModeData();
    // The controller must have the new data before OnShow, which reads the lessons from it.
    SDK::RunningCore().TrainingCampController()->UpdateTrainingCampData(pages);
    mRoot->SetActive(true);
    OnShow();
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Failed to get training mode data!");
  }
}

// ---- The list

const bool TrainingCampUI::s_known = engine::AddType<TrainingCampUI>("TrainingCampUI");

void TrainingCampUI::Describe(engine::Fields& fields) {
  TrainingCampUIBase::Describe(fields);
  fields("mLessonRoot, mListRoot, mTextElement, mImageElement, mButtonElement, mHorizontalLayoutGroup", mLessonRoot,
         mListRoot, m_textElement, m_imageElement, m_buttonElement, m_horizontalLayoutGroup);
  fields("mLessonButton, mChildLessonButton, mMinMaxCount", mLessonButton, mChildLessonButton, mMinMaxCount);
}

void TrainingCampUI::OnShow() {
  HideTemplates();
  base::Detach(LoadLesson(nullptr));
}

// Being switched off is also what protects the templates: DestroyActiveChildren skips inactive
// children.
void TrainingCampUI::HideTemplates() {
  auto hide = [](const auto&... templates) { (SetShown(templates, false), ...); };
  hide(m_textElement, m_imageElement, m_buttonElement, mLessonButton, mChildLessonButton, m_horizontalLayoutGroup);
}

Task<> TrainingCampUI::LoadLesson(Ref<TrainingCampNavigationButton> navButton) {
  const SDK::TrainingCampController& lessons = *SDK::RunningCore().TrainingCampController();
  if (navButton) {
    m_lessonsSet = InDataOrder(lessons.FindChildLessonSetsOf(navButton->Id()));
    ListChildren(*navButton);
    m_selectedLessonsSet = lessons.FindLessonsSetOf(navButton->Id());
  } else {
    m_lessonsSet = InDataOrder(lessons.FindRootLessonsSet());
    // Checked before anything is destroyed, so the old list survives, and front() below has an
    // element to return.
    if (m_lessonsSet.empty()) co_return Logger::LogError("No root lessons, aborting!");
    DestroyAllChild();
    for (const SDK::LessonSetEntry& set : m_lessonsSet) AddNavButton(*mLessonButton, *mListRoot, set);
    m_selectedLessonsSet = m_lessonsSet.front();
  }
  // The label shows the first page at once, while its body is still being parsed.
  m_lessonIndex = 0;
  FillMinMaxLabel();
  co_await FillLessonView(0);
}

void TrainingCampUI::ListChildren(TrainingCampNavigationButton& navButton) {
  // The children go directly below their button: with the button at place 2 they take 3, 4 and so
  // on, in the order of the data.
  int place = navButton.GetObject().SiblingIndex();
  for (const SDK::LessonSetEntry& set : m_lessonsSet) {
    AddNavButton(*mChildLessonButton, *mListRoot, set).GetObject().SetSiblingIndex(++place);
  }
}

TrainingCampNavigationButton& TrainingCampUI::AddNavButton(const TrainingCampNavigationButton& source, Object& parent,
                                                           const SDK::LessonSetEntry& set) {
  TrainingCampNavigationButton& button = engine::Copy(source, parent);
  button.Setup(set, *this);
  // The copy comes from a hidden template, so it has to be switched on, after its setup.
  button.SetActive(true);
  return button;
}

// The list changes at once, so that a second tap finds it as it looks.
void TrainingCampUI::ToggleNavButton(TrainingCampNavigationButton& navButton) {
  base::Detach(LoadLesson(navButton));
  // LoadLesson has listed the children even when the button is being closed. Removing them
  // afterwards takes both the earlier ones and these; the other way round, the new ones would
  // remain.
  if (navButton.ButtonStatus() == TrainingCampNavigationButton::Status::Expanded) DestroyNavButtonChild(navButton);
  navButton.Toggle();
}

void TrainingCampUI::DestroyNavButtonChild(const TrainingCampNavigationButton& navButton) {
  for (auto* button : mListRoot->GetAllBelow<TrainingCampNavigationButton>()) {
    if (button != &navButton && button->Parent() == navButton.Id()) engine::Destroy(button->GetObject());
  }
}

void TrainingCampUI::DestroyAllChild() {
  CleanLessonView();
  CleanListView();
}

// They leave at once, so that the new ones are counted from the beginning.
void TrainingCampUI::DestroyActiveChildren(Object& parent, std::initializer_list<const Object*> spared) {
  // Runs backwards because detaching a child moves the later ones down by one place.
  for (int i = parent.ChildCount() - 1; i >= 0; --i) {
    Object& child = *parent.Child(i);
    if (!child.ActiveSelf() || std::ranges::count(spared, &child) > 0) continue;
    child.SetActive(false);
    child.SetParent(nullptr);
    engine::Destroy(child);
  }
}

// ---- Pages

Task<bool> TrainingCampUI::FillLessonView(int index) {
  const std::vector<SDK::LessonEntry>& pages = m_selectedLessonsSet.entries;
  // Next on the last page and previous on the first end here, with the shown page unchanged.
  if (index < 0 || index >= std::ssize(pages)) {
    Logger::Log("Can't fill lesson view, index out of range. Index: {} Entries count: {}", index, pages.size());
    co_return false;
  }
  // If fill 1 is still waiting when fill 2 starts, m_lastFill is 2 and fill 1 gives up. The number
  // is compared after both waits, since it can be overtaken in either.
  const int fill = ++m_lastFill;
  // Taken before the first wait. LoadLesson may replace m_selectedLessonsSet meanwhile, so pages
  // must not be used after it.
  const base::Value body = BodyOf(pages[index]);
  const std::optional<BodyElements> elements = co_await BodyDeserializer::ParseBodyElements(body, true);
  if (!elements || fill != m_lastFill) co_return false;
  co_await BeforePageChange();
  if (fill != m_lastFill) co_return false;

  // The old page stays visible until the new one is parsed. The index follows only now, so the
  // counter and the next step start from the page that is shown.
  CleanLessonView();
  LayOutElements(*mLessonRoot, *elements);
  m_lessonIndex = index;
  FillMinMaxLabel();
  co_return true;
}

Object* TrainingCampUI::SetupElement(const SDK::ContentBodyElement& element, Object& parent) {
  using Type = SDK::TitleNewsBodyElementType;
  // Elements of other kinds yield null and are left out of the page.
  constexpr Type kShown[] = {Type::Text, Type::TextLocalized, Type::Image, Type::ImageAddressable, Type::ButtonUri};
  return std::ranges::count(kShown, element.type) > 0 ? RichBodyView::SetupElement(element, parent) : nullptr;
}

void TrainingCampUI::FillMinMaxLabel() {
  mMinMaxCount->text = fmt::format("{}/{}", m_lessonIndex + 1, m_selectedLessonsSet.entries.size());
}

}  // namespace Kalvon::ZarnVorda
