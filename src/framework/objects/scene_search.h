#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/object.h"

namespace framework {

// Searches below an object, itself first, depth first; none when nothing matches.
engine::Object* FindRecursively(engine::Object& self, std::string_view name);
engine::Object* StartsWithRecursively(engine::Object& self, std::string_view name);
engine::Object* EndsWithRecursively(engine::Object& self, std::string_view name);

// By a part of the name between separators: "Spot" is a part of "Root_Icon_Spot".
engine::Object* MatchRecursively(engine::Object& self, std::string_view input,
                                 const std::vector<std::string_view>& separators);
// All of them, without looking below one that matched.
void MatchesRecursively(engine::Object& self, std::vector<engine::Object*>& found, std::string_view input,
                        const std::vector<std::string_view>& separators);

// The layer of every object below, and of the object itself, that carries a T.
template <class T>
void SetLayerAll(engine::Object& self, int layer) {
  self.Visit([layer](engine::Object& o) {
    if (o.Get<T>() != nullptr) o.SetLayer(layer);
  });
}

// Destroys the object of a reference and empties it.
template <class T>
void SafeDestroy(engine::Ref<T>& reference) {
  if (T* target = reference.get()) {
    if constexpr (std::is_same_v<T, engine::Object>) {
      engine::Destroy(*target);
    } else {
      engine::Destroy(target->object());
    }
  }
  reference = nullptr;
}

// Keeps its object alive across scene changes.
class StaticObject : public engine::Component {
 public:
  void OnCreate() override { object().KeepAlive(); }
};

}  // namespace framework
