/*
 * Builds a grid of teams under category headings from rows of game data. UpdateContent() opens the
 * popup unless it is up already; Initialize() groups the rows, makes one block per category and
 * fills it with avatar items that report the tapped team's id. Hide() takes the popup away and
 * runs the completed action. GetAssetId() works without the popup and finds a team's picture id in
 * the sheet.
 */
#include "client/screens/account/favorite_team_picker.h"

#include "client/app/content/id_collections.h"
#include "client/tutorial/tutorial_utils.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr char kFavteamCategory[] = "category", kFavteamAssetID[] = "asset_id", kFavteamID[] = "id_team";
constexpr char kFavteamLocPrefix[] = "FavTeams/";

std::string TeamColumn(const base::Value& row, std::string_view key) {
  return SDK::ReadText(row, key, base::EOnNotFound::LogError);
}

struct TeamCategory {
  std::string name;
  std::vector<ZarnFavoriteTeamContentUI::Team> teams = {};
};

// In the order in which they first occur.
std::vector<TeamCategory> SetupTeamsCategories(const SpriteAddressableCollection* sprites, const base::Value& data) {
  std::vector<TeamCategory> categories;
  for (const base::Value& row : data.Items()) {
    const std::string name = TeamColumn(row, kFavteamCategory), assetId = TeamColumn(row, kFavteamAssetID);
    // A linear search keeps the order of the rows: categories A, B, A give A with two teams, then
    // B with one.
    auto found = std::ranges::find(categories, name, &TeamCategory::name);
    // The reference holds only until the next emplace_back(), which may move the elements, so it
    // is not kept beyond this row.
    TeamCategory& category = found == categories.end() ? categories.emplace_back(name) : *found;
    // Without a collection the teams are still listed, with null sprites.
    category.teams.push_back({TeamColumn(row, kFavteamID), sprites ? sprites->GetAsset(assetId) : nullptr});
  }
  return categories;
}

}  // namespace

std::optional<std::string> ZarnFavoriteTeamUtils::GetAssetId(std::string_view selectedTeam) {
  const SDK::Core* core = SDK::Core::Instance();
  // No core, no game data and no matching row all give nullopt.
  if (!core || !core->GameData()) return std::nullopt;
  const base::Value rows = SDK::ReadList(core->GameData()->sourceData, kFavteamSheetName, base::EOnNotFound::LogError);
  for (const base::Value& row : rows.Items()) {
    if (TeamColumn(row, kFavteamID) == selectedTeam) return TeamColumn(row, kFavteamAssetID);
  }
  return std::nullopt;
}

DEFINE_FIELDS(ZarnFavoriteTeamContentUI, Component, m_content, m_title, m_prefabs);

void ZarnFavoriteTeamContentUI::Initialize(const std::vector<Team>& teams, const OnPictureTapped& actionOnTapped,
                                           std::string_view category) {
  m_title->text = category;
  engine::FillList(*m_content, *m_prefabs, teams, [&](AvatarUIItem& item, const Team& team) {
    item.Initialize(team.id, team.sprite, actionOnTapped);
    // Team ids and category names share one prefix, so an id equal to a category's name would get
    // the same translation.
    if (Text* name = item.GetObject().GetBelow<Text>()) name->SetTerm(kFavteamLocPrefix + team.id);
  });
}

DEFINE_FIELDS(ZarnFavoriteTeamPopupUI, MonoSingleton, m_visualRoot, m_prefabs, m_content, m_title, m_topMessage,
              m_topMessageBig, &ZarnFavoriteTeamPopupUI::Hide);

void ZarnFavoriteTeamPopupUI::UpdateContent(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped,
                                            const base::Value& data) {
  // A call while the popup is shown is dropped together with its arguments, so the grid is not
  // rebuilt under the player's finger.
  if (!IsBeingShown()) Initialize(sprites, std::move(actionOnTapped), data);
}

void ZarnFavoriteTeamPopupUI::Initialize(const SpriteAddressableCollection* sprites, OnPictureTapped actionOnTapped,
                                         const base::Value& data) {
  DestroyChildren(*m_content);
  if (TutorialUtils::OnFtue()) {
    // The lines are copied in after the content was emptied and before the categories, which puts
    // them first; the next opening clears them with the rest.
    AddInstruction(*m_topMessageBig, "ftue/favTeamTopMessage2");
    AddInstruction(*m_topMessage, "ftue/favTeamTopMessage");
  }
  for (const TeamCategory& category : SetupTeamsCategories(sprites, data)) {
    Copy(*m_prefabs, m_content)
        .Initialize(category.teams, actionOnTapped,
                    ZarnLoc::GetTranslationOrDefault(kFavteamLocPrefix + category.name));
  }
  m_visualRoot->SetActive(true);
}

void ZarnFavoriteTeamPopupUI::AddInstruction(const Object& line, std::string_view term) {
  Object& copy = Copy(line, m_content);
  copy.SetActive(true);
  SetText(copy.GetBelow<Text>(), ZarnLoc::GetTranslationOrDefault(term));
}

void ZarnFavoriteTeamPopupUI::Hide() {
  m_visualRoot->SetActive(false);
  // Runs after the root is hidden, so an action that closes the container reaches OnHideContent()
  // with nothing left to hide.
  RunIfSet(m_CompletedAction);
}

void ZarnFavoriteTeamPopupUI::OnHideContent() {
  // Keeps the completed action from running a second time for a popup that is already hidden.
  if (IsBeingShown()) Hide();
}

std::string ZarnFavoriteTeamPopupUI::GetTitle() { return ZarnLoc::GetTranslationOrDefault(m_title); }

}  // namespace Kalvon::ZarnVorda
