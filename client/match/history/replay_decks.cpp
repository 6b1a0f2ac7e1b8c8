/*
 * Sorts the cards of one deck by category and shows offense and defense in separate lists.
 * SetupDecks looks up each card's template to find its category and then fills both lists; showing
 * the panel is a separate call.
 */
#include "client/match/history/replay_decks.h"

#include "client/ui/common/views.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/card_definitions.h"
#include "sim/host/card_template.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnReplayDeckItem, Component, m_cardContent, m_itemPrefab);

void ZarnReplayDeckItem::Setup(const std::vector<SDK::MatchStatCard>& cards) {
  engine::FillList(*m_cardContent, *m_itemPrefab, cards,
                   [](CardBaseUIItem& cell, const SDK::MatchStatCard& card) { cell.Setup(card.id, card.level); });
}

DEFINE_FIELDS(ZarnReplayDeckUI, Component, m_visualRoot, m_closeBtn, m_offenseDeckItem, m_defenseDeckItem);

void ZarnReplayDeckUI::OnStart() {
  OnTap(m_closeBtn, *this, [this] { Hide(); });
}

void ZarnReplayDeckUI::SetupDecks(const std::vector<SDK::MatchStatCard>& cards) {
  if (cards.empty()) return;
  const SDK::CardDefinitions& definitions = *SDK::Core::Instance()->CardDef();
  std::map<ZarnCardCategory, std::vector<SDK::MatchStatCard>> decks;
  for (const SDK::MatchStatCard& card : cards) {
    // Looked up by id and level; a card without a Zarn template is left out of both lists.
    const ZarnCardTemplate* known = ZarnCardTemplate::Of(definitions.GetCardTemplate(card.id, card.level));
    if (known) decks[known->Category()].push_back(card);
  }
  // Indexing the map creates an empty deck for a missing category, so both lists are set each time
  // and neither keeps cards from the deck before.
  m_offenseDeckItem->Setup(decks[ZarnCardCategory::Offense]);
  m_defenseDeckItem->Setup(decks[ZarnCardCategory::Defense]);
}

}  // namespace Kalvon::ZarnVorda
