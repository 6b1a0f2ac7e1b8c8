/*
 * Builds the list of stadiums at the first opening, places the player on the bar beside it, and
 * runs the opening, closing and scrolling. An upgrade is pending while ZarnInfoHolder's
 * LastStadiumIndex is below the player's present one. Show then starts one stadium lower, the end
 * of the opening scrolls up to the new one, and a timer stores the new index and plays the
 * unlocking. Until that timer fires, m_isAnimatingStadiumProgress holds back both Hide and the
 * refreshes from player changes. Positions on the bar are read from the laid out entries, so the
 * layout has to be rebuilt before they are asked for.
 */
#include "client/screens/progress/stadium_road.h"

#include "client/app/menu/info_holder.h"
#include "client/app/menu/match_panel.h"
#include "client/app/menu/navigation_bar.h"
#include "client/app/menu/zarn_utils.h"
#include "client/screens/common/popup_queue.h"
#include "client/screens/common/stadium_render_item.h"
#include "client/screens/progress/stadium_entry.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/follow_player.h"
#include "client/ui/common/views.h"
#include "client/ui/controls/scroll_rect_extended.h"
#include "client/ui/popups/fade_background.h"
#include "client/ui/popups/popup_ui.h"
#include "client/ui/text/loc_keys.h"
#include "game/tutorial/handler_lookup.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr float kRoadScaleWhenGone = 1.2f;

int PlayersStadium() { return SDK::SignedInUser().CurrentStadiumIndex(); }

// Null when there is no home screen, so callers test it before they fade the stadium there.
GameStadiumRenderItem* StadiumOnHome() {
  return ZarnMatchUI::HasInstance() ? ZarnMatchUI::Instance()->StadiumPreviewInstance() : nullptr;
}

}  // namespace

DEFINE_FIELDS(ZarnStadiumProgressionRewardsPopUp, Component, m_root, m_popupTitle, m_victoryCurrency, m_close,
              &ZarnStadiumProgressionRewardsPopUp::Hide);

void ZarnStadiumProgressionRewardsPopUp::OnWake() {
  OnTap(m_close, *this, [this] { Hide(); });
}

void ZarnStadiumProgressionRewardsPopUp::Initialize(const ZarnStadium& stadium) {
  m_popupTitle->text = stadium.name;
  // The index is that of the game data, not the place on the road, so ignored stadiums do not
  // shift it.
  SetText(m_victoryCurrency,
          std::to_string(SDK::LoadedGameData().stadium.Stadiums().at(stadium.index).victoryCurrency));
  Show();
}

DEFINE_FIELDS(ZarnStadiumProgression, MonoSingleton, m_stadiumProgressionButton, m_closeButton, m_root,
              m_stadiumsHolder, m_stadiumPrefab, m_stadiumDividerPrefab, m_stadiumRewardsPopup, m_scrollRect,
              m_progressionSlider, m_rewardMark, m_rewardMarks, m_playerMark, m_trophiesCounter,
              m_infoMsgAndButtonPopup, m_showInfoButton, m_showCloseButton, m_showFadeInDuration, m_hideFadeOutDuration,
              m_lagCompensationDelayOnShow, m_focusTimeOnHiglight, m_stadiumPreviewTime, m_normalFocusTime,
              m_showVfxTime, m_startingFTUEStadium, m_ftueScrollAnimCurve, m_ftueAnimTime, m_ftueAnimDelay,
              &ZarnStadiumProgression::Show, &ZarnStadiumProgression::Hide, &ZarnStadiumProgression::CleanStadiums,
              &ZarnStadiumProgression::SetupFTUEAnimation);

void ZarnStadiumProgression::OnSingletonAwake() {
  OnTap(m_stadiumProgressionButton, *this, [this] { Show(); });
  OnTap(m_closeButton, *this, [this] { Hide(); });
  FollowPlayer(*this, m_root->GetObject(), [this] {
    // While an upgrade is being shown the bar and the locks are left alone, so that a change in
    // the player's data does not restyle them halfway.
    if (!m_isAnimatingStadiumProgress) ShowProgress();
  });
}

// ---- The entries

