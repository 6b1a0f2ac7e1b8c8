/*
 * Makes a row for each attribute that the card's position shows, fills the rows after staggered
 * delays and brings them in with sound. Build must come first, since SetStats and FadeIn work on
 * the rows it leaves in m_stats. Rows and values are matched by index alone, so the definitions
 * behind Build and the stats behind SetStats must run in the same order.
 */
#include "client/screens/cards/card_stat_list.h"

#include "client/screens/cards/card_info_popup_base.h"
#include "client/screens/cards/card_utils.h"
#include "client/ui/sound/sound_manager.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(CardStatList, Component, m_statPrefab, m_tooltipToggle, m_statEnterFadeTime, m_hideStatWithValueZero,
              m_statsAdditionAnimTime, m_statsAnimTime, m_showStatUpgradeAddition, m_activateVFXTransition);

// What is pending for a row ends with it.
void CardStatList::Clear() {
  engine::DestroyChildren(GetObject());
  m_stats.clear();
}

void CardStatList::Build(const SDK::CardTemplate& card) {
  Clear();
  for (const CardStatInfoDefinition& stat : CardStatInfoUtil::OfCard(&card, "ZarnCardInfoPopUp.CreateStats")) {
    ZarnCardStatUIItem& row = engine::Copy(*m_statPrefab, GetObject());
    row.SetUnitAttribute(stat.skill);
    m_tooltipToggle->AddTooltip(row.Tooltip());
    m_stats.push_back(row);
  }
}

void CardStatList::SetStats(const SDK::CardTemplate& card, bool showGains) {
  const std::optional<CardStats> now = CardInfoPopUp::StatsOf(&card);
  if (!now) return Logger::LogWarning("[ZarnCardInfoPopUp.SetStats] levelStats is null...");
  const CardStats next = *CardInfoPopUp::StatsOf(&CardsUtils::GetNextLevel(card));
  // The shortest of the three lists sets the limit; a surplus row stays unfilled.
  for (std::size_t i = 0; i < std::min({m_stats.size(), now->size(), next.size()}); ++i) {
    ZarnCardStatUIItem& row = *m_stats[i];
    // With m_statsAnimTime at 0.2 the first row is filled after 0.1 s and the second after 0.2 s.
    // The two stats are copied because the lists are gone by then.
    engine::After(row, m_statsAnimTime * 0.5f * (i + 1),
                  [this, &row, from = (*now)[i], to = next[i], showGains] { UpdateRow(row, from, to, showGains); });
  }
}

void CardStatList::UpdateRow(ZarnCardStatUIItem& row, const CardStat& now, const CardStat& next, bool showGain) const {
  // Taken from the raw values, not the standardized ones on display: "57" and "60" give 3.
  const int gain = std::atoi(next.value.c_str()) - std::atoi(now.value.c_str());
  row.SetActive(gain != 0 || !m_hideStatWithValueZero || row.GetUnitAttribute() != UnitAttributeEnum::Speed);
  // ResetValues empties the value's text, so it has to run before UpdateValue writes it.
  row.ResetValues();
  row.ResetPositions();
  row.SetEnableVFXTransitionUpgrade(m_activateVFXTransition);
  row.SetEnableSoundVFXTransitionUpgrade(m_activateVFXTransition);
  row.UpdateValue({now.key, now.value}, true);
  const StandardizedAttribute shown = row.GetStandardizedAttribute(next.value);
  // In this mode the next value is shown whatever the gain and showGain are.
  if (!m_showStatUpgradeAddition) {
    row.SetStatAdditionUpgrade(shown.text);
  } else if (showGain && gain > 0) {
    row.SetStatAddition(shown.number, m_statsAdditionAnimTime, m_statsAdditionAnimTime / 2);
  }
}

float CardStatList::FadeIn(bool atOnce) {
  using enum WWiseManager::SoundsPlayerLevelUp;
  constexpr float kStartScale = 1.5f;
  const float step = atOnce ? 0 : m_statEnterFadeTime / 1.5f;
  const int count = std::ssize(m_stats);
  for (int n = 1; n <= count; ++n) {
    Object& row = m_stats[n - 1]->GetObject();
    if (auto* group = row.Get<CanvasGroup>()) {
      group->alpha = 0;
      engine::FadeTo(*group, 1, 2 * step * n);
    }
    row.SetLocalScale(Vec3(kStartScale));
    // All rows start together and differ in duration. With m_statEnterFadeTime at 0.25 a step is
    // 0.17 s, so they reach full size after 0.17, 0.33 and 0.5 s, and full opacity after twice
    // that. A single row plays both chords.
    engine::ScaleTo(row, Vec3(1), step * n).OnEnd([n, count] {
      if (n == 1) WWiseManager::Play(PlayPlayerLevelUpFirstChord);
      if (n == count) WWiseManager::Play(PlayPlayerLevelUpLastChord);
      WWiseManager::Play(PlayPlayerLevelUpGreenCardAppear);
    });
  }
  // Four rows at 0.17 s a step answer 0.17 * 3 / 2 = 0.25 s, while the last still grows until 0.67
  // s. No row or one row answers 0.
  return step * std::max(count - 1, 0) / 2;
}

}  // namespace Kalvon::ZarnVorda
