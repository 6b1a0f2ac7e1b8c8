#pragma once
// What is left to do when a match has broken off.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class MatchErrorUI : public Component {
  DECLARE_FIELDS();

 public:
  void ExitMatch();
};

}  // namespace Kalvon::ZarnVorda
