#pragma once
// The cheapest way across the field around other units, found over a grid of small cells.

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "platform/simulation/assets.h"
#include "platform/simulation/vectors.h"
#include "sim/schema/forward.h"

namespace Kalvon::ZarnVorda {

// Covers the field without its border.
class PathGrid : public AssetOf<PathGrid> {
 public:
  int width = 48;
  int height = 96;
  FPVector2 offset{-6, -12};  // of cell (0, 0) on the field
  FP nodeSize = FP_0_25;      // edge length of a cell
};

// Of several ways that cost the same, the order in which cells are looked at decides. It is the same on every device,
// so nothing about it may change.
class Astar {
 public:
  struct Cell {
    int x, y;
  };
  enum class PenaltyMode { BiggerOverride, Add, Set };

  explicit Astar(const PathGrid& grid);
  static Astar& Shared();  // this thread's search over the match's grid, which lies outside the frame

  int Width() const { return m_width; }
  std::optional<Cell> CellAt(FPVector2 position) const;  // none outside the grid

  // An area reaches so many cells from its centre; what lies outside the grid is left out.
  void Clear();  // all cells walkable and without penalty
  void SetNotWalkableArea(Cell center, int halfWidth, int halfHeight);
  void SetPenaltyArea(PenaltyMode mode, int penalty, Cell center, int halfWidth, int halfHeight);
  void SetWalkableToNode(bool walkable, Cell cell);
  void SetPenaltyToNode(PenaltyMode mode, Cell cell, int penalty) { SetPenaltyArea(mode, penalty, cell, 0, 0); }

  // The positions of the cells from the start on, without the last one; good until the next search. To a target that
  // cannot be reached it is the way to the last cell that was looked at.
  std::span<const FPVector2> FindPath(FPVector2 start, FPVector2 target, bool useDiagonals);

 private:
  using Index = std::uint32_t;  // of a cell; so are the entries of the queue

  struct Ground {
    int penalty = 0;
    bool walkable = true;
  };
  struct Node {
    Index parent = 0;
    int cost = 0;  // from the start
    int priority = 0;
    std::uint32_t slot = 0;  // in the queue, 0 outside
    bool closed = false;
  };

  bool Contains(Cell cell) const { return cell.x >= 0 && cell.y >= 0 && cell.x < m_width && cell.y < m_height; }
  Index IndexOf(Cell cell) const { return static_cast<Index>(cell.x + cell.y * m_width); }
  Cell CellOf(Index index) const { return {static_cast<int>(index) % m_width, static_cast<int>(index) / m_width}; }
  template <class Change>
  void ChangeArea(Cell center, int halfWidth, int halfHeight, Change change);

  void Visit(Index index, Index from, Index target);

  void Enqueue(Index index, int priority);  // or lower the priority that it has
  Index Dequeue();                          // the cell with the lowest priority
  void Climb(Index index);
  void Sink(Index index);
  void Place(Index index, std::uint32_t slot);
  int PriorityAt(std::uint32_t slot) const { return m_nodes[m_queue[slot]].priority; }

  int m_width, m_height;
  FPVector2 m_offset;
  FP m_nodeSize;
  std::vector<Ground> m_ground;
  std::vector<Node> m_nodes;   // of the running search
  std::vector<Index> m_queue;  // a heap from slot 1 on: the children of slot i are 2i and 2i + 1
  std::uint32_t m_queueCount = 0;
  std::vector<FPVector2> m_path;
};

}  // namespace Kalvon::ZarnVorda
