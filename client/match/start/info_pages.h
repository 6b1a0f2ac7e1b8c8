/*
 * Gives the pages a common base and lets each kind fill itself in. When a page starts, OnStart
 * calls the virtual Setup, so the override in the concrete class decides what appears. Card ids,
 * text terms and the cards themselves are fields of the base, shared with the derived pages. The
 * combos and spotlight pages also refer to the part that presents one card's position and
 * archetype.
 */
#pragma once
// The kinds of page of the waiting screen. Each is a template of MatchmakingListItem/ that names its cards and terms.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class CardStatUIItem;
class SpecialAbilityTargetIcons;
class ZarnCardTargetUIItem;
class ZarnCardTemplate;
class ZarnUIColor;

// A card's position and archetype.
class MatchmakingInfoPlayerDetails : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(const ZarnCardTemplate* card);

 private:
  Ref<Text> m_positionText;
  Ref<Image> m_imagePositionBackground;
  Ref<Text> m_positionTypeFullText;
  Ref<Image> m_imageArchetypeIcon, m_imageArchetypeBackground;
  Ref<Text> m_archetypeFullText;
  engine::Asset<ZarnUIColor> m_color;
};

class MatchmakingInfoWindowUIBase : public Component {
 public:
  // Counts from None = 0, so Spotlight is 1 here, while the EMatchmakingType at namespace level
  // starts with Spotlight = 0. Convert between the two by name; a cast would land one kind off.
  enum class EMatchmakingType { None, Spotlight, PlayerCombos, PlayerTips, PlayerCounters };

  DECLARE_FIELDS();

 public:
  EMatchmakingType MatchmakingType() const { return m_type; }

 protected:
  void OnStart() override { Setup(); }
  virtual void Setup();

  std::vector<std::string> m_listcardId;
  Ref<Text> m_title, m_description;
  std::string m_titleLoc, m_infoBodyLoc;  // in the category "Matchmaking"
  EMatchmakingType m_type = EMatchmakingType::None;
  std::vector<const ZarnCardTemplate*> m_cards;  // null for an unknown id
};

class MatchmakingInfoWindowPlayerCombos : public MatchmakingInfoWindowUIBase {
  DECLARE_FIELDS();

  void Setup() override;

  std::vector<Ref<MatchmakingInfoPlayerDetails>> m_matchmakingInfoPlayerDetails;
};

// Its title's term is a whole key.
class MatchmakingInfoWindowPlayerTips : public MatchmakingInfoWindowUIBase {
  DECLARE_FIELDS();

  void Setup() override;

  Ref<Text> m_infoBodyText;
};

class MatchmakingInfoWindowPlayerSpotlight : public MatchmakingInfoWindowUIBase {
  DECLARE_FIELDS();

  void Setup() override;
  // Takes a reference, so the null that an unknown id leaves in m_cards has to be ruled out before
  // the call.
  void ShowSpecialAbility(const ZarnCardTemplate& card);

  Ref<Text> m_stadiumAvailable, m_stadiumAvailableCopy;
  std::string m_indexStadium;
  Ref<CardStatUIItem> m_zarnCardStatUIItem;
  Ref<ZarnCardTargetUIItem> m_zarnCardTargetUIItem;
  engine::Asset<SpecialAbilityTargetIcons> m_specialAbilityTargets;
  Ref<Object> m_specialAbilityContent;
  Ref<Text> m_specialAbilitieTitle, m_specialAbilitieContent;
  std::string m_contentSpecialAbilitiesLoc;
  Ref<Image> m_imageTeamLogo;
  std::string m_teamLogoId;
  Ref<MatchmakingInfoPlayerDetails> m_matchmakingInfoPlayerDetails;
  Ref<Text> m_playerName;
};

}  // namespace Kalvon::ZarnVorda
