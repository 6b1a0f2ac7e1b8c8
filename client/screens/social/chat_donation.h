#pragma once
// A member's request for cards as a message of the chat, with the button that gives him one.

#include "client/screens/social/chat_messages.h"
#include "client/screens/social/donation_list.h"
#include "client/ui/controls/small_pieces.h"

namespace Kalvon::ZarnVorda {

class ClanChatDonationMessageUIElement : public ClanChatMessageUIElement {
  DECLARE_FIELDS();

 public:
  using DonateAction = std::function<Task<SDK::DonationRequestResponse>(std::string donationId, int amount)>;

  void SetDonationHandlers(const SDK::DonationRequest& request, DonateAction onDonateAction);  // before Setup
  // One that is not among them is complete, or has run out and goes away.
  void FollowList(const std::vector<SDK::DonationRequest>& openRequests);

 protected:
  void SetContent(const std::string& message) override;
  virtual void ConfigureElementIcon(const SDK::CardTemplate& card);

 private:
  void UpdateUI(SDK::DonationRequest request);
  void SetAsCompleted();
  Task<> DonateToClan();

  Ref<Text> m_elementName, m_ownedCountText, m_toNextLevelCards, m_donatedAmount;
  Ref<Image> m_elementIcon;
  Ref<BarUI> m_amountBar;
  Ref<Button> m_actionButton;
  Ref<ClanDonationsUIItemVisualFX> vfx;
  int toDonateAmount = 1;

  std::optional<SDK::DonationRequest> m_donationInfo;
  DonateAction m_onDonateAction;
  bool m_isCompleted = false;
};

// On the colour of the card's rarity.
class ZarnClanChatDonationMessageUIElement : public ClanChatDonationMessageUIElement {
  DECLARE_FIELDS();

 public:
  std::string GetDateString(std::int64_t unixTimeStamp) const override;

 private:
  void ConfigureElementIcon(const SDK::CardTemplate& card) override;

  Ref<Image> m_elementRarityBg, m_elementGradient;
  engine::Asset<ZarnUIColor> m_color;
};

}  // namespace Kalvon::ZarnVorda
