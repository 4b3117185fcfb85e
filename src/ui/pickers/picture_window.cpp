#include "ui/pickers/picture_window.h"

#include "engine/render/picture.h"
#include "framework/objects/background.h"
#include "framework/objects/call.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/pickers/templates.h"
#include "ui/text/text_tag.h"

namespace ui {

using namespace engine;
using framework::Background;
using framework::WhileAlive;

namespace {

constexpr int kCell = 140, kPicture = kCell - 12;
using TextureRef = std::shared_ptr<Texture>;

TextureRef MakeSmall(const std::filesystem::path& file) {
  const TextureRef picture = ReadPicture(file);
  if (picture == nullptr) return nullptr;
  const float by = static_cast<float>(kPicture) / std::max(picture->width, picture->height);
  return by < 1 ? Resized(*picture, int(picture->width * by), int(picture->height * by)) : picture;
}

}  // namespace

void Thumbnail::Setup(const std::filesystem::path& file) {
  if (std::exchange(file_, file) == file) return;
  m_Image->SetEnabled(false);
  wish_ = std::make_shared<int>();
  Background::Run([file, wish = std::weak_ptr(wish_)] { return wish.expired() ? nullptr : MakeSmall(file); },
                  WhileAlive(*this, [this, file](const TextureRef& picture) {
                    if (picture == nullptr || file != file_) return;
                    m_Image->rect().SetSizeDelta({picture->width, picture->height});
                    m_Image->SetTexture(picture);
                    m_Image->SetEnabled(true);
                  }));
}

void PictureWindow::Show(OnChoose onChoose) {
  auto& window = Make<PictureWindow>();
  window.onChoose_ = std::move(onChoose);
  window.m_TextEmpty->object().SetActive(false);
  window.m_List->object().SetActive(false);
  Background::Run(FindPictures,
                  WhileAlive(window, [&window](const Pictures& found) { window.ShowPictures(found); }));
  window.Open();
}

void PictureWindow::ShowPictures(const Pictures& pictures) {
  const auto& files = pictures.files;
  m_TextEmpty->object().SetActive(files.empty());
  m_List->object().SetActive(!files.empty());
  m_TextEmpty->SetText(
      TextTag::ReplaceValue(ClientText("PICTURE_EMPTY"), TextTag::Literal(pictures.folder.string())));
  m_List->Show<Thumbnail>(static_cast<int>(files.size()),
                          [files](Thumbnail& picture, int index) { picture.Setup(files[index]); });
}

void PictureWindow::OnClickPicture(const std::filesystem::path& file) {
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  Decide([this, file] { onChoose_(file); });
}

void AddPictureWindow() {
  AddDialog<PictureWindow>({}, [](PictureWindow& w, DialogFrame& f) {
    constexpr float kSide = 3 * kCell, kFoot = 76;
    f.AddTitle("PICTURE_TITLE");
    Object& row = f.AddRow("Pictures", kSide + kFoot);
    w.m_List = AddPagedList(row, {.size = glm::vec2(kSide), .cell = glm::vec2(kCell)}, [&w](Object& cell) {
      auto& picture = cell.Add<Thumbnail>();
      theme::AddArea(cell, "Area", {}, theme::kPaperDeep, theme::kRadius).rect().Fill(4, 4, 4, 4);
      picture.m_Image = Object::Create("Picture", &cell).Add<RawImage>();
      picture.m_Image->role = Graphic::Role::Photo;
      cell.Add<TouchReceiver>().onClick.AddFixed(
          [&w, &picture](Object&) { w.OnClickPicture(picture.file()); });
    });
    w.m_TextEmpty = theme::AddText(row, "TextEmpty", "", theme::kSmallSize, theme::kInkSoft);
    w.m_TextEmpty->rect().Fill(0, kFoot, 0, 0);
    f.AddButton("SYSTEM_BUTTON_BACK", theme::ButtonStyle::Secondary, [&w] { w.OnClickBack(); });
  });
}

}  // namespace ui
