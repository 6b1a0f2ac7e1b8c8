// The plain forms of the screens of events, in fixed English. The game places its own.

#include "client/screens/cards/card_utils.h"
#include "client/screens/common/currency_text.h"
#include "client/screens/events/event_screen_base.h"
#include "client/screens/events/events_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/bar.h"
#include "client/ui/popups/please_wait_popup.h"
#include "client/ui/popups/response_popup.h"
#include "sdk/liveops/events/events.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// The step icons and the info panel both take their picture from here, so a tapped step looks the
// same in both places.
engine::Asset<Sprite> PlainStepPicture(const SDK::EventStepDefinition& step) {
  return CardsUtils::GetChestSprite(step.assetName);
}

}  // namespace

class EventsUI : public EventsUIBase {
  FIELDS(EventsUI, EventsUIBase, m_title);

  void OnShow() override { SetText(m_title, "Events"); }
  void OnHide() override {}

  Ref<Text> m_title;
};

// The plain list draws nothing of its own. What it decides is which events may be listed: those
// that EventCanBePlayed accepts.
class EventsUIListView : public EventsUIListViewBase {
  FIELDS(EventsUIListView, EventsUIListViewBase);

  void OnInitialize() override {}
  void OnFillContent(const EventDefinitions&) override {}
  void OnHide() override {}
  void OnShow() override {}
  bool CanShowEvent(const SDK::EventDefinition& definition) override { return EventCanBePlayed(definition); }
};

class EventsUIListViewItem : public EventsUIListViewItemBase {
  FIELDS(EventsUIListViewItem, EventsUIListViewItemBase, m_title, m_time, m_description, m_openPreviewButton, m_status,
         image, m_payContainer, m_payCurrencyText, m_comingSoonImage);

  // The texts are filled first and the picture is awaited last, so the item can be read while its
  // sprite loads. FillPayContaner reads m_eventDefinition, not the argument, so that field must
  // already point to the same event. The definition is read again after the wait and has to
  // outlive it.
  Task<> FillContent(const SDK::EventDefinition* definition, State state) override {
    const std::int64_t now = ZarnEventsUtils::Now();
    const bool isUpcoming = definition->CanShowInUpcomingEvents(now);
    m_title->text = definition->name;
    m_status->text = base::NameOf(state);
    m_comingSoonImage->SetActive(isUpcoming);
    m_time->text = isUpcoming ? "Starts in: " + definition->RemainingTimeToStartString(now)
                              : "Ends in: " + definition->RemainingTimeAsString(now);
    m_description->text = definition->description;
    FillPayContaner();

    // The path ends in the event's type: "duel" would load sprites/matchevent_duel. When the load
    // fails, the image keeps the sprite it had.
    const engine::Load<Sprite> load = engine::Content::Get<Sprite>("sprites/matchevent_" + definition->eventType);
    co_await load.Wait();
    if (load.Result()) {
      image->sprite = load.Result();
    } else {
      Logger::LogError("Failed to load UI asset: matchevent_{}", definition->eventType);
    }
  }

  void FillPayContaner() {
    const SDK::EventDefinition::Price& entry = m_eventDefinition->entryCurrency;
    m_payContainer->SetActive(!entry.IsFree());
    if (!entry.IsFree()) m_payCurrencyText->SetValue(entry.code, entry.amount);
  }

  void AddClickAction(OnEvent action) override {
    // The event is looked up at the tap, not when the action is added, so an item refilled with
    // another event reports the new one.
    OnTap(m_openPreviewButton, *this, [this, action] { action(*m_eventDefinition); });
  }

  Ref<Text> m_title, m_time, m_description, m_status;
  Ref<Button> m_openPreviewButton;
  Ref<Image> image, m_comingSoonImage;
  Ref<Object> m_payContainer;
  Ref<CurrencyText> m_payCurrencyText;
};

class EventsUIPreviewStepItem : public EventsUIPreviewStepItemBase {
  FIELDS(EventsUIPreviewStepItem, EventsUIPreviewStepItemBase, m_clickButton, m_icon, m_checkMark);

  void FillContent(const SDK::EventDefinition&, const SDK::EventStepDefinition& step, State state) override {
    m_icon->sprite = PlainStepPicture(step);
    if (state != State::Incomplete) m_checkMark->SetActive(true);
  }

