#include "ui/dialogs/web_picture.h"

#include "framework/objects/call.h"
#include "ui/widgets/hooks.h"

namespace ui {

void WebPicture::OnCreate() { object().GetOrAdd<engine::RawImage>().SetEnabled(false); }

void WebPicture::Show(const std::string& address) {
  if (std::exchange(m_Address, address) == address) return;
  auto& image = *object().Get<engine::RawImage>();
  image.SetEnabled(false);
  hooks.loadWebPicture(address, framework::WhileAlive(*this, [this, address, &image](const auto& texture) {
                         if (address != m_Address || texture == nullptr) return;
                         const float room = RectOf(*object().parent()).size().x;
                         m_Size = {texture->width, texture->height};
                         m_Size *= std::min(room / m_Size.x, 1.f);
                         image.SetTexture(texture);
                         image.SetEnabled(true);
                         engine::Layout::Mark(RectOf(object()));
                       }));
}

}  // namespace ui
