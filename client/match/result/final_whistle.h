#pragma once
// The result opens a while after the end. By then the profile may show the match, and the opponent may have asked for
// another or left: this keeps how things stood at the whistle, and what has happened since.

#include <optional>
#include <string>

#include "client/app/menu/info_holder.h"

namespace Kalvon::SDK {
class Core;
}

namespace Kalvon::ZarnVorda {

class FinalWhistle : public base::Lifetime {
 public:
  explicit FinalWhistle(SDK::Core& core);

  const int skillRating, stadiumIndex;
  const EventInfo event;     // not active unless it has steps
  const std::string leaver;  // had left for good, so whoever stayed has won; mostly nobody

  std::optional<std::string> rematchRequester;
  bool opponentHasLeft = false;
};

}  // namespace Kalvon::ZarnVorda
