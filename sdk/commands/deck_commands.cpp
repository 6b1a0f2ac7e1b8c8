#include "sdk/commands/deck_commands.h"

#include "sdk/commands/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/liveops/notifications/notification_tracker.h"
#include "sdk/liveops/notifications/typed_notifications.h"
#include "sdk/user/chest_unlock_result.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

void SelectDeck(CommandSetDeck& command, Arguments args) {
  std::int32_t index = args.Int(1, args.Text(1) + " - invalid deck index");
  if (command.GetCore().User()->GetDeck(index)) {
    command.Execute(index);
  } else {
    Logger::Log("{} - Deck is out of range", args.Text(1));
  }
}

void SetDeckSlot(CommandSetDeckSlot& command, Arguments args) {
  if (std::optional<std::int32_t> slot = args.TryInt(1)) command.Execute(*slot, args.Text(2));
}

void PrintOwnedCards(Core& core) {
  const CardCollection& cards = core.User()->CardCollection();
  std::string text;
  for (const CardStatus& card : cards.CollectedCards()) {
    const CardTemplate* owned = cards.GetCurrentlyOwnedCardTemplate(card.name);
    const UpgradeRequirement* cost = owned ? owned->NextUpgradeCost() : nullptr;
    text += fmt::format("{};level: [{}] next level : [{}/{}]\n", card.name, card.level, card.repetitions,
                        cost ? std::to_string(cost->cardCount) : "");
  }
  Logger::Log("Owned cards:{}", text);
}

void PrintTags(Core& core) {
  const std::vector<TagDefinition>& tags = core.GameData()->tags.tagsDefinition;
  if (tags.empty()) Logger::Log("tags list not available.");
  for (const TagDefinition& tag : tags) {
    Logger::Log("ID: {} Description: {} Visible: {}", tag.id, tag.description, base::TextOf(tag.visible));
  }
}

void PrintCardsWithTag(Core& core, Arguments args) {
  args.CollectComplaints();
  args.Required(1, args.Text(1) + " - idTag is required. ");
  bool myCards = args.Bool(2, " - myCards field is required, bool true/false.");
  args.Check();

  std::vector<std::string> tags = {args.Text(1)};
  CardTemplates cards = myCards ? core.User()->CardCollection().GetOwnedCardTemplateByTag(tags)
                                : core.CardDef()->GetCardTemplateByTagMinLevel(tags);
  std::string text = cards.empty() ? "tags list not available." : "\n";
  for (const CardTemplate* card : cards) {
    text += fmt::format(" ID: [{0}, {1}]  CardName: {0} ManaCost: {2} Level: {1} ManaCost: {2} \n ", card->CardName(),
                        card->Level(), card->ManaCost());
    for (const TagDefinition* tag : card->Data().tags) {
      text += fmt::format("- ID Tag {} Visible: {}\n", tag->id, base::TextOf(tag->visible));
    }
    text += " \n";
  }
  Logger::Log("{}", text);
}

Task<> ClearCardNotification(Core& core, Arguments args) {
  std::string id = NewCardNotification::GetBadgeID(args.Text(1));
  NotificationPtr badge = core.NotificationTracker()->TryGetNotification(id);
  if (badge) {
    co_await badge->ClearAsync();
  } else {
    Logger::LogWarning("Couldn't find notification + {}", id);
  }
}

void PrintChests(Core& core) {
  const ChestCollection& chests = core.User()->ChestCollection();
  std::string text;
  int number = 0;
  for (const auto& process : chests.GetFreeChests()) {
    text += fmt::format("FreeChest: {} state: Unlocking {} RemainingTime: {}\n", number++,
                        base::TextOf(process->Unlocking()), process->RemainingTime());
  }
  for (const auto& process : chests.GetTimedChests()) {
    text += fmt::format("TimedChest: {} Unlocking: {} RemainingTime: {}\n", process->Name(),
                        base::TextOf(process->Unlocking()), process->RemainingTime());
  }
  for (const auto& chest : chests.StatChests()) {
    text += fmt::format("StatChest: {} Unlocking: {} RemainingTime: {}\n", chest->DisplayName(),
                        base::GeneralDateText(chest->StartDate()), chest->RemainingTime());
  }
  Logger::Log("{}", text);
}