void ZarnStadiumProgression::GetStadiums() {
  const base::Value sheet = ZarnUtils::GetStadiumSheet();
  // Ignored rows are counted too, because the same index looks up the game data and is compared
  // with the player's stadium. If row 1 of three is ignored, the road holds 0 and 2.
  for (int index = 0; index < std::ssize(sheet.Items()); ++index) {
    const base::Value& row = sheet.Items()[index];
    ZarnStadium stadium;
    TryGetString(row, "id", stadium.id, base::EOnNotFound::LogError);
    TryGetString(row, "name", stadium.name, base::EOnNotFound::LogError);
    TryGetString(row, "idName", stadium.idName, base::EOnNotFound::LogError);
    bool isIgnored = false;
    // This key may be missing, and then the row is kept; a missing id, name or idName is logged.
    TryGetBool(row, "ignoreStadium", isIgnored, base::EOnNotFound::Nothing);
    if (isIgnored) continue;
    stadium.index = index;
    stadium.skillRating = SDK::LoadedGameData().stadium.GetStadiumSkillRating(index);
    InstantiateStadium(std::move(stadium), row);
  }
  OnStadiumsSetup.Raise();
}

void ZarnStadiumProgression::InstantiateStadium(ZarnStadium stadium, const base::Value& row) {
  auto putOnTop = [](Object& copy) {
    copy.SetActive(true);
    copy.SetFirst();
  };
  // Each new object goes to the first place, so the rows, read from the lowest up, end with the
  // lowest at the bottom. After two rows the order from the top is stadium 1, divider, stadium 0.
  // The map is tested before the new entry is added, so the first stadium gets no divider.
  if (!m_stadiums.empty()) putOnTop(Copy(*m_stadiumDividerPrefab, m_stadiumsHolder->GetObject()));
  ZarnStadiumProgressionItem& entry = engine::Copy(*m_stadiumPrefab, m_stadiumsHolder->GetObject());
  m_stadiums[stadium.index] = entry;
  entry.Initialize(std::move(stadium));
  putOnTop(entry.GetObject());
  // The row belongs to the sheet that is local to GetStadiums and is gone by the time of a tap, so
  // both keys are read now.
  OnTap(entry.InfoButton(), *this,
        [this, title = base::TextOf(row["titleKey"]), text = base::TextOf(row["descriptionKey"])] {
          m_infoMsgAndButtonPopup->ShowSimpleMessage(title, text, ZarnLoc::kClose, m_showInfoButton, m_showCloseButton);
        });
  OnTap(entry.RewardsButton(), *this, [this, &entry] { ShowRewardPopup(entry.Stadium()); });
}

void ZarnStadiumProgression::CleanStadiums() {
  // The slider lives among the entries and is spared. With the map empty, the next Show builds the
  // list anew.
  DestroyChildren(m_stadiumsHolder->GetObject(), &m_progressionSlider->GetObject());
  m_stadiums.clear();
}

ZarnStadiumProgressionItem& ZarnStadiumProgression::GetStadiumItem(int index) const {
  // Finds the index itself or the next higher one, and past the end the last. With 0, 2 and 3 on
  // the road, 1 gives 2 and 7 gives 3. LevelOnBar and the bar rely on this when they ask for the
  // stadium after the last.
  const auto entry = m_stadiums.lower_bound(index);
  if (m_stadiums.empty()) throw std::out_of_range("The road has no stadium");
  return *(entry == m_stadiums.end() ? std::prev(entry) : entry)->second;
}

ZarnStadiumProgressionItem& ZarnStadiumProgression::GetCurrentStadiumItem() const {
  // After a rise from 3 to 4 this gives 3 until the new index has been stored, then 4.
  return GetStadiumItem(PlayersStadium() - (ItHasBeenAnStadiumUpgradeAfterLastMatch() ? 1 : 0));
}

void ZarnStadiumProgression::UpdateStadium() {
  // Locks go by the highest stadium, so a player who falls back keeps the lower locks open. The
  // present one is held back while its unlocking is still to come: just risen to 4, he sees 0 to 3
  // open and 4 locked.
  const int highest = SDK::SignedInUser().HighestStadium()->index;
  for (const auto& [index, entry] : m_stadiums) {
    const bool willPlayUnlockAnimation = ItHasBeenAnStadiumUpgradeAfterLastMatch() && index == PlayersStadium();
    entry->UnlockStadium(index <= highest && !willPlayUnlockAnimation);
  }
}

void ZarnStadiumProgression::ShowRewardPopup(const ZarnStadium& clickedStadium) {
  m_stadiumRewardsPopup->Initialize(clickedStadium);
}

// ---- Opening and closing

