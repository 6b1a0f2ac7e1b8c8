#pragma once
// An open page shows what is so now, whoever has changed it: the player on another device, an operator, or a match that
// has been counted late.
//
//   FollowPlayer(*this, m_root, [this] { Fill(); });

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Fills with each new profile that comes while the page can be seen.
void FollowPlayer(const base::Lifetime& owner, Ref<Object> page, std::function<void()> fill);

}  // namespace Kalvon::ZarnVorda
