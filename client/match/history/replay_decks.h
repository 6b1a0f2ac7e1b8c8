/*
 * Declares a panel with two card lists, one for offense and one for defense. SetupDecks fills it
 * and Show opens it, so the caller fills it first to avoid showing the former deck.
 */
#pragma once
// The deck with which somebody has played a past match.

#include "client/screens/cards/card_list_item.h"
#include "sdk/match/match_stats.h"

namespace Kalvon::ZarnVorda {

class ZarnReplayDeckItem : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(const std::vector<SDK::MatchStatCard>& cards);

 private:
  Ref<Object> m_cardContent;
  Ref<CardBaseUIItem> m_itemPrefab;
};

class ZarnReplayDeckUI : public Component {
  DECLARE_FIELDS();

 public:
  void SetupDecks(const std::vector<SDK::MatchStatCard>& cards);  // none change nothing
  void Show() { m_visualRoot->SetActive(true); }
  void Hide() { m_visualRoot->SetActive(false); }

 private:
  void OnStart() override;

  Ref<Object> m_visualRoot;
  Ref<Button> m_closeBtn;
  Ref<ZarnReplayDeckItem> m_offenseDeckItem, m_defenseDeckItem;
};

}  // namespace Kalvon::ZarnVorda
