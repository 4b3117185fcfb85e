#include "screens/notes/note_image.h"

#include "engine/render/picture.h"
#include "framework/objects/call.h"
#include "network/request/outbox.h"
#include "ui/text/localize.h"
#include "ui/theme/parts.h"
#include "ui/widgets/hooks.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

void NoteImage::Set(const std::string& imageId, const std::string& imageUrl) {
  const auto* outbox = network::Outbox::instance();
  const auto kept = outbox != nullptr ? outbox->Find(imageId) : nullptr;
  if (kept != nullptr) {
    if (std::exchange(key_, imageId) == imageId) return;
    const std::string& bytes = kept->picture;
    auto texture = engine::DecodePicture({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()},
                                         kept->fileName);
    return texture != nullptr ? Show(std::move(texture)) : Clear();
  }
  if (imageId.empty()) return Clear();
  const std::string& key = imageUrl.empty() ? imageId : imageUrl;
  if (std::exchange(key_, key) == key) return;
  m_RawImageIcon->SetEnabled(false);
  ShowWaiting(true);
  if (imageUrl.empty()) return;  // the address arrives when the server has saved the note
  ui::hooks.loadWebPicture(imageUrl, framework::WhileAlive(*this, [this, imageUrl](const auto& texture) {
                             if (key_ != imageUrl) return;
                             if (texture != nullptr) return Show(texture);
                             key_.clear();  // still shown as on its way: the next Set tries again
                           }));
}

void NoteImage::Set(const NotePicture& picture) {
  key_ = "id:" + picture.name;
  Show(picture.texture);
}

void NoteImage::Show(std::shared_ptr<Texture> texture) {
  const glm::vec2 room = RectOf(object()).size(), size(texture->width, texture->height);
  m_RawImageIcon->rect().SetSizeDelta(size * std::min(room.x / size.x, room.y / size.y));
  m_RawImageIcon->SetTexture(std::move(texture));
  m_RawImageIcon->SetEnabled(true);
  ShowWaiting(false);
}

void NoteImage::Clear() {
  key_.clear();
  m_RawImageIcon->SetEnabled(false);
  m_RawImageIcon->SetTexture(nullptr);
  ShowWaiting(false);
}

void NoteImage::SetConnecting() {
  key_ = "connecting";
  ShowWaiting(true);
}

void NoteImage::ShowWaiting(bool isWaiting) {
  m_ConnectingIcon->SetActive(isWaiting);
  m_NoImageBase->SetActive(key_.empty());
}

NoteImage& AddNoteImage(Object& parent, const char* emptyTextId) {
  Object& frame = theme::AddArea(parent, "NoteImage", {}).object();
  RectOf(frame).Fill();
  auto& image = frame.Add<NoteImage>();
  Object& picture = Object::Create("Picture", &frame);
  image.m_RawImageIcon = picture.Add<RawImage>();
  image.m_RawImageIcon->role = Graphic::Role::Photo;
  image.m_RawImageIcon->SetEnabled(false);
  image.m_RawImageIcon->SetTakesHits(false);
  Object& empty = Object::Create("NoImage", &frame);
  RectOf(empty).Fill();
  if (emptyTextId != nullptr) {
    Text& words = theme::AddText(empty, "Text", "", theme::kSmallSize, theme::kInkSoft);
    words.rect().Fill(theme::kGap, 0, theme::kGap, 0);
    words.object().Add<ui::Localize>(emptyTextId);
  } else {
    Image& sheet = theme::AddIcon(empty, theme::Icon::Note, theme::kInkSoft);
    sheet.rect().SetAnchors(glm::vec2(.25f), glm::vec2(.75f));
    sheet.rect().SetSizeDelta({0, 0});
  }
  image.m_NoImageBase = empty;
  image.m_ConnectingIcon = theme::AddIcon(frame, theme::Icon::Clock, theme::kInkSoft, 40).object();
  image.m_ConnectingIcon->SetActive(false);
  return image;
}

}  // namespace screens