  void SetOnClickAction(OnStep action) override {
    OnTap(m_clickButton, *this, [this, action] { action(*m_eventDefinition, *m_stepDefinition); });
  }

  Ref<Button> m_clickButton;
  Ref<Image> m_icon, m_checkMark;
};

// What the two views of one event share.
class PlainEventView : public EventsUIInfoBase {
  FIELDS(PlainEventView, EventsUIInfoBase, m_title, m_stepInfoTitle, m_stepInfoDescription, m_textJoinButton,
         m_stepInfoImage, m_closeButton, m_payCurrencyText, m_progress);

 protected:
  void OnInitialize() override {
    OnTap(m_closeButton, *this, [this] { Hide(); });
  }

  void OnFillContent(const SDK::EventDefinition& definition) override {
    m_title->text = definition.name;
    // The derived view supplies this. It runs before the check for a bar because a view without
    // one leaves early and still needs its price.
    FillPayData();
    if (!m_progress) return;
    // The bar counts in steps, not in fractions: 2 completed steps of 5 give a maximum of 5 and a
    // value of 2.
    m_progress->SetMaxValue(static_cast<float>(GetNumberOfSteps()));
    m_progress->SetValue(static_cast<float>(GetCompletedSteps()));
  }

  void OnClickStepAction(const SDK::EventDefinition&, const SDK::EventStepDefinition& step) override {
    m_stepInfoImage->sprite = PlainStepPicture(step);
    m_stepInfoTitle->text = "One Time Reward!";
    // The step's index is shown as the number of wins, so index 3 reads "3 Wins Reward!".
    m_stepInfoDescription->text = fmt::format("{} Wins Reward!", step.index);
  }

  // Green while nothing stands in the player's way, else yellow.
  void ShowOffer(Button& button, const char* words, bool isOpen, const SDK::EventDefinition::Price& price) {
    m_textJoinButton->text = words;
    button.GetImage()->colour = isOpen ? Colour{0, 1, 0, 1} : Colour{1, 235 / 255.0f, 4 / 255.0f, 1};
    // The price appears only when the way is closed and opening it costs something. An open offer
    // and a closed but free one both hide it.
    m_payCurrencyText->SetActive(!isOpen && !price.IsFree());
    m_payCurrencyText->SetValue(price.code, price.amount);
  }

  static void TellOfMissingFunds(Code code, const std::string& message) {
    if (code == Code::INSUFFICIENT_FUNDS) TellPlayer(message);
  }

 private:
  Ref<Text> m_title, m_stepInfoTitle, m_stepInfoDescription, m_textJoinButton;
  Ref<Image> m_stepInfoImage;
  Ref<Button> m_closeButton;
  Ref<CurrencyText> m_payCurrencyText;
  Ref<BarUI> m_progress;
};

class EventsUIInfo : public PlainEventView {
  FIELDS(EventsUIInfo, PlainEventView, m_description, m_joinEventButton);

  void OnInitialize() override {
    PlainEventView::OnInitialize();
    // A tap handler can't wait for the join, so the task is detached and its outcome comes back
    // through OnSuccessJoinToEvent or OnFailJoinToEvent.
    OnTap(m_joinEventButton, *this, [this] { base::Detach(JoinToEvent()); });
  }

  void OnFillContent(const SDK::EventDefinition& definition) override {
    PlainEventView::OnFillContent(definition);
    m_description->text = definition.description;
    m_joinEventButton->interactable = CanJoinToEvent();
  }

  void FillPayData() override {
    const SDK::EventDefinition::Price& entry = m_eventDefinition->entryCurrency;
    // Only a free entry counts as open. An entry price of 50 gives a yellow "Entry cost" with the
    // 50 shown; a free entry gives a green "Join" and no price.
    ShowOffer(*m_joinEventButton, entry.IsFree() ? "Join" : "Entry cost", entry.IsFree(), entry);
  }

  // The button stays off until the join succeeds or fails, so a second tap can't start another
  // one. Both outcome handlers must therefore turn it on again.
  void OnJoinToEvent(const SDK::EventDefinition&) override { m_joinEventButton->interactable = false; }

