/*
 * Tests how resources and textures are loaded over frames, shared between callers and forgotten.
 * The fixture registers makers for two folders, and `made` counts how often they run, which tells
 * a fresh load from one that was shared or kept. Callbacks write to `log`, and since loading
 * happens in engine.Step(), the tests look at the log both before and after a step.
 */
#include <gmock/gmock.h>

#include "app/resources/resource.h"
#include "app/resources/texture_loader.h"

namespace app {
namespace {
using testing::ElementsAre;
using testing::IsEmpty;
using Word = std::shared_ptr<std::string>;

// Provides words below "Words/" and pictures below "Textures/Icons/Items/", except those named "missing".
struct ResourceLoaderTest : testing::Test {
  ResourceLoaderTest() {
    auto& catalogue = engine::Catalogue::Current();
    catalogue.AddFolder<std::string>("Words/", [this](std::string_view path) {
      ++made;
      // Cuts off the six characters of "Words/", so "Words/a" gives the word "a". A missing word
      // returns null but has been counted by then.
      return path.ends_with("missing") ? nullptr : std::make_shared<std::string>(path.substr(6));
    });
    catalogue.AddFolder<engine::Texture>("Textures/Icons/Items/", [this](std::string_view path) {
      ++made;
      return path.ends_with("missing") ? nullptr : std::make_shared<engine::Texture>(1, 1);
    });
  }
  std::function<void(const Word&)> Note(std::string who = "") {
    // `who` is copied into the callback, as that may run frames after Note() has returned.
    return [this, who](const Word& word) { log.push_back(who + (word ? *word : "nothing")); };
  }
  // Empties the log as it returns it, so each check sees only what came since the last one.
  std::vector<std::string> TakeLog() { return std::exchange(log, {}); }

  engine::Engine engine;
  ResourceLoader& loader = engine::Object::Create("loader").Add<ResourceLoader>();
  TextureLoader& textures = engine::Object::Create("textures").Add<TextureLoader>();
  int made = 0;
  std::vector<std::string> log;
};

TEST_F(ResourceLoaderTest, LoadsAFewAFrameAndEachOnlyOnce) {
  for (const char* path : {"Words/a", "Words/b", "Words/missing", "Words/c", "Words/d"}) {
    Resource::Load<std::string>(path, Note());
  }
  Resource::Load<std::string>("Words/a", Note("too: "));
  EXPECT_THAT(log, IsEmpty());
  engine.Step(0);
  // One step makes four resources: a, b, missing and c. The second request for a joins the first
  // and is answered right after it, so it takes no place of its own, and a missing word uses up a
  // place like any other.
  EXPECT_THAT(TakeLog(), ElementsAre("a", "too: a", "b", "nothing", "c"));
  engine.Step(0);
  EXPECT_THAT(TakeLog(), ElementsAre("d"));
  // Six requests, but five makes, as a was made once.
  EXPECT_EQ(made, 5);
}

TEST_F(ResourceLoaderTest, StaysLoadedAsLongAsSomebodyHasIt) {
  Word held;
  Resource::Load<std::string>("Words/a", [&](const Word& word) { held = word; });
  engine.Step(0);
  Resource::Load<std::string>("Words/a", Note());
  EXPECT_THAT(TakeLog(), ElementsAre("a"));  // already loaded when the call returns
  EXPECT_EQ(made, 1);
  // Drops the last reference, so the next request has to make the word again and wait for a step.
  held = nullptr;
  Resource::Load<std::string>("Words/a", Note());
  EXPECT_THAT(log, IsEmpty());
  engine.Step(0);
  EXPECT_THAT(log, ElementsAre("a"));
  EXPECT_EQ(made, 2);
}

TEST_F(ResourceLoaderTest, AnswerGoesWithItsOwnerAndIsHeldByNobody) {
  struct Owner : engine::Component {};
  engine::Object& object = engine::Object::Create("owner");
  Owner& gone = object.Add<Owner>();
  Owner& stays = engine::Object::Create("stays").Add<Owner>();
  std::weak_ptr<std::string> seen;
  Resource::LoadFor<std::string>(gone, "Words/a", Note("gone: "));
  Resource::LoadFor<std::string>(stays, "Words/a", [&](const Word& word) { seen = word; });
  // The owner goes while its request is still waiting, so its note must stay silent. The other
  // owner asked for the same word, which is therefore still made.
  engine::DestroyNow(object);
  engine.Step(0);
  EXPECT_THAT(log, IsEmpty());
  EXPECT_EQ(made, 1);
  // The callback kept only a weak pointer. It has expired, so the loader itself holds no word once
  // it has answered.
  EXPECT_TRUE(seen.expired());
}

TEST_F(ResourceLoaderTest, TexturesAreSharedAndScreensForgetTheirOwn) {
  const auto note = [this](const char* who) {
    return [this, who](const std::string&, const TextureLoader::Texture& texture) {
      log.push_back(std::string(who) + (texture ? "" : ": nothing"));
    };
  };
  std::string item = TextureLoader::GetFullPath("ItemIcon_000000001", TextureLoader::TextureKind::IconItems);
  EXPECT_EQ(item, "Textures/Icons/Items/ItemIcon_000000001");
  // Without a name there is nothing to load: the call returns false and the note is never used.
  EXPECT_FALSE(textures.Load(TextureLoader::GetFullPath("", TextureLoader::TextureKind::IconItems),
                             note("never"), false));

  // The screen closes before its texture has loaded, so it must not be notified.
  textures.Load(item, note("of the screen"), true);
  textures.UnloadAllDependsOnSequence();
  engine.Step(0);
  EXPECT_THAT(TakeLog(), IsEmpty());

  textures.Load(item, note("screen"), true);
  textures.Load(item, note("map"), false);
  textures.Load("Textures/Icons/Items/missing", note("missing"), false);
  textures.UnloadAllDependsOnSequence();  // the map needs the same texture, so it still loads
  engine.Step(0);
  EXPECT_THAT(TakeLog(), ElementsAre("screen", "map", "missing: nothing"));

  // The loader keeps the texture, although nothing uses it any more.
  made = 0;
  // Unload() clears the string it is given, so the path is copied first for the loads below.
  const std::string path = item;
  textures.Unload(item);
  EXPECT_EQ(item, "");
  textures.Load(path, note("later"), true);
  textures.Load("Textures/Icons/Items/missing", note("missing"), false);
  // Both answers come without a step and without a make. The loader remembers even that a texture
  // was missing.
  EXPECT_THAT(TakeLog(), ElementsAre("later", "missing: nothing"));
  EXPECT_EQ(made, 0);
  // Only this empties what the loader keeps, so the next load waits for a step and makes the
  // texture again.
  textures.UnloadAll();
  textures.Load(path, note("anew"), true);
  EXPECT_THAT(log, IsEmpty());
  engine.Step(0);
  EXPECT_EQ(made, 1);
}

}  // namespace
}  // namespace app
