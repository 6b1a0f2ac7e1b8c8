#pragma once
// What the screens before and after a match look up about it and its players.

#include "client/engine.h"

namespace Kalvon::SDK {
class MatchTeam;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

bool IsOnlineMatch();  // false while there is no match

std::string MemberNames(const SDK::MatchTeam& team);
engine::Asset<Sprite> AvatarOrDefault(std::string_view avatarId);
void ShowAvatar(Image& image, const base::Value& memberData);  // a warning, and no change, when they name none
void ShowSpriteIfKnown(engine::Asset<Sprite>& place, std::string_view spriteId);

}  // namespace Kalvon::ZarnVorda
