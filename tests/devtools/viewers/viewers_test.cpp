/*
 * Opens the developers' viewers as screens of a running game, chooses from their lists and checks
 * what they show and that they lead back to the map. Open requests a screen and waits until its
 * list is filled; the tests then choose through the Selector and run frames until the result
 * appears. The fixture sends one request before it adds the viewers, so that the list of requests
 * isn't empty.
 */
#include "devtools/viewers/viewers.h"

#include "app/flow/sequence_setting.h"
#include "devtools/actors/attribute_icons.h"
#include "devtools/requests/request_keeper.h"
#include "devtools/viewers/figure_receiver.h"
#include "devtools/viewers/viewer.h"
#include "devtools/wires/primitive_renderer.h"
#include "engine/files/files.h"
#include "engine/scene/maths.h"
#include "engine/services/services.h"
#include "field/camera/camera_controller.h"
#include "field/player/character_figure.h"
#include "network/services/debug.h"
#include "network/services/shops.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/on_the_map.h"

namespace devtools {
namespace {

struct ViewersTest : wiring::OnTheMap {
  ViewersTest() {
    // Keeping must begin before the request below is sent, or the request viewer would have no
    // "/my/walkStones" to show.
    RequestKeeper::Begin();
    std::make_shared<network::services::MyWalkStones>()->Get([this](const auto&) { answered = true; });
    // Waits here because the callback writes to this fixture.
    game.RunUntil([this] { return answered; });
    AddActionViewer(*game.state, *game.map);
    AddEffectViewer(*game.state, *game.map);
    AddModelViewer(*game.state, *game.map);
    AddPictureViewer(*game.state, *game.map);
    AddSoundTest(*game.state, *game.map);
    AddTableViewer(*game.state, *game.map);
    AddRequestViewer(*game.state, *game.map);
  }

  bool answered = false;

