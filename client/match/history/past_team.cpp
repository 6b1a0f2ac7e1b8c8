/*
 * Fills the view of one team and, below it, a view for each of its members. A team's Setup clears
 * its old members and calls the virtual FillData, which copies a member view per player and hands
 * it the match as well. The member view writes name, id and cards at once, while the picture of
 * another person is fetched in a task of its own. The derived classes carry the deck action down
 * to each member's button and add banner, league and the full deck.
 */
#include "client/match/history/past_team.h"

#include "client/app/core/app_core.h"
#include "client/ui/common/views.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/user/public_user.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// A match type that the loaded game data does not know counts as not played against a bot.
bool WasPlayedAgainstABot(const std::string& matchType) {
  const SDK::MatchSetup* setup = SDK::LoadedGameData().matches.GetAllTypes().Find(matchType);
  return setup && setup->mode == SDK::MatchMode::Offline;
}

}  // namespace

// ---- A player

DEFINE_FIELDS(MemberTeamMatch, Component, m_memberIcon, m_memberAliasText, m_memberIdText, m_itemPrefab,
              m_collectionContainer);

void MemberTeamMatch::Setup(const SDK::MatchStatUser& user, const SDK::MatchStats& match) {
  // A record without cards is treated like an empty deck.
  const std::vector<SDK::MatchStatCard> cards = user.cards.value_or(std::vector<SDK::MatchStatCard>());
  m_memberAliasText->text = user.alias;
  SetText(m_memberIdText, user.id);
  Logger::Log("Alias: {} Cards: {}", user.alias, cards.size());
  for (const SDK::MatchStatCard& card : cards) {
    // Cards are only added here, never cleared; that works because the teams set up each player in
    // a fresh copy of the prefab.
    engine::Copy(*m_itemPrefab, m_collectionContainer).Setup(card.id, card.level);
  }
  // Detached, so the row is complete without waiting for the picture.
  base::Detach(ShowAvatar(user.id, match.matchType));
}

// Both strings are taken by value because the coroutine goes on after its caller has returned,
// when references into the match record might no longer hold.
Task<> MemberTeamMatch::ShowAvatar(std::string userId, std::string matchType) {
  SDK::Core& core = *SDK::Core::Instance();
  const UnityCore& app = *UnityCore::Instance();
  const bool isUser = userId == core.User()->UserID();
  // The default picture is set before the request, so the icon has something to show while it runs
  // and also if it fails.
  m_memberIcon->sprite = isUser ? app.GetProfileIcon(core.User()) : app.DefaultProfileAvatar();
  // The player's own picture is set already, and in a match against a bot nobody is looked up.
  if (isUser || WasPlayedAgainstABot(matchType)) co_return;

  SDK::PublicUser other(core, userId);
  const bool isLoaded = co_await other.TryGetUserDataFromPlayFab(false);
  if (isLoaded) {
    m_memberIcon->sprite = app.GetProfileIcon(&other);
  } else {
    Logger::Log("publicUser returns null {}", userId);
  }
}

DEFINE_FIELDS(ZarnMemberTeamMatch, MemberTeamMatch, m_memberLeague, m_memberBanner, m_zarnCollectionContainer,
              m_showDeckButton, m_opponentBanner, m_userBanner, m_userSkills, m_opponentSkills,
              m_numberOfSDKCardsDisplayed);

void ZarnMemberTeamMatch::OnInit(const SDK::MatchStatUser& user, const SDK::MatchStats& match, DeckAction action) {
  // The handler keeps its own copy of the action, which must hold something callable by the time
  // the button is tapped.
  OnTap(m_showDeckButton, *this, [this, action] { action(*this); });
  Setup(user, match);
}

