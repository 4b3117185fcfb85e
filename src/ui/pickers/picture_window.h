#pragma once

#include <filesystem>

#include "engine/canvas/names.h"
#include "engine/services/pictures.h"
#include "ui/dialogs/dialog.h"
#include "ui/lists/paged_list.h"

namespace ui {

// A small version of one of the player's own pictures.
class Thumbnail : public engine::Component {
 public:
  engine::Wired<engine::RawImage> m_Image{"m_Image"};  // part of the template

  void Setup(const std::filesystem::path& file);
  const std::filesystem::path& file() const { return file_; }

 private:
  std::filesystem::path file_;
  std::shared_ptr<void> wish_;  // the pending load; replaced by the next one, which cancels it
};

// Lets the player choose one of their own pictures. `onChoose` isn't called if the player goes back.
class PictureWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "PictureWindow", .locksWhileMoving = true};
  using OnChoose = std::function<void(const std::filesystem::path& file)>;
  static void Show(OnChoose onChoose);

  // -- Parts of the template
  engine::Wired<PagedList> m_List{"m_List"};
  engine::Wired<engine::Text> m_TextEmpty{"m_TextEmpty"};
  void OnClickPicture(const std::filesystem::path& file);
  void OnClickBack() { Decide(nullptr); }

  PictureWindow() : Dialog(kKind) {}

 private:
  void ShowPictures(const engine::Pictures& pictures);
  void OnBackKey() override { OnClickBack(); }

  OnChoose onChoose_;
};

}  // namespace ui
