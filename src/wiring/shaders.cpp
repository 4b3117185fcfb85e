#include "engine/render/compile_ahead.h"
#include "field/blocks/block_materials.h"
#include "field/camera/cross_fade_camera.h"
#include "field/entities/things/ground_ring.h"
#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_view.h"
#include "field/labels/poi_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/regions/region_materials.h"
#include "field/regions/region_sparks.h"
#include "field/regions/walk_picture.h"
#include "screens/title/country_view.h"
#include "wiring/wiring.h"

namespace wiring {

void AddMapShaders(engine::Renderer& renderer) {
  using namespace field;
  AddBlockShaders(renderer);
  AddRasterShader(renderer);
  AddRegionShaders(renderer);
  AddSparkShader(renderer);
  AddWalkShader(renderer);
  AddPoiShader(renderer);
  AddIconShader(renderer);
  AddRingShader(renderer);
  AddDistantShader(renderer);
  AddTurnShader(renderer);
  screens::AddCountryShader(renderer);
  engine::CompileAhead(renderer);  // continues while the loading screen is shown
}

}  // namespace wiring