// Keeps the full deck for Cards() and gives the base a copy cut to m_numberOfSDKCardsDisplayed.
// With 8 cards and a limit of 3 the base lists 3, while Cards() still returns 8.
void ZarnMemberTeamMatch::Setup(const SDK::MatchStatUser& user, const SDK::MatchStats& match) {
  m_zarnMatchStatCards = user.cards.value_or(std::vector<SDK::MatchStatCard>());
  SDK::MatchStatUser shortened = user;
  if (std::ssize(m_zarnMatchStatCards) > m_numberOfSDKCardsDisplayed) {
    // More cards than a limit of zero or above means that the optional list is present, so it can
    // be used directly.
    shortened.cards->resize(m_numberOfSDKCardsDisplayed);
  }
  MemberTeamMatch::Setup(shortened, match);

  // Has to be set before LeagueOf below, which reads it, as SetupSkills does later on.
  m_isUser = user.id == SDK::SignedInUser().UserID();
  m_memberBanner->sprite = m_isUser ? m_userBanner : m_opponentBanner;
  SetShown(m_userSkills, m_isUser);
  SetShown(m_opponentSkills, !m_isUser);
  SetShown(m_showDeckButton, !m_zarnMatchStatCards.empty());
  for (int i = 0; i < m_zarnCollectionContainer->ChildCount(); ++i) {
    Object& face = *m_zarnCollectionContainer->Child(i);
    // The faces already exist, so they are switched on or off to match: with 5 faces and 3 cards
    // the last two go dark, and with 7 cards the last two cards have no face.
    face.SetActive(i < std::ssize(m_zarnMatchStatCards));
    if (face.ActiveSelf()) face.Get<CardBaseUIItem>()->Setup(m_zarnMatchStatCards[i].id, m_zarnMatchStatCards[i].level);
  }
  SetupLeague(LeagueOf(user, match));
}

// The record knows no clans, so that of another person stays open.
std::string ZarnMemberTeamMatch::LeagueOf(const SDK::MatchStatUser& user, const SDK::MatchStats& match) const {
  const SDK::User& own = *SDK::Core::Instance()->User();
  if (m_isUser && own.HasClan()) return own.Clan()->Name();
  // The search is case-sensitive and finds the word anywhere in the id; the match type serves as a
  // second sign.
  const bool isBot = user.id.find("Bot") != std::string::npos || WasPlayedAgainstABot(match.matchType);
  return m_isUser || isBot ? UnityCore::GetTranslationOrDefault("Common/noLeague") : "";
}

// ---- A team

DEFINE_FIELDS(TeamMatchUI, Component, m_teamTitleText, m_content, m_itemPrefabs);

void TeamMatchUI::Setup(const SDK::MatchStatTeam& team, const SDK::MatchStats& match, std::string_view title) {
  SetText(m_teamTitleText, title);
  // Clears the members of an earlier team before FillData adds the new ones.
  engine::DestroyChildren(*m_content);
  FillData(team, match);
}

void TeamMatchUI::FillData(const SDK::MatchStatTeam& team, const SDK::MatchStats& match) {
  Logger::Log("m_matchStatTeam?.members : {}", team.members.size());
  for (int number = 1; const SDK::MatchStatUser& member : team.members) {
    Logger::Log("index  team {}", number++);
    InstantiateItem().Setup(member, match);
  }
}

DEFINE_FIELDS(ZarnTeamMatchUI, TeamMatchUI);

void ZarnTeamMatchUI::OnInit(const SDK::MatchStatTeam& team, const SDK::MatchStats& match,
                             ZarnMemberTeamMatch::DeckAction action) {
  // Must come before Setup, which calls FillData, where the action is read.
  m_actionOnTapped = std::move(action);
  Setup(team, match, "");
}

void ZarnTeamMatchUI::FillData(const SDK::MatchStatTeam& team, const SDK::MatchStats& match) {
  for (const SDK::MatchStatUser& member : team.members) {
    // Throws std::bad_cast unless the member prefab is a ZarnMemberTeamMatch.
    dynamic_cast<ZarnMemberTeamMatch&>(InstantiateItem()).OnInit(member, match, m_actionOnTapped);
  }
}

DEFINE_FIELDS(ZarnPlayerSkill, Component, m_memberSkills);

}  // namespace Kalvon::ZarnVorda
