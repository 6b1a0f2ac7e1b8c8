// The small questions that screens ask the app core.

#include "client/app/core/app_core.h"
#include "platform/base/json_tools.h"
#include "platform/engine/core/module.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/localization.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/gamedata/response_code.h"
#include "sdk/social/clan.h"
#include "sdk/store/core_store_item.h"
#include "sdk/user/player_summaries.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

// ---- Words

static std::string TermOr(std::string_view term, std::string_view otherwise) {
  std::optional<std::string> text = engine::Localization::Find(term);
  // An empty translation counts as missing, so a label never goes blank while there is a fallback
  // text.
  return text && !text->empty() ? *std::move(text) : std::string(otherwise);
}

std::string UnityCore::GetTranslationOrDefault(std::string_view key) {
  if (key.empty()) {
    Logger::LogWarning("UnityCore - Translation key is null or empty. Returning empty value.");
    return {};
  }
  std::string text = TermOr(key, key);
  // A text equal to its key means that nothing was found. "Store/offer" then warns, while "Win 3/5
  // games" passes as plain text because of its spaces.
  if (text == key && key.find('/') != key.npos && key.find(' ') == key.npos) engine::WarnOfMissing("term", key);
  return text;
}

std::string UnityCore::GetTranslation(const SDK::CoreStoreItem& item, std::string_view keyAdditional) {
  const std::string& itemClass = item.CatalogItem().itemClass;
  const bool isCard = itemClass == "card", isChest = itemClass.find("chest") != itemClass.npos;
  // Card "knight" gives "Cards/knight". Item "big" of class "goldchest" gives
  // "Store/storeItem_chest_big_name", or with the addition "info"
  // "Store/storeItem_chest_big_info". All classes that contain "chest" share one prefix, and a
  // card without an addition gets no suffix.
  std::string key = isCard ? "Cards/" + item.ItemId()
                           : fmt::format("Store/storeItem_{}_{}", isChest ? "chest" : itemClass, item.ItemId());
  if (!base::IsBlank(keyAdditional)) {
    key += fmt::format("_{}", keyAdditional);
  } else if (!isCard) {
    key += "_name";
  }
  return GetTranslationOrDefault(key);
}

std::string UnityCore::GetCardLabelLocalized(const SDK::CardTemplate& card) {
  return GetCardLabelLocalized(card.Data());
}

std::string UnityCore::GetCardLabelLocalized(const SDK::CardGameData& card) {
  // With a core, its replaceable function decides the label. It must be set by then, as calling an
  // empty std::function throws. Without a core the plain lookup answers.
  return HasInstance() ? Instance()->GetCardLabelFunc(card.displayName) : GetCardLabelLocalized(card.displayName);
}

// Falls back to the bare key without the "Cards/" prefix, and unlike GetTranslationOrDefault gives
// no warning.
std::string UnityCore::GetCardLabelLocalized(std::string_view key) { return TermOr(fmt::format("Cards/{}", key), key); }

std::string UnityCore::GetTrainingCampLabelLocalized(std::string_view key) {
  return TermOr(fmt::format("TrainingCamp/{}", key), key);
}

std::string UnityCore::GetCurrentLanguageCode() { return engine::Localization::Code(); }

// ---- Pictures

engine::Asset<CardAssets> UnityCore::GetCardAssets(const SDK::CardTemplate& card) const {
  const std::string& id = card.Data().visualAssetId;
  // Before the collection is loaded this is null as well and logs the same error, so callers must
  // be ready for no assets.
  auto assets = m_cardAssets ? m_cardAssets->GetAsset(id) : nullptr;
  if (!assets) Logger::LogError("Couldn't find visual asset [{0}] for card: [{1}]", id, card.ToString());
  return assets;
}

engine::Asset<Sprite> UnityCore::GetClanIcon(const SDK::Clan* clan) const {
  const std::string avatar = clan ? base::TextOf(clan->Metadata()["avatar"]) : "";
  if (base::IsBlank(avatar)) return m_defaultClanAvatar;
  // The default stands in only for a missing clan or a blank avatar. A named avatar gives null
  // while the collection is not loaded.
  return m_clanAvatars ? m_clanAvatars->GetAsset(base::Trim(avatar)) : nullptr;
}

