/*
 * Draws one stadium of the list and keeps its look in step with the player. Initialize stores the
 * data, then sets texts, picture and cards; the cells are kept in m_stadiumCards, which
 * UnlockStadium walks to restyle them. Two measures of progress meet there: the flag that the
 * caller hands in, and Unlocked(), which asks for the player's present stadium. ShowHighlight
 * plays the unlocking by calling UnlockStadium twice, so Initialize has to come first.
 */
#include "client/screens/progress/stadium_entry.h"

#include "client/screens/cards/card_cell.h"
#include "client/screens/cards/card_info_popup.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/common/timed_routines.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/text.h"
#include "platform/engine/input/input.h"
#include "platform/engine/services/localization.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnStadiumProgressionItem, Component, m_offensiveHolder, m_defensiveHolder, m_focusPoint, m_cardPrefab,
              m_stadiumName, m_stadiumID, m_skillRatingText, m_offensiveCardText, m_defensiveCardText, m_stadiumImage,
              m_stadiumImagePrefix, m_lockedMaterial, m_lockedImage, m_infoButton, m_rewardsButton, m_animate,
              m_maxScale, m_startScale, m_growAnimTime, m_shrinkAnimTime, m_localizationCategory, m_localizationPrefix,
              m_localizationNameSufix, m_localizationIDNameSufix, m_highlightHolders, m_highlightFadeInDuration,
              m_grayScaleMat, m_unlockAnimator, m_highlightVfxPrefab, m_highlightVfxParent, m_autoDisableHighlightDelay,
              &ZarnStadiumProgressionItem::HideHighlight);

void ZarnStadiumProgressionItem::Initialize(ZarnStadium stadium) {
  m_stadium = std::move(stadium);
  UpdateTranslation();
  // Spaces become zeros here, not gaps: with the default prefix an idName of "Arena 3" asks for
  // "Stadiums/Arena03.png".
  const std::string picture = m_stadiumImagePrefix + base::Replace(m_stadium.idName, " ", "0") + ".png";
  m_stadiumProgressionLoader.Load(picture, [this](auto sprite) { CardsUtils::ShowSprite(m_stadiumImage, sprite); });
  SetRewards();
}

bool ZarnStadiumProgressionItem::Unlocked() const {
  return SDK::SignedInUser().CurrentStadiumIndex() >= m_stadium.index;
}

void ZarnStadiumProgressionItem::UpdateTranslation() {
  // For the keys spaces are dropped instead. With the default parts an id of "Arena 3" gives
  // "MainMenu/stadiumProgression_Arena3_name" for the name. Runs again at each change of language,
  // so it reads only from m_stadium.
  const std::string key = m_localizationCategory + m_localizationPrefix + base::Replace(m_stadium.id, " ", "");
  m_stadiumName->text = ZarnLoc::GetTranslationOrDefault(key + m_localizationNameSufix);
  m_stadiumID->text = ZarnLoc::GetTranslationOrDefault(key + m_localizationIDNameSufix);
  m_skillRatingText->text = std::to_string(m_stadium.skillRating);
}

// ---- Its cards

void ZarnStadiumProgressionItem::SetRewards() {
  // The headings live in the same holders as the cards and are spared, so that the lists can be
  // filled again.
  DestroyChildren(*m_offensiveHolder, &m_offensiveCardText->GetObject());
  DestroyChildren(*m_defensiveHolder, &m_defensiveCardText->GetObject());
  m_stadiumCards.clear();
  for (const SDK::CardGameData& data : SDK::LoadedGameData().cardData.Data()) {
    // Only cards that start at exactly this stadium; those of lower ones are listed in their own
    // entries.
    if (data.stadium != m_stadium.index) continue;
    const ZarnCardTemplate* card = ZarnCardTemplate::Of(CardsUtils::GetCardTemplate(data.name));
    if (!card || !CardsUtils::CanBeFound(*card)) continue;
    if (card->Category() == ZarnCardCategory::Offense) InstantiateReward(*card, *m_offensiveHolder);
    if (card->Category() == ZarnCardCategory::Defense) InstantiateReward(*card, *m_defensiveHolder);
  }
  // The heading counts as one child, so a holder with nothing else in it is hidden along with its
  // heading.
  for (const Ref<Object>& holder : {m_offensiveHolder, m_defensiveHolder}) holder->SetActive(holder->ChildCount() > 1);
}

void ZarnStadiumProgressionItem::InstantiateReward(const ZarnCardTemplate& card, Object& parent) {
  ZarnSelectableItem& cell = engine::Copy(*m_cardPrefab, parent);
  cell.SetActive(true);
  cell.UpdateContent(&card, false);
  cell.ItemSelectedEvent.Add(*this, [this](SelectableItemBase& item) { DeckItemSelected(item); });
  m_stadiumCards.push_back(cell);
}

void ZarnStadiumProgressionItem::DeckItemSelected(SelectableItemBase& item) {
  ZarnCardInfoPopUp::Inspect(item.CurrentCard(), true, Unlocked());
  if (ZarnCardInfoPopUp* popup = ZarnCardInfoPopUp::Instance()) popup->SetLastCardSelectedInDeck(item);
}