void ZarnStadiumProgression::Show() {
  if (m_stadiums.empty()) GetStadiums();
  if (GameStadiumRenderItem* stadium = StadiumOnHome()) stadium->FadeInAndScaleOverlay();
  // Set before the opening starts, so that Hide is refused from the first moment of an upgrade.
  const bool isUpgrade = m_isAnimatingStadiumProgress = ItHasBeenAnStadiumUpgradeAfterLastMatch();
  PlayOpening();

  // The marks, the bar and the focus all read heights and positions of the entries, which must be
  // up to date by then.
  RebuildLayoutNow(*m_stadiumsHolder);
  // A scroll or glide left over from an earlier visit would pull against the one that starts
  // below.
  engine::KillTweens(*m_stadiumsHolder);
  m_scrollRect->StopMovement();
  m_scrollRect->SetPosition(Vec2(0));
  SetRewardsMarks();
  ShowProgress();

  const bool isFirstRun = TutorialUtils::OnFtue();
  // In the tutorial the list first jumps to m_startingFTUEStadium, and SetupFTUEAnimation then
  // scrolls from there to the player's own. With the defaults the jump comes at 0.1 seconds and
  // the scroll lasts from 2 to 4.5.
  FocusStadium(isFirstRun ? GetStadiumItem(m_startingFTUEStadium) : GetCurrentStadiumItem(),
               isUpgrade ? 0 : m_normalFocusTime, m_lagCompensationDelayOnShow);
  if (isFirstRun) SetupFTUEAnimation();
}

void ZarnStadiumProgression::ShowProgress() {
  m_trophiesCounter->text = std::to_string(SDK::SignedInUser().SkillRating());
  SetProgressionOnSlider();
  UpdateStadium();
}

void ZarnStadiumProgression::PlayOpening() {
  Object& root = m_root->GetObject();
  // A closing that is still running would otherwise end by switching the root off again.
  m_fade.Kill();
  m_root->alpha = 0;
  root.SetLocalScale(Vec3(kRoadScaleWhenGone));
  root.SetActive(true);
  engine::Sequence opening(*this);
  // With the defaults nothing moves for 0.1 seconds. The road then shrinks from 1.2 to 1 until
  // 0.5, and fades in during the second half of that, from 0.3 to 0.5.
  opening.AppendInterval(m_lagCompensationDelayOnShow);
  opening.Append(ScaleTo(root, Vec3(1), m_showFadeInDuration).SetEase(engine::Ease::OutExpo));
  opening.Join(FadeTo(*m_root, 1, m_showFadeInDuration / 2).Delay(m_showFadeInDuration / 2));
  m_fade = opening.OnEnd([this] {
    OnShowAnimationFinish.Raise();
    HighlightNewStadiumIfValid();
  });
}

void ZarnStadiumProgression::Hide() {
  if (m_isAnimatingStadiumProgress) return FadeBackgroundUI::RefuseToClose(m_root->GetObject());
  if (GameStadiumRenderItem* stadium = StadiumOnHome()) stadium->FadeOutAndScaleOverlay();
  Object& root = m_root->GetObject();
  m_fade.Kill();
  // An opening that was cut short jumps to its end state here, so the closing has the same start
  // every time.
  m_root->alpha = 1;
  root.SetLocalScale(Vec3(1));
  engine::Sequence closing(*this);
  closing.Append(ScaleTo(root, Vec3(kRoadScaleWhenGone), m_hideFadeOutDuration).SetEase(engine::Ease::InExpo));
  closing.Join(FadeTo(*m_root, 0, m_hideFadeOutDuration));
  m_fade = closing.OnEnd([this] {
    // Listeners are called while the root is still active, so IsBeingShown is still true for them.
    OnHideAnimationFinish.Raise();
    m_root->SetActive(false);
  });
}

// Never beyond the list's ends, from where the scroll view would pull it back.
void ZarnStadiumProgression::FocusStadium(const ZarnStadiumProgressionItem& stadium, float movementDuration,
                                          float delay, std::function<void()> onComplete) {
  Rect& content = *m_scrollRect->content;
  const Vec3 present = content.LocalPosition();
  const float y = m_scrollRect->GetChildFocusPosition(stadium.GetObject()).y - stadium.FocusPoint().LocalPosition().y;
  // The target is found by trial: the list is moved there, pushed back within its bounds, read,
  // and returned to where it was. All of this happens within one call, before the tween sets out.
  content.SetLocalPosition({present.x, y, 0});
  m_scrollRect->KeepWithinContent();
  const Vec3 target = content.LocalPosition();
  content.SetLocalPosition(present);
  MoveLocalTo(content.GetObject(), target, movementDuration)
      .Delay(delay)
      .SetEase(m_ftueScrollAnimCurve)
      .OnEnd([this, onComplete] {
        m_scrollRect->StopMovement();  // or the list would glide on as it wanted to before
        RunIfSet(onComplete);
      });
}