  void Run(int frames) {
    for (int i = 0; i < frames; ++i) game.engine.Step(WholeGame::kFrame);
  }
  // The reference is good only while the screen is open; after going back, a test must open the
  // viewer again.
  Viewer& Open(const std::string& name) {
    game.flow().RequestChange(app::SequenceManager::Destination(name), true, false);
    Viewer* viewer = nullptr;
    game.RunUntil([&] {
      // Searched at each check, since the viewer comes into being only once the screen has
      // changed.
      for (const auto& root : game.engine.roots()) {
        if (auto* found = root->GetInChildren<Viewer>()) viewer = found;
      }
      return viewer != nullptr && !viewer->m_Selector->names().empty();
    });
    return *viewer;
  }
  static std::string Words(const Viewer& viewer) {
    // Throws if the viewer isn't one that shows text.
    return dynamic_cast<const TextViewer&>(viewer).m_Words->text();
  }
  // Gives the index of the first name that contains the part: "guard" in {"a", "player: guard"}
  // gives 1. Without a match it fails the test and returns the size of the list, which is no valid
  // index.
  static int Find(const Viewer& viewer, std::string_view part) {
    const auto& names = viewer.m_Selector->names();
    const auto found = std::ranges::find_if(names, [&](const auto& n) { return n.find(part) != n.npos; });
    EXPECT_NE(found, names.end()) << part;
    return static_cast<int>(found - names.begin());
  }
};

TEST_F(ViewersTest, EachShowsItsFirstAndItsLastAndLeadsBack) {
  for (const auto& [name, setting] : app::AllSequences()) {
    // Taken from the table of screens, so a viewer that is added to this group is tested without a
    // change here.
    if (setting.group != app::FadeGroup::Viewer) continue;
    SCOPED_TRACE(name);
    Viewer& viewer = Open(name);
    // The last entry comes first, so that choosing 0 afterwards is a real change in a list of
    // several.
    viewer.m_Selector->Choose(static_cast<int>(viewer.m_Selector->names().size()) - 1);
    Run(5);
    viewer.m_Selector->Choose(0);
    Run(5);
    viewer.OnClickBack();
    RunUntilMap();
    // A viewer may use the camera for itself, so the camera must stand at the map's viewpoint
    // again after leaving.
    const auto& eye = game.map->rig->viewpoint().position();
    EXPECT_LT(glm::distance(eye, game.map->mainCamera->cacheTransform().position()), .1f)
        << "the map has its camera back";
  }
}

TEST_F(ViewersTest, AnActionMovesTheFigureAndPlaysItsEffects) {
  Viewer& viewer = Open("ActionViewer");
  const auto& figure = *viewer.object().GetInChildren<FigureReceiver>();
  const auto& animator = *figure.object().Get<engine::Animator>();
  viewer.m_Selector->Choose(Find(viewer, ": jump"));
  game.RunUntil([&] { return animator.stateId() == engine::Animator::StateId("Base Layer.Jump"); });
  const auto playsAt = [this](const engine::Object* node) {
    const auto effects = game.map->effects->object().GetAllInChildren<field::EffectPlayer>();
    // Compares positions exactly: an effect counts only if it stands precisely where the part is.
    return std::ranges::any_of(
        effects, [&](const auto* effect) { return effect->object().position() == node->position(); });
  };
  game.RunUntil([&] { return playsAt(figure.object().Find(kMiddle)); });
  // Waits for the end of the effect too, after which the figure must be back in its ordinary
  // moves.
  game.RunUntil([&] { return !playsAt(figure.object().Find(kMiddle)); });
  EXPECT_EQ(animator.stateId(), engine::Animator::StateId(field::kFigureMoves));
}

TEST_F(ViewersTest, AnEffectStandsAsItsActionSays) {
  Viewer& viewer = Open("ActionViewer");
  Run(60);  // time for the camera to come to rest
  auto& figure = *viewer.object().GetInChildren<FigureReceiver>();
  engine::Object& node = *figure.object().Find(kMiddle);
  // Worked out once, before the cases move the part, which is why the camera has to be at rest.
  const glm::quat pitch = engine::FromEuler({90, 0, 0}), toCamera = field::TurnToCamera(node.position());
  struct {
    const char* what;
    field::EffectParameter parameter;
    float height;  // height of the part to which the effect is attached
    glm::quat rotation;
  } const cases[] = {
      {"as the part was", {.name = "510100501", .rotation = pitch}, 4, engine::FromEuler({0, 30, 0}) * pitch},
      {"as the part is",
       {.name = "510100501", .rotation = pitch, .followPosition = true, .followRotation = true},
       9,
       engine::FromEuler({0, 70, 0}) * pitch},
      {"to the camera", {.name = "510100501", .objectVerticalBillboard = true}, 4, toCamera}};
  // Each case starts the effect at height 4 and 30 degrees, then moves the part to 9 and 70
  // degrees. An effect that follows must end up at 9 and 70; one that doesn't keeps its height of
  // 4.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const auto stand = [&](float height, float degrees) {
      // The part is placed straight above the figure, so turning the figure about its vertical
      // axis afterwards doesn't shift it.
      node.SetPosition(figure.object().position() + glm::vec3(0, height, 0));
      figure.object().SetRotation(engine::FromEuler({0, degrees, 0}));
    };
    field::IReceiver::Effect effect;
    stand(4, 30);
    figure.NotifyEffectStart(effect, c.parameter, kMiddle);
    stand(9, 70);
    // One frame lets a following effect catch up with the moved part.
    Run(1);
    // A quaternion and its negative are the same rotation, hence the absolute value. The limit
    // allows about 1.6 degrees.
    EXPECT_GT(std::abs(glm::dot(effect->object().rotation(), c.rotation)), .9999f);
    EXPECT_NEAR(effect->object().position().y, figure.object().position().y + c.height, .01f);
    // Ends the effect so that it doesn't last into the next case.
    figure.NotifyEffectFinish(effect);
  }
}

