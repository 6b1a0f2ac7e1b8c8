#pragma once
// One player's profile document, for the length of a request. Changes last once he is saved.

#include "server/world.h"

namespace server {

enum class PlayerKind { Human, Bot, House };  // as the table has them

class Player {
 public:
  static void Create(World& world, const std::string& id, PlayerKind kind, const Value& document);
  static Value NewDocument(const World& world);

  // Refuses with 404 for an unknown player, and with 500 for one whose document cannot be read.
  Player(World& world, std::string id);
  Player(const Player&) = delete;

  World& world;
  const Tables& tables;
  const std::string id;
  PlayerKind kind = PlayerKind::Human;
  Value document;

  Value Section(std::string_view key) const { return MapIn(document, key); }
  Value List(std::string_view key) const { return ListIn(document, key); }

  std::int64_t Now() const;  // the server's clock and his time warp
  std::string Alias() const;
  bool CanChangeAlias() const;  // without paying
  std::int32_t Rating() const;
  const SDK::StadiumDataObject& Stadium() const;
  const SDK::StadiumDataObject& StadiumAt(std::int64_t rating) const;
  Value Card(std::string_view name) const;  // {"card", "level", "amount"}; none when he does not own it

  Value Profile();        // as he gets it, each time with a later stamp
  Value PublicProfile();  // as others get it
  // Another one whenever something has changed that he may be looking at: his document, or the points of his group.
  std::int64_t Mark() const;

  void Save();

 private:
  Value Completed(Value profile, std::int64_t stamp) const;

  std::string m_storedDocument;
  std::int64_t m_stamp = 0;
};

}  // namespace server
