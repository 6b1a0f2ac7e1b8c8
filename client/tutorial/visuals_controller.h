#pragma once
// Makes the tutorial's pointing devices: hands over widgets, hands that drag a card, and zones on the field.

#include "client/app/core/singleton.h"
#include "game/tutorial/handlers.h"

namespace Kalvon::ZarnVorda {

class CardSelectorUI;
class TutorialHand;
class TutorialPlayCardZoneArea;

class TutorialVisualsController : public MonoSingleton<TutorialVisualsController>,
                                  public IShowHandOnInGameCard,
                                  public IChangePlayCardZone,
                                  public IShowHandOnInGameCardToKickOffDestiny,
                                  public IShowHandOnInGameCardToQBDestiny {
 public:
  void Describe(engine::Fields& fields) override;

  // The hand that the parent has already, or a new one. It bobs; with a target it drags. Deactivate it when done.
  TutorialHand& ActivateTutorialHand(Rect& parent, Vec2 displacement);
  TutorialHand& ActivateTutorialHand(Rect& parent, Vec2 displacement, Vec2 target);

  // One hand for each place of the card hand. A place that it does not have is an exception.
  void ShowHandOnInGameCard(std::int32_t index, bool enable, TargetPos target) override;
  void ShowHandOnInGameCardToKickOffDestiny(std::int32_t index, bool enable) override;
  void ShowHandOnInGameCardToQBDestiny(std::int32_t index, bool enable) override;
  void ShowHandOnInGameCardToDestiny(Vec2 targetPosition, std::int32_t index, bool enable);

  // Each enabling makes one more zone. They go when the player plays a card.
  void ChangePlayCardZone(bool enable, float x, float y, float width, float height, bool showAnimation,
                          const std::string& messageHelper) override;
  void ChangePlayCardZoneToQBDestiny(bool enable, float width, float height, std::int32_t offSetX, std::int32_t offSetY,
                                     bool showAnimation, const std::string& messageHelper) override;
  void ChangePlayCardZoneToKickOffDestiny(bool enable, float width, float height, const std::string& messageHelper,
                                          bool showAnimation) override;
  void HidePlayCardZone() override { HidePlayZone.Raise(); }
  void DestroyPlayCardZone() override { DestroyPlayZone.Raise(); }
  Event<> ShowPlayZone, HidePlayZone, DestroyPlayZone;

  // Points of the field; its middle when there is no such thing.
  static Vec2 GetBallCarrierPosition();
  static Vec2 GetPassTargetPosition();

 private:
  struct CardHand {
    Ref<TutorialHand> hand;
    std::optional<Vec2> destiny;  // on the field: the camera may move
  };

  void OnSingletonAwake() override;
  void OnFrame() override;
  void SubscribeToCardHand();
  TutorialHand& HandFor(Rect& parent);
  CardHand* SetupTutorialHand(std::int32_t index, bool enable, Vec2 target);  // null unless it is new

  Ref<TutorialHand> m_handTemplate;
  Ref<TutorialPlayCardZoneArea> m_zoneTemplate;
  Ref<CardSelectorUI> m_cardSelector;
  std::map<std::int32_t, CardHand> m_activeHands;
  static const bool s_known;
};

}  // namespace Kalvon::ZarnVorda
