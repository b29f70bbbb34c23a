/*
 * Hands out the cells by which references notice that an entity has died, from a free list shared
 * by all threads under a mutex.
 */
#include "engine/core/Entity.h"

#include <mutex>
#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"

namespace Engine {

namespace {

struct CellStore {
  std::mutex mutex;
  EntityCell* free = nullptr;
};

// Never destroyed: entities of static storage outlive every other static object here.
CellStore& Cells() {
  static auto* store = new CellStore;
  return *store;
}

}  // namespace

EntityCell* Entity::TakeCell() {
  auto& store = Cells();
  std::lock_guard lock(store.mutex);
  if (!store.free) {
    constexpr int kBlock = 256;
    auto* block = new EntityCell[kBlock];
    for (int i = 0; i < kBlock; ++i) block[i].next = std::exchange(store.free, &block[i]);
  }
  return std::exchange(store.free, store.free->next);
}

void Entity::GiveBackCell(EntityCell* cell) {
  // Comes before the cell is free again: the next entity to take it then starts with a new
  // generation, and references to the old one no longer match.
  cell->generation.fetch_add(1, std::memory_order_release);
  auto& store = Cells();
  std::lock_guard lock(store.mutex);
  cell->next = std::exchange(store.free, cell);
}

void ThrowLeadsNowhere(const std::type_info& wanted) {
  throw std::runtime_error("a reference leads nowhere: " + Log::TypeName(wanted));
}

}  // namespace Engine
