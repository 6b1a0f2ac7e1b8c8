#pragma once
// What the core tells the app. An Invoke operation writes the event's log line, sets its progress stage and raises it;
// a subscriber that fails is logged, and those after it are not called. Events without one are raised unguarded.

#include <string>
#include <utility>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

class ItemCollection;
struct EventDefinition;
struct MatchSetup;

using BanDetails = std::vector<std::pair<std::string, std::vector<std::string>>>;  // reason, and when it ends

class CoreEvents {
 public:
  // Life of the app.
  base::Event<> OnAuthenticated;
  base::Event<const BanDetails&> OnBanned;
  base::Event<> OnGameDataLoaded;
  base::Event<> OnNewDay;  // outside matches; game data and profile are the new day's
  base::Event<> CoreInitializationFinished;
  base::Event<> OnCoreInitializationFailed;
  base::Event<> OnUpdateTickEvent;
  base::Event<bool> OnApplicationPause;
  base::Event<bool> OnApplicationFocus;
  base::Event<const base::Value&> OnCoreConfigChanged;  // the changed keys with their new values
  base::Event<> OnRestart;                              // in every tick until the app has replaced the core
  base::Event<> OnShutdown;                             // likewise
  base::Event<> TearDownFinishedEvent;
  void InvokeAuthenticated();

  // Backend, player and live game.
  base::Event<const std::string&, const std::string&> OnEndpointFailedEvent;  // service, endpoint
  base::Event<const std::string&, const std::string&> OnEndpointTimeout;
  base::Event<bool, const std::string&> OnJoinClanRequest;
  base::Event<const EventDefinition&, bool> OnEventAvailabilityChanged;
  base::Event<const ItemCollection&, const std::string&> OnItemsReceivedEvent;
  void InvokeEndpointFailed(const std::string& service, const std::string& endpoint);
  void InvokeEndpointTimeout(const std::string& service, const std::string& endpoint);
  void InvokeOnJoinClanRequest(bool state, const std::string& message);
  void InvokeEventAvailabilityChanged(const EventDefinition& definition, bool available);
  void OnItemsReceived(const ItemCollection& items, const std::string& name);

  // A match, in the order in which it goes.
  base::Event<> OnMatchInit;
  base::Event<> OnMatchRequested;
  base::Event<> OnMatchmaking;
  base::Event<> OnMatchFound;
  base::Event<const base::Value&> OnMatchAttributes;
  base::Event<> OnMatchJoinedRoom;
  base::Event<> OnMatchTeamsReady;
  base::Event<> OnMatchPlayerCustomData;
  base::Event<> OnMatchPlayersSynchronized;
  base::Event<> OnMatchReconnect;
  base::Event<> OnMatchWarmUp;
  base::Event<> OnMatchPlaying;
  base::Event<> OnMatchFinished;
  base::Event<> OnMatchRewards;
  base::Event<> OnMatchExited;
  void InvokeOnMatchInit();
  void InvokeOnMatchRequested(const MatchSetup& setup);
  void InvokeOnMatchmaking();
  void InvokeOnMatchJoinedRoom();
  void InvokeOnMatchTeamsReady();
  void InvokeOnMatchPlayerCustomData();
  void InvokeOnMatchPlayersSynchronized();
  void InvokeOnMatchReconnect();
  void InvokeOnMatchWarmUp();
  void InvokeOnMatchPlaying();
  void InvokeOnMatchFinished();
  void InvokeOnMatchRewards(const ItemCollection* rewards);
  void InvokeOnMatchExited();

  // A match that ends otherwise.
  base::Event<> OnMatchRequestCancelled;
  base::Event<> OnCancelMatchDuringWarmUp;
  base::Event<> OnAllOpponentsDisconnected;
  base::Event<> OnMatchAbortError;
  base::Event<> OnLeaveMatchOnError;
  void InvokeOnMatchRequestCancelled();
  void InvokeOnCancelMatchDuringWarmUp();
  void InvokeOnAllOpponentsDisconnected();
  void InvokeOnMatchAbortError();
  void InvokeOnLeaveMatchOnError();

  // A rematch.
  base::Event<> OnRematchRequested;
  base::Event<const std::string&> OnRematchRequestReceived;  // the other player's alias
  base::Event<> OnPrepareRematch;
  base::Event<> OnUnableToFindRematchOpponent;
  void InvokeOnRematchRequested(const MatchSetup& setup);
  void InvokeOnRematchReceived(const std::string& playerAlias);
  void InvokeOnPrepareRematch();
  void InvokeOnUnableToFindRematchOpponent();

 protected:
  // Core's operations of these names go on to tell the match controller.
  void InvokeOnMatchFound();
  void InvokeOnMatchAttributes(const base::Value& data);
};

}  // namespace Kalvon::SDK