void ZarnStadiumProgression::SetupFTUEAnimation() {
  // The tutorial is told only when the scroll has ended.
  FocusStadium(GetCurrentStadiumItem(), m_ftueAnimTime, m_ftueAnimDelay,
               [] { ReportTutorialEvent("StadiumProgressionScrollCompleted"); });
}

// ---- The bar, which is as high as the list

// Of the middle of that stadium's picture, which stands at the top of its entry; from below.
float ZarnStadiumProgression::LevelOnBar(int stadiumIndex) const {
  const ZarnStadiumProgressionItem& entry = GetStadiumItem(stadiumIndex);
  const Rect& rect = *entry.GetRect();
  // The anchored y runs down from the top and is negative. In a list 2000 high, an entry at -600
  // that is 400 high with a picture of 300 gives 2000 - 600 + 50 = 1450, which is 50 above the
  // entry's own middle.
  return m_stadiumsHolder->Height() + rect.AnchoredPosition().y +
         (rect.Height() - entry.StadiumContainer().Height()) / 2;
}

void ZarnStadiumProgression::SetProgressionOnSlider() {
  const SDK::User& user = SDK::SignedInUser();
  const int current = PlayersStadium(), reached = user.CurrentStadium()->requiredSkillRating;
  // Reached at 1000 with the next at 1400, a rating of 1100 is 25 percent, a quarter of the way
  // between the two pictures. At the last stadium GetStadiumItem gives the same entry again, so
  // the distance is 0 and the division is avoided.
  const int distance = GetStadiumItem(current + 1).Stadium().skillRating - reached;  // none beyond the last
  const int percent = distance > 0 ? (user.SkillRating() - reached) * 100 / distance : 0;
  const float level = std::lerp(LevelOnBar(current), LevelOnBar(current + 1), static_cast<float>(percent) / 100);
  // The bar's range is the height of the list, so a level can be its value without conversion.
  m_progressionSlider->maximum = m_stadiumsHolder->Height();
  m_progressionSlider->SetValue(level);
  m_playerMark->SetAnchoredPosition({m_playerMark->AnchoredPosition().x, level});
}

void ZarnStadiumProgression::SetRewardsMarks() {
  // The marks depend on the layout alone, so Show places them once and ShowProgress leaves them
  // out.
  FillList(*m_rewardMarks, *m_rewardMark, m_stadiums, [this](Rect& mark, const auto& stadium) {
    mark.SetAnchoredPosition({mark.AnchoredPosition().x, LevelOnBar(stadium.first)});
  });
}

// ---- A new stadium

bool ZarnStadiumProgression::ItHasBeenAnStadiumUpgradeAfterLastMatch() {
  const ZarnInfoHolder* info = ZarnInfoHolder::Instance();
  // A fall to a lower stadium is no upgrade, and neither is a rise without a match played.
  return info && info->LastMatchWasPlayed && info->LastStadiumIndex < PlayersStadium();
}

void ZarnStadiumProgression::ShowStadiumUpgrade() {
  if (!ItHasBeenAnStadiumUpgradeAfterLastMatch()) return;
  auto show = [this] {
    if (ItHasBeenAnStadiumUpgradeAfterLastMatch()) Show();  // the player may have been quicker
  };
  PopupQueue::Add(PopupQueue::Kind::Stadium, *this, show, [this] { return IsBeingShown(); });
}

void ZarnStadiumProgression::HighlightNewStadiumIfValid() {
  // Asked afresh at the end of each opening; without an upgrade this also lets the road be closed.
  m_isAnimatingStadiumProgress = ItHasBeenAnStadiumUpgradeAfterLastMatch();
  if (!m_isAnimatingStadiumProgress) return;
  FocusStadium(GetStadiumItem(PlayersStadium()), m_focusTimeOnHiglight, m_stadiumPreviewTime);
  // With the defaults the scroll waits 1 second and ends at 1.5, while the unlocking starts at
  // 1.25, during its last part.
  After(*this, m_showVfxTime + m_stadiumPreviewTime, [this] {
    m_isAnimatingStadiumProgress = false;
    HighlightCurrentStadiumAndUpdateStadium();
  }).RealTime();
}

void ZarnStadiumProgression::HighlightCurrentStadiumAndUpdateStadium() {
  // Stored first, because GetCurrentStadiumItem would otherwise still give the stadium below and
  // the highlight would play there.
  ZarnInfoHolder::Instance()->LastStadiumIndex = PlayersStadium();
  if (ZarnMatchUI* home = ZarnMatchUI::Instance()) home->UpdateStadiumPreview(false);
  GetCurrentStadiumItem().ShowHighlight();
}

}  // namespace Kalvon::ZarnVorda
