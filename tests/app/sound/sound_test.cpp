/*
 * Tests the sound manager from the request for a sound to the voices that reach the output, and
 * the installation of sound packs from a server. The fixture replaces the audio output by one that
 * records each voice in `heard`, where tests read gain, position and whether it is paused or
 * stopped. A test first calls Initialize() for the sounds of the game itself, then Install() if it
 * needs music from the packs. Time passes only when the engine steps, through Run() or RunUntil().
 */
#include <gmock/gmock.h>

#include "app/sound/sound_manager.h"
#include "engine/files/files.h"
#include "engine/scene/catalogue.h"
#include "framework/http/curl_plugin.h"
#include "masterdata/store/folder_source.h"
#include "network/request/network_config.h"
#include "server/game_server.h"
#include "tests/engine/audio/recorded_output.h"
#include "tests/masterdata/store/add_database.h"
#include "tests/network/request/game_client.h"
#include "tests/support/log_guard.h"

namespace app {
namespace {

namespace fs = std::filesystem;
using Category = SoundManager::Category;
using Type = GameClient::Type;
using engine::PlaybackStatus;
using testing::ElementsAre;
using testing::IsEmpty;

// Plays the game's own sounds and records what would be heard. A server provides the sound packs.
class SoundTest : public testing::Test {
 protected:
  SoundTest() {
    framework::Client::Use(std::make_unique<framework::CurlPlugin>());
    engine::Catalogue::Current().SetAssets("assets");
    tables.LoadMasterData();
    // The tables load over several frames, and Initialize() hands them to the sound manager, so
    // the fixture waits until they are ready.
    client.RunUntil([this] { return tables.ready(); });
    audio = &engine::Object::Create("audio").Add<AudioManager>();
  }
  // The sound manager is a single instance that outlives the fixture. It has to let go of the
  // tables and the audio before the members below are destroyed.
  ~SoundTest() override { sounds.Release(); }

  void Initialize() { sounds.Initialize(tables, "project.json", {"CueSheet_System"}); }
  // Looks up the environment on the given server and waits for the answer. The callback writes to
  // a local variable, which is why the function must not return before it has run.
  void Connect(const server::GameServer& to) {
    network::NetworkConfig::metaEndpointPrefix = to.address();
    bool ready = false;
    std::make_shared<network::Meta>()->GetData([&](const network::MetaData& meta) {
      network::NetworkConfig::SetEnvironment(meta, 374);
      ready = true;
    });
    client.RunUntil([&] { return ready; });
  }
  // Connects and installs version "7" of the packs, which is also the name of their folder in the
  // cache. Returns when the callback has come.
  void Install() {
    Connect(server);
    bool installed = false;
    sounds.Install("7", [&] { installed = true; });
    client.RunUntil([&] { return installed; });
  }
  void Run(double seconds) {
    // Half a frame is taken off so that rounding can't add or lose one: Run(1) compares with 29.5
    // and makes 30 steps, and Run(.25) compares with 7 and makes 7.
    for (int frame = 0; frame < seconds * 30 - .5; ++frame) client.engine.Step(1 / 30.f);
  }
  PlaybackStatus StatusOf(const SoundManager::Handle& handle) { return kit.StatusOf(handle->playBack); }
  // Returns the gain of each sound that is playing.
  std::vector<float> Gains() const {
    std::vector<float> gains;
    for (const auto& [id, voice] : heard) {
      // A voice with gain 0 still counts as playing and is listed as 0.
      if (!voice.stopped && !voice.paused) gains.push_back(voice.mix.gain);
    }
    return gains;
  }

