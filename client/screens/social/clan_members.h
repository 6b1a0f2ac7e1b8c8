#pragma once
// The members of one clan, with who of them is online. A tap on one opens his profile.

#include "client/screens/social/online_poll.h"
#include "client/screens/social/social_tools.h"
#include "sdk/social/clan_member.h"

namespace Kalvon::ZarnVorda {

class ClanMemberItemBase : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(const SDK::ClanMember& clanMember, std::shared_ptr<SDK::Clan> clan);
  std::string PlayerId() const { return m_clanMember ? m_clanMember->memberId : ""; }
  virtual void SetStatusOnline(const SDK::UserStatusOnline* status) = 0;

 protected:
  virtual void FillData(const SDK::ClanMember& clanMember) = 0;
  Task<> ShowProfileMember();

 private:
  std::optional<SDK::ClanMember> m_clanMember;
  std::shared_ptr<SDK::Clan> m_clan;
};

class ClanMemberItem : public ClanMemberItemBase {
  DECLARE_FIELDS();

 public:
  void SetStatusOnline(const SDK::UserStatusOnline* status) override;

 protected:
  void OnWake() override;
  void FillData(const SDK::ClanMember& clanMember) override;

  Ref<Text> m_roleItemTxt, m_ratingItemTxt, m_nameItemTxt;
  Ref<Image> m_statusOnline, m_avatar;
  Ref<Button> m_memberItemBtn;
};

class ZarnClanMemberItem : public ClanMemberItem {
  DECLARE_FIELDS();

  void FillData(const SDK::ClanMember& clanMember) override;

  Ref<Text> m_playerLvl;
  Ref<Image> m_playerAvatar;
};

class ClanMembersUIController : public Component {
  DECLARE_FIELDS();

 public:
  void Show();  // the player's own clan
  Task<> ShowMembersAsync(std::shared_ptr<SDK::Clan> clan);
  Task<> UpdatedView();  // only with ForceUpdateMembers
  void CleanClanMembers();
  bool IsUserMemberOfThisClan() const;

  bool ForceUpdateMembers = false;  // the next show fetches them again, however fresh they are

 protected:
  void OnWake() override { base::Detach(UpdatedView()); }
  void OnFrame() override;
  virtual void FillDataMembers();
  virtual bool FilterItem(const SDK::ClanMember&, int /*index*/) const { return true; }
  bool TakeMembers();  // false for a clan without any
  void UpdateItems();

  std::shared_ptr<SDK::Clan> m_clan;
  std::vector<SDK::ClanMember> m_membersList;
  Ref<Object> m_clanMemberContent;

 private:
  Task<> ShowOwnClan();
  bool IsClanAlreadyLoaded(const SDK::Clan& newClan) const;

  Ref<ClanMemberItemBase> m_itemTemplate;
  std::vector<Ref<ClanMemberItemBase>> m_clanMembers;
  OnlineStatusPoll m_onlineStatus;
};

// The highest rating first, in pages.
class ZarnClanMembersUIController : public ClanMembersUIController {
  DECLARE_FIELDS();

 public:
  void PageUpBtnListener() { TurnPage(1); }
  void PageDownBtnListener() { TurnPage(-1); }

 private:
  void OnWake() override { UpdatePagesComponents(); }
  void FillDataMembers() override;
  bool FilterItem(const SDK::ClanMember&, int index) const override { return m_pages.Shows(index); }
  void TurnPage(int by);
  void UpdatePagesComponents();

  Ref<Object> m_pager;  // hidden while there is one page
  Ref<Text> m_pagesLabel;
  Ref<Button> m_pageDownBtn, m_pageUpBtn;
  SocialTools::Pages m_pages{.itemsPerPage = 50};
  std::string m_pagedClanId;
};

}  // namespace Kalvon::ZarnVorda
