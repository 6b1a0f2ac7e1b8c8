#pragma once
// Who stands behind a member of a team: the player on this device, the one on the other, or a name in a recording.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Kalvon::SDK {

class CardTemplate;
class Core;
class MatchTeamMember;

class BaseMatchUserController {
 public:
  using Cards = std::vector<const CardTemplate*>;

  virtual ~BaseMatchUserController() = default;

  virtual std::string UserId() const = 0;
  virtual std::string UserName() const = 0;
  virtual bool IsLocal() const { return true; }  // this device sends his deck and his moves
  virtual bool IsBot() const { return false; }
  virtual std::optional<Cards> DeckCards() const { return std::nullopt; }
  virtual std::int32_t ExperienceLevel() const { return 0; }

  virtual void Tick(float /*deltaTime*/) {}  // every frame while the match is played

  MatchTeamMember* TeamMember() const { return m_teamMember; }  // null until he has joined a team

 private:
  friend class MatchTeamMember;
  MatchTeamMember* m_teamMember = nullptr;
};

// The signed-in player, as he is at the moment of asking.
class LocalUserController : public BaseMatchUserController {
 public:
  explicit LocalUserController(Core& core) : m_core(core) {}

  std::string UserId() const override;
  std::string UserName() const override;
  std::optional<Cards> DeckCards() const override;
  std::int32_t ExperienceLevel() const override;

 private:
  Core& m_core;
};

// A participant of a recording.
class DummyUserController : public BaseMatchUserController {
 public:
  DummyUserController(std::string userId, std::string userName)
      : m_userId(std::move(userId)), m_userName(std::move(userName)) {}

  std::string UserId() const override { return m_userId; }
  std::string UserName() const override { return m_userName; }

 private:
  std::string m_userId;
  std::string m_userName;
};

// The other player of an online match.
class RemoteUserController : public DummyUserController {
 public:
  using DummyUserController::DummyUserController;

  bool IsLocal() const override { return false; }
};

}  // namespace Kalvon::SDK
