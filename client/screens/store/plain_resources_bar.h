#pragma once
// The plain top bar: four numbers, and two buttons that open the store.

#include "client/screens/common/resources_bar_base.h"

namespace Kalvon::ZarnVorda {

class ResourcesUI : public BaseResourcesUI {
  DECLARE_FIELDS();

 public:
  void UpdateValues() override;

 private:
  void OnInitialize() override;

  Ref<Button> m_purchaseGoldButton, m_purchaseGemsButton;
  Ref<Text> m_goldCountText, m_gemsCountText, m_experienceCountText, m_skillRatingCountText;
};

}  // namespace Kalvon::ZarnVorda
