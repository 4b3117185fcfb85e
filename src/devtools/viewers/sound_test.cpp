#include <fmt/format.h>

#include <array>
#include <map>

#include "app/sound/sound_manager.h"
#include "devtools/viewers/viewer.h"
#include "devtools/viewers/viewers.h"
#include "framework/objects/call.h"
#include "masterdata/tables/system.h"
#include "save/data_versions.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "ui/dialogs/message_box.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;

namespace {

using Category = app::SoundManager::Category;
constexpr std::pair<Category, const char*> kCategories[] = {
    {Category::SE, "Sounds, %"}, {Category::BGM, "Music, %"}, {Category::VOICE, "Voices, %"}};

// Plays every sound of the game, over each other or one at a time, and downloads or deletes the sound packs.
// When the viewer closes, the game's volumes are restored.
class SoundTest : public Viewer {
 public:
  using Viewer::Viewer;

  Wired<Text> m_Words{"m_Words"};

  void Play() {
    if (isPaused_ && IsHeard()) return Pause();  // goes on
    if (m_Selector->chosen() >= 0) Show(m_Selector->chosen());
  }
  void Pause() {
    isPaused_ = !isPaused_;
    app::SoundManager::instance().Pause(isPaused_);
  }
  void StopMusic() { app::SoundManager::instance().StopBGM(); }
  void StopSounds() { app::SoundManager::instance().StopSE(); }
  void Stop() {
    app::SoundManager::instance().Stop();
    sound_ = nullptr;
  }

  void OnUpdate() override {
    if (m_Selector->chosen() < 0) return;
    const char* state = !IsHeard() ? "silent" : isPaused_ ? "paused" : "plays";
    m_Words->SetText(m_Selector->names()[m_Selector->chosen()] + "\n" + state);
  }
  void OnCreate() override {
    Viewer::OnCreate();
    for (const auto& [category, words] : kCategories)
      volumes_[static_cast<std::size_t>(category)] = app::SoundManager::instance().GetVolume(category);
  }
  void OnDestroy() override {
    Stop();
    if (isPaused_) Pause();
    for (const auto& [category, words] : kCategories)
      app::SoundManager::instance().SetVolume(category, volumes_[static_cast<std::size_t>(category)]);
    Viewer::OnDestroy();
  }

 protected:
  void SetUp() override {
    Stop();
    m_Settings->AddChoice({"Music and sounds", "Music", "Sounds"}, All, [this](int shown) {
      shown_ = static_cast<Shown>(shown);
      List();
    });
    m_Settings->AddSwitch("One at a time", false, [this](bool isOn) { isAlone_ = isOn; });
    for (const auto& [category, words] : kCategories) {
      const float volume = volumes_[static_cast<std::size_t>(category)];
      m_Settings->AddSlider(words, {0, 100, volume * 100}, [category = category](float percent) {
        app::SoundManager::instance().SetVolume(category, percent / 100);
      });
    }
    AddPacks();
    Viewer::SetUp();
  }
  std::vector<std::string> Names() override {
    std::map<std::string, std::string> sheets;  // the cue sheet of each sound, by the sound's id
    for (const masterdata::Sound& sound : game.tables.soundDictionary())
      sheets.emplace(sound.id, sound.cueSheetName);
    for (const masterdata::SoundNonResident& sound : game.tables.soundNonResidentIdDictionary())
      sheets.emplace(sound.soundId, sound.cueSheetName);
    ids_.clear();
    std::vector<std::string> names;
    for (const auto& [id, sheet] : sheets) {
      const bool isMusic = id.starts_with("BGM_") || id.starts_with("ME_");  // ME_: short pieces of music
      if (shown_ == (isMusic ? Sounds : Music)) continue;
      ids_.push_back(id);
      names.push_back(fmt::format("{} ({})", id, sheet));
    }
    return names;
  }
  void Show(int index) override {
    if (isAlone_) Stop();
    if (isPaused_) Pause();
    sound_ = app::SoundManager::instance().Play(ids_[index]);
  }

 private:
  enum Shown { All, Music, Sounds };

  // Whether the last sound hasn't ended. It may be paused.
  bool IsHeard() const {
    return sound_ != nullptr && AudioKit::Current().StatusOf(sound_->playBack) != PlaybackStatus::Removed;
  }
  void AddPacks() {
    using OnDone = std::function<void()>;
    packs_ = m_Settings->AddText("The packs bring all sounds that didn't come with the game.");
    packBar_ = theme::AddProgressBar(*m_Settings->m_Column, "Packs", theme::kColumnWidth);
    packButtons_ = {m_Settings->AddButton("Download the sound packs",
                                          [this] {
                                            ChangePacks("Download all of them?",
                                                        "The packs are on their way.", "All packs are here.",
                                                        1, [this](const OnDone& done) {
                                                          app::SoundManager::instance().Install(
                                                              game.save.versions.soundVersion, done);
                                                        });
                                          }),
                    m_Settings->AddButton("Delete the sound packs", [this] {
                      ChangePacks("Delete all of them?", "The packs are going.", "The packs are gone.", 0,
                                  [](const OnDone& done) { app::SoundManager::instance().ClearCache(done); });
                    })};
  }
  // Asks the developer, and then downloads or deletes the sound packs. Meanwhile, the buttons are disabled,
  // as packs can't be deleted while they are being downloaded.
  void ChangePacks(const char* question, const char* meanwhile, const char* after, float share,
                   std::function<void(const std::function<void()>& done)> change) {
    const auto tell = [this](bool isBusy, const char* words) {
      for (const auto& button : packButtons_) button->SetInteractable(!isBusy);
      packs_->SetText(words);
    };
    const auto done = framework::WhileAlive(*this, [this, tell, after, share] {
      tell(false, after);
      packBar_->Set(share);
    });
    ui::MessageBox::ShowYesNo(question, "Sound packs",
                              framework::WhileAlive(*this,
                                                    [this, tell, meanwhile, change, done] {
                                                      tell(true, meanwhile);
                                                      packBar_->Set(0);
                                                      change(done);
                                                    }),
                              nullptr);
  }

  Ref<Text> packs_;  // the state of the sound packs
  Ref<Slider> packBar_;
  std::vector<Ref<Button>> packButtons_;
  Shown shown_ = All;
  std::vector<std::string> ids_;
  std::array<float, std::size(kCategories)> volumes_{};
  app::SoundManager::Handle sound_;
  bool isAlone_ = false, isPaused_ = false;
};

void AddButtons(SoundTest& test) {
  Object& room = *test.m_Room;
  test.m_Words = theme::AddText(room, "Words", "");
  test.m_Words->rect().Place({.5f, .7f}, {}, {theme::kColumnWidth, 100});
  constexpr std::pair<const char*, void (SoundTest::*)()> kButtons[] = {
      {"Play", &SoundTest::Play},
      {"Pause", &SoundTest::Pause},
      {"Stop music", &SoundTest::StopMusic},
      {"Stop sounds", &SoundTest::StopSounds}};
  constexpr float kStep = 124;
  float x = -1.5f * kStep;
  for (const auto& [words, press] : kButtons) {
    const auto button = theme::AddButton(room, words, words);
    button.label.SetFontSize(theme::kSmallSize);
    button.rect.Place({.5f, .4f}, {std::exchange(x, x + kStep), 0}, {kStep - 12, theme::kButtonHeight});
    button.button.onClick.AddFixed([&test, press = press] { (test.*press)(); });
  }
}

}  // namespace

void AddSoundTest(state::Game& game, const field::Map& map) {
  AddViewer<SoundTest>(game, map, "SoundTest", false, AddButtons);
}

}  // namespace devtools