TEST_F(ViewersTest, EfficaciesChangeWhatAHitCosts) {
  Viewer& viewer = Open("ActionViewer");
  viewer.m_Selector->Choose(Find(viewer, "player: snowball"));
  const auto& figure = *viewer.object().GetInChildren<FigureReceiver>();
  // Calculated afresh at each call from the current state of both figures: 100 at first, 150 under
  // Anger, and 100 again once all efficacies have ended.
  const auto harm = [&] { return HarmOf(100, AttributeType::Beat, figure.work, figure.target->work); };
  const auto click = [&](const std::string& entry) {
    // An entry that isn't there is skipped silently; the checks after the click would then fail.
    for (const auto& row : viewer.m_Settings->m_Column->children()) {
      if (row->name == entry) row->Get<engine::Button>()->Click();
    }
  };
  viewer.m_SettingsTitle->object().GetInParents<engine::Toggle>()->Set(true);
  EXPECT_EQ(harm(), 100);
  click("Anger");
  EXPECT_EQ(harm(), 150);
  const auto says = [&](const char* words) {
    const auto texts = viewer.m_Room->GetAllInChildren<engine::Text>();
    return std::ranges::any_of(texts,
                               [&](const auto* t) { return t->text().find(words) != std::string::npos; });
  };
  // The words in the room are read after a frame, while the harm above can be read at once.
  Run(1);
  EXPECT_TRUE(says("Anger has taken hold of the player"));
  click("ひろがるあめ玉");
  Run(1);
  EXPECT_TRUE(says("is left to the server"));
  click("End them all");
  EXPECT_EQ(harm(), 100);
}

TEST_F(ViewersTest, AHitShakesTheOtherFigureAndIsCounted) {
  Viewer& viewer = Open("ActionViewer");
  // One action of each side, so that both the player and the other figure get hit.
  for (const char* action : {"player: snowball", ": pounce"}) {
    SCOPED_TRACE(action);
    viewer.m_Selector->Choose(Find(viewer, action));
    const auto figures = viewer.object().GetAllInChildren<FigureReceiver>();
    // The figure that acts is the one with a target, and the target is the one to be shaken.
    const auto actor =
        std::ranges::find_if(figures, [](const auto* f) { return f->target.get() != nullptr; });
    ASSERT_NE(actor, figures.end());
    const engine::Object& hit = (*actor)->target->object();
    const glm::vec3 place = hit.localPosition();
    // First waits for the figure to leave its place, since the check for its return would
    // otherwise hold before the hit.
    game.RunUntil([&] { return hit.localPosition() != place; });
    EXPECT_NE(game.engine.Find("HitNumber"), nullptr);
    // Exact equality is meant: shaking must not leave the figure slightly displaced. The number
    // has to vanish too, so the next action starts with none.
    game.RunUntil([&] { return hit.localPosition() == place && game.engine.Find("HitNumber") == nullptr; });
  }
}

TEST_F(ViewersTest, EveryKindOfHitHasItsEffects) {
  const auto& table = game.map->effects->table();
  for (const HitEffects& hit : kHitEffects) {
    for (const char* effect : {hit.onAnimal, hit.onPlayer, hit.heavy})
      EXPECT_TRUE(table.contains(effect)) << effect;
    // A heavy hit must have more entries in the table than an ordinary one on the player.
    EXPECT_GT(table.find(hit.heavy)->second.size(), table.find(hit.onPlayer)->second.size())
        << NameOf(hit.kind);
  }
}

TEST_F(ViewersTest, WhereAFigureCanBeHitIsShownAsLongAsTheActionSays) {
  Viewer& viewer = Open("ActionViewer");
  const auto shapes = [&] { return viewer.object().GetAllInChildren<PrimitiveRenderer>(); };
  viewer.m_Selector->Choose(Find(viewer, "player: guard"));
  game.RunUntil([&] { return !shapes().empty(); });
  // Notes the types while the shapes exist, as they vanish when the action ends. Their order
  // doesn't matter.
  std::vector<PrimitiveType> types;
  for (const auto* shape : shapes()) types.push_back(shape->primitive.type);
  using enum PrimitiveType;
  EXPECT_THAT(types, testing::UnorderedElementsAre(SPHERE, BOX, CAPSULE));
  game.RunUntil([&] { return shapes().empty(); });
}

TEST_F(ViewersTest, ATableIsReadRowByRow) {
  Viewer& viewer = Open("TableViewer");
  viewer.m_Selector->Choose(Find(viewer, "ItemData"));
  // Choosing a table replaces the names by its rows, with the way back as the first entry. The
  // wait is needed before a row can be found.
  game.RunUntil([&] { return viewer.m_Selector->names().front() == "Other tables"; });
  viewer.m_Selector->Choose(Find(viewer, "500001000"));
  EXPECT_THAT(Words(viewer), testing::HasSubstr("id: 500001000\nnameTextId: 110011  ひろがるあめ玉"));
  viewer.m_Selector->Choose(0);
  // The real check is inside Find, which fails the test if the list of tables hasn't come back.
  EXPECT_GE(Find(viewer, "PlayerRank"), 0);
}

