#pragma once
// The state of a match: globals and entity pools in one block of memory, and what each player has sent. A copy is one
// copy of that block. This class knows entities by type number only; FrameOf puts the types on top.

#include <cstddef>
#include <memory>
#include <span>
#include <typeinfo>
#include <vector>

#include "platform/simulation/entity.h"
#include "platform/simulation/fields.h"
#include "platform/simulation/frame_base.h"

namespace simulation {

struct PoolLayout {
  std::string_view name;
  std::int32_t capacity;
  std::uint32_t slotSize, offset;  // of the first slot in the block
  const RecordLayout& (*record)();
};

// What a game's schema comes to.
struct FrameLayout {
  const RecordLayout& (*globals)();  // they lie at the start of the block, the pool headers follow
  std::uint32_t headers, size;
  std::span<const PoolLayout> pools;  // the pool of type n stands at n - 1
  std::int32_t maxPlayers;
};

struct EntityCollectionHeader {
  std::int32_t freePtr, usedPtr, count;  // slots from `count` on have never been used
};

class EntityFrame : public FrameBase {
 public:
  // None for an empty or stale reference, and for an entity that is to be destroyed.
  Entity* Get(EntityRef reference);

  // Destruction waits for the end of the tick, but references fail from now on.
  void Destroy(Entity* entity);
  void Destroy(EntityRef reference) { Destroy(Get(reference)); }
  void DestroyEntity(Entity* entity);  // the same, but none is an error in the log
  void DestroyEntity(EntityRef reference) { DestroyEntity(Get(reference)); }

  void CopyFrom(const FrameBase& other) override;
  Bytes Serialize() const override;
  const char* TryRead(std::span<const std::uint8_t> bytes) override;
  std::uint64_t Checksum() const override;
  std::string Dump() const override;

  std::int32_t PlayerCount() const override { return static_cast<std::int32_t>(m_players.size()); }
  std::uint8_t PlayerInputFlags(std::int32_t player) const override { return m_players[PlayerIndex(player)].flags; }
  std::span<const std::uint8_t> PlayerData(std::int32_t player) const {  // empty: not arrived yet
    return m_players[PlayerIndex(player)].data;
  }

  // Where two devices' frames of one tick part: the first fields that differ, in the order of the bytes.
  std::vector<Difference> DifferencesTo(const EntityFrame& other, std::size_t limit = 20) const;

 protected:
  explicit EntityFrame(const FrameLayout& layout);

  std::byte* Block() { return m_block.get(); }
  const std::byte* Block() const { return m_block.get(); }
  std::int32_t NewestOf(std::int32_t type) const { return Header(m_block.get(), type).usedPtr; }
  std::size_t PlayerIndex(std::int32_t player) const;  // another one than the match's players throws
  void EachEntity(FunctionRef<void(Entity&)> visit);

  void Clear(std::int32_t playerCount);  // sets up the pools; globals all zero
  Entity* Add(std::int32_t type);        // none when the pool is full; the slot freed last is used first

  // Whether a frame that came as bytes has what the rules take for granted. May throw instead.
  virtual bool IsComplete() { return true; }

  // At the end of a tick, also what is destroyed meanwhile.
  void CarryOutDestructions();
  virtual void BeforeDestruction(Entity& entity) = 0;
  static void LogSystemFailure(const std::type_info& system);  // inside a catch block

  // Sorts what the players sent into the frame, and gives a bit for each player whose data has arrived. The two below
  // answer false for bytes that cannot be read; no bytes mean the empty input and no command.
  std::uint32_t TakeInputs(const InputSet& inputs);
  virtual bool TakeInput(std::int32_t player, std::span<const std::uint8_t> record) = 0;
  virtual bool TakeCommand(std::int32_t player, std::span<const std::uint8_t> command) = 0;

 private:
  struct FreeBlock {
    void operator()(std::byte* block) const;
  };
  struct PlayerSlot {
    Bytes data;
    std::uint8_t flags = 0;
    bool warned = false;  // of an input that cannot be read
  };
  using StateBlock = std::unique_ptr<std::byte[], FreeBlock>;

  StateBlock NewBlock() const;
  void SetUp(std::byte* block) const;
  EntityCollectionHeader& Header(std::byte* block, std::int32_t type) const {
    return reinterpret_cast<EntityCollectionHeader*>(block + m_layout.headers)[type - 1];
  }
  Entity& Slot(std::byte* block, std::int32_t type, std::int32_t index) const {
    const PoolLayout& pool = PoolOf(type);
    return *reinterpret_cast<Entity*>(block + pool.offset + static_cast<std::size_t>(index) * pool.slotSize);
  }
  const PoolLayout& PoolOf(std::int32_t type) const { return m_layout.pools[static_cast<std::size_t>(type) - 1]; }
  std::int32_t TypeCount() const { return static_cast<std::int32_t>(m_layout.pools.size()); }
  std::uint64_t LayoutHash() const;
  void Free(Entity& entity);
  void SerializeState(BitStream& stream, std::byte* block) const;
  bool IsSound(std::byte* block, std::int32_t type) const;

  const FrameLayout& m_layout;
  StateBlock m_block;
  std::vector<PlayerSlot> m_players;
  std::vector<EntityRef> m_toDestroy;
};

}  // namespace simulation
