#pragma once
// The rows of the division screen: a player of the group, and a division with what its ranks earn.

#include "client/screens/chests/chest_picture.h"

namespace Kalvon::SDK {
class BasicUserProfile;
struct DivisionDefinition;
struct DivisionReward;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ZarnChestPopupDivision;

struct ZarnDivisionUtils {
  struct Reward {
    std::string asset, reward;  // both empty for a rank that earns nothing
  };
  static Reward GetDivisionReward(int divisionID, int rank);
  static const SDK::DivisionDefinition& Definition(int divisionID);  // an unknown one is an exception
};

class DivisionPlayerUIView : public Component {
  DECLARE_FIELDS();

 public:
  virtual void FillView(const std::string& id, int rank, const std::string& nameText, int skillRating,
                        const std::string& rewardAssetName, std::function<void()> viewProfileAction);
  void UpdateAlias(const std::string& newAlias);
  void UpdateAvatar(const SDK::BasicUserProfile& publicUser);
  const std::string& Id() const { return m_id; }

 protected:
  virtual void SetupRewardAsset(const std::string& rewardAssetName);
  virtual std::string GetDefaultUnknownPlayerName() const { return "???"; }

 private:
  Ref<Text> m_rank, m_name, m_skillRating;
  Ref<Image> m_avatar, m_reward;
  std::string m_id;
};

// The player's own row shows which way he has moved since he last looked.
class ZarnDivisionPlayerUIView : public DivisionPlayerUIView {
  DECLARE_FIELDS();

 public:
  static constexpr char kDivisionLastSeenRank[] = "divisionLastSeenRank";
  static void SetLastSeenRank(int currentRank);  // 0: the next look shows no arrow

  void FillView(const std::string& id, int rank, const std::string& nameText, int skillRating,
                const std::string& rewardAssetName, std::function<void()> viewProfileAction) override;

 private:
  void SetupRewardAsset(const std::string& rewardAssetName) override;
  std::string GetDefaultUnknownPlayerName() const override { return {}; }
  void SetupPlayerMovementArrow(int currentRank);

  Ref<Object> m_rewardRoot;
  Ref<Image> m_arrow;
  engine::Asset<Sprite> m_upArrow, m_downArrow;
  ChestPicture m_chest;
};

// The chest of one band of ranks. A press tells what it holds.
class ZarnDivisionRewardSlot : public Component, public engine::IPointerDown {
  DECLARE_FIELDS();

 public:
  void FillView(const SDK::DivisionReward& band, bool isLastItem);
  void OnPointerDown(const engine::PointerEvent&) override;

  static inline Event<ZarnDivisionRewardSlot&> OnShowRewardPopupEvent;

 private:
  void OnWake() override;

  Ref<Object> m_chestIconParent, m_rewardPopupParent;
  Ref<Text> m_rewardLabel;
  std::string m_rankSeparator = "–";
  Ref<ZarnChestPopupDivision> m_rewardContentPrefab, m_currentRewardPopup;
  const SDK::DivisionReward* m_divisionRewardDef = nullptr;
  bool m_centerLeft = false;
  ChestPicture m_chest;
};

class DivisionUIView : public Component {
  DECLARE_FIELDS();

 public:
  virtual void FillView(const SDK::DivisionDefinition& definition);

 protected:
  Ref<Text> m_divisionName;
};

class ZarnDivisionUIView : public DivisionUIView {
  DECLARE_FIELDS();

 public:
  void FillView(const SDK::DivisionDefinition& definition) override;

 private:
  Ref<ZarnDivisionRewardSlot> m_divisionRewardSlotPrefab;
  Ref<Object> m_divisionRewardParent;
};

}  // namespace Kalvon::ZarnVorda
