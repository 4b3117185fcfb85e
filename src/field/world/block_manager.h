#pragma once

#include <concepts>
#include <functional>
#include <stdexcept>
#include <string>

#include "engine/scene/catalogue.h"
#include "engine/scene/object.h"
#include "field/world/block_dictionary.h"

namespace field {

struct Map;

// Interface that the elements of a BlockManager implement. They are scene components.
struct IBlock {
  virtual ~IBlock() = default;
  virtual void Activate() = 0;    // shows the element and resumes its work
  virtual void Deactivate() = 0;  // hides the element and withdraws pending work
};

// A pool of elements that appear on and disappear from the map in large numbers. T is the element, a
// component that implements IBlock and may take the map in its constructor. Each element has an id and is
// either live or parked; if the id of a parked element is needed again, nothing has to be rebuilt. The pool
// owns the elements' objects, which are children of its own object. Nobody may use an element after its
// release.
template <class T>
class BlockManager : public engine::Component {
 public:
  explicit BlockManager(const Map& map) : m_Prefab(BareElement(map)), map_(map) {}

  // Fills the object of a new element, and must add its T. The default adds nothing else.
  std::function<void(engine::Object&)> m_Prefab;

  struct Created {
    T& block;
    bool uninitialized;  // new, or last used under another id
  };
  Created CreateIfNotExist(const std::string& uniqId) {
    if (T* live = live_.Find(uniqId)) return {*live, false};
    if (const engine::Ref<T> same = parked_.Take(uniqId)) {
      same->Activate();
      live_.Set(uniqId, *same);
      return {*same, false};
    }
    T& block = RecycleOrMake();
    block.object().name = GetName() + ":" + uniqId;
    live_.Set(uniqId, block);
    return {block, true};
  }
  // Returns the live element, or null.
  T* Get(std::string_view uniqId) const { return live_.Find(uniqId); }

  // Parks a live element. Returns false if there is none with this id.
  virtual bool Release(const std::string& uniqId) {
    T* const block = Get(uniqId);
    if (block == nullptr) return false;
    auto& parked = parked_;
    if (!parked.empty() && static_cast<int>(parked.size()) >= GetParkedCapacity()) {
      SafeDestroy(parked.TakeFirst().get());
    }
    block->Deactivate();
    // After ChangeUniqId, another element may already be parked under this id.
    if (T* const older = parked.Find(uniqId)) SafeDestroy(older);
    parked.Set(uniqId, *block);
    live_.Take(uniqId);
    return true;
  }
  // Gives a live element another id, unless another live element has it.
  void ChangeUniqId(const std::string& currentUniqId, const std::string& newUniqId) {
    T* const block = Get(currentUniqId);
    if (block == nullptr || Get(newUniqId) != nullptr) return;
    live_.Take(currentUniqId);
    live_.Set(newUniqId, *block);
  }

  void DestroyUnused() { DestroyAllOf(parked_); }
  void DestroyAll() {
    DestroyUnused();
    DestroyAllOf(live_);
  }
  static void SafeDestroy(T* block) {
    if (block != nullptr) engine::Destroy(block->object());
  }

  void OnDestroy() override {  // overrides must call this function
    live_.Clear();
    parked_.Clear();
  }

  const BlockDictionary<T>& live() const { return live_; }
  const BlockDictionary<T>& parked() const { return parked_; }

 protected:
  // Returns how many elements may stay parked. One always may.
  virtual int GetParkedCapacity() const = 0;
  // Returns the first part of the elements' names, which a colon and the id follow.
  virtual std::string GetName() const = 0;

  const Map& map_;

 private:
  static std::function<void(engine::Object&)> BareElement(const Map& map) {
    if constexpr (std::constructible_from<T, const Map&>) {
      return [&map](engine::Object& object) { object.Add<T>(map); };
    } else if constexpr (std::default_initializable<T>) {
      return [](engine::Object& object) { object.Add<T>(); };
    } else {
      return nullptr;
    }
  }
  T& RecycleOrMake() {
    if (const engine::Ref<T> parked = parked_.TakeFirst()) {
      parked->Activate();
      return *parked;
    }
    engine::Object& object = engine::Instantiate(GetName(), &this->object(), m_Prefab);
    if (T* const made = object.template Get<T>()) return *made;
    engine::Destroy(object);
    throw std::logic_error("the template of " + GetName() + " lacks its element");
  }
  static void DestroyAllOf(BlockDictionary<T>& blocks) {
    blocks.ForEach([](const std::string&, T& block) { SafeDestroy(&block); });
    blocks.Clear();
  }

  BlockDictionary<T> live_, parked_;
};

}  // namespace field
