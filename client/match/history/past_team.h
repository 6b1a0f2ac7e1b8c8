/*
 * Declares the views for a team and its players, each in a plain form and in one that adds the
 * deck button. A team copies its member prefab once per player and sets up the copy; the derived
 * team also passes on the action that the button runs. That action receives the member view itself
 * and can read the whole deck from it through Cards().
 */
#pragma once
// One team of a past match, and its players.

#include "client/screens/cards/card_list_item.h"
#include "sdk/match/match_stats.h"

namespace Kalvon::ZarnVorda {

class ZarnPlayerSkill : public Component {
  DECLARE_FIELDS();

 public:
  // Writes the bare number; the member view chooses which of its two skill fields gets it.
  void SetupSkill(int skill) { m_memberSkills->text = std::to_string(skill); }

 private:
  Ref<Text> m_memberSkills;
};

class MemberTeamMatch : public Component {
  DECLARE_FIELDS();

 public:
  // Fills a fresh copy. The cards are added to whatever the container holds, so a second call
  // would list them twice.
  virtual void Setup(const SDK::MatchStatUser& user, const SDK::MatchStats& match);

 protected:
  // Open to the derived class, whose SetupAvatar replaces the picture.
  Ref<Image> m_memberIcon;

 private:
  Task<> ShowAvatar(std::string userId, std::string matchType);

  Ref<Text> m_memberAliasText, m_memberIdText;
  Ref<CardBaseUIItem> m_itemPrefab;
  Ref<Object> m_collectionContainer;
};

// With his clan, the first cards of his deck, and a button for all of it.
class ZarnMemberTeamMatch : public MemberTeamMatch {
  DECLARE_FIELDS();

 public:
  using DeckAction = std::function<void(ZarnMemberTeamMatch&)>;

  // Connects the button and then runs Setup, so one call is enough for a new copy.
  void OnInit(const SDK::MatchStatUser& user, const SDK::MatchStats& match, DeckAction action);
  void Setup(const SDK::MatchStatUser& user, const SDK::MatchStats& match) override;
  // The whole deck, even where the base shows fewer cards; the reference follows the next Setup.
  const std::vector<SDK::MatchStatCard>& Cards() const { return m_zarnMatchStatCards; }

  void SetupLeague(std::string_view name) { m_memberLeague->text = name; }
  // Valid after Setup, since that decides whether the view is the player's own or an opponent's.
  void SetupSkills(int skill) { (m_isUser ? m_userSkills : m_opponentSkills)->SetupSkill(skill); }
  void SetupAvatar(engine::Asset<Sprite> avatar) { m_memberIcon->sprite = std::move(avatar); }

 private:
  std::string LeagueOf(const SDK::MatchStatUser& user, const SDK::MatchStats& match) const;

  Ref<Text> m_memberLeague;
  Ref<Image> m_memberBanner;
  Ref<Object> m_zarnCollectionContainer;  // its faces stand in the layout
  Ref<Button> m_showDeckButton;
  engine::Asset<Sprite> m_opponentBanner, m_userBanner;
  Ref<ZarnPlayerSkill> m_userSkills, m_opponentSkills;
  // At 0 the base's list stays empty and the cards appear only on the fixed faces.
  int m_numberOfSDKCardsDisplayed = 0;  // of the base's list

  std::vector<SDK::MatchStatCard> m_zarnMatchStatCards;
  bool m_isUser = false;
};

class TeamMatchUI : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(const SDK::MatchStatTeam& team, const SDK::MatchStats& match, std::string_view title);

 protected:
  // Called by Setup after the old members are gone; the derived team replaces it to pass its
  // action along.
  virtual void FillData(const SDK::MatchStatTeam& team, const SDK::MatchStats& match);
  MemberTeamMatch& InstantiateItem() const { return engine::Copy(*m_itemPrefabs, m_content); }

 private:
  Ref<Text> m_teamTitleText;
  Ref<Object> m_content;
  Ref<MemberTeamMatch> m_itemPrefabs;
};

class ZarnTeamMatchUI : public TeamMatchUI {
  DECLARE_FIELDS();

 public:
  void OnInit(const SDK::MatchStatTeam& team, const SDK::MatchStats& match, ZarnMemberTeamMatch::DeckAction action);

 private:
  void FillData(const SDK::MatchStatTeam& team, const SDK::MatchStats& match) override;

  // Stored by OnInit, because FillData's parameters have no room for it.
  ZarnMemberTeamMatch::DeckAction m_actionOnTapped;
};

}  // namespace Kalvon::ZarnVorda
