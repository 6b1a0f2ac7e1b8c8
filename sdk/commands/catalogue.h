#pragma once
// All text commands of the states outside a running match. Each area keeps its table in AREA_commands.cpp, and the
// classes that screens call in AREA_commands.h; a state takes its commands from here by their main names.

#include "sdk/core/command.h"

namespace Kalvon::SDK {

const CommandInfo* FindInCatalogue(std::string_view name);

CommandTable AccountCommands();    // signing in, linking, and the way into the settings
CommandTable ProfileCommands();    // alias, avatar and what the player has
CommandTable DeveloperCommands();  // tables of the game data, match tests, artificial failures
CommandTable MatchCommands();      // matches, bots and rematches
CommandTable DeckCommands();       // decks, cards and chests
CommandTable LeaderboardCommands();
CommandTable ReplayCommands();  // replays, snapshots and past matches
CommandTable ClanCommands();    // founding, joining and leaving
CommandTable FriendCommands();  // friends and chat
CommandTable DivisionCommands();
CommandTable ClanQueryCommands();  // finding and showing clans
CommandTable EventCommands();
CommandTable RewardCommands();  // achievements, challenges, login bonus, ads
CommandTable InboxCommands();   // inbox, notifications, news
CommandTable StoreCommands();

}  // namespace Kalvon::SDK
