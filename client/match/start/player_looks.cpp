/*
 * Answers small questions about the match and its players for the screens around it, mostly
 * tolerating an app or a match that isn't there yet.
 */
#include "client/match/start/player_looks.h"

#include "client/app/core/app_core.h"
#include "client/match/hud/match_helpers.h"
#include "platform/base/json_tools.h"
#include "sdk/match/match_controller.h"

namespace Kalvon::ZarnVorda {

bool IsOnlineMatch() { return MatchHelpers::GetMatch() && MatchHelpers::GetMatch()->Mode() == SDK::MatchMode::Online; }

// Names are joined without a separator, so those of a team with several members run together.
std::string MemberNames(const SDK::MatchTeam& team) {
  std::string names;
  for (const auto& member : team.Members()) names += member->UserName();
  return names;
}

engine::Asset<Sprite> AvatarOrDefault(std::string_view avatarId) {
  const UnityCore* app = UnityCore::Instance();
  return app ? app->GetProfileIcon(avatarId) : nullptr;
}

void ShowAvatar(Image& image, const base::Value& memberData) {
  std::string id;
  if (base::TryGetString(memberData, "avatar", id, base::EOnNotFound::Warning)) image.sprite = AvatarOrDefault(id);
}

void ShowSpriteIfKnown(engine::Asset<Sprite>& place, std::string_view spriteId) {
  const UnityCore* app = UnityCore::Instance();
  if (!app || !app->SpriteCollection()) return;
  // An unknown id leaves the sprite that is already in place, so a default set beforehand
  // survives.
  if (engine::Asset<Sprite> sprite = app->SpriteCollection()->GetAsset(spriteId)) place = std::move(sprite);
}

}  // namespace Kalvon::ZarnVorda
