#include "ui/dialogs/web_picture.h"

#include "engine/render/texture.h"
#include "framework/objects/call.h"
#include "ui/widgets/hooks.h"

namespace ui {

void WebPicture::OnCreate() { object().GetOrAdd<engine::RawImage>().SetEnabled(false); }

void WebPicture::Show(const std::string& address) {
  if (std::exchange(address_, address) == address) return;
  auto& image = *object().Get<engine::RawImage>();
  image.SetEnabled(false);
  hooks.loadWebPicture(address, framework::WhileAlive(*this, [this, address, &image](const auto& texture) {
                         if (address != address_ || texture == nullptr) return;
                         const float room = RectOf(*object().parent()).size().x;
                         size_ = {texture->width, texture->height};
                         size_ *= std::min(room / size_.x, 1.f);
                         image.SetTexture(texture);
                         image.SetEnabled(true);
                         engine::Layout::Mark(RectOf(object()));
                       }));
}

}  // namespace ui
