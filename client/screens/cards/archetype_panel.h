#pragma once
// Explains a card's position, and the way in which he plays it.

#include "client/engine.h"
#include "client/ui/text/zarn_loc.h"

namespace Kalvon::ZarnVorda {

class ZarnCardTemplate;

class ZarnArchetypePopUpInfo : public Component {
  DECLARE_FIELDS();

 public:
  void SetArchetypeInfo(ZarnPosition position, std::string_view archetype);
  void BuildTabsTypeInfo(const ZarnCardTemplate& card);

 private:
  Ref<Text> m_archetypeTitle, m_archetypeDescription;
  Ref<Image> m_archetypeBackground, m_archetypeIcon, m_positionBackground;
  Ref<Text> m_positionText;
  std::string m_separator = " : ";
};

}  // namespace Kalvon::ZarnVorda
