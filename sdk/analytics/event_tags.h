/*
 * Enumerations whose names or numbers end up in records. LowerName turns a name such as
 * Daily_challenge into daily_challenge, while Social goes out through base::NameOf with its case
 * kept. Renaming an enumerator therefore changes what is sent, just as moving one can.
 */
#pragma once
// The words of the analytics records. Their names travel, mostly in lower case; their numbers are fixed.

namespace Kalvon::SDK::Analytics {

enum class TableName { General, Economy, Player, Gameplay, Gameplay_match, Deck, Adjust, Rozi };

enum class EventTag {
  Menu_nav,
  Error,
  Ftue_startFirstTime,
  Ftue_start,
  Ftue_step_completed,
  Ftue_complete,
  Match_start,
  Match_finish,
  Event_opt_in,
  Match_abortError,
  Matchmaking_complete,
  // Counting from Menu_nav at 0 puts Matchmaking_complete at 10, so 11 is left free, and the tags
  // below go on from 12 up to Event_unlock at 38.
  Currency_spent = 12,
  Prize_acceleration,
  Card_upgrade,
  Game_reward,
  Reward_open,
  ChestOpened,
  Player_improve,
  Social_connect,
  Friend_invite,
  Stadium_unlock,
  League_join,
  League_friendinvite,
  Register_account,
  Event_tier_completed,
  First_win,
  First_purchase_event,
  Purchase_amount,
  Division_won,
  Division_inbox_message_reward,
  Division_reward_claimed,
  Division_promoted,
  Division_demoted,
  Challenge_started,
  Challenge_completed,
  Ad_started,
  Ad_finished,
  Event_unlock,
};

enum class Social { Google, Facebook, Apple };
enum class RewardSource { Tournament, Chest, Event, Achievement, Daily_challenge };
enum class UpgradeType { Level, Rank };
enum class FriendInviteStep { Sent, Received, Declined, Accepted };
enum class ImproveType { Levelup, Rankup };
// Sent as a number by EventTypeNumber: Linear is 0, Linear_Cumulative 1 and Cumulative 2, so the
// order must stay.
enum class EventType { Linear, Linear_Cumulative, Cumulative };

}  // namespace Kalvon::SDK::Analytics
