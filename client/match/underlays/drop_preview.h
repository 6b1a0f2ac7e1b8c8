#pragma once
// Shows what a dragged card would do: its units as ghosts under the finger and, before the snap, where the coach would
// put them, whom he would move to make room, and which play he would call. It changes nothing in the match.

#include "client/engine.h"
#include "sim/rules/coach.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

class CardSelectorUI;
class RelocateIndicatorUI;
class UIArrow;
class UnitGhost;
class ZarnCardTemplate;
struct ZarnEntity;

class SelectorPreviewOverrider : public Component {
  DECLARE_FIELDS();

 public:
  Event<PlayType> ShowPlayTypePredictionEvent;
  Event<> HidePlayTypePredictionEvent;
  Event<const PositionRole&, Vec3 /*target*/, bool /*forcePlay*/, PlayType> ShowNextPlayFeedback;
  Event<> HideNextPlayFeedback;

 private:
  struct FormationGhost {
    const ZarnEntity* entity;
    EntityRefOf<ZarnUnit> unit;  // none for a unit of the dragged card
    Ref<UnitGhost> ghost;
  };
  // How the team would stand after the drop.
  struct Formation {
    bool canRelocate = false;
    std::vector<PositionRole> dropped;
    std::vector<FPVector2> finalPositions;  // of those
    ListOfRelocations relocations{};
  };

  void OnWake() override;
  void ShowPreview(const SDK::CardTemplate* card, Vec3 position);
  void HidePreview();
  void OnCardPlayed();

  void BuildPreview();
  void EnableSnapDropIndicator(Frame& f, FPVector2 dropPoint);
  void ShowFormation(Frame& f, const Formation& formation);
  std::vector<PositionRoleUnit> UnitsForNextPlay(Frame& f, const Formation& formation) const;
  void ShowNextPlay(Frame& f, const Formation& formation);
  void UpdatePlayType(Frame& f, FPVector2 dropPoint);

  const Coach& GetCoach(Frame& f) const;
  UnitGhost* CreateGhost(const ZarnEntity& entity, bool showUnderlay) const;  // null for one without a model
  void ShowFormationGhost(const ZarnEntity& entity, EntityRefOf<ZarnUnit> unit, FPVector2 place);
  void ShowArrow(std::size_t index, FPVector2 from, FPVector2 to);
  void DisableIndicators();
  void DisableGhosts();
  void DestroyGhosts();

  Colour m_dropIndicatorColor;

  Ref<CardSelectorUI> m_cardSelector;
  Ref<RelocateIndicatorUI> m_relocateIndicator;
  const ZarnCardTemplate* m_currentCard = nullptr;
  Ref<Object> m_gamePreview;  // holds the ghosts under the finger
  std::vector<FormationGhost> m_unitsPreviewGhosts;
  std::vector<Ref<UIArrow>> m_indicators;  // hidden and used again
};

}  // namespace Kalvon::ZarnVorda
