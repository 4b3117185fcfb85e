#pragma once

#include <random>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/render/drawable.h"
#include "engine/render/ribbon.h"

namespace field {

struct Map;

// Some blocks are linked with others far away, such as ports. Once such a block is painted, lights fly from
// it in high arcs to each of the others, again and again. Owns the linkages of the loaded tiles.
class PortLinkLineManager : public engine::Drawable {
 public:
  explicit PortLinkLineManager(const Map& map) : map_(map) {}

  // The root block, and the blocks that it is linked with. Only the first call for a root counts.
  void StoreLinkage(const std::string& idRoot, const engine::GeoPoint& locationRoot,
                    const std::vector<engine::GeoPoint>& linkedLocations);

  void OnStart() override;
  void OnUpdate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  struct Destination {
    engine::GeoPoint location;
    bool flies = false;
    float timer = 0;  // seconds to the next flight, or what is left of this one
  };
  struct Linkage {
    std::string idRoot;
    engine::GeoPoint locationRoot;
    std::vector<Destination> destinations;
    bool running = false;  // its root is painted
  };
  struct Shot {
    glm::vec3 from, to;
    float start, end;  // the part of the arc that is alight
  };
  float Random(float to) { return std::uniform_real_distribution(0.f, to)(random_); }

  const Map& map_;
  std::vector<Linkage> linkages_;  // oldest first
  std::vector<Shot> shots_;        // of this frame
  std::vector<engine::RibbonPoint> points_;
  std::shared_ptr<engine::Mesh> mesh_ = std::make_shared<engine::Mesh>();
  std::minstd_rand random_;
};

}  // namespace field
