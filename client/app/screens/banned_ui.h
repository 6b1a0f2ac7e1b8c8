#pragma once
// Tells a banned player why, and until when.

#include "client/app/core/app_core.h"

namespace Kalvon::ZarnVorda {

class ZarnSupportMenuBtn;

class BannedBaseUI : public Component {
  DECLARE_FIELDS();

 public:
  void Initialized(const UnityCore::BanDetails& details);
  void Ok();  // ends the app
  void Support();

  std::function<void()> supportAction;

 protected:
  virtual void SupportInitialized();

  std::string m_supportUrl;

 private:
  std::string GetMessage(const UnityCore::BanDetails& details) const;

  Ref<Object> m_contentDialog;
  Ref<Text> m_message;
  Ref<Button> m_okButton, m_supportButton;
  std::string m_defaultMessage;
};

// Its way to support is a link button, as in the settings.
class ZarnBannedUI : public BannedBaseUI {
  DECLARE_FIELDS();
  void SupportInitialized() override;

  Ref<ZarnSupportMenuBtn> m_supportMenuBtn;
};

}  // namespace Kalvon::ZarnVorda
