#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/scene/object.h"
#include "field/labels/label_layout.h"
#include "field/look/sticker_sheet.h"

namespace field {

struct Map;

// The shader of the icons; once, after the renderer was made.
void AddIconShader(engine::Renderer& renderer);

// All that stands on the flat map as an icon. They keep their size on the screen, face the viewer, and are
// one mesh, which is made anew only when one of them changes. Whoever would cover a more important one is
// left out. What the player stands on is seen over the player's head.
class ThingIcons : public engine::Component {
 public:
  explicit ThingIcons(const Map& map) : map_(map) {}

  enum class State : std::uint8_t { Plain, Lively, Pale };  // as of a ThingView
  struct Icon {
    glm::vec3 position;  // in the world
    int modelId;
    State state = State::Plain;
    bool takesTaps = true;
    bool isSought = false;  // comes before all others
    bool moves = false;     // set anew every frame; drawn over the others
  };
  // The icon of an object, which gets its taps.
  void Set(const engine::Object& owner, const Icon& icon);
  void Remove(const engine::Object& owner);
  bool IsSeen(const engine::Object& owner) const;  // it has an icon, which isn't left out
  static float HalfWidth();                        // of an icon now, in units of the world
  std::size_t size() const { return still_.icons.size() + moving_.icons.size(); }

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 private:
  struct Entry {
    Icon icon;
    engine::Ref<engine::Object> owner;
    bool isSeen = false;  // drawn, not left out
    bool isLifted = false;
  };
  struct Layer {
    std::unordered_map<const engine::Object*, Entry> icons;
    std::shared_ptr<engine::Mesh> mesh = std::make_shared<engine::Mesh>();
    engine::Values values;
    bool changed = false;
    float room = 0;    // how far apart they are at least; units of the map
    double since = 0;  // when the first one came
  };

  void Draw(const engine::Camera& camera, std::vector<engine::DrawItem>& items);
  void Build(Layer& layer);
  void Thin(float room);
  void Lift(float half);
  std::vector<LabelBox> Boxes() const;
  std::optional<engine::Hit> HitAt(glm::vec2 screen) const;

  const Map& map_;
  Layer still_, moving_;
  bool hasLifted_ = false;
  std::shared_ptr<engine::Material> material_ = std::make_shared<engine::Material>();
  std::vector<Entry*> sorted_;  // kept for its memory
  std::shared_ptr<void> drawing_, cast_;
};

}  // namespace field