  void OnSuccessJoinToEvent(const SDK::EventDefinition& definition) override {
    if (OnJoinEventAction) OnJoinEventAction(definition);
    m_joinEventButton->interactable = true;
  }

  void OnFailJoinToEvent(const SDK::EventDefinition& definition, Code code, const std::string& message) override {
    TellOfMissingFunds(code, message);
    Logger::LogError("Can't join to event {}", definition.id);
    m_joinEventButton->interactable = true;
  }

  Ref<Text> m_description;
  Ref<Button> m_joinEventButton;
};

class EventsUIEventInfo : public PlainEventView {
  FIELDS(EventsUIEventInfo, PlainEventView, m_textTries, m_battleEventButton, m_claimButton, m_triesContainer);

 protected:
  virtual void FillTriesData() {
    const SDK::EventProgress* progress = ZarnEventsUtils::GetEventProgress(m_eventDefinition->id);
    // Defeats count only where the event limits the tries: maxTries 3 with 2 tries shows "Number
    // of defeats: 2", while maxTries 0 or missing progress gives 0 and hides the box.
    const int tries = progress && m_eventDefinition->maxTries > 0 ? progress->tries : 0;
    m_triesContainer->SetActive(tries > 0);
    m_textTries->text = fmt::format("Number of defeats: {}", tries);
  }

  virtual Task<> ClaimStep(const SDK::EventStepDefinition* step) {
    PleaseWaitPopup::Scope waiting;
    try {
      co_await SDK::SignedInUser().EventsState().ClaimStep(m_eventDefinition->id, step->index);
    } catch (const std::exception&) {
      Logger::LogException(std::current_exception(), "Failed to claim step!");
    }
    // This runs after a failed claim too, because the error was caught above, so the view is
    // refilled either way. Passing OnJoinEventAction on keeps the callback through the refill. The
    // waiting scope ends only after this call.
    Show(*m_eventDefinition, OnJoinEventAction);
  }

 private:
  void OnInitialize() override {
    PlainEventView::OnInitialize();
    OnTap(m_battleEventButton, *this, [this] { BattleEvent(); });
  }

  void OnFillContent(const SDK::EventDefinition& definition) override {
    PlainEventView::OnFillContent(definition);
    m_battleEventButton->interactable = CanJoinToEvent();
    FillTriesData();
  }

  void FillPayData() override {
    const SDK::EventDefinition::Price& price = m_eventDefinition->continueCurrency;
    // The continue price matters only while the event is locked. Unlocked gives a green "Battle",
    // locked and free a yellow "Battle unlock" without a price, and locked at 20 a yellow "Battle
    // unlock cost" with the 20 shown.
    const char* words = !IsEventLocked() ? "Battle" : price.IsFree() ? "Battle unlock " : "Battle unlock cost ";
    ShowOffer(*m_battleEventButton, words, !IsEventLocked(), price);
  }

  void OnClickStepAction(const SDK::EventDefinition& event, const SDK::EventStepDefinition& step) override {
    PlainEventView::OnClickStepAction(event, step);
    if (!m_claimButton) return;
    const auto status = ZarnEventsUtils::GetStepProgress(event.id, step.index);
    // A step with no status, one not yet completed and one already claimed all hide the button.
    m_claimButton->SetActive(status && status->completed && !status->claimed);
    // The action is given anew for each tapped step, so the claim goes to the step now shown. It
    // holds the step by reference, so the event's definition must live as long as the button can
    // be pressed.
    m_claimButton->Runs(*this, [this, &step] { return ClaimStep(&step); });
  }

  void OnStartBattle(const SDK::EventDefinition&) override { m_battleEventButton->interactable = false; }
  void OnSuccessStartBattle(const SDK::EventDefinition&) override { m_battleEventButton->interactable = true; }

  void OnFailStartBattle(const SDK::EventDefinition&, Code code, const std::string& message) override {
    TellOfMissingFunds(code, message);
    m_battleEventButton->interactable = true;
  }

  Ref<Text> m_textTries;
  Ref<Button> m_battleEventButton, m_claimButton;
  Ref<Object> m_triesContainer;
};

}  // namespace Kalvon::ZarnVorda