TEST_F(ViewersTest, ARequestIsKeptWithItsAnswer) {
  Viewer& viewer = Open("RequestViewer");
  viewer.m_Selector->Choose(Find(viewer, "/my/walkStones"));
  game.RunUntil([&] { return !Words(viewer).starts_with("waits"); });  // the newest may still be on its way
  EXPECT_THAT(Words(viewer),
              testing::AllOf(testing::HasSubstr("answer 200"), testing::HasSubstr("\"paidWalkStone\"")));
}

TEST_F(ViewersTest, EachRequestThatCanBeSentIsAnswered) {
  state::GameWork& work = game.state->work;
  const std::string& player = work.playerWork()->uniqId;
  int gifts = 0;
  // Gives the player two items and some stones first, so that requests which use them up can
  // succeed.
  for (const int item : {500001000, 500002000})
    std::make_shared<network::services::Debug::DebugAddItem>()->Post({player, item, 1}, [&] { ++gifts; });
  std::make_shared<network::services::Debug::DebugAddFreeWalkStone>()->Post(
      {player, 100}, [&](const auto& result) {
        // The server's answer holds the new stones; without this step the game would go on with
        // the old number.
        work.wallet().ReflectWalkStone(result.walkStone);
        ++gifts;
      });
  // Two items and one gift of stones make three answers.
  game.RunUntil([&] { return gifts == 3; });

  Viewer& viewer = Open("RequestViewer");
  // The viewer shows whatever is sent next, which could be for a part of the map that doesn't exist.
  int quiet = 0;
  game.RunUntil([&] {
    const auto& sent = RequestKeeper::entries();
    // Counts checks in a row without an open request, and a single open one sets the count back to
    // 0. Only after 61 quiet checks do the requests below begin.
    quiet = std::ranges::all_of(sent, [](const auto& entry) { return entry->isOver; }) ? quiet + 1 : 0;
    return quiet > 60;
  });
  viewer.m_SettingsTitle->object().GetInParents<engine::Toggle>()->Set(true);
  for (auto* button : viewer.m_Settings->object().GetAllInChildren<engine::Button>()) {
    SCOPED_TRACE(button->object().name);
    if (button->object().name == "Read the list again") continue;
    button->Click();
    game.RunUntil([&] { return Words(viewer).starts_with("answer"); });
    EXPECT_THAT(Words(viewer), testing::StartsWith("answer 200"));
    const Selector& list = *viewer.m_Selector;
    // The list must have moved to the new request as well, not only the text.
    EXPECT_THAT(list.names()[list.chosen()], testing::StartsWith("200"));
  }
}

TEST_F(ViewersTest, LeadsBackAlsoWhileTimeStandsStill) {
  Viewer& viewer = Open("ActionViewer");
  // Leaving must not depend on scaled time, which no longer advances. The viewer also has to
  // restore the scale, since the test doesn't.
  engine::Engine::Current().SetTimeScale(0);
  viewer.OnClickBack();
  RunUntilMap();
  EXPECT_EQ(engine::Engine::Current().clock().scale, 1);
}

TEST_F(ViewersTest, TheArrowsStayInATableAndInAFolder) {
  Viewer& tables = Open("TableViewer");
  tables.m_Selector->Choose(Find(tables, "ItemData"));
  game.RunUntil([&] { return tables.m_Selector->names().front() == "Other tables"; });
  const int last = static_cast<int>(tables.m_Selector->names().size()) - 1;
  // Entry 0 leads out of the table, so the arrows pass over it both ways: from 1 back to the last,
  // from there on to 1, then to 2.
  for (const auto& [by, chosen] : {std::pair(1, 1), {-1, last}, {1, 1}, {1, 2}}) {
    tables.m_Selector->Step(by);
    EXPECT_EQ(tables.m_Selector->chosen(), chosen);
  }
  tables.OnClickBack();
  RunUntilMap();

  const auto folder = engine::Services::Current().folders.data;
  // The folder is there to be stepped over: one step must reach the picture and not enter the
  // folder.
  std::filesystem::create_directories(folder / "a folder");
  ASSERT_TRUE(engine::WriteFile(folder / "broken.png", "no picture"));
  Selector& pictures = *Open("PictureViewer").m_Selector;
  pictures.Step(1);
  EXPECT_EQ(pictures.names()[pictures.chosen()], "broken.png");
}

