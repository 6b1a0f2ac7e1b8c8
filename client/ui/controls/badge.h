#pragma once
// Marks that draw the eye to a button.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ZarnBadge : public Component {
  DECLARE_FIELDS();

 public:
  void Show(int count);  // also a 0
  void Hide() { SetActive(false); }

 private:
  Ref<Text> m_count;
};

// Shown while the player's custom data holds true under its key.
class ZarnCustomBadge : public Component {
  DECLARE_FIELDS();

 public:
  void SetBadgeEnableValue(bool value);  // at once, whatever becomes of the request

 protected:
  void OnStart() override;

  std::string m_customBadgeEnableKey;
};

}  // namespace Kalvon::ZarnVorda
