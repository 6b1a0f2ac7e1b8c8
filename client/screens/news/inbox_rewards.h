#pragma once
// The messages that carry a reward: they show what it holds, and a claim opens it like a chest.

#include "client/screens/news/inbox_message.h"

namespace Kalvon::ZarnVorda {

class LoadingBall;
struct ZarnBundleContent;
class ZarnChestPopupContent;

// The customer support's gift has been given already.
class ZarnInboxCSMessageUI : public ZarnInboxMessageUI {
  DECLARE_FIELDS();

 public:
  Task<> SetMessage(Message message) override;

 private:
  Ref<ZarnChestPopupContent> m_popupContent;
};

// The claim button's parent is the area of the claim.
class ZarnInboxRewardMessageUI : public ZarnInboxMessageUI {
  DECLARE_FIELDS();

 public:
  Task<SDK::ItemCollectionResult> ClaimReward() override;  // once, until the inbox is refreshed

 protected:
  // Null without a reward, and then the message shows none. One of another kind is an exception.
  template <class Reward>
  const Reward* RewardOf(const SDK::InboxMessage& message);
  void ShowPreview(const std::shared_ptr<const ZarnBundleContent>& content);  // unless it has been claimed
  void HideReward();
  void ShowClaimed() override;

  std::string m_chestReward;  // the chest that it comes out of

 private:
  virtual const char* Kind() const = 0;

  Ref<ZarnChestPopupContent> m_popupContent;
  Ref<LoadingBall> m_loading;
};

class ZarnInboxMessageUIAdmin : public ZarnInboxRewardMessageUI {
  DECLARE_FIELDS();

 public:
  Task<> SetMessage(Message message) override;
  Task<SDK::ItemCollectionResult> ClaimReward() override;  // only where there is a screen to open it on

 private:
  const char* Kind() const override { return "ZarnInboxMessageUIAdmin"; }
};

class ZarnInboxMessageCompletionist : public ZarnInboxRewardMessageUI {
  DECLARE_FIELDS();

 public:
  Task<> SetMessage(Message message) override;

 private:
  const char* Kind() const override { return "ZarnInboxMessageCompletionist"; }
};

class ZarnInboxMessageDivision : public ZarnInboxRewardMessageUI {
  DECLARE_FIELDS();

 public:
  Task<> SetMessage(Message message) override;

 private:
  const char* Kind() const override { return "ZarnInboxMessageDivision"; }
  std::string GetTranslation(const std::string& key) const override;  // {0} is the rank: "2nd"

  int m_rank = 0;
};

}  // namespace Kalvon::ZarnVorda
