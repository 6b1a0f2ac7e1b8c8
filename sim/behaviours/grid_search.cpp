/*
 * Finds paths over a grid of cells with the A* search. Callers first shape the ground with blocked
 * cells and penalties, then ask for a path between two positions. Costs so far plus an estimate of
 * the rest order the open cells in a binary heap, and parent links lead back from the end to the
 * start. The ground stays between searches until Clear is called, while the nodes are reset for
 * each one.
 */
#include "sim/behaviours/grid_search.h"

#include <algorithm>
#include <cstdlib>

namespace Kalvon::ZarnVorda {
namespace {

// In the order in which they are visited. The first four are the diagonal ones.
constexpr Astar::Cell Neighbours[] = {{1, -1}, {-1, 1}, {-1, -1}, {1, 1}, {0, -1}, {0, 1}, {-1, 0}, {1, 0}};
// FindPath skips this many entries to search without diagonals, so the diagonal steps must stay in
// front.
constexpr std::size_t DiagonalNeighbours = 4;

// A straight step costs 100 and a diagonal one 140. A penalty enters both axes and so adds 14 per
// point: a straight step with penalty 5 has 15 and 5, giving 14 * 5 + 10 * 10 = 170.
int GetDistance(Astar::Cell a, Astar::Cell b, int penalty) {
  int across = penalty + 10 * std::abs(a.x - b.x);
  int along = penalty + 10 * std::abs(a.y - b.y);
  int both = std::min(across, along);
  return 14 * both + 10 * (std::max(across, along) - both);
}

}  // namespace

Astar::Astar(const PathGrid& grid)
    : m_width(grid.width), m_height(grid.height), m_offset(grid.offset), m_nodeSize(grid.nodeSize) {
  auto cells = static_cast<std::size_t>(m_width * m_height);
  m_ground.resize(cells);
  m_nodes.resize(cells);
  // One more than the cells, because the heap starts at slot 1; slot 0 in a node means that it is
  // not queued.
  m_queue.resize(cells + 1);
  m_path.reserve(cells);
}

Astar& Astar::Shared() {
  // One search per thread, so threads don't share nodes or ground. Callers on the same thread do,
  // and a new asset generation replaces the search along with its ground.
  thread_local std::optional<Astar> search;
  thread_local std::int32_t generation = 0;
  if (generation != AssetDatabase::Generation()) {
    const auto* grid = AssetDatabase::Find<PathGrid>("grid_path");
    search.emplace(*RefToAsset(grid));
    generation = AssetDatabase::Generation();
  }
  return *search;
}

// ---- Cells

std::optional<Astar::Cell> Astar::CellAt(FPVector2 position) const {
  FPVector2 place = (position - m_offset) / m_nodeSize;
  Cell cell{Whole(place.x), Whole(place.y)};
  return Contains(cell) ? std::optional(cell) : std::nullopt;
}

// The half sizes count cells on either side of the centre: 1 and 2 cover 3 by 5 cells. Those
// outside the grid are skipped.
template <class Change>
void Astar::ChangeArea(Cell center, int halfWidth, int halfHeight, Change change) {
  for (int y = center.y - halfHeight; y <= center.y + halfHeight; ++y) {
    for (int x = center.x - halfWidth; x <= center.x + halfWidth; ++x) {
      if (Contains({x, y})) change(m_ground[IndexOf({x, y})]);
    }
  }
}

void Astar::Clear() { std::fill(m_ground.begin(), m_ground.end(), Ground{}); }

void Astar::SetNotWalkableArea(Cell center, int halfWidth, int halfHeight) {
  ChangeArea(center, halfWidth, halfHeight, [](Ground& ground) { ground.walkable = false; });
}

void Astar::SetWalkableToNode(bool walkable, Cell cell) {
  if (Contains(cell)) m_ground[IndexOf(cell)].walkable = walkable;
}

// On a cell with penalty 5, a new penalty of 3 leaves 5 with BiggerOverride, makes 8 with Add and
// 3 with Set.
void Astar::SetPenaltyArea(PenaltyMode mode, int penalty, Cell center, int halfWidth, int halfHeight) {
  ChangeArea(center, halfWidth, halfHeight, [=](Ground& ground) {
    switch (mode) {
      case PenaltyMode::BiggerOverride:
        ground.penalty = std::max(ground.penalty, penalty);
        break;
      case PenaltyMode::Add:
        ground.penalty += penalty;
        break;
      case PenaltyMode::Set:
        ground.penalty = penalty;
        break;
    }
  });
}

// ---- The search

std::span<const FPVector2> Astar::FindPath(FPVector2 startPosition, FPVector2 targetPosition, bool useDiagonals) {
  // The result is a view of m_path, so the next search overwrites it. It is empty if either
  // position lies outside the grid.
  m_path.clear();
  std::optional<Cell> startCell = CellAt(startPosition), targetCell = CellAt(targetPosition);
  if (!startCell || !targetCell) return m_path;
  const Index start = IndexOf(*startCell), target = IndexOf(*targetCell);

  std::fill(m_nodes.begin(), m_nodes.end(), Node{});
  m_queueCount = 0;
  Enqueue(start, 0);
  Index current = start;
  // If the target can't be reached, the queue runs empty and the path leads to the last cell taken
  // from it.
  while (m_queueCount > 0) {
    current = Dequeue();
    if (current == target) break;
    const Cell cell = CellOf(current);
    for (Cell step : std::span(Neighbours).subspan(useDiagonals ? 0 : DiagonalNeighbours)) {
      const Cell next{cell.x + step.x, cell.y + step.y};
      if (Contains(next)) Visit(IndexOf(next), current, target);
    }
  }

  // Adds the parent of each cell, so the path contains the start cell but not the one it ends on.
  // Through cells A, B and C it gives A, B; with start and target in one cell it is empty.
  while (current != start) {
    current = m_nodes[current].parent;
    const Cell cell = CellOf(current);
    m_path.push_back(m_offset + FPVector2{cell.x, cell.y} * m_nodeSize);
  }
  std::reverse(m_path.begin(), m_path.end());
  return m_path;
}

void Astar::Visit(Index index, Index from, Index target) {
  const Ground& ground = m_ground[index];
  Node& node = m_nodes[index];
  if (!ground.walkable || node.closed) return;

  const Cell cell = CellOf(index);
  const int cost = m_nodes[from].cost + GetDistance(CellOf(from), cell, ground.penalty);
  // A queued cell is only changed by a cheaper way to it; an equal one keeps the parent found
  // first.
  if (node.slot != 0 && cost >= node.cost) return;
  node.cost = cost;
  node.parent = from;
  // The estimate leaves out penalties, so it does not exceed the real cost as long as no penalty
  // is negative.
  Enqueue(index, cost + GetDistance(cell, CellOf(target), 0));
}

// ---- The queue. An entry rises only past a higher priority than its own,
// and of two equal children the right one rises first.

void Astar::Enqueue(Index index, int priority) {
  m_nodes[index].priority = priority;
  if (m_nodes[index].slot == 0) Place(index, ++m_queueCount);
  // Climbing is enough for a cell already queued, as Visit only ever lowers its priority.
  Climb(index);
}

Astar::Index Astar::Dequeue() {
  // The queue must not be empty. The last entry fills the gap at the top and sinks to its place.
  const Index first = m_queue[1], last = m_queue[m_queueCount--];
  m_nodes[first].slot = 0;
  m_nodes[first].closed = true;
  // With a single entry first and last are the same, and placing it again would mark a closed cell
  // as queued.
  if (m_queueCount > 0) {
    Place(last, 1);
    Sink(last);
  }
  return first;
}

void Astar::Climb(Index index) {
  std::uint32_t slot = m_nodes[index].slot;
  // The parent of a slot is at half its number, 5 under 2 and 2 under 1. Parents move down until
  // the entry fits, and it is written once at the end.
  for (; slot > 1 && m_nodes[index].priority < PriorityAt(slot / 2); slot /= 2) Place(m_queue[slot / 2], slot);
  Place(index, slot);
}

void Astar::Sink(Index index) {
  std::uint32_t slot = m_nodes[index].slot;
  while (slot * 2 <= m_queueCount) {
    std::uint32_t child = slot * 2;
    // The children of slot n are 2n and 2n + 1; the right one exists only if the left is not the
    // last entry.
    if (child < m_queueCount && PriorityAt(child + 1) <= PriorityAt(child)) ++child;
    if (PriorityAt(child) >= m_nodes[index].priority) break;
    Place(m_queue[child], slot);
    slot = child;
  }
  Place(index, slot);
}

// Queue and node must agree on the slot, so entries are moved only through here.
void Astar::Place(Index index, std::uint32_t slot) {
  m_queue[slot] = index;
  m_nodes[index].slot = slot;
}

}  // namespace Kalvon::ZarnVorda
