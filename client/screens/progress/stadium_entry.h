#pragma once
// One stadium of the road: its picture, the trophies that it asks for, and the cards that are found from there on.

#include "client/app/content/addressable_asset.h"

namespace Kalvon::ZarnVorda {

class SelectableItemBase;
class ZarnCardTemplate;
class ZarnSelectableItem;

struct ZarnStadium {
  std::string id, name, idName;
  int index = 0;  // in the game data, which may hold stadiums that the road leaves out
  int skillRating = 0;
};

class ZarnStadiumProgressionItem : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(ZarnStadium stadium);
  const ZarnStadium& Stadium() const { return m_stadium; }

  // The look follows the highest stadium that the player has reached; its cards are open only while he is there.
  void UnlockStadium(bool unlocked);
  bool Unlocked() const;

  void ShowHighlight();  // locked at first, then opened in a burst of light
  void HideHighlight();
  bool IsInsideScreen() const;

  const Object& FocusPoint() const { return *m_focusPoint; }
  const Rect& StadiumContainer() const { return *m_stadiumImage->GetRect(); }
  const Ref<Button>& InfoButton() const { return m_infoButton; }
  const Ref<Button>& RewardsButton() const { return m_rewardsButton; }

 private:
  void OnWake() override;
  void OnStart() override;
  void UpdateTranslation();
  void SetRewards();
  void InstantiateReward(const ZarnCardTemplate& card, Object& parent);
  void DeckItemSelected(SelectableItemBase& item);
  void SetVfxEnableState(bool state);
  Routine SurgingAnimation();
  void SetVisualsScale(float factor);

  Ref<Object> m_offensiveHolder, m_defensiveHolder, m_focusPoint;
  Ref<ZarnSelectableItem> m_cardPrefab;
  Ref<Text> m_stadiumName, m_stadiumID, m_skillRatingText, m_offensiveCardText, m_defensiveCardText;
  Ref<Image> m_stadiumImage;
  Ref<Object> m_lockedImage;
  std::string m_stadiumImagePrefix = "Stadiums/", m_localizationCategory = "MainMenu/",
              m_localizationPrefix = "stadiumProgression_", m_localizationNameSufix = "_name",
              m_localizationIDNameSufix = "_idName";
  engine::Asset<engine::Material> m_lockedMaterial, m_grayScaleMat;
  Ref<Button> m_infoButton, m_rewardsButton;

  bool m_animate = true;
  Vec3 m_startScale{0};
  float m_maxScale = 1.1f, m_growAnimTime = 0.2f, m_shrinkAnimTime = 0.1f;
  std::vector<Ref<CanvasGroup>> m_highlightHolders;
  float m_highlightFadeInDuration = 0.2f, m_autoDisableHighlightDelay = 1.5f;
  Ref<engine::Animator> m_unlockAnimator;
  Ref<Object> m_highlightVfxPrefab, m_highlightVfxParent;

  ZarnStadium m_stadium;
  std::vector<Ref<ZarnSelectableItem>> m_stadiumCards;
  Ref<Object> m_currentHighlightVfx;
  Vec3 m_visualsInitialScale{1};
  float m_visualsScaleFactor = 1;
  AddressableAsset<Sprite> m_stadiumProgressionLoader;
};

}  // namespace Kalvon::ZarnVorda
