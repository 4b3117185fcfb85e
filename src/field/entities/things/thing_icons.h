#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/scene/object.h"
#include "field/entities/things/display_mode.h"
#include "field/labels/label_layout.h"
#include "field/look/sticker_sheet.h"

namespace field {

struct Map;

// Adds the shader of the icons. Called once, after the renderer has been created.
void AddIconShader(engine::Renderer& renderer);

// Draws the things on the flat map as icons, which hardly change their size on the screen and face the
// viewer. All icons that don't move are one mesh, which is rebuilt only when one of them changes. An icon
// that would cover a more important one is left out, unless it may. If the player stands on a thing, its icon
// is lifted above the player's head.
class ThingIcons : public engine::Component {
 public:
  explicit ThingIcons(const Map& map) : map_(map) {}

  struct Icon {
    glm::vec3 position;  // position in the world
    int modelId;
    ThingState state = ThingState::Plain;
    bool takesTaps = true;
    bool isSought = false;  // has priority over all others
    bool mayCover = false;  // is drawn even if it covers others, unless one is sought
    bool moves = false;     // the icon is set again every frame, and drawn over the others
  };
  // Sets the icon of an object, which gets the taps on the icon.
  void Set(const engine::Object& owner, const Icon& icon);
  void Remove(const engine::Object& owner);
  bool IsSeen(const engine::Object& owner) const;  // whether the object has an icon that isn't left out
  static float HalfWidth();  // half the width of an icon at this zoom, in units of the world
  std::size_t size() const { return still_.icons.size() + moving_.icons.size(); }

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 private:
  struct Entry {
    Icon icon;
    engine::Ref<engine::Object> owner;
    bool isSeen = false;  // whether the icon is drawn, not left out
    bool isLifted = false;
  };
  struct Layer {
    std::unordered_map<const engine::Object*, Entry> icons;
    std::shared_ptr<engine::Mesh> mesh = std::make_shared<engine::Mesh>();
    engine::Values values;
    bool changed = false;
    float room = 0;    // least distance between icons, in units of the map
    double since = 0;  // time at which the first icon was added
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
  std::vector<Entry*> sorted_;  // kept to avoid allocations
  std::shared_ptr<void> drawing_, cast_;
};

}  // namespace field
