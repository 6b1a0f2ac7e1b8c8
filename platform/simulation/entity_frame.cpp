#include "platform/simulation/entity_frame.h"

#include <cxxabi.h>
#include <fmt/core.h>

#include <cstdlib>
#include <cstring>
#include <new>

#include "platform/simulation/input.h"
#include "platform/simulation/log.h"

namespace simulation {
namespace {

constexpr std::align_val_t Alignment{64};

const RecordLayout& PoolHeader() {
  static const RecordLayout layout({{"freePtr", 0, 4, 1, false, LeafKind::Int32, nullptr},
                                    {"usedPtr", 4, 4, 1, false, LeafKind::Int32, nullptr},
                                    {"count", 8, 4, 1, false, LeafKind::Int32, nullptr}});
  return layout;
}

const RecordLayout& SlotHeader() {
  using Header = EntityHeader;
  static const RecordLayout layout(
      {{"flags", offsetof(Header, flags), 4, 1, false, LeafKind::UInt32, nullptr},
       {"self", offsetof(Header, self), sizeof(EntityRef), 1, false, {}, &LayoutOf<EntityRef>()},
       {"previous", offsetof(Header, previous), 4, 1, false, LeafKind::Int32, nullptr},
       {"next", offsetof(Header, next), 4, 1, false, LeafKind::Int32, nullptr}});
  return layout;
}

void RaiseVersion(Entity& entity) {
  std::int32_t& version = entity.header.self.version;
  version = static_cast<std::int32_t>(static_cast<std::uint32_t>(version) + 1);
}

}  // namespace

// ---- The block

void EntityFrame::FreeBlock::operator()(std::byte* block) const { ::operator delete(block, Alignment); }

EntityFrame::StateBlock EntityFrame::NewBlock() const {
  StateBlock block(static_cast<std::byte*>(::operator new(m_layout.size, Alignment)));
  SetUp(block.get());
  return block;
}

void EntityFrame::SetUp(std::byte* block) const {
  std::memset(block, 0, m_layout.size);
  for (std::int32_t type = 1; type <= TypeCount(); ++type) {
    Header(block, type) = {-1, -1, 0};
    for (std::int32_t i = 0; i < PoolOf(type).capacity; ++i) Slot(block, type, i).header = {0, {i, 1, type}, -1, -1};
  }
}

EntityFrame::EntityFrame(const FrameLayout& layout) : m_layout(layout), m_block(NewBlock()) {
  std::size_t slots = 0;
  for (const PoolLayout& pool : layout.pools) slots += static_cast<std::size_t>(pool.capacity);
  m_toDestroy.reserve(slots);
}

void EntityFrame::Clear(std::int32_t playerCount) {
  if (playerCount < 1 || playerCount > m_layout.maxPlayers) {
    throw SimulationError(fmt::format("no match has {} players", playerCount));
  }
  SetUp(m_block.get());
  m_toDestroy.clear();
  m_players.assign(static_cast<std::size_t>(playerCount), {});
}

void EntityFrame::CopyFrom(const FrameBase& other) {
  auto& source = static_cast<const EntityFrame&>(other);
  Mark(source.Number(), source.IsVerified());
  std::memcpy(m_block.get(), source.m_block.get(), m_layout.size);
  m_players = source.m_players;
  m_toDestroy = source.m_toDestroy;
}

// ---- Entities

Entity* EntityFrame::Get(EntityRef reference) {
  if (reference.type < 1 || reference.type > TypeCount()) return nullptr;
  if (reference.index < 0 || reference.index >= PoolOf(reference.type).capacity) detail::ThrowIndexOutOfRange();
  Entity& slot = Slot(m_block.get(), reference.type, reference.index);
  return slot.header.flags == Active && slot.header.self.version == reference.version ? &slot : nullptr;
}

Entity* EntityFrame::Add(std::int32_t type) {
  EntityCollectionHeader& pool = Header(m_block.get(), type);
  std::int32_t index = pool.freePtr;
  if (index >= 0) {
    pool.freePtr = Slot(m_block.get(), type, index).header.next;
  } else if (pool.count < PoolOf(type).capacity) {
    index = pool.count++;
  } else {
    return nullptr;
  }

  Entity& entity = Slot(m_block.get(), type, index);
  entity.header.previous = -1;
  entity.header.next = pool.usedPtr;
  if (pool.usedPtr >= 0) Slot(m_block.get(), type, pool.usedPtr).header.previous = index;
  pool.usedPtr = index;

  RaiseVersion(entity);
  entity.header.flags = Active;
  return &entity;
}

void EntityFrame::Destroy(Entity* entity) {
  if (!entity || entity->header.flags != Active) return;
  entity->header.flags |= DestroyPending;
  m_toDestroy.push_back(entity->header.self);
}

void EntityFrame::DestroyEntity(Entity* entity) {
  if (!entity) return SimulationLog().Error("can't destroy null pointer");
  Destroy(entity);
}

void EntityFrame::CarryOutDestructions() {
  for (std::size_t i = 0; i < m_toDestroy.size(); ++i) {
    EntityRef reference = m_toDestroy[i];
    Entity& entity = Slot(m_block.get(), reference.type, reference.index);
    BeforeDestruction(entity);
    Free(entity);
  }
  m_toDestroy.clear();
}

void EntityFrame::Free(Entity& entity) {
  EntityHeader& header = entity.header;
  std::int32_t type = header.self.type;
  EntityCollectionHeader& pool = Header(m_block.get(), type);

  std::memset(reinterpret_cast<std::byte*>(&entity) + sizeof(Entity), 0, PoolOf(type).slotSize - sizeof(Entity));
  RaiseVersion(entity);
  header.flags = 0;

  (header.previous < 0 ? pool.usedPtr : Slot(m_block.get(), type, header.previous).header.next) = header.next;
  if (header.next >= 0) Slot(m_block.get(), type, header.next).header.previous = header.previous;
  header.previous = -1;
  header.next = pool.freePtr;
  pool.freePtr = header.self.index;
}

void EntityFrame::EachEntity(FunctionRef<void(Entity&)> visit) {
  for (std::int32_t type = 1; type <= TypeCount(); ++type) {
    for (std::int32_t index = NewestOf(type); index >= 0;) {
      Entity& entity = Slot(m_block.get(), type, index);
      index = entity.header.next;
      if (entity.header.flags == Active) visit(entity);
    }
  }
}

// ---- Players

std::size_t EntityFrame::PlayerIndex(std::int32_t player) const {
  if (player < 0 || player >= PlayerCount()) throw SimulationError(fmt::format("there is no player {}", player));
  return static_cast<std::size_t>(player);
}

std::uint32_t EntityFrame::TakeInputs(const InputSet& inputs) {
  Mark(inputs.tick, true);
  std::uint32_t arrived = 0;
  for (std::int32_t player = 0; player < PlayerCount(); ++player) {
    auto place = static_cast<std::size_t>(player);
    static const TickInput None;
    const TickInput& input = place < inputs.inputs.size() && inputs.inputs[place] ? *inputs.inputs[place] : None;
    PlayerSlot& slot = m_players[place];
    slot.flags = input.flags;

    if (!TakeInput(player, input.dataArray ? std::span(*input.dataArray) : std::span<const std::uint8_t>{}) &&
        !std::exchange(slot.warned, true)) {
      SimulationLog().Warning(fmt::format("an input of player {} cannot be read", player));
    }

    bool isCommand = input.rpc && input.flags & CommandInput;
    if (!TakeCommand(player, isCommand ? std::span(*input.rpc) : std::span<const std::uint8_t>{})) {
      SimulationLog().Warning(fmt::format("a command of player {} cannot be read", player));
    }
    if (!input.rpc || isCommand || input.rpc->empty()) continue;
    if (input.rpc->size() > MaxRpcBytes) {
      SimulationLog().Warning(fmt::format("the data of player {} is too long", player));
      continue;
    }
    slot.data = *input.rpc;
    arrived |= std::uint32_t{1} << player;
  }
  return arrived;
}

// ---- Bytes

std::uint64_t EntityFrame::LayoutHash() const {
  StateHash hash;
  auto add = [&](const RecordLayout& record) {
    for (const LeafRun& run : record.leaves) {
      hash.Add(static_cast<std::uint64_t>(run.kind));
      hash.Add(run.count);
    }
  };
  add(m_layout.globals());
  for (std::size_t i = 0; i < m_layout.pools.size(); ++i) {
    hash.Add(i + 1);
    hash.Add(static_cast<std::uint64_t>(m_layout.pools[i].capacity));
    add(m_layout.pools[i].record());
  }
  return hash.value;
}

// Globals and pools. While reading it stops at the first record or pool that no match can have.
void EntityFrame::SerializeState(BitStream& stream, std::byte* block) const {
  auto serialize = [&](const RecordLayout& layout, void* record) {
    SerializeFields(stream, layout, record);
    if (!stream.IsWriting() && !AreEnumeratorsKnown(layout, record)) stream.Fail();
  };
  serialize(m_layout.globals(), block);
  for (std::int32_t type = 1; type <= TypeCount() && !stream.Failed(); ++type) {
    EntityCollectionHeader& pool = Header(block, type);
    serialize(PoolHeader(), &pool);
    if (pool.count < 0 || pool.count > PoolOf(type).capacity) return stream.Fail();
    for (std::int32_t i = 0; i < pool.count; ++i) {
      Entity& entity = Slot(block, type, i);
      serialize(SlotHeader(), &entity);
      if (entity.header.flags != 0) serialize(PoolOf(type).record(), &entity);
    }
    if (!stream.IsWriting() && !IsSound(block, type)) stream.Fail();
  }
}

// The used and the free list together visit every slot once, so that no loop over them runs for ever or outside.
bool EntityFrame::IsSound(std::byte* block, std::int32_t type) const {
  const EntityCollectionHeader& pool = Header(block, type);
  std::int32_t visited = 0;
  auto isList = [&](std::int32_t index, std::uint32_t flags) {
    std::int32_t previous = -1;
    while (index != -1) {
      if (index < 0 || index >= pool.count || ++visited > pool.count) return false;
      const EntityHeader& header = Slot(block, type, index).header;
      bool isLive = header.self.version % 2 == 0;
      if (header.flags != flags || header.previous != previous || header.self.index != index ||
          header.self.type != type || header.self.version < 1 || isLive != (flags == Active)) {
        return false;
      }
      if (flags == Active) previous = index;
      index = header.next;
    }
    return true;
  };
  return isList(pool.usedPtr, Active) && isList(pool.freePtr, 0) && visited == pool.count;
}

Bytes EntityFrame::Serialize() const {
  // Everything as bytes is more than everything as bits.
  std::size_t capacity = m_layout.size + 64;
  for (const PlayerSlot& player : m_players) capacity += player.data.size() + 8;
  BitStream stream = BitStream::ForWriting(capacity);

  std::uint64_t layoutHash = LayoutHash();
  std::int32_t number = Number(), playerCount = PlayerCount();
  stream.Serialize(layoutHash);
  stream.Serialize(number);
  stream.Serialize(playerCount);
  for (std::size_t i = 0; i < static_cast<std::size_t>(m_layout.maxPlayers); ++i) {
    std::optional<Bytes> data;
    if (i < m_players.size() && !m_players[i].data.empty()) data = m_players[i].data;
    stream.Serialize(data);
  }
  SerializeState(stream, m_block.get());
  return stream.ToArray();
}

const char* EntityFrame::TryRead(std::span<const std::uint8_t> bytes) {
  BitStream stream = BitStream::ForReading(bytes);
  std::uint64_t layoutHash = 0;
  std::int32_t number = 0, playerCount = 0;
  stream.Serialize(layoutHash);
  stream.Serialize(number);
  stream.Serialize(playerCount);
  if (stream.Failed()) return "cut short";
  if (layoutHash != LayoutHash()) return "made by another version of the game";
  if (number < 0) return "its number is below 0";
  if (playerCount < 1 || playerCount > m_layout.maxPlayers) return "its number of players";

  std::vector<PlayerSlot> players(static_cast<std::size_t>(playerCount));
  for (std::size_t i = 0; i < static_cast<std::size_t>(m_layout.maxPlayers); ++i) {
    std::optional<Bytes> data;
    stream.Serialize(data);
    if (!data) continue;
    if (i >= players.size() || data->size() > MaxRpcBytes) return "its player data";
    players[i].data = std::move(*data);
  }

  StateBlock block = NewBlock();
  SerializeState(stream, block.get());
  if (stream.Failed()) return "cut short, or no match can come to this state";
  if (stream.RemainingBits() >= 8) return "too long";

  m_block.swap(block);
  m_players.swap(players);
  bool isComplete = false;
  try {
    isComplete = IsComplete();
  } catch (const SimulationError&) {
  }
  if (!isComplete) {
    m_block.swap(block);
    m_players.swap(players);
    return "it lacks what every match has";
  }
  m_toDestroy.clear();
  Mark(number, true);
  return nullptr;
}

std::uint64_t EntityFrame::Checksum() const {
  StateHash hash;
  AddFields(hash, m_layout.globals(), m_block.get());
  for (std::int32_t type = 1; type <= TypeCount(); ++type) {
    const EntityCollectionHeader& pool = Header(m_block.get(), type);
    AddFields(hash, PoolHeader(), &pool);
    const RecordLayout& record = PoolOf(type).record();
    for (std::int32_t i = 0; i < pool.count; ++i) {
      const Entity& entity = Slot(m_block.get(), type, i);
      hash.Add(entity.header.flags);
      for (std::int32_t number : {entity.header.self.version, entity.header.previous, entity.header.next}) {
        hash.Add(static_cast<std::uint64_t>(std::int64_t{number}));
      }
      if (entity.header.flags != 0) AddFields(hash, record, &entity);
    }
  }
  return hash.value;
}

// ---- Text

std::string EntityFrame::Dump() const {
  std::string text;
  PrintFields(text, "Globals", m_layout.globals(), m_block.get());
  for (std::int32_t type = 1; type <= TypeCount(); ++type) {
    const EntityCollectionHeader& pool = Header(m_block.get(), type);
    PrintFields(text, PoolOf(type).name, PoolHeader(), &pool);
    for (std::int32_t i = 0; i < pool.count; ++i) {
      const Entity& entity = Slot(m_block.get(), type, i);
      std::string path = fmt::format("{}[{}]", PoolOf(type).name, i);
      PrintFields(text, path, SlotHeader(), &entity);
      if (entity.header.flags != 0) PrintFields(text, path, PoolOf(type).record(), &entity);
    }
  }
  return text;
}

std::vector<Difference> EntityFrame::DifferencesTo(const EntityFrame& other, std::size_t limit) const {
  std::vector<Difference> differences;
  auto compare = [&](std::string_view path, const RecordLayout& layout, const void* first, const void* second) {
    CompareFields(differences, limit - differences.size(), path, layout, first, second);
  };
  compare("Globals", m_layout.globals(), m_block.get(), other.m_block.get());
  for (std::int32_t type = 1; type <= TypeCount(); ++type) {
    const EntityCollectionHeader &pool = Header(m_block.get(), type), &otherPool = Header(other.m_block.get(), type);
    compare(PoolOf(type).name, PoolHeader(), &pool, &otherPool);
    for (std::int32_t i = 0; i < std::max(pool.count, otherPool.count); ++i) {
      const Entity &entity = Slot(m_block.get(), type, i), &otherEntity = Slot(other.m_block.get(), type, i);
      std::string path = fmt::format("{}[{}]", PoolOf(type).name, i);
      compare(path, SlotHeader(), &entity, &otherEntity);
      compare(path, PoolOf(type).record(), &entity, &otherEntity);
    }
  }
  return differences;
}

void EntityFrame::LogSystemFailure(const std::type_info& system) {
  std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(system.name(), nullptr, nullptr, nullptr),
                                                   &std::free);
  LogException(SimulationLog(), name ? name.get() : system.name());
}

}  // namespace simulation