engine::Asset<Sprite> UnityCore::GetProfileIcon(const SDK::BasicUserProfile* profile) const {
  return profile ? GetProfileIcon(profile->Avatar()) : m_defaultProfileAvatar;
}

engine::Asset<Sprite> UnityCore::GetProfileIcon(std::string_view avatarId) const {
  if (base::IsBlank(avatarId) || !m_profileAvatars) return m_defaultProfileAvatar;
  engine::Asset<Sprite> icon = m_profileAvatars->GetAsset(avatarId);
  // Unlike the clan's picture, an unknown avatar id also ends at the default.
  return icon ? icon : m_defaultProfileAvatar;
}

engine::Asset<Sprite> UnityCore::GetStatusOnlineIcon(const SDK::UserStatusOnline* status) const {
  // An unknown status counts as offline.
  return status && status->online ? m_defaultStatusOnlineSprite : m_defaultStatusOfflineSprite;
}

engine::Asset<Sprite> UnityCore::GetStatusOnlineIcon(const SDK::BasicUserProfile* profile) const {
  const SDK::User* user = SDK::Core::Instance() ? SDK::Core::Instance()->User() : nullptr;
  // No status is at hand for a profile, so only the signed-in player, known by the id, is shown as
  // online; all others get the offline picture.
  const bool isOwn = profile && user && profile->PlayFabId() == user->PlayFabId();
  return isOwn ? m_defaultStatusOnlineSprite : m_defaultStatusOfflineSprite;
}

// ---- The player and his device

Task<> UnityCore::GetUserStatusOnlineAsync(
    const base::Lifetime&, std::vector<std::string> playerIds,
    std::function<void(const std::string&, const SDK::UserStatusOnline*)> action) {
  auto answer = co_await SDK::SignedInUser().GetUserStatusOnline(playerIds);
  // A failed request becomes an empty list, so the action still runs for each id, with null.
  if (!answer) answer.emplace();
  for (const std::string& id : playerIds) {
    // The search goes by the ids asked for, so the order of the answer does not matter, and an id
    // missing from it yields null.
    auto status = std::ranges::find(*answer, id, &SDK::UserStatusOnline::playerId);
    // The pointer leads into the local answer, so an action that needs the status later must copy
    // it.
    action(id, status == answer->end() ? nullptr : &*status);
  }
}

bool UnityCore::UnlockThresholds(UnlockThesholdsFeature feature, std::string_view custom,
                                 const std::function<void()>& action) {
  // For features other than Custom the enumerator's own name is the key of the threshold, so
  // renaming an enumerator changes what is looked up. The custom text is then ignored.
  const std::string_view name = feature == UnlockThesholdsFeature::Custom ? custom : base::NameOf(feature);
  const SDK::Core* core = SDK::Core::Instance();
  // Without a core or its game data everything counts as locked. The order matters, since each
  // step is needed for the next.
  const bool isUnlocked =
      core && core->GameData() && core->GameData()->unlockThresholds.IsUnlock(name, core->User()->ExperienceLevel());
  // Runs before the caller gets the answer; an empty action is simply skipped.
  if (!isUnlocked && action) action();
  return isUnlocked;
}

bool UnityCore::UnlockThresholds(UnlockThesholdsFeature feature, const std::function<void()>& action) {
  return UnlockThresholds(feature, {}, action);
}

bool UnityCore::UnlockThresholds(std::string_view custom, const std::function<void()>& action) {
  return UnlockThresholds(UnlockThesholdsFeature::Custom, custom, action);
}

// No text is looked at here; the answer rests on the response code alone.
bool UnityCore::HasProfanityWords(SDK::ResponseCode code) { return code == SDK::ResponseCode::UNPROCESSABLE_ENTITY; }

std::string UnityCore::GetConnectionType() {
  const engine::Device::Network network = engine::Device::GetNetwork();
  if (network == engine::Device::Network::None) return "Offline";
  // Whatever is neither absent nor local counts as a mobile network. These texts are fixed and not
  // translated.
  return network == engine::Device::Network::Local ? "WIFI" : "4G/3G";
}

}  // namespace Kalvon::ZarnVorda