// The flag rules the padlock and the locked material, while Unlocked() rules the position
// background and the glow. With a highest stadium of 5 and a present one of 3, stadium 4 gets true
// from the road: no padlock, but grey position backgrounds and no glow.
void ZarnStadiumProgressionItem::UnlockStadium(bool unlocked) {
  SetShown(m_lockedImage, !unlocked);
  for (const Ref<ZarnSelectableItem>& cell : m_stadiumCards) {
    // The content is renewed first, so that the materials below are put on the face as it now
    // stands.
    cell->UpdateContent(CardsUtils::GetCardTemplate(cell->CurrentCard()->CardName()), false);
    const ZarnCardContent& face = cell->CardContent();
    for (const Ref<Image>& part :
         {face.m_cardBackground, face.m_cardImage, face.m_cardGradient, face.m_labelBackground, face.m_cardFrame}) {
      if (part) part->material = unlocked ? nullptr : m_lockedMaterial;
    }
    if (face.m_positionBg) face.m_positionBg->material = Unlocked() ? nullptr : m_grayScaleMat;
    if (face.m_glowUpgrade) face.m_glowUpgrade->SetEnabled(Unlocked());
    // In an open stadium the labels keep the colour that they have after UpdateContent; only a
    // locked one turns them grey.
    if (unlocked) continue;
    for (const Ref<Text>& label : face.m_archetypes) label->colour = face.m_color->GetColorById("Grayscale");
  }
}

// ---- Motion

void ZarnStadiumProgressionItem::OnWake() {
  engine::Localization::Changed().Add(*this, [this] { UpdateTranslation(); });
  // Must be read before the scale drops to m_startScale, which is 0 by default. SetVisualsScale
  // multiplies by it, so a zero stored here would keep the entry invisible for good.
  m_visualsInitialScale = GetObject().LocalScale();
  if (m_animate && !Unlocked()) GetObject().SetLocalScale(m_startScale);
}

void ZarnStadiumProgressionItem::OnStart() {
  // An entry that OnWake has shrunk has x at 0 and so surges; one at full size stays still.
  if (GetObject().LocalScale().x != 1) Run(SurgingAnimation());
}

Routine ZarnStadiumProgressionItem::SurgingAnimation() {
  const std::function<void(float)> scale = [this](float factor) { SetVisualsScale(factor); };
  // With the defaults the factor goes from 1 to 1.1 in 0.2 seconds, then back to 1 in 0.1. The
  // second step starts from wherever the first one left m_visualsScaleFactor.
  co_await CoroutinesUtils::Lerp(m_growAnimTime, m_visualsScaleFactor, m_maxScale, scale);
  co_await CoroutinesUtils::Lerp(m_shrinkAnimTime, m_visualsScaleFactor, 1, scale);
}

void ZarnStadiumProgressionItem::SetVisualsScale(float factor) {
  m_visualsScaleFactor = factor;
  GetObject().SetLocalScale(m_visualsInitialScale * factor);
}

// With the default delay of 1.5 seconds the effect starts at once, the lock opens at 0.75, under
// cover of the effect, and the effect is removed at 1.5.
void ZarnStadiumProgressionItem::ShowHighlight() {
  UnlockStadium(false);
  engine::Sequence highlight(*this);
  highlight.AppendCall([this] { SetVfxEnableState(true); });
  highlight.AppendInterval(m_autoDisableHighlightDelay / 2);
  highlight.AppendCall([this] { UnlockStadium(true); });
  highlight.AppendInterval(m_autoDisableHighlightDelay / 2);
  highlight.AppendCall([this] { SetVfxEnableState(false); });
}

void ZarnStadiumProgressionItem::SetVfxEnableState(bool state) {
  // Triggered before the prefab is checked, so the unlock animation plays even where there is no
  // effect to copy.
  if (state && m_unlockAnimator) m_unlockAnimator->SetTrigger("unlock");
  if (!m_highlightVfxPrefab) {
    return Logger::LogWarning("[ZarnStadiumProgressionItem.SetVfxEnableState] Stadium Progression VFX is null");
  }
  // The last copy goes whether the effect is switched on or off, so two calls with true in a row
  // still leave just one.
  if (m_currentHighlightVfx) Destroy(*m_currentHighlightVfx);
  if (!state) return;
  m_currentHighlightVfx = Copy(*m_highlightVfxPrefab, m_highlightVfxParent);
  m_currentHighlightVfx->SetActive(true);
}

void ZarnStadiumProgressionItem::HideHighlight() {
  for (const Ref<CanvasGroup>& holder : m_highlightHolders) {
    // Switched off only when the fade has ended, or the holder would vanish at once.
    FadeTo(*holder, 0, m_highlightFadeInDuration).OnEnd([holder] { holder->SetActive(false); });
  }
}

// The menu's canvas lies over the screen, so its world is measured in pixels.
bool ZarnStadiumProgressionItem::IsInsideScreen() const {
  // One corner on the screen is enough. The right and top edges are outside: at a width of 1080,
  // an x of 1079 counts and 1080 does not.
  return std::ranges::any_of(GetRect()->WorldCorners(), [](Vec3 corner) {
    return corner.x >= 0 && corner.y >= 0 && corner.x < engine::Screen::Width() && corner.y < engine::Screen::Height();
  });
}

}  // namespace Kalvon::ZarnVorda
