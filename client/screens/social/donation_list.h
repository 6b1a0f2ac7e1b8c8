#pragma once
// The clan's open requests for cards, to which the player gives one copy a tap,
// and the notice of copies that have come.

#include "client/app/core/singleton.h"
#include "client/ui/controls/bar.h"
#include "sdk/social/donation_records.h"

namespace Kalvon::SDK {
class CardTemplate;
}

namespace Kalvon::ZarnVorda {

// For the chat too. A refusal or a failure is shown to the player, and is an answer like any other.
Task<SDK::DonationRequestResponse> DonateOrTellWhyNot(std::string donationId, int amount);
void ShowDonationProgress(BarUI& bar, int donated, int requested);
void ShowCardPicture(const Ref<Image>& image, const std::string& cardName);

class ClanDonationsUIItem : public Component {
  DECLARE_FIELDS();

 public:
  void SetRequest(SDK::DonationRequest request);
  void SetAsCompleted();
  const SDK::DonationRequest& DonationRequest() const { return m_donationRequest.value(); }

  Event<ClanDonationsUIItem&> DonationRequestedEvent;  // its button is off until the next SetRequest

 protected:
  virtual void SetRequestData();

  Ref<Text> m_cardNameValue;

 private:
  void OnWake() override;

  Ref<Text> m_aliasValue, m_cardOwnedCountValue;
  Ref<BarUI> m_collectedCardsBar;
  Ref<Button> m_donateButton;
  std::optional<SDK::DonationRequest> m_donationRequest;
};

class ZarnClanDonationsUIItem : public ClanDonationsUIItem {
  DECLARE_FIELDS();

  void SetRequestData() override;

  Ref<Image> m_cardImage;
};

// Plays at each gift: by itself beside an entry of the list.
class ClanDonationsUIItemVisualFX : public Component {
  DECLARE_FIELDS();

 public:
  void Animate() { m_animator->SetTrigger(m_animatorFlag); }

 private:
  void OnWake() override;

  Ref<engine::Animator> m_animator;
  std::string m_animatorFlag;
};

class BaseClanDonationsUI : public MonoSingleton<BaseClanDonationsUI> {
  DECLARE_FIELDS();

 public:
  void Show(bool show);
  void Close() { Show(false); }
  bool Shown() const { return m_visualRoot->ActiveSelf(); }

 private:
  void OnSingletonAwake() override;
  Task<> InitializeAsync();
  void UpdateItems(const std::vector<SDK::DonationRequest>& requests);
  Task<> DonateToClan(Ref<ClanDonationsUIItem> item);

  Ref<Object> m_visualRoot, m_itemContainer;
  std::vector<Ref<Button>> m_closeUIButtons;
  Ref<ClanDonationsUIItem> m_itemTemplate;
};

class ClanDonationsUI : public BaseClanDonationsUI {
  DECLARE_FIELDS();
};

class DonationsNotifier : public Component {
  DECLARE_FIELDS();

 public:
  void ShowNotification(const SDK::DonationRequest& request);

 private:
  void OnWake() override;

  Ref<engine::Animator> m_animator;
  std::string m_animatorFlag;
  Ref<Text> m_notificationLabel;
  std::string m_labelFormat = "Received new card donations for: {0}";  // or a term
};

}  // namespace Kalvon::ZarnVorda
