#include "field/look/game_pictures.h"

#include <charconv>

#include "engine/scene/catalogue.h"
#include "field/look/appeal_models.h"
#include "field/look/figure_models.h"
#include "field/look/item_models.h"
#include "field/look/model_picture.h"
#include "field/look/prop_models.h"
#include "field/look/spot_looks.h"
#include "field/look/thing_models.h"

namespace field {

namespace {

int NumberOf(std::string_view path) {
  path.remove_prefix(path.rfind('_') + 1);
  int number = 0;
  std::from_chars(path.data(), path.data() + path.size(), number);
  return number;
}

void AddFolder(const char* folder, std::shared_ptr<engine::Texture> (*draw)(int number)) {
  engine::Catalogue::Current().AddFolder<engine::Texture>(
      folder, [draw](std::string_view path) { return draw(NumberOf(path)); });
}

// The view for pictures of costumes: the figure looks towards the player.
constexpr PictureView kPortrait{.pitch = 6, .yaw = 160, .outline = 0};

std::shared_ptr<engine::Texture> DrawItem(int pictureId, int pixels) {
  return DrawPicture(BuildModel(ItemModel(pictureId)), pixels, {.yaw = 20, .outline = 0});
}

// Draws a piece of a painted block, with its props.
std::shared_ptr<engine::Texture> DrawBlock(int fixtureId) {
  constexpr int kGrounds[] = {0x9DC183, 0x9CCB86, 0x83BE8B, 0xB5D08A, 0xB9C98B, 0xD9D3C5,
                              0xCBA377, 0xC98A6B, 0xB59270, 0xD6CB7A, 0xA87F5B, 0x9DBF7E,
                              0xC2C36F, 0xD9A25F, 0xD98B6E, 0xD9B27A, 0xF3CBD5};
  const bool isKnown = fixtureId > 0 && fixtureId < static_cast<int>(std::size(kGrounds));
  const int look = isKnown ? fixtureId : 0;
  const Solid ground[] = {
      {Solid::Soft, {0, -2.6f, 0}, {18, 2.6f, 18}, 0x8A6247, {}, {1, 1}, .2f, .3f},
      {Solid::Soft, {0, -.9f, 0}, {18.4f, 1.4f, 18.4f}, kGrounds[look], {}, {1, 1}, .2f, .3f}};
  PropMesh block = BuildModel(ground);
  std::vector<PropLayout> places;
  for (const glm::vec2 at : {glm::vec2(-5, 4), {4.5f, 5}, {0, 0}, {-5, -4.5f}, {5, -4}})
    places.push_back({{at.x, .4f, at.y}, {1, 0, 0, 0}, glm::vec3(1)});
  for (const PropMesh& props : CreateProps(BuildPropModel(look), places)) {
    const auto first = static_cast<std::uint32_t>(block.vertices.size());
    const auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
    append(block.vertices, props.vertices);
    append(block.normals, props.normals);
    append(block.colours, props.colours);
    for (const std::uint32_t corner : props.triangles) block.triangles.push_back(first + corner);
  }
  return DrawPicture(block, 240, {.outline = 0});
}

}  // namespace

void AddGamePictures() {
  AddFolder("Textures/Icons/Skins/", [](int skinModelId) {
    return DrawPicture(BuildModel(StandingFigure(skinModelId)), 160, kPortrait);
  });
  AddFolder("Textures/Icons/Characters/", [](int skinModelId) {
    return DrawPicture(BuildModel(StandingFigure(skinModelId, false)), 160, kPortrait);
  });
  AddFolder("Textures/Icons/Items/", [](int pictureId) { return DrawItem(pictureId, 96); });
  AddFolder("Textures/Icons/Block/", DrawBlock);
  AddFolder("Textures/Icons/Appeals/", [](int pictureId) {
    return DrawPicture(BuildModel(AppealModel(pictureId)), 120, {.pitch = 6, .yaw = 10, .outline = 0});
  });
  AddFolder("Textures/Icons/MonsterImages/", [](int monsterId) {
    constexpr int kMonsters = 303000000;  // the models of the animals are numbered from here
    return DrawPicture(BuildModel(ThingModel(kMonsters + monsterId)), 240,
                       {.pitch = 10, .yaw = 20, .outline = 0});
  });
  AddFolder("Textures/Icons/Spot/", [](int logoId) {
    const auto& logos = SpotLogos();
    const auto logo = logos.contains(logoId) ? logos.find(logoId) : logos.begin();
    return DrawPicture(BuildModel(logo->second), 72, {.pitch = 0, .yaw = 0, .outline = 0});
  });
  AddFolder("Textures/Icons/ItemImages/", [](int pictureId) { return DrawItem(pictureId, 240); });
}

}  // namespace field
