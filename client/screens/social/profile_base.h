#pragma once
// How a player's profile is opened and kept fresh. What it shows is the business of the derived screen.
//
//   ProfileInspectBaseUI::Instance()->Show(user);       the own one, or one that is known already
//   ProfileInspectBaseUI::Instance()->Show(playerId);   anybody's

#include "client/app/core/singleton.h"
#include "client/ui/popups/popup_container.h"

namespace Kalvon::SDK {
class BasicUserProfile;
class CardTemplate;
class Clan;
struct ClanNotification;
class PublicUser;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ProfileInspectBaseUI : public MonoSingleton<ProfileInspectBaseUI>, public IPopupContent {
  DECLARE_FIELDS();

 public:
  // The first shows what it is given and fetches it anew, the second fetches nothing, the third waits for the answer.
  // None of them keeps the reference.
  void Show(const SDK::BasicUserProfile& userProfile, std::shared_ptr<SDK::Clan> clan = nullptr);
  void Show(std::shared_ptr<SDK::Clan> clan, const SDK::BasicUserProfile& userProfile);
  void Show(const std::string& playfabId, std::shared_ptr<SDK::Clan> clan = nullptr);
  void Hide();

  void UpdateData(const SDK::BasicUserProfile& userProfile);  // when that player is the one shown
  virtual void UpdatedView(const SDK::ClanNotification& notification);
  virtual void ShowAvatarPopup() = 0;

  bool IsBeingShown() const { return m_visualRoot->ActiveSelf(); }
  Object* Content() const { return m_content.Get(); }

  Rect* GetRectTransform() override { return GetRect(); }
  void OnShowContent() override;
  void OnHideContent() override { m_visualRoot->SetActive(false); }
  std::string GetTitle() override { return "Player Profile"; }
  bool IsPopupContent() override { return m_isPopup; }

 protected:
  virtual void OnInitialize() = 0;
  virtual void FillView(const SDK::BasicUserProfile& profile) = 0;
  virtual void FillLoadingView() = 0;
  virtual void FillClan() = 0;
  virtual void CleanClan(std::shared_ptr<SDK::Clan> clan) = 0;

  SDK::BasicUserProfile* UserProfile() const;  // the one shown; null while it is on its way
  bool IsSelfProfile() const;
  static std::vector<const SDK::CardTemplate*> CurrentDeckOf(const SDK::BasicUserProfile& profile);  // at his levels
  bool CanKickShownPlayer() const;
  Task<bool> LoadClan();                 // of the shown player, into m_clan; false without one, or when he has gone
  Task<> ClanKick(std::string message);  // which is shown when he is out

  Ref<Object> m_visualRoot, m_content;
  bool m_isPopup = true;
  std::shared_ptr<SDK::Clan> m_clan;

 private:
  void Open(const std::string& playerId, std::shared_ptr<SDK::Clan> clan, const SDK::BasicUserProfile* known);
  void Take(const SDK::BasicUserProfile* profile);
  void Refill();
  void ForgetClan();
  Task<> GetPublicUserData(std::string playfabId);

  std::string m_playerId;                          // who was asked for last
  std::shared_ptr<SDK::PublicUser> m_otherPlayer;  // unless that is the signed-in one
  base::Subscription m_ownData;
  bool m_init = false;
};

}  // namespace Kalvon::ZarnVorda
