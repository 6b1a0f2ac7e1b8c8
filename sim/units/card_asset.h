#pragma once
// A card at one level: its price, who may play it when, and the units that it puts on the field.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/simulation/assets.h"
#include "platform/simulation/entity.h"
#include "sim/schema/enumerations.h"
#include "sim/schema/forward.h"
#include "sim/units/unit_attributes.h"

namespace Kalvon::ZarnVorda {

class ZarnCardTemplate;

class CardData : public AssetOf<CardData> {  // guid: card name, "_", level
 public:
  std::uint8_t manaCost = 0;
  const ZarnCardTemplate* cardTemplate = nullptr;  // what the app knows of the card; the rules never look at it

  // A dropped card first waits in a queue, so that the other player sees it coming.
  void QueuePlayAction(Frame& f, EntityRefOf<Team> team, User& user, FPVector2 position, std::uint8_t handIndex,
                       bool consumeMana) const;
  bool CanQueue(Frame& f, const User& user) const;
  static FP GetPredictedMana(Frame& f, const User& user);  // what is left when all queued cards have been played
  static FP PlayDelay(Frame& f);

  virtual bool CanPlay(Frame&, const User&) const { return true; }
  virtual void Play(Frame&, EntityRefOf<Team>, User&, FPVector2) const {}
};

// One of the things that a card puts on the field.
struct ZarnEntity {
  static constexpr FP DeploymentTime = 0.7_fp;  // seconds of falling during a play

  std::optional<UnitAttributes> attributes;  // none for a spell, which puts no unit on the field
  FPVector2 deploymentPositionOffset{};      // from where the card was dropped
  std::string assetId;                       // how it looks
};

class ZarnCardAsset : public AssetOf<ZarnCardAsset, CardData> {
 public:
  std::string name;
  int level = 1;
  std::string rarity;
  ZarnCardCategory category = ZarnCardCategory::Defense;
  std::string fullName;
  std::string onFieldName;
  std::vector<ZarnEntity> entities;

  const ZarnEntity* GetEntity(int index) const;
  const UnitAttributes* GetUnitAttributes(int index = 0) const;  // none when that entity is no unit

  bool IsFreeUnit() const { return rarity == "OnlyGame"; }  // the match brings it, nobody pays for it
  bool IsFreeLineUnit() const;

  bool CanPlay(Frame& f, const User& user) const override;
  void Play(Frame& f, EntityRefOf<Team> team, User& user, FPVector2 position) const override;

 private:
  void CreateZarnUnit(Frame& f, EntityRefOf<Team> team, User& user, FPVector2 position, int index) const;
  void PlaceInPlay(Frame& f, ZarnUnit& unit, Coach& coach) const;
  void StartDeployment(Frame& f, ZarnUnit& unit, const Coach& coach) const;
};

}  // namespace Kalvon::ZarnVorda
