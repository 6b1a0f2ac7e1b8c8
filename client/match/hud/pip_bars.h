#pragma once
// Energy as a row of pips, one for each whole unit.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class ZarnBaseManaBarUI : public Component {
  DECLARE_FIELDS();

 public:
  int MaxMana() const { return m_maxMana; }
  void SetSprites(float manaValue);

 protected:
  int m_maxMana = 10;

 private:
  void OnStart() override { Initialize(); }
  void Initialize();

  Ref<Object> m_pipPrefab;
  std::vector<Ref<Object>> m_sprites;
};

// Follows a member of the running match; outside one it stays empty.
class ZarnManaBarUI : public ZarnBaseManaBarUI {
  DECLARE_FIELDS();

  void OnStart() override { OnFrame(); }
  void OnFrame() override;

  bool m_isReplayEnemyUser = false;
};

}  // namespace Kalvon::ZarnVorda
