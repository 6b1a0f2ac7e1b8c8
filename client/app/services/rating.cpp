/*
 * Takes a rating from the player and passes a good one on to the store. PreRateApp loads the
 * prompt and copies it below the core's object; there the slider is turned into stars on each
 * frame, and accepting with enough of them starts RateNow. Both buttons end in Close, which raises
 * OnClosedEvent. RateNow runs its coroutine on the core, so the review does not end with the
 * prompt that asked for it, and s_requestReview holds the one under way.
 */
#include "client/app/services/rating.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/timed_routines.h"
#include "client/ui/common/views.h"
#include "platform/base/json_tools.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/links.h"
#include "platform/services/device.h"
#include "platform/services/services.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

engine::RoutineHandle s_requestReview;  // runs on the app core, and ends with it

void LogReviewError(std::string_view error) {
  Logger::LogError("[Rate App] Error on Show Android native rate app prompt: {}", error);
}

// Launch needs the token that RequestFlow yields, so the two run in turn. A failed flow ends the
// routine before endRequestReview, while a failed launch is logged and still reaches it.
Routine RequestReviewCoroutine(std::function<void()> startRequestReview, std::function<void()> endRequestReview) {
  RunIfSet(startRequestReview);
  services::IStoreReview& store = UnityCore::Services().StoreReview();
  const services::ReviewFlow flow = co_await store.RequestFlow();
  if (!flow.error.empty()) co_return LogReviewError(flow.error);
  const std::string error = co_await store.Launch(flow.token);
  if (!error.empty()) {
    LogReviewError(error);
  } else if (SDK::User* user = SDK::User::GetInstance()) {
    // Detached, so that the end is told without waiting for this.
    base::Detach(user->CustomDataAddRateNowTimestamp());
  }
  RunIfSet(endRequestReview);
}

}  // namespace

void RateApplication::RateNow(std::function<void()> startRequestReview, std::function<void()> endRequestReview) {
  Logger::Log("[Rate App] Show Android native rate app prompt");
  StartUniqueCoroutine(UnityCore::Instance(), s_requestReview,
                       RequestReviewCoroutine(std::move(startRequestReview), std::move(endRequestReview)));
}

void RateApplication::OpenAndroidStore() { engine::OpenLink("market://details?id=" + engine::Device::PackageId()); }

RateAppData::RateAppData(const base::Value& data, bool allRequired) {
  const auto policy = allRequired ? base::EOnNotFound::ThrowException : base::EOnNotFound::Nothing;
  TryGetBool(data, "ShowRateUIAndroid", showRateUIAndroid, policy);
  TryGetBool(data, "ShowRateUIiOS", showRateUIiOS, policy);
  TryGetBool(data, "ShowRateUIDefault", showRateUIDefault, policy);
}

void UnityCore::PreRateApp(std::function<void()> onClosed) {
  engine::Content::Get(m_rateAppUIAddress).WhenDone(*this, [this, onClosed](auto& load) {
    // Whoever waits for the closing is told at once when there is no prompt to close.
    if (!load.Result()) return RunIfSet(onClosed);
    const Ref<PreRate> prompt = engine::Copy(*load.Result()->root, GetObject()).template GetBelow<PreRate>();
    if (onClosed) prompt->OnClosedEvent.Add(*this, onClosed);
  });
}

DEFINE_FIELDS(PreRate, Component, m_starSlots, m_activeSprite, m_inactiveSprite, m_pressedSprite, m_slider,
              m_acceptButton, m_cancelButton, m_UIRoot, m_minStarsToRate);

void PreRate::OnStart() {
  OnTap(m_acceptButton, *this, [this] { OnAccept(); });
  OnTap(m_cancelButton, *this, [this] { Close(); });
}

// With five slots, half of the slider gives 1 + 2.5, cut to 3; its far end gives 6, which the
// clamp brings back to 5.
int PreRate::Stars() const {
  return std::clamp(static_cast<int>(1 + m_slider->Normalised() * static_cast<float>(m_starSlots.size())), 1, 5);
}

void PreRate::OnFrame() {
  const int last = Stars() - 1;
  for (int i = 0; i < std::ssize(m_starSlots); ++i) {
    m_starSlots[i]->sprite = i > last                     ? m_inactiveSprite
                             : i == last && m_pressed > 0 ? m_pressedSprite
                                                          : m_activeSprite;
  }
}

void PreRate::OnAccept() {
  // Too few stars just close the prompt.
  if (Stars() >= m_minStarsToRate) RateApplication::RateNow();
  Close();
}

void PreRate::Close() {
  OnClosedEvent.Raise();
  Destroy(*m_UIRoot);
}

}  // namespace Kalvon::ZarnVorda
