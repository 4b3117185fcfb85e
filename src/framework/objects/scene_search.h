#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/object.h"

namespace framework {

// Search an object and all objects below it by name, depth first. Return null when nothing matches.
engine::Object* FindRecursively(engine::Object& self, std::string_view name);
engine::Object* StartsWithRecursively(engine::Object& self, std::string_view name);
engine::Object* EndsWithRecursively(engine::Object& self, std::string_view name);

// Searches by a part of the name between separators: "Spot" is a part of "Root_Icon_Spot".
engine::Object* MatchRecursively(engine::Object& self, std::string_view input,
                                 const std::vector<std::string_view>& separators);
// Finds all matching objects, without searching below a match.
void MatchesRecursively(engine::Object& self, std::vector<engine::Object*>& found, std::string_view input,
                        const std::vector<std::string_view>& separators);

// Sets the layer of the object and of all objects below it that have a component T.
template <class T>
void SetLayerAll(engine::Object& self, int layer) {
  self.Visit([layer](engine::Object& o) {
    if (o.Get<T>() != nullptr) o.SetLayer(layer);
  });
}

// Destroys the object that a reference points to, and sets the reference to null.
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
