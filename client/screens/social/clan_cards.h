#pragma once
// A clan at a glance: as a row of the finder's list, and as the card at the head of a screen. A tap opens it.

#include "client/engine.h"

namespace Kalvon::SDK {
class Clan;
}

namespace Kalvon::ZarnVorda {

class ClanItemBase : public Component {
  DECLARE_FIELDS();

 public:
  void Initialize(std::shared_ptr<SDK::Clan> clan);
  void ShowClan();

 protected:
  virtual void FillData(const SDK::Clan& clan) = 0;

  std::shared_ptr<SDK::Clan> m_clan;
};

class ClanItem : public ClanItemBase {
  DECLARE_FIELDS();

  void OnStart() override;
  void FillData(const SDK::Clan& clan) override;

  Ref<Text> m_nameItemTxt, m_clanItemTxt;
  Ref<Button> m_itemBtn;
  Ref<Image> m_clanIcon;
};

class ZarnClanItem : public ClanItemBase {
  DECLARE_FIELDS();

  void OnStart() override;
  void FillData(const SDK::Clan& clan) override;
  void ShowClanOnPopup();

  Ref<Text> m_nameText, m_countryText, m_trophyReq;
  Ref<Button> m_showClanButton;
  Ref<Image> m_clanImage;
};

class ClanInfoUI : public Component {
  DECLARE_FIELDS();

 public:
  void Setup(std::shared_ptr<SDK::Clan> clan);
  void OnClanClicked();

 protected:
  virtual void ShowNumbers(const SDK::Clan& clan, int memberCap);

  Ref<Text> m_leaguesMemberCount;

 private:
  Ref<Image> m_clanIcon;
  Ref<Text> m_clanNameText, m_trophyJoinRequirement, m_clanCountryText, m_clanDescriptionText;
  std::shared_ptr<SDK::Clan> m_clan;
};

// Without country and trophies, which the clan's own screen shows.
class ZarnClanInfoUI : public ClanInfoUI {
  DECLARE_FIELDS();

  void ShowNumbers(const SDK::Clan& clan, int memberCap) override;
};

}  // namespace Kalvon::ZarnVorda
