/*
 * Turns calls from the rest of the core into events for the app's subscribers. A match event goes
 * through Announce, which logs a line, sets the progress stage if there is one, and then lets
 * RaiseGuarded call the subscribers; authentication and endpoint events go to RaiseGuarded
 * directly, without a log line. Subscribers run inside the call, so log and progress are already
 * up to date when they look. What a subscriber throws as a std::exception ends here, so the match
 * flow that raised the event goes on.
 */
#include "sdk/core/core_events.h"

#include "platform/base/logger.h"
#include "sdk/core/progress.h"
#include "sdk/gamedata/items.h"
#include "sdk/gamedata/match_types.h"

namespace Kalvon::SDK {
namespace {

// Catches std::exception and what derives from it; anything else thrown still reaches the caller.
// The arguments go on by reference, so a subscriber that wants to keep one has to copy it.
template <class Event, class... A>
void RaiseGuarded(const Event& event, const A&... arguments) {
  try {
    event.Raise(arguments...);
  } catch (const std::exception&) {
    Logger::LogException(std::current_exception(), "Exception in callback!");
  }
}

// The stage stands before the event's arguments, so an event that has arguments but no stage must
// pass {} in its place. Without a stage the progress status stays what the event before it has
// set.
template <class Event, class... A>
void Announce(const Event& event, std::string_view line, std::optional<ProgressStage> stage = {},
              const A&... arguments) {
  // The line goes in as an argument and not as the format, so braces in a player's alias are
  // printed as they are.
  Logger::Log("[Match Event] {}", line);
  if (stage) CoreProgress::SetProgressStatus(*stage);
  RaiseGuarded(event, arguments...);
}

}  // namespace

void CoreEvents::InvokeAuthenticated() { RaiseGuarded(OnAuthenticated); }

void CoreEvents::InvokeEndpointFailed(const std::string& service, const std::string& endpoint) {
  RaiseGuarded(OnEndpointFailedEvent, service, endpoint);
}

void CoreEvents::InvokeEndpointTimeout(const std::string& service, const std::string& endpoint) {
  RaiseGuarded(OnEndpointTimeout, service, endpoint);
}

// Sets the stage itself because Announce would mark the line as a match event. The stage is the
// same whether state is true or false.
void CoreEvents::InvokeOnJoinClanRequest(bool state, const std::string& message) {
  CoreProgress::SetProgressStatus(ProgressStage::Clan_JoinRequest);
  RaiseGuarded(OnJoinClanRequest, state, message);
}

void CoreEvents::InvokeEventAvailabilityChanged(const EventDefinition& definition, bool available) {
  RaiseGuarded(OnEventAvailabilityChanged, definition, available);
}

// Raised without the guard: an exception from a subscriber reaches whoever reported the items.
void CoreEvents::OnItemsReceived(const ItemCollection& items, const std::string& name) {
  OnItemsReceivedEvent.Raise(items, name);
}

void CoreEvents::InvokeOnMatchRequested(const MatchSetup& setup) {
  Announce(OnMatchRequested, "OnMatchRequested. Match requested: " + setup.id, ProgressStage::Match_Requested);
}

void CoreEvents::InvokeOnMatchAttributes(const Value& data) {
  // The empty braces are the missing stage; data would otherwise land in its place.
  Announce(OnMatchAttributes, "OnMatchAttributes", {}, data);
}

void CoreEvents::InvokeOnMatchRewards(const ItemCollection* rewards) {
  // Null and empty differ in the log: no collection gives "none", an empty one "count=0".
  // Subscribers get neither, as the event has no arguments.
  std::string count = rewards ? fmt::format("count={}", rewards->Count()) : "none";
  Announce(OnMatchRewards, "OnMatchRewards. Match Rewards " + count, ProgressStage::Match_Rewards);
}

void CoreEvents::InvokeOnRematchRequested(const MatchSetup& setup) {
  Announce(OnRematchRequested, "OnRematchRequested. Match setup id: " + setup.id,
           ProgressStage::Match_RematchRequested);
}

void CoreEvents::InvokeOnRematchReceived(const std::string& playerAlias) {
  Announce(OnRematchRequestReceived, "OnRematchRequestReceived. Player alias: " + playerAlias,
           ProgressStage::Match_RematchReceived, playerAlias);
}

void CoreEvents::InvokeOnMatchInit() { Announce(OnMatchInit, "OnMatchInit", ProgressStage::Match_Init); }

void CoreEvents::InvokeOnMatchmaking() { Announce(OnMatchmaking, "OnMatchmaking"); }

void CoreEvents::InvokeOnMatchFound() { Announce(OnMatchFound, "OnMatchFound"); }

void CoreEvents::InvokeOnMatchJoinedRoom() { Announce(OnMatchJoinedRoom, "OnMatchJoinedRoom"); }

void CoreEvents::InvokeOnMatchTeamsReady() { Announce(OnMatchTeamsReady, "OnMatchTeamsReady"); }

void CoreEvents::InvokeOnMatchPlayerCustomData() { Announce(OnMatchPlayerCustomData, "OnMatchPlayerCustomData"); }

void CoreEvents::InvokeOnMatchPlayersSynchronized() {
  Announce(OnMatchPlayersSynchronized, "OnMatchPlayersSynchronized");
}

void CoreEvents::InvokeOnMatchReconnect() { Announce(OnMatchReconnect, "OnMatchReconnect"); }

void CoreEvents::InvokeOnMatchWarmUp() { Announce(OnMatchWarmUp, "OnMatchWarmUp", ProgressStage::Match_WarmUp); }

void CoreEvents::InvokeOnMatchPlaying() { Announce(OnMatchPlaying, "OnMatchPlaying", ProgressStage::Match_Playing); }

void CoreEvents::InvokeOnMatchFinished() {
  Announce(OnMatchFinished, "OnMatchFinished", ProgressStage::Match_Finished);
}

void CoreEvents::InvokeOnMatchExited() { Announce(OnMatchExited, "OnMatchExited", ProgressStage::Match_Exited); }

void CoreEvents::InvokeOnMatchRequestCancelled() {
  Announce(OnMatchRequestCancelled, "OnMatchRequestCancelled", ProgressStage::Match_RequestCancelled);
}

void CoreEvents::InvokeOnCancelMatchDuringWarmUp() {
  Announce(OnCancelMatchDuringWarmUp, "OnCancelMatchDuringWarmUp", ProgressStage::Match_CancelDuringWarmUp);
}

void CoreEvents::InvokeOnAllOpponentsDisconnected() {
  Announce(OnAllOpponentsDisconnected, "OnAllOpponentsDisconnected", ProgressStage::Match_AllOpponentDisconnected);
}

void CoreEvents::InvokeOnMatchAbortError() {
  Announce(OnMatchAbortError, "OnMatchAbortError", ProgressStage::Match_AbortError);
}

void CoreEvents::InvokeOnLeaveMatchOnError() { Announce(OnLeaveMatchOnError, "OnLeaveMatchOnError"); }

void CoreEvents::InvokeOnPrepareRematch() {
  Announce(OnPrepareRematch, "OnPrepareRematch", ProgressStage::Match_PrepareRematch);
}

void CoreEvents::InvokeOnUnableToFindRematchOpponent() {
  Announce(OnUnableToFindRematchOpponent, "OnUnableToFindRematchOpponent",
           ProgressStage::Match_UnableFindRematchOpponent);
}

}  // namespace Kalvon::SDK