TEST_F(ViewersTest, APictureThatCantBeReadSaysSo) {
  const auto folder = engine::Services::Current().folders.data;
  std::filesystem::create_directories(folder);
  // The ending in capitals must be recognized too, or the file wouldn't be listed.
  ASSERT_TRUE(engine::WriteFile(folder / "broken.PNG", "no picture"));
  Viewer& viewer = Open("PictureViewer");
  viewer.m_Selector->Choose(Find(viewer, "broken.PNG"));
  const auto texts = viewer.m_Room->GetAllInChildren<engine::Text>();
  EXPECT_EQ(texts.front()->text(), "broken.PNG can't be read");
}

TEST_F(ViewersTest, APathAndAScaleCanBeTyped) {
  const auto folder = engine::Services::Current().folders.data / "far" / "away";
  std::filesystem::create_directories(folder);
  // The length is given because the zeros would otherwise end the string at once. The six bytes
  // added below are two pixels of 24 bits.
  const std::string head("\0\0\2\0\0\0\0\0\0\0\0\0\2\0\1\0\30\0", 18);  // a TGA picture of 2 x 1 pixels
  ASSERT_TRUE(engine::WriteFile(folder / "two.TGA", head + "blubgr"));
  Viewer& viewer = Open("PictureViewer");
  // Imitates the end of typing: sets the text without an event, raises the one for the finished
  // entry, and returns what the viewer has made of the text.
  const auto type = [&](const char* row, const std::string& text) {
    auto& input = *viewer.m_Settings->m_Column->Find(row)->GetInChildren<engine::InputField>(true);
    input.SetSilently(text);
    input.onEndEdit.Raise(text);
    return input.text();
  };
  const auto words = [&] { return viewer.m_Room->GetAllInChildren<engine::Text>().front()->text(); };
  // A folder fills the list with its files, whereas the path of a file shows that file at once.
  type("File or folder", folder);
  EXPECT_GE(Find(viewer, "two.TGA"), 0);
  type("File or folder", folder / "two.TGA");
  EXPECT_EQ(words(), "two.TGA\n2 x 1, 100 %");
  // The order matters: "wide" is no number, so the value from the case before stays. Long
  // fractions are rounded to four places, and negative scales become 0.
  const std::pair<const char*, const char*> cases[] = {
      {"2.34567", "2.3457"}, {"wide", "2.3457"}, {"-2", "0"}, {"1.5", "1.5"}};
  for (const auto& [typed, kept] : cases) EXPECT_EQ(type("Scale", typed), kept);
  EXPECT_EQ(words(), "two.TGA\n2 x 1, 150 %");
  type("File or folder", "/no/such/picture.png");
  // Only the name of the file is shown, not its whole path.
  EXPECT_EQ(words(), "picture.png can't be read");
}

TEST_F(ViewersTest, ASearchFindsBothKindsOfKana) {
  Viewer& viewer = Open("TableViewer");
  // Takes the viewer's own handler away, because the names set below belong to no table.
  viewer.m_Selector->onChoose = [](int) {};
  viewer.m_Selector->SetNames({"ひろがるあめ玉", "ドリンク", "Drink"});
  // Hiragana and katakana count as equal, and so do capitals and small letters: "アメ" finds "あめ" at
  // 0.
  for (const auto& [part, found] : {std::pair("アメ", 0), {"どりん", 1}, {"dRINK", 2}}) {
    viewer.m_Selector->Search(part);
    // With a single match, one step must land on it wherever the choice stood before.
    viewer.m_Selector->Step(1);
    EXPECT_EQ(viewer.m_Selector->chosen(), found) << part;
  }
}

TEST_F(ViewersTest, ASearchNarrowsTheList) {
  Selector& models = *Open("ModelViewer").m_Selector;
  models.Search("pRoP 1");  // also finds props 10 to 16
  // Prop 1 and props 10 to 16 are eight matches, so eight steps go round them once and would
  // reveal a stray entry.
  for (int i = 0; i < 8; ++i) {
    models.Step(1);
    EXPECT_THAT(models.names()[models.chosen()], testing::StartsWith("Prop 1"));
  }
}

}  // namespace
}  // namespace devtools
