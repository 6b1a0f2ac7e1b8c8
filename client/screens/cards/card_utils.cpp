/*
 * Answers questions about a card from the running core, the user's collection and the game data,
 * and turns a card into the sprites and texts the screens show. Ownership goes through StatusOf,
 * which looks a card up by name, so the level of the template handed in plays no part. Sprites
 * found by id go through GetSprite; a missing card, attribute set or collection travels on as
 * null, and ShowSprite then leaves the image as it was. Large portraits take another path and load
 * into a slot that the caller keeps.
 */
#include "client/screens/cards/card_utils.h"

#include "client/app/content/addressable_asset.h"
#include "client/app/core/app_core.h"
#include "client/screens/store/per_game_data.h"
#include "client/screens/store/store_items.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/special_abilities.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {
namespace CardsUtils {
namespace {

// Null without a user as well as without a status, so before there is a user each card counts as
// not owned and has 0 copies.
const SDK::CardStatus* StatusOf(const SDK::CardTemplate& card) {
  const SDK::User* user = SDK::User::GetInstance();
  return user ? user->CardCollection().GetCardStatus(card.CardName()) : nullptr;
}

}  // namespace

const SDK::CardTemplate* GetCardTemplate(std::string_view cardId) {
  return SDK::RunningCore().CardDef()->GetCardTemplate(cardId);
}

const SDK::CardTemplate* GetOwnedOrLowest(std::string_view cardId) {
  const SDK::CardTemplate* owned = SDK::SignedInUser().CardCollection().GetCurrentlyOwnedCardTemplate(cardId);
  return owned ? owned : GetCardTemplate(cardId);
}

// The level is capped before the lookup: with 10 as the highest, 9 gives 10 and 10 gives 10 again.
// The result is dereferenced unchecked, so the game data must define a template for that level.
const SDK::CardTemplate& GetNextLevel(const SDK::CardTemplate& card) {
  const int level = std::min(card.Level() + 1, card.Data().MaxDefinedLevel());
  return *SDK::RunningCore().CardDef()->GetCardTemplate(card.CardName(), level);
}

const UnitAttributes* GetAttributes(const SDK::CardTemplate* card) {
  const ZarnCardTemplate* football = ZarnCardTemplate::Of(card);
  return football ? football->GetUnitAttributes() : nullptr;
}

const SpecialAbilityDefinition* GetSpecialAbility(const SDK::CardTemplate& card) {
  // Gives the base class a constructor that takes the whole Gamedata, of which it needs only
  // sourceData, so that PerGameData can be used with it.
  struct Abilities : SpecialAbilitiesGameData {
    explicit Abilities(const SDK::GameData& data) : SpecialAbilitiesGameData(data.sourceData) {}
  };
  const UnitAttributes* unit = GetAttributes(&card);
  return unit ? PerGameData<Abilities>().definitions.Find(unit->SpecialAbility()) : nullptr;
}

bool CanBeFound(const SDK::CardTemplate& card) {
  const std::string& rarity = card.Data().rarity->name;
  return rarity != ONLY_GAME_RARITY && rarity != DEV_CARDS_RARITY;
}

SDK::CardTemplates GetCardsNotInCollection() {
  // One template per card, at its lowest level; with all levels in the list a card would appear
  // once for each of them.
  SDK::CardTemplates cards = SDK::GetCardTemplateByMinLevel(SDK::RunningCore().CardDef()->All());
  std::erase_if(cards, [](const SDK::CardTemplate* card) { return StatusOf(*card); });
  return cards;
}

bool IsOwned(const SDK::CardTemplate& card) { return StatusOf(card); }

int GetCopies(const SDK::CardTemplate& card) {
  const SDK::CardStatus* status = StatusOf(card);
  return status ? status->repetitions : 0;
}

bool IsNewCard(const SDK::CardTemplate* card) { return card && !IsOwned(*card); }

bool IsNewCardFromReward(const SDK::CardTemplate* card, int amount, bool subtractRewards) {
  // While the profile does not hold the reward yet, a new card is simply one that is not owned.
  if (!card || !subtractRewards) return IsNewCard(card);
  const SDK::CardStatus* status = StatusOf(*card);
  // The first copy became the card, the others are spare: 5 copies of a new card leave 4
  // repetitions at the lowest level. Had the player owned it with 2 spare, there would be 7, and 7
  // is not 5 - 1.
  return status && status->repetitions == amount - 1 && status->level == card->Data().MinDefinedLevel();
}

int RarityWeight(std::string_view rarity) {
  // The position is the weight, so reordering this list reorders the sorted rewards too.
  constexpr std::string_view kByWeight[] = {"Common", "Rare", "Epic", "Legendary", ONLY_GAME_RARITY, DEV_CARDS_RARITY};
  const auto found = std::ranges::find(kByWeight, rarity);
  return found == std::end(kByWeight) ? 0 : static_cast<int>(found - kByWeight);
}

std::vector<SDK::Item> GetSortedRewards(std::vector<SDK::Item> rewards) {
  // The keys compare from left to right, and places not given are 0. Cards of weight 0 with
  // amounts 3 and 20 give {2, 0, 3} and {2, 0, 20}, and both come before {2, 1, 5}. Equal keys,
  // such as those of all the remaining rewards, keep the order they came in, because the sort is
  // stable.
  std::ranges::stable_sort(rewards, {}, [](const SDK::Item& reward) -> std::array<int, 3> {
    if (reward.id == StoreUtilities::kCoinID) return {0};
    if (reward.id == StoreUtilities::kGemID) return {1};
    if (reward.type != "card") return {3};
    const SDK::CardTemplate* card = GetCardTemplate(reward.id);
    return {2, card ? RarityWeight(card->Data().rarity->id) : 0, reward.amount};
  });
  return rewards;
}

engine::Asset<Sprite> GetSprite(std::string_view id) {
  // The app's core may not exist, which gives null just as a missing collection does.
  const auto* sprites = UnityCore::Instance() ? UnityCore::Instance()->SpriteCollection() : nullptr;
  return sprites ? sprites->GetAsset(id) : nullptr;
}

engine::Asset<Sprite> GetChestSprite(std::string_view chestId) { return GetSprite(fmt::format("chest{}", chestId)); }

engine::Asset<Sprite> GetArchetypeBackground(const UnitAttributes& attributes, std::string_view rarity) {
  return GetSprite(fmt::format("{}_archetype_bg_{}", ZarnLoc::GetRole(attributes.Role()), rarity));
}

engine::Asset<Sprite> GetArchetypeBackground(const ZarnCardTemplate* card) {
  const UnitAttributes* attributes = card ? card->GetUnitAttributes() : nullptr;
  return attributes ? GetArchetypeBackground(*attributes, card->Data().rarity->name) : nullptr;
}

engine::Asset<Sprite> GetArchetypeIcon(const UnitAttributes& attributes) {
  return GetSprite(attributes.Archetype() + "_archetype_icon");
}

engine::Asset<Sprite> GetArchetypeIcon(const ZarnCardTemplate* card) {
  const UnitAttributes* attributes = card ? card->GetUnitAttributes() : nullptr;
  return attributes ? GetArchetypeIcon(*attributes) : nullptr;
}

engine::Asset<Sprite> GetPositionBackground(const ZarnCardTemplate* card) {
  return card ? GetSprite(card->Data().rarity->name + "_position_bg") : nullptr;
}

void ShowSprite(const Ref<Image>& image, engine::Asset<Sprite> sprite) {
  if (image && sprite) image->sprite = std::move(sprite);
}

void ShowPortrait(const Ref<Image>& image, AddressableAsset<Sprite>& slot, const SDK::CardTemplate& card) {
  constexpr float kFadeSeconds = 0.33f;
  // A fade still running for the former card would raise the alpha again while the new picture
  // loads.
  engine::KillTweens(*image);
  image->colour.a = 0;
  // The picture may come later, so the callback holds its own reference and tests the image again.
  // If no picture comes, the image stays transparent.
  slot.Load("Cards/UnitTips/cardUnitTipsBackground_card_" + card.CardName() + ".png", [image](auto portrait) {
    if (!image || !portrait) return;
    image->sprite = portrait;
    engine::FadeTo(*image, 1, kFadeSeconds);
  });
}

Routine PauseBetweenCells(float delay) {
  // Counts down by the time of each frame: 0.05 seconds at steps of 0.016 leave 0.034, 0.018 and
  // 0.002, so it waits three frames.
  while (delay > 0.01f) {
    delay -= engine::Time().step;
    co_await engine::NextFrame{};
  }
}

std::string GetTitle(const SDK::CardTemplate& card) {
  return ZarnLoc::GetTranslationOrDefault("Cards/" + card.CardName() + "_onCardInfoScreen");
}

std::string GetLevelText(const SDK::CardTemplate& card) {
  return ZarnLoc::Format("Deck/card_level", {std::to_string(card.Level())});
}

}  // namespace CardsUtils

// A row is filed under the level that the upgrade reaches: for a card at level 3 the row of its
// rarity with level 4 counts. At the highest level no row matches, and the result is empty.
std::optional<int> CardTemplateExtensions::TryGetExperienceRewardFromNextUpgrade(const SDK::CardTemplate& card) {
  constexpr auto kLogged = base::EOnNotFound::LogError;
  base::Value sheet;
  if (!TryGetList(SDK::LoadedGameData().sourceData, "rarityUpgrades", sheet, kLogged)) return std::nullopt;
  for (const base::Value& row : sheet.Items()) {
    std::string rarity;
    int level = 0, experience = 0;
    // A row that lacks one of the three values is logged and ends the search, so the rows after it
    // are not read.
    if (!TryGetString(row, "rarity", rarity, kLogged) || !TryGetInt(row, "level", level, kLogged) ||
        !TryGetInt(row, "experience", experience, kLogged)) {
      break;
    }
    if (rarity == card.Data().rarity->name && level == card.Level() + 1) return experience;
  }
  return std::nullopt;
}

}  // namespace Kalvon::ZarnVorda
