#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "devtools/viewers/viewer.h"
#include "devtools/viewers/viewers.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/render/picture.h"
#include "engine/scene/catalogue.h"
#include "engine/services/services.h"
#include "framework/text/numbers.h"
#include "masterdata/tables/items.h"
#include "masterdata/tables/players.h"
#include "state/game/game.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;
namespace fs = std::filesystem;

namespace {

constexpr int kPictures = 3;
constexpr float kScaleStep = .1f, kLeastScale = .05f, kMostScale = 20;  // step per wheel notch; limits

bool IsPicture(const fs::path& file) {
  std::string extension = file.extension().string();
  std::ranges::transform(extension, extension.begin(), [](unsigned char c) { return std::tolower(c); });
  return extension == ".png" || extension == ".tga" || extension == ".jpg" || extension == ".jpeg";
}

// Shows up to three pictures over each other: files from any folder, and pictures that the game draws itself.
// Each can be moved, scaled with the wheel or by a number, and tinted.
class PictureViewer : public Viewer {
 public:
  using Viewer::Viewer;

  Wired<Image> m_Ground{"m_Ground"};
  std::array<Ref<RawImage>, kPictures> m_Pictures;  // the pictures, from the lowest up
  Wired<Text> m_Words{"m_Words"};

  void Move(glm::vec2 by) {
    Rect& rect = m_Pictures[picture_]->rect();
    rect.SetAnchoredPosition(rect.anchoredPosition() + by / rect.canvas()->scaleFactor());
  }
  void Scale(float notches) {
    const float scale = m_Pictures[picture_]->object().localScale().x * std::exp(kScaleStep * notches);
    SetScale(std::clamp(scale, kLeastScale, kMostScale));
  }

 protected:
  void SetUp() override {
    folder_ = Start();
    path_ = m_Settings->AddInput("File or folder", [this](const std::string& path) { OpenPath(path); });
    scale_ = m_Settings->AddInput("Scale", [this](const std::string& scale) { ReadScale(scale); });
    m_Settings->AddRotation("What is changed",
                            {"Picture 1, the lowest", "Picture 2", "Picture 3", "The ground"},
                            [this](int layer) { ChooseLayer(layer); });
    for (const char* colour : {"Red, %", "Green, %", "Blue, %"})
      colours_.emplace_back(m_Settings->AddSlider(colour, {0, 100, 100}, [this](float) { Paint(); }));
    m_Settings->AddButton("As it was", [this] { Reset(); });
    m_Settings->AddButton("Take the picture away", [this] { Put(nullptr, ""); });
    Viewer::SetUp();
  }

  std::vector<std::string> Names() override {
    path_->SetSilently(folder_.string());
    entries_.clear();
    if (folder_.has_parent_path() && folder_ != folder_.root_path())
      entries_.push_back({"The folder above", [this] { OpenFolder(folder_.parent_path()); }, true});
    if (folder_ != Start()) entries_.push_back({"Back to the start", [this] { OpenFolder(Start()); }, true});
    AddFolder();
    if (folder_ == Start()) AddIcons();
    std::vector<std::string> names;
    std::ranges::transform(entries_, std::back_inserter(names), &Entry::name);
    return names;
  }
  int Ways() const override {
    return static_cast<int>(std::ranges::find(entries_, false, &Entry::isFolder) - entries_.begin());
  }
  void Show(int index) override {
    const auto show = entries_[index].show;  // a copy, because the call may add entries
    show();
  }

 private:
  struct Entry {
    std::string name;
    std::function<void()> show;
    bool isFolder = false;
  };

  static fs::path Start() { return Services::Current().folders.data; }
  void OpenFolder(const fs::path& folder) {
    folder_ = folder;
    List();
  }
  void OpenPath(const fs::path& path) {
    std::error_code unreadable;
    if (fs::is_directory(path, unreadable)) return OpenFolder(path);
    Put(IsPicture(path) ? ReadPicture(path) : nullptr, path.filename().string());
  }
  void AddFolder() {
    std::vector<Entry> folders, files;
    std::error_code unreadable;
    for (const auto& entry : fs::directory_iterator(folder_, unreadable)) {
      const fs::path path = entry.path();
      const std::string name = path.filename().string();
      if (entry.is_directory(unreadable)) {
        folders.push_back({name + "/", [this, path] { OpenFolder(path); }, true});
      } else if (IsPicture(path)) {
        files.push_back({name, [this, path, name] { Put(ReadPicture(path), name); }});
      }
    }
    for (auto* entries : {&folders, &files}) {
      std::ranges::sort(*entries, {}, &Entry::name);
      std::ranges::move(*entries, std::back_inserter(entries_));
    }
  }
  void AddIcon(const std::string& path) {
    entries_.push_back({path, [this, path] { Put(Catalogue::Current().Load<Texture>(path), path); }});
  }
  void AddIcons() {
    for (const masterdata::Skin& skin : game.tables.skinDictionary())
      AddIcon(fmt::format("Textures/Icons/Skins/SkinIcon_{}", skin.prefabId));
    for (const masterdata::ItemData& item : game.tables.itemDataDictionary()) {
      if (item.illustId != 0) AddIcon(fmt::format("Textures/Icons/ItemImages/ItemImage_{}", item.illustId));
    }
  }

