#pragma once
// What many screens ask about a card.

#include "client/engine.h"

namespace Kalvon::SDK {
class CardTemplate;
struct Item;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

template <class T>
class AddressableAsset;
class UnitAttributes;
class ZarnCardTemplate;
struct SpecialAbilityDefinition;

namespace CardsUtils {

inline constexpr char ONLY_GAME_RARITY[] = "OnlyGame";  // stand-ins of the match, which no list shows
inline constexpr char DEV_CARDS_RARITY[] = "DevCard";   // listed only for those who own one

const SDK::CardTemplate* GetCardTemplate(std::string_view cardId);  // at its lowest level; null for an unknown one
const SDK::CardTemplate* GetOwnedOrLowest(std::string_view cardId);
const SDK::CardTemplate& GetNextLevel(const SDK::CardTemplate& card);              // itself at its highest
const UnitAttributes* GetAttributes(const SDK::CardTemplate* card);                // null for what is no unit
const SpecialAbilityDefinition* GetSpecialAbility(const SDK::CardTemplate& card);  // null without one
bool CanBeFound(const SDK::CardTemplate& card);  // it has neither of the two rarities above
// Of all that the player does not own, at their lowest levels and in the order of the game data.
std::vector<const SDK::CardTemplate*> GetCardsNotInCollection();
bool IsOwned(const SDK::CardTemplate& card);   // at any level
int GetCopies(const SDK::CardTemplate& card);  // the player's spare ones

bool IsNewCard(const SDK::CardTemplate* card);  // the player has not got it
// subtractRewards: the profile holds the reward already, whose first copy is the card itself.
bool IsNewCardFromReward(const SDK::CardTemplate* card, int amount, bool subtractRewards);

int RarityWeight(std::string_view rarity);  // Common 0 to Legendary 3, then the two above; 0 for any other
// Coins, gems, cards from the commonest and fewest on, and then the rest.
std::vector<SDK::Item> GetSortedRewards(std::vector<SDK::Item> rewards);

// From the app's sprite collection; null for what that does not hold.
engine::Asset<Sprite> GetSprite(std::string_view id);
engine::Asset<Sprite> GetChestSprite(std::string_view chestId);
engine::Asset<Sprite> GetArchetypeBackground(const UnitAttributes& attributes, std::string_view rarity);
engine::Asset<Sprite> GetArchetypeBackground(const ZarnCardTemplate* card);
engine::Asset<Sprite> GetArchetypeIcon(const UnitAttributes& attributes);
engine::Asset<Sprite> GetArchetypeIcon(const ZarnCardTemplate* card);
engine::Asset<Sprite> GetPositionBackground(const ZarnCardTemplate* card);

void ShowSprite(const Ref<Image>& image, engine::Asset<Sprite> sprite);  // without either nothing changes
// The large picture: the image is unseen until that has come, and then fades in.
void ShowPortrait(const Ref<Image>& image, AddressableAsset<Sprite>& slot, const SDK::CardTemplate& card);
Routine PauseBetweenCells(float delay);  // of a list that is built over frames; none for 0.01 seconds or less
std::string GetTitle(const SDK::CardTemplate& card);      // its name as a heading
std::string GetLevelText(const SDK::CardTemplate& card);  // "Level 3"

}  // namespace CardsUtils

namespace CardTemplateExtensions {

std::optional<int> TryGetExperienceRewardFromNextUpgrade(const SDK::CardTemplate& card);

}  // namespace CardTemplateExtensions
}  // namespace Kalvon::ZarnVorda
