#pragma once
// The cards that a player owns.

#include "platform/base/task.h"
#include "sdk/gamedata/card_definitions.h"

namespace Kalvon::SDK {

class Core;

struct CardStatus {
  std::string name;
  std::int32_t level = 0;
  std::int32_t repetitions = 0;  // spare copies, which upgrades consume
};

// The "cards" of a profile document.
struct CardCollectionData {
  ListedValuesDictionary<std::string, CardStatus> collectedCards;

  CardCollectionData() = default;
  explicit CardCollectionData(const Value& document);  // a broken card fails it as a whole
  Value ToDictionary() const;
};

// A status found here lasts until the profile's next update.
class CardCollection : public base::Lifetime {
 public:
  using TagIds = std::vector<std::string>;

  explicit CardCollection(Core& core) : m_core(core) {}
  ~CardCollection() { EndLifetime(); }

  const ListedValuesDictionary<std::string, CardStatus>& CollectedCards() const { return m_data->collectedCards; }
  std::vector<std::string> OwnedCardsList() const;
  const CardStatus* GetCardStatus(std::string_view cardName) const { return CollectedCards().Find(cardName); }
  bool HasCard(std::string_view cardName) const { return GetCardStatus(cardName); }

  // Each card at the level at which it is owned, in the order of the card table. A card needs one of the tags.
  const CardTemplate* GetCurrentlyOwnedCardTemplate(std::string_view cardName) const;  // null when it is not owned
  CardTemplates GetOwnedCardTemplate() const;
  CardTemplates GetOwnedCardTemplateByTag(const TagIds& tags) const;
  CardTemplates GetOwnedCardTemplateByTagLevel(const TagIds& tags, std::int32_t level) const;
  CardTemplates GetOwnedCardTemplateByTagMinLevel(const TagIds& tags, std::int32_t minLevel) const;
  CardTemplates GetOwnedCardTemplateByTagMaxLevel(const TagIds& tags, std::int32_t maxLevel) const;

  // The new level arrives with the profile of the answer. For a card that is not owned (NotFound) or has no next level
  // (Forbidden) nothing is sent.
  base::Task<UpgradeCardResult> UpgradeCardAsync(std::string card);

  // The cards are shared with the document or the other collection, not copied.
  void ProcessBackendData_CardCollection(std::shared_ptr<const CardCollectionData> data);
  void ProcessBackendData_CardCollection(const CardCollection& other) { m_data = other.m_data; }

 private:
  CardTemplates OwnedByTag(const TagIds& tags, std::int32_t minLevel, std::int32_t maxLevel) const;

  Core& m_core;
  std::shared_ptr<const CardCollectionData> m_data = std::make_shared<CardCollectionData>();
};

}  // namespace Kalvon::SDK
