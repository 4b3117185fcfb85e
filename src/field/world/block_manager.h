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

// What a pool asks of its elements, which are scene components.
struct IBlock {
  virtual ~IBlock() = default;
  virtual void Activate() = 0;    // show it, resume its work
  virtual void Deactivate() = 0;  // hide it, withdraw pending work
};

// The pool of everything that is shown and withdrawn on the map in large numbers. T is the element, a
// component that implements IBlock and may be given the map. Elements are live or parked, each under an id,
// so that the same id comes back without being built anew. The pool owns their objects, which lie below its
// own; nobody may use an element after its release.
template <class T>
class BlockManager : public engine::Component {
 public:
  explicit BlockManager(const Map& map) : m_Prefab(BareElement(map)), map_(map) {}

  // Builds the object of a new element, with its T. The default makes an object with nothing else.
  std::function<void(engine::Object&)> m_Prefab;

  struct Created {
    T& block;
    bool uninitialized;  // new, or last used under another id
  };
  Created CreateIfNotExist(const std::string& uniqId) {
    if (T* live = activeUniqIdBlockDictionary_.Find(uniqId)) return {*live, false};
    if (const engine::Ref<T> same = deactiveUniqIdBlockDictionary_.Take(uniqId)) {
      same->Activate();
      activeUniqIdBlockDictionary_.Set(uniqId, *same);
      return {*same, false};
    }
    T& block = RecycleOrMake();
    block.object().name = GetName() + ":" + uniqId;
    activeUniqIdBlockDictionary_.Set(uniqId, block);
    return {block, true};
  }
  // The live element, or none.
  T* Get(std::string_view uniqId) const { return activeUniqIdBlockDictionary_.Find(uniqId); }

  // Parks a live element; false when there is none.
  virtual bool Release(const std::string& uniqId) {
    T* const block = Get(uniqId);
    if (block == nullptr) return false;
    auto& parked = deactiveUniqIdBlockDictionary_;
    if (!parked.empty() && static_cast<int>(parked.size()) >= GetDeactiveBlockCapacity()) {
      SafeDestroy(parked.TakeFirst().get());
    }
    block->Deactivate();
    if (T* const older = parked.Find(uniqId)) SafeDestroy(older);  // after ChangeUniqId
    parked.Set(uniqId, *block);
    activeUniqIdBlockDictionary_.Take(uniqId);
    return true;
  }
  // Gives a live element another id, unless that one is live too.
  void ChangeUniqId(const std::string& currentUniqId, const std::string& newUniqId) {
    T* const block = Get(currentUniqId);
    if (block == nullptr || Get(newUniqId) != nullptr) return;
    activeUniqIdBlockDictionary_.Take(currentUniqId);
    activeUniqIdBlockDictionary_.Set(newUniqId, *block);
  }

  void DestroyUnused() { DestroyAllOf(deactiveUniqIdBlockDictionary_); }
  void DestroyAll() {
    DestroyUnused();
    DestroyAllOf(activeUniqIdBlockDictionary_);
  }
  static void SafeDestroy(T* block) {
    if (block != nullptr) engine::Destroy(block->object());
  }

  void OnDestroy() override {  // overrides call this one
    activeUniqIdBlockDictionary_.Clear();
    deactiveUniqIdBlockDictionary_.Clear();
  }

  const BlockDictionary<T>& activeUniqIdBlockDictionary() const { return activeUniqIdBlockDictionary_; }
  const BlockDictionary<T>& deactiveUniqIdBlockDictionary() const { return deactiveUniqIdBlockDictionary_; }

 protected:
  // How many elements stay parked; one always may.
  virtual int GetDeactiveBlockCapacity() const = 0;
  // The elements' names are this, a colon and the id.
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
    if (const engine::Ref<T> parked = deactiveUniqIdBlockDictionary_.TakeFirst()) {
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

  BlockDictionary<T> activeUniqIdBlockDictionary_, deactiveUniqIdBlockDictionary_;
};

}  // namespace field