Task<> OpenStatChest(User& user) {
  std::shared_ptr<StatChest> chest = user.ChestCollection().GetStatChest();
  if (!chest) {
    Logger::Log("No info about victory chest progress!");
  } else if (!chest->CanBeClaimed()) {
    Logger::Log("Victory chest can't be claimed yet!");
  } else {
    std::optional<ChestUnlockResult> result = co_await user.UnlockStatChest(*chest);
    Logger::Log("Result: {}", base::NameOf(result ? result->Result() : ChestUnlockResult::EResultCode::Error));
  }
}

void PrintUnlockThresholds(Core& core, Arguments args) {
  const auto& thresholds = core.GameData()->unlockThresholds.unlockThresholdsDefinition;
  std::string feature = args.Trimmed(1);
  std::int32_t level = core.User()->ExperienceLevel();
  std::string text = "Unlock thresholds  status: \n";
  if (!thresholds.empty()) text += fmt::format(" User Experience level : {}", level);
  for (const UnlockThresholdDefinition& threshold : thresholds) {
    if (!feature.empty() && threshold.feature != feature) continue;
    text += fmt::format(" - {} level unlock {} is unlock {}\n", threshold.feature, threshold.levelUnlock,
                        base::TextOf(threshold.IsUnlock(level)));
  }
  Logger::Log("{}", text);
}

}  // namespace

void CommandSetDeck::Execute(std::int32_t deckIndex) {
  ExecutedEvent.Raise();
  GetCore().User()->SetCurrentDeckIndex(deckIndex);
}

bool CommandSetDeckSlot::Execute(std::int32_t slot, const std::string& card) {
  CommandRequestedEvent.Raise();
  bool done = GetCore().User()->CurrentDeck().PlayerSetCard(slot, card);
  CommandExecutedEvent.Raise(done);
  return done;
}

CommandTable DeckCommands() {
  static const CommandInfo table[] = {
      {"setdeck", "Changes the active deck", "setdeck <DeckIndex>", 1, 0, SelectDeck},
      {"setdeckslot", "Sets a card from the collection to a deck slot", "setdeckslot <deckslot> <cardName>", 2, 0,
       SetDeckSlot},
      {"printdeck", "Shows the cards in the current deck", "", 0, 0,
       [](Core& core) { Logger::Log("Current deck:{}", core.User()->CurrentDeck().ToString()); }},
      {"ownedcards cards", "Shows the owned cards", "", 0, 0, PrintOwnedCards},
      {"upgradecard", "Upgrades a card", "upgradecard {cardname}", 1, 0,
       [](Core& core, Arguments args) { return core.User()->CardCollection().UpgradeCardAsync(args.Text(1)); }},
      {"show.tags s.tags", "Print tags", "show.tags or s.tags", 0, 0, PrintTags},
      {"show.card.tags s.card.tags", "Print tags", "show.card.tags <idTag> <myCards> or s.card.tags <idTag> <myCards>",
       2, 0, PrintCardsWithTag},
      {"ccn clearcardnotification", "Clears a new card notification", "", 1, 0, ClearCardNotification},
      {"showchests", "Shows all the current owned chests", "showchests", 0, 0, PrintChests},
      {"unlockfreechest", "Tries to unlock a free chest", "unlockfreechest", 0, 0,
       [](Core& core) { return core.User()->UnlockFreeChest(); }},
      {"openstatchest osc", "Open stats chest", "", 0, 0,
       [](Core& core) { base::Detach(OpenStatChest(*core.User())); }},
      {"log.unlock.thresholds", "log unlock thresholds ", "log.unlock.thresholds or log.unlock.thresholds <feature>", 0,
       1, PrintUnlockThresholds},
  };
  return table;
}

}  // namespace Kalvon::SDK
