/*
 * Fills the rows that the division screen copies from its templates: one for a player of the
 * group, and one for a division with a slot for each band of ranks. The screen hands values to
 * FillView, while the promotion zone that decides about a player's reward picture is looked up
 * here from the signed-in user's division. Filling the user's own row also stores his rank in his
 * custom data, so it does more than draw. The slots share one static event, through which a press
 * on one closes the popup of another.
 */
#include "client/screens/progress/division_rows.h"

#include "client/app/core/app_core.h"
#include "client/screens/cards/card_utils.h"
#include "client/screens/progress/division_screen.h"
#include "client/screens/store/division_chest_tooltip.h"
#include "client/ui/common/views.h"
#include "client/ui/text/ordinals.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/division.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

const SDK::DivisionDefinition& ZarnDivisionUtils::Definition(int divisionID) {
  return SDK::LoadedGameData().divisions.definitions.GetValue(divisionID);
}

// Both ends of a band count and the first match wins: with bands 1 to 1 and 2 to 5, rank 5 gets
// the second and rank 6 gets two empty strings. An unknown division gives the same empty result
// here, where Definition would throw.
ZarnDivisionUtils::Reward ZarnDivisionUtils::GetDivisionReward(int divisionID, int rank) {
  const SDK::DivisionDefinition* division = SDK::LoadedGameData().divisions.definitions.Find(divisionID);
  if (!division) return {};
  for (const SDK::DivisionReward& band : division->rewards) {
    if (band.fromRank <= rank && rank <= band.toRank) return {band.asset, band.reward};
  }
  return {};
}

// ---- A player

DEFINE_FIELDS(DivisionPlayerUIView, Component, m_rank, m_name, m_skillRating, m_avatar, m_reward);

void DivisionPlayerUIView::FillView(const std::string& id, int rank, const std::string& nameText, int skillRating,
                                    const std::string& rewardAssetName, std::function<void()> viewProfileAction) {
  m_id = id;
  m_rank->text = std::to_string(rank);
  UpdateAlias(nameText);
  m_skillRating->text = std::to_string(skillRating);
  m_avatar->sprite = UnityCore::Instance()->DefaultProfileAvatar();
  // The zone comes from the signed-in user's division, so these rows are meant for his own group.
  // With a zone of 3, rank 3 with a rating of 10 shows its reward; rank 4, or a rating of 0, does
  // not.
  const int promotionZone = ZarnDivisionUtils::Definition(SDK::SignedInUser().Division().DivisionId()).promotionZone;
  if (rank <= promotionZone && skillRating != 0) {
    SetupRewardAsset(rewardAssetName);
  } else {
    SetShown(m_reward, false);
  }
  OnTap(GetObject().Get<Button>(), *this, std::move(viewProfileAction));
}

void DivisionPlayerUIView::SetupRewardAsset(const std::string& rewardAssetName) {
  m_reward->sprite = CardsUtils::GetChestSprite(rewardAssetName);
  // A name without a picture hides the image rather than leaving an empty one.
  m_reward->SetActive(m_reward->sprite != nullptr);
}

void DivisionPlayerUIView::UpdateAlias(const std::string& newAlias) {
  m_name->text = newAlias.empty() ? GetDefaultUnknownPlayerName() : newAlias;
}

void DivisionPlayerUIView::UpdateAvatar(const SDK::BasicUserProfile& publicUser) {
  m_avatar->sprite = UnityCore::Instance()->GetProfileIcon(&publicUser);
}

DEFINE_FIELDS(ZarnDivisionPlayerUIView, DivisionPlayerUIView, m_rewardRoot, m_arrow, m_upArrow, m_downArrow);

void ZarnDivisionPlayerUIView::FillView(const std::string& id, int rank, const std::string& nameText, int skillRating,
                                        const std::string& rewardAssetName, std::function<void()> viewProfileAction) {
  DivisionPlayerUIView::FillView(id, rank, nameText, skillRating, rewardAssetName, std::move(viewProfileAction));
  m_arrow->SetActive(false);
  // The rows of other players end here with the arrow hidden. Going on would overwrite the user's
  // stored rank with theirs.
  if (id != SDK::SignedInUser().PlayFabId()) return;
  UpdateAvatar(SDK::SignedInUser());
  SetupPlayerMovementArrow(rank);
}