  // The order of these members matters, as they are destroyed from the last to the first. The
  // audio kit writes to `heard` and uses the client's engine, so it stands after both, and the
  // server outlasts the client.
  server::GameServer server{{.sounds = "assets/sound/packs"}};
  std::map<engine::AudioOutput::Voice, engine::RecordedOutput::Heard> heard;
  GameClient client;
  engine::AudioKit kit{client.engine, std::make_unique<engine::RecordedOutput>(heard)};
  masterdata::FolderSource folder{MASTERDATA_FOLDER};
  masterdata::Database& tables = AddDatabase({folder, folder, [] { return 0; }});
  engine::Ref<AudioManager> audio;
  SoundManager& sounds = SoundManager::instance();
};

TEST_F(SoundTest, PlaysASoundToItsEnd) {
  // Before Initialize() a call still gives a handle that can be stopped, but its playback id stays
  // 0 and nothing is heard.
  const auto silent = sounds.Play("SE_DECIDE");
  silent->Stop();
  EXPECT_EQ(silent->playBack, 0u) << "nothing is there yet";
  EXPECT_EQ(sounds.GetVolume(Category::SE), 0);

  Initialize();
  std::vector<std::string> ended;
  audio->onAudioStopped.Add([&](const auto& handle) { ended.push_back(handle->name); });
  const auto handle = sounds.Play("SE_DECIDE");
  EXPECT_EQ(StatusOf(handle), PlaybackStatus::Playing);
  EXPECT_THAT(heard, testing::SizeIs(1));
  // Three seconds are longer than the sound, so it ends by itself and reports that to
  // onAudioStopped once.
  Run(3);
  EXPECT_EQ(StatusOf(handle), PlaybackStatus::Removed);
  EXPECT_THAT(ended, ElementsAre("SE_DECIDE"));

  EXPECT_EQ(sounds.Play("SE_NOBODY_KNOWS"), nullptr);
  // Declared before the call, since the error is logged while Play() looks for the cue sheet.
  ExpectError missing("CueSheet_Field");
  EXPECT_EQ(sounds.Play("BGM_FIELD_01"), nullptr) << "its pack isn't there yet";
}

TEST_F(SoundTest, MusicGoesOnOrGivesWaySoftly) {
  Initialize();
  Install();
  const auto day = sounds.Play("BGM_FIELD_01", false);
  Run(1);
  // Asking for the music that is already playing returns the same handle and opens no second
  // voice.
  EXPECT_EQ(sounds.Play("BGM_FIELD_01", false), day) << "it isn't started anew";
  EXPECT_EQ(heard.size(), 1u);

  // Voices are numbered from 1 in the order they start, so heard[1] is the day music and heard[2]
  // the night music.
  const float before = heard[1].mix.gain;
  const auto night = sounds.Play("BGM_NIGHT", false);
  // After 7 frames the old piece is quieter but not yet silent, while the new one already plays.
  // Another 15 frames later the old voice has stopped.
  Run(.25);
  EXPECT_GT(heard[1].mix.gain, 0);
  EXPECT_LT(heard[1].mix.gain, before);
  EXPECT_FALSE(heard[2].stopped);
  Run(.5);
  EXPECT_TRUE(heard[1].stopped);

  // The music changes back quickly. The first piece is still fading out, so it starts anew.
  sounds.Play("BGM_FIELD_01", false);
  const auto again = sounds.Play("BGM_NIGHT", false);
  // The handle of a piece that is fading out isn't taken up again. A new one is made, and after a
  // second it is the only voice left.
  EXPECT_NE(again, night);
  Run(1);
  EXPECT_EQ(StatusOf(again), PlaybackStatus::Playing);
  EXPECT_THAT(Gains(), testing::SizeIs(1));
  sounds.StopBGM();
  Run(1);
  EXPECT_THAT(Gains(), IsEmpty());
}

TEST_F(SoundTest, CategoriesHaveVolumesAndStopAlone) {
  Initialize();
  Install();
  sounds.Play("BGM_FIELD_01", false);
  sounds.Play("SE_DECIDE");
  // A step of length 0 updates the mix without letting any time pass, so the gains before and
  // after the change can be compared.
  client.engine.Step(0);
  const float music = heard[1].mix.gain, effect = heard[2].mix.gain;
  sounds.SetVolume(Category::BGM, .5f);
  // Volumes are limited to 1. The effects were at full volume before, so 7 leaves their gain as it
  // was and GetVolume() returns 1.
  sounds.SetVolume(Category::SE, 7);
  client.engine.Step(0);
  EXPECT_FLOAT_EQ(heard[1].mix.gain, music / 2);
  EXPECT_FLOAT_EQ(heard[2].mix.gain, effect);
  EXPECT_EQ(sounds.GetVolume(Category::SE), 1);
  audio->Stop("BGM");
  EXPECT_TRUE(heard[1].stopped);
  EXPECT_FALSE(heard[2].stopped);
}

TEST_F(SoundTest, ASilencedGameIsSilentFromItsFirstSoundOn) {
  // The volume is set before Initialize() and must survive it. The sound then plays as a voice
  // with gain 0.
  sounds.SetVolume(Category::SE, 0);
  Initialize();
  sounds.Play("SE_DECIDE");
  EXPECT_THAT(Gains(), ElementsAre(0));
}

TEST_F(SoundTest, SoundsOfTheFieldComeFromTheirPlace) {
  Initialize();
  engine::Object& walker = engine::Object::Create("walker");
  sounds.Play("SE_DECIDE", glm::vec3(5, 0, 9));
  sounds.Play("SE_DECIDE", walker);
  // The walker moves after its sound has begun. The voice is found at the new place, so it follows
  // the object, while the other sound stays at its fixed point.
  walker.SetPosition({1, 2, 3});
  client.engine.Step(.01f);
  EXPECT_EQ(heard[1].mix.position, glm::vec3(5, 0, 9));
  EXPECT_EQ(heard[2].mix.position, glm::vec3(1, 2, 3));
  for (int i = 0; i < 20; ++i) sounds.Play("SE_DECIDE", glm::vec3(0));
  // By now 22 sounds with a place have been started, but there are only 16 sources for them,
  // beside three other children. When those sounds have ended, the next one takes a source that
  // exists and adds no child.
  EXPECT_EQ(audio->object().children().size(), 3u + 16u) << "sources are used again";
  Run(3);
  sounds.Play("SE_DECIDE", glm::vec3(0));
  EXPECT_EQ(audio->object().children().size(), 3u + 16u);
}

TEST_F(SoundTest, PausesWhileTheAppIsInTheBackground) {
  Initialize();
  sounds.Play("SE_POPUP_MESSAGE");
  sounds.Play("SE_POPUP_MESSAGE", glm::vec3(0));
  // This pauses the first sound but not the one with a place, as the end of the test shows: after
  // the return to the foreground only the first is still paused.
  sounds.PauseSE(true);
  client.engine.Focus(false);
  client.engine.Pause(true);
  Run(.25);
  EXPECT_TRUE(heard[1].paused && heard[2].paused);
  // Sounds asked for in the background open no voice at all, so `heard` keeps its two entries even
  // after the app has come back.
  for (int i = 0; i < 20; ++i) sounds.Play("SE_POPUP_MESSAGE", glm::vec3(0));
  Run(1);
  EXPECT_EQ(heard.size(), 2u) << "sources that are made now pause too";
  client.engine.Pause(false);
  client.engine.Focus(true);
  client.engine.Step(.01f);
  EXPECT_TRUE(heard[1].paused) << "the game itself had paused it";
  EXPECT_FALSE(heard[2].paused);
  EXPECT_EQ(heard.size(), 2u) << "what began in the background isn't heard later";
}

TEST_F(SoundTest, InstallsThePacksWhateverTheServerAnswersFirst) {
  Initialize();
  Connect(server);
  const fs::path folder = client.services.folders.cache / "SoundPacks";
  // Leaves a pack of an earlier version in the cache, which has to be gone once version 7 is
  // installed.
  engine::WriteFile(folder / "6/pack1.tar", "old");
  // One answer is an error and the other breaks off halfway. Each fault hits one request, so the
  // retry gets the proper file.
  server.Misbehave({.kind = server::Fault::Error, .path = "config.tar", .status = 503});
  server.Misbehave({.kind = server::Fault::Truncate, .path = "pack1.tar"});

  int installed = 0;
  sounds.Install("7", [&] { ++installed; });
  // The files are fetched one after the other, so the dialogs come in this order. Until the player
  // presses Retry, the failed file isn't in the folder and the callback hasn't run.
  for (const char* part : {"config.tar", "pack1.tar"}) {
    client.RunUntil([&] { return !client.dialogs.empty(); });
    EXPECT_EQ(client.dialogs.front().code, "11007") << part;
    EXPECT_FALSE(fs::exists(folder / "7" / part));
    EXPECT_EQ(installed, 0);
    client.Press(Type::Retry);
  }
  client.RunUntil([&] { return installed != 0; });
  EXPECT_FALSE(fs::exists(folder / "6"));
  EXPECT_EQ(StatusOf(sounds.Play("BGM_FIELD_01")), PlaybackStatus::Playing);

  // After a restart, the same sounds are installed from the disk, without the server.
  sounds.Release();
  server.Stop();
  Initialize();
  sounds.Install("7", [&] { ++installed; });
  // No frame has run since the call: with everything on the disk, the callback comes before
  // Install() returns. ClearCache() answers at once as well.
  EXPECT_EQ(installed, 2);
  EXPECT_EQ(StatusOf(sounds.Play("BGM_FIELD_01")), PlaybackStatus::Playing);
  sounds.ClearCache([&] { ++installed; });
  EXPECT_EQ(installed, 3);
  EXPECT_TRUE(fs::is_empty(folder));
}

TEST_F(SoundTest, ADamagedPackIsFetchedAgain) {
  Connect(server);
  for (const char* damaged : {"", "config.tar", "pack1.tar"}) {
    const fs::path pack = client.services.folders.cache / "SoundPacks/7" / damaged;
    // On the first pass nothing has been installed yet, so there is no file to cut. The later
    // passes shorten one file each to 300 bytes, and Install() must notice and fetch it again.
    if (fs::is_regular_file(pack)) fs::resize_file(pack, 300);
    Initialize();
    bool installed = false;
    sounds.Install("7", [&] { installed = true; });
    client.RunUntil([&] { return installed; });
    EXPECT_EQ(StatusOf(sounds.Play("BGM_FIELD_01")), PlaybackStatus::Playing) << damaged;
    sounds.Release();
  }
}

TEST_F(SoundTest, ADamagedConfigurationIsSilentOnce) {
  const ExpectError project("sound project"), sheet("cue sheet");
  // The first pass installs the packs, the second damages the configuration and the third changes
  // nothing. That music plays again on the third shows that the damaged file was replaced in
  // between.
  for (const bool isHeard : {true, false, true}) {
    const fs::path config = client.services.folders.cache / "SoundPacks/7/config.tar";
    if (!isHeard) {
      std::string bytes = engine::ReadFile(config).value();
      // Changes one byte and keeps the length, so the size of the file doesn't give the damage
      // away. Install() still finishes, but the music isn't found.
      bytes[bytes.find('{')] = '!';
      engine::WriteFile(config, bytes);
    }
    Initialize();
    Install();
    EXPECT_EQ(sounds.Play("BGM_FIELD_01") != nullptr, isHeard);
    sounds.Release();
  }
}

TEST_F(SoundTest, APageInPlaceOfAPackIsNoPack) {
  const fs::path pages = client.folder / "pages";
  // The spaces make the page longer than 512 bytes, the size of a tar header, so it can't be
  // refused just for being too short.
  engine::WriteFile(pages / "config.tar",
                    "<html>Welcome to this hotspot" + std::string(600, ' ') + "</html>");
  const server::GameServer hotspot({.sounds = pages});
  Initialize();
  Connect(hotspot);
  bool installed = false;
  sounds.Install("7", [&] { installed = true; });
  client.RunUntil([&] { return !client.dialogs.empty(); });

  // The same server now has the real packs, with the page overwritten, so pressing Retry is enough
  // to finish the installation.
  fs::copy("assets/sound/packs", pages, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
  client.Press(Type::Retry);
  client.RunUntil([&] { return installed; });
  EXPECT_EQ(StatusOf(sounds.Play("BGM_FIELD_01")), PlaybackStatus::Playing);
}

}  // namespace
}  // namespace app
