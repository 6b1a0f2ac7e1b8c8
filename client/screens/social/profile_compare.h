#pragma once
// The player on the left, a friend on the right, and their statistics between them.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
class PublicUser;
}

namespace Kalvon::ZarnVorda {

class ProfileCompareItemBaseUI : public Component {
  DECLARE_FIELDS();

 public:
  virtual void Initialized(const std::string& nameItem, const std::vector<std::string>& values,
                           const std::string& valueDefault) = 0;

 protected:
  Ref<Text> m_text, m_valueLeft, m_valueRight;
};

class ProfileCompareItemUI : public ProfileCompareItemBaseUI {
  DECLARE_FIELDS();

 public:
  void Initialized(const std::string& nameItem, const std::vector<std::string>& values,
                   const std::string& valueDefault) override;

 private:
  std::string m_termPrefix;  // makes a term of the name; without one the name is shown as it is
};

class ProfileCompareStatsUI : public MonoSingleton<ProfileCompareStatsUI> {
  DECLARE_FIELDS();

 public:
  void Show(std::shared_ptr<SDK::PublicUser> friendInfo);  // once his clan is known
  void Hide() { m_visualRoot->SetActive(false); }

 private:
  void OnSingletonAwake() override;
  Task<> ShowAsync(std::shared_ptr<SDK::PublicUser> friendInfo);

  Ref<Object> m_visualRoot, m_statisticsContainer;
  Ref<Button> m_closeBtn;
  Ref<ProfileCompareItemBaseUI> m_statisticsPrefabs;
  Ref<Image> m_profileAvatarLeft, m_profileAvatarRight;
  Ref<Text> m_profileAliasLeft, m_profileClanLeft, m_profileAliasRight, m_profileClanRight;
  std::shared_ptr<SDK::PublicUser> m_friendInfo;  // who was asked for last
};

}  // namespace Kalvon::ZarnVorda
