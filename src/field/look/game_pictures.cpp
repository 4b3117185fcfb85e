#include "field/look/game_pictures.h"

#include <charconv>

#include "engine/scene/catalogue.h"
#include "field/look/figure_models.h"
#include "field/look/item_models.h"
#include "field/look/model_picture.h"

namespace App::Field::Look {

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

// Figures look towards whoever chooses them.
constexpr PictureView kPortrait{.pitch = 6, .yaw = 160, .outline = 0};

std::shared_ptr<engine::Texture> DrawItem(int pictureId, int pixels) {
  return DrawPicture(BuildModel(ItemModel(pictureId)), pixels, {.yaw = 20, .outline = 0});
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
  AddFolder("Textures/Icons/ItemImages/", [](int pictureId) { return DrawItem(pictureId, 240); });
}

}  // namespace App::Field::Look
