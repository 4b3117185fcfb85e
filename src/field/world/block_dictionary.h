#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/scene/ref.h"

namespace field {

// Scene components by id, in a fixed order: that of their insertion, but an entry added after a removal takes
// the place that was freed last. Belongs to a BlockManager.
template <class T>
class BlockDictionary {
 public:
  BlockDictionary() { m_Places.reserve(32); }

  std::size_t size() const { return m_Places.size(); }
  bool empty() const { return m_Places.empty(); }
  bool Contains(std::string_view uniqId) const { return m_Places.contains(uniqId); }

  // None for an unknown id, and for a block that was destroyed.
  T* Find(std::string_view uniqId) const {
    const auto found = m_Places.find(uniqId);
    return found != m_Places.end() ? m_Entries[found->second].block.get() : nullptr;
  }
  // Replaces what stands under the id.
  void Set(std::string_view uniqId, T& block) {
    if (const auto found = m_Places.find(uniqId); found != m_Places.end()) {
      m_Entries[found->second].block = block;
      return;
    }
    std::size_t place = m_Entries.size();
    if (m_Free.empty()) {
      m_Entries.emplace_back();
    } else {
      place = m_Free.back();
      m_Free.pop_back();
    }
    m_Entries[place] = {std::string(uniqId), block, true};
    m_Places.emplace(uniqId, place);
  }
  // Answers what stood there.
  engine::Ref<T> Take(std::string_view uniqId) {
    const auto found = m_Places.find(uniqId);
    if (found == m_Places.end()) return nullptr;
    const std::size_t place = found->second;
    m_Places.erase(found);
    m_Free.push_back(place);
    m_Entries[place].used = false;
    return std::exchange(m_Entries[place].block, nullptr);
  }
  engine::Ref<T> TakeFirst() {
    for (const Entry& entry : m_Entries) {
      if (entry.used) return Take(entry.uniqId);
    }
    return nullptr;
  }
  void Clear() {
    m_Places.clear();
    m_Entries.clear();
    m_Free.clear();
  }

  // Calls visit(id, block) for each living block. A visitor may take any block out, its own included, and
  // keeps the id until it adds one.
  template <class F>
  void ForEach(F&& visit) const {
    for (std::size_t i = 0; i < m_Entries.size(); ++i) {
      const Entry& entry = m_Entries[i];
      if (T* block = entry.block.get()) visit(entry.uniqId, *block);
    }
  }

 private:
  struct Entry {
    std::string uniqId;
    engine::Ref<T> block;
    bool used = false;
  };
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  std::deque<Entry> m_Entries;  // stays in place while it grows
  std::vector<std::size_t> m_Free;
  std::unordered_map<std::string, std::size_t, Hash, std::equal_to<>> m_Places;
};

}  // namespace field