  void Put(const std::shared_ptr<Texture>& texture, const std::string& name) {
    names_[picture_] = texture != nullptr || name.empty() ? name : name + " can't be read";
    RawImage& picture = *m_Pictures[picture_];
    picture.object().SetActive(texture != nullptr);
    picture.SetTexture(texture);
    if (texture != nullptr) picture.SetNativeSize();
    Describe();
  }
  void Reset() {
    m_Pictures[picture_]->rect().SetAnchoredPosition(glm::vec2(0));
    SetScale(1);
  }
  void SetScale(float scale) {
    m_Pictures[picture_]->object().SetLocalScale(glm::vec3(scale));
    Describe();
  }
  // Reads the scale. Invalid input is ignored, and 0 or less hides the picture.
  void ReadScale(const std::string& written) {
    const float scale = framework::ReadNumber(written, m_Pictures[picture_]->object().localScale().x);
    SetScale(std::isfinite(scale) ? std::max(0.f, std::round(scale * 10000) / 10000) : 1);
  }
  void Describe() {
    const RawImage& picture = *m_Pictures[picture_];
    scale_->SetSilently(fmt::format("{:g}", picture.object().localScale().x));
    if (picture.texture() == nullptr) return m_Words->SetText(names_[picture_]);
    const float scale = picture.object().localScale().x;
    m_Words->SetText(fmt::format("{}\n{} x {}, {:.0f} %", names_[picture_], picture.texture()->width,
                                 picture.texture()->height, scale * 100));
  }

  Graphic& Coloured() const { return isGround_ ? static_cast<Graphic&>(*m_Ground) : *m_Pictures[picture_]; }
  void ChooseLayer(int layer) {
    isGround_ = layer == kPictures;
    if (!isGround_) picture_ = layer;
    if (!isGround_) Describe();
    const Colour colour = Coloured().colour();
    for (int i = 0; i < 3; ++i) colours_[i]->Set(colour[i] * 100);
    Coloured().SetColour(colour);
  }
  void Paint() {
    Coloured().SetColour(
        {colours_[0]->value() / 100, colours_[1]->value() / 100, colours_[2]->value() / 100, 1});
  }

  fs::path folder_;
  std::vector<Entry> entries_;
  Ref<InputField> path_, scale_;
  std::vector<Ref<Slider>> colours_;
  std::array<std::string, kPictures> names_;  // name of the file or drawing that each picture shows
  int picture_ = 0;                           // index of the picture that is being edited
  bool isGround_ = false;
};

void AddPictures(PictureViewer& viewer) {
  Image& ground = theme::AddArea(*viewer.m_Room, "Ground", {}, theme::kPaperDeep, 0);
  ground.rect().Fill();
  ground.object().Add<Mask>();
  viewer.m_Ground = ground;
  for (auto& picture : viewer.m_Pictures) {
    Object& object = Object::Create("Picture", &ground.object());
    picture = object.Add<RawImage>();
    picture->SetTakesHits(false);
    object.SetActive(false);
  }
  auto& pointer = ground.object().Add<PointerTrigger>();
  pointer.Add(PointerTrigger::Drag, [&viewer](const PointerEvent& drag) { viewer.Move(drag.delta); });
  pointer.Add(PointerTrigger::Wheel, [&viewer](const PointerEvent& event) { viewer.Scale(event.wheel.y); });
  viewer.m_Words =
      theme::AddText(*viewer.m_Room, "Words", "", theme::kSmallSize, theme::kInk, TextAnchor::UpperCenter);
  viewer.m_Words->rect().Place({.5f, 1}, {0, -44}, {theme::kColumnWidth, 64});
}

}  // namespace

void AddPictureViewer(state::Game& game, const field::Map& map) {
  AddViewer<PictureViewer>(game, map, "PictureViewer", false, AddPictures);
}

}  // namespace devtools