void ZarnDivisionPlayerUIView::SetupPlayerMovementArrow(int currentRank) {
  // A value that yields no number counts as 0, which means no earlier rank and so no arrow.
  const int lastSeen = base::IntOf(SDK::SignedInUser().GetCustomData(kDivisionLastSeenRank)).value_or(0);
  // A smaller rank is the better one: from 7 to 4 shows the up arrow, from 4 to 7 the down arrow.
  m_arrow->sprite = currentRank < lastSeen ? m_upArrow : m_downArrow;
  m_arrow->SetActive(lastSeen != 0 && lastSeen != currentRank);
  // Stored after the comparison, since the old value is needed for the arrow. The write is
  // detached and the row does not wait for it.
  SetLastSeenRank(currentRank);
}

void ZarnDivisionPlayerUIView::SetLastSeenRank(int currentRank) {
  base::Detach(SDK::SignedInUser().SetCustomDataByKey(kDivisionLastSeenRank, currentRank));
}

void ZarnDivisionPlayerUIView::SetupRewardAsset(const std::string& rewardAssetName) {
  if (!rewardAssetName.empty()) m_chest.Show(rewardAssetName, {m_rewardRoot});
}

// ---- A division

DEFINE_FIELDS(ZarnDivisionRewardSlot, Component, m_chestIconParent, m_rewardLabel, m_rankSeparator,
              m_rewardContentPrefab, m_rewardPopupParent);

void ZarnDivisionRewardSlot::OnWake() {
  // Every slot that wakes listens to the shared event. The pressed slot skips itself, so its own
  // popup stays open.
  OnShowRewardPopupEvent.Add(*this, [this](ZarnDivisionRewardSlot& pressed) {
    if (&pressed != this && m_currentRewardPopup) m_currentRewardPopup->Hide();
  });
}

void ZarnDivisionRewardSlot::FillView(const SDK::DivisionReward& band, bool isLastItem) {
  // Only the address is kept and a later press reads through it, so the band must outlive this
  // slot.
  m_divisionRewardDef = &band;
  m_centerLeft = isLastItem;
  m_chest.Show(band.asset, {m_chestIconParent});
  const std::string last = NumberUtils::NumberToOrdinalPosition(band.toRank);
  // A band of one rank shows just its ordinal. A band from 4 to 10 shows 4, the separator and the
  // ordinal of 10.
  m_rewardLabel->text =
      band.fromRank == band.toRank ? last : fmt::format("{}{}{}", band.fromRank, m_rankSeparator, last);
}

void ZarnDivisionRewardSlot::OnPointerDown(const engine::PointerEvent&) {
  if (!m_divisionRewardDef || !m_rewardContentPrefab) return;
  OnShowRewardPopupEvent.Raise(*this);
  // The popup is made and filled on the first press; later presses only show it again.
  if (!m_currentRewardPopup) {
    m_currentRewardPopup = engine::Copy(*m_rewardContentPrefab, m_rewardPopupParent);
    if (const auto* screen = GetObject().GetAbove<ZarnDivisionController>()) {
      m_currentRewardPopup->SetList(screen->ScrollRect(), screen->DivisionChestPopupParent());
    }
    m_currentRewardPopup->FillReward(*m_divisionRewardDef, *m_rewardPopupParent, m_centerLeft);
    m_currentRewardPopup->GetObject().SetLocalPosition(Vec3(0));
  }
  m_currentRewardPopup->Show();
}

DEFINE_FIELDS(DivisionUIView, Component, m_divisionName);

void DivisionUIView::FillView(const SDK::DivisionDefinition& definition) { m_divisionName->text = definition.name; }

DEFINE_FIELDS(ZarnDivisionUIView, DivisionUIView, m_divisionRewardSlotPrefab, m_divisionRewardParent);

void ZarnDivisionUIView::FillView(const SDK::DivisionDefinition& definition) {
  m_divisionName->text = ZarnLoc::GetDivisionName(definition.id);
  FillList(*m_divisionRewardParent, *m_divisionRewardSlotPrefab, definition.rewards,
           [&](ZarnDivisionRewardSlot& slot, const SDK::DivisionReward& band) {
             // Compares addresses, not contents, so a band that merely equals the last one is not
             // taken for it. An empty list never calls this, so back() has an element.
             slot.FillView(band, &band == &definition.rewards.back());
           });
}

}  // namespace Kalvon::ZarnVorda
