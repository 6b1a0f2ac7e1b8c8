#pragma once
// The plain profile: a player's numbers as they are stored, custom data that he edits on his own, and a button that
// blocks a clan mate in the chat.

#include "client/screens/cards/card_list_item.h"
#include "client/screens/social/profile_base.h"
#include "client/screens/social/profile_rows.h"
#include "client/ui/controls/buttons.h"

namespace Kalvon::ZarnVorda {

class ProfileInspectUI : public ProfileInspectBaseUI {
  DECLARE_FIELDS();

 public:
  void ShowAvatarPopup() override;

 private:
  void OnInitialize() override;
  void FillView(const SDK::BasicUserProfile& profile) override;
  void FillLoadingView() override;

  void SetCustomDataTags(const SDK::BasicUserProfile& profile);
  Task<> SetCustomDataAsync();
  void SetStatisticsTags(const SDK::BasicUserProfile& profile);
  void SetDeck(const SDK::BasicUserProfile& profile);
  Task<> SetAvatarAsync(std::string id, engine::Asset<Sprite> sprite);

  void FillClan() override;
  void CleanClan(std::shared_ptr<SDK::Clan> clan) override;
  void OnClickKick();

  bool CanBlockProfile() const;
  void SetBlockButton(const std::string& playerId);
  Task<> OnTappedBlock(Ref<ButtonBlock> button, std::string playerId);

  Ref<Text> m_profileAliasTxt, m_profileSkillRatingTxt, m_profileMaxSkillRatingTxt, m_profileExperienceTxt, m_userIdTxt;
  Ref<Text> m_profileStadiumTxt, m_profileStadiumMaxTxt, m_profileClanNameTxt, m_profileClanRoleTxt;
  Ref<Image> m_clanAvatar, m_profileAvatar;
  Ref<CardBaseUIItem> m_cardPrefab;
  Ref<Button> m_avatarProfileBtn, m_clanKickBtn;
  std::vector<std::string> m_customDataTags, m_statisticsTags;
  std::vector<Ref<ProfileItemBaseUI>> m_customDataPrefabs, m_statisticsPrefabs;  // one for each tag
  Ref<ButtonSave> m_buttonSave;
  Ref<ButtonBlock> m_buttonBlock;
  Ref<Object> m_customDataContainer, m_statisticsContainer, m_collectionContainer, m_profileInfoUIContainer;

  Ref<ButtonBlock> m_blockButton;
};

}  // namespace Kalvon::ZarnVorda
