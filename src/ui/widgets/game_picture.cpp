#include "ui/widgets/game_picture.h"

#include "framework/objects/call.h"
#include "ui/widgets/hooks.h"

namespace ui {

using namespace engine;

void GamePicture::OnCreate() {
  RawImage::OnCreate();
  if (texture() == nullptr) SetEnabled(false);
}

void GamePicture::Show(Kind kind, const std::string& name) {
  const std::pair asked(kind, name);
  if (std::exchange(shown_, asked) == asked) return;
  SetEnabled(false);
  SetTexture(nullptr);
  if (name.empty()) return;
  hooks.loadPicture(kind, name, framework::WhileAlive(*this, [this, asked](const auto& texture) {
                      if (asked != shown_ || texture == nullptr) return;
                      SetTexture(texture);
                      SetEnabled(true);
                    }));
}

GamePicture& AddGamePicture(Object& parent, float size) {
  auto& picture = Object::Create("Picture", &parent).Add<GamePicture>();
  picture.rect().SetSizeDelta(glm::vec2(size));
  picture.SetTakesHits(false);
  return picture;
}

}  // namespace ui
