/*
 * Writes files of actions in memory and checks what their playback tells a receiver. File puts
 * values one after another into a binary stream, and ReadActions turns such a stream into
 * entities; ActionReadText's counterpart for people reads tables with tabs. An ActionExecutor, or
 * a Player that the engine steps, then moves through an action, while Log turns the notifications
 * into lines of text. Tests advance the time, take the lines gathered since the last look and
 * compare them, so both the order and the moment of a notification matter.
 */
#include <gmock/gmock.h>

#include "field/actions/action_player.h"
#include "field/actions/action_text.h"
#include "masterdata/forms/local_binary.h"

using namespace field;
using masterdata::BinaryWriter;
using masterdata::TableError;
using testing::ElementsAre;

namespace {

// Writes a file field by field. The type of an argument picks the overload and with it the bytes:
// 1 gives a 32-bit integer, 1.f a float and true a single byte, so the literals in Attack are part
// of the format.
class File {
 public:
  // The fold runs from left to right, which keeps the bytes in the order of the arguments.
  template <class... Values>
  File& Add(const Values&... values) {
    (Write(values), ...);
    return *this;
  }
  // The parameters turn a whole number into a float. Event(0, 1) writes two floats, whereas Add(0,
  // 1) would write two integers.
  File& Event(float begin, float end) { return Add(begin, end, std::int32_t{3}); }
  std::string Finish() { return writer_.Finish(); }

 private:
  // Without this overload a literal would convert to bool and be written as one byte.
  void Write(const char* text) { writer_.Write(std::string(text)); }
  // True is written as 2, and the flags of the spark are expected to read as true: a reader has to
  // accept more than 1.
  void Write(bool flag) { writer_.Write(static_cast<std::uint8_t>(flag ? 2 : 0)); }
  void Write(int number) { writer_.Write(static_cast<std::int32_t>(number)); }
  void Write(float number) { writer_.Write(number); }
  void Write(const glm::vec3& v) { Add(v.x, v.y, v.z); }
  void Write(const glm::quat& q) { Add(q.x, q.y, q.z, q.w); }

  BinaryWriter writer_;
};

// The constructor takes w first, the file has it last. Only y is negative, so a reader that mixed
// up the order would get the minus in another place.
const glm::quat kTurn(.5f, .5f, -.5f, .5f);
constexpr glm::vec3 kPlace(1, 2, 3), kScale(4, 5, 6);

// Returns the file of an attack animation that contains an event of each kind.
std::string Attack() {
  File file;
  // One action with its name and its length in seconds. The lists of events follow, one for each
  // kind and led by the number of its events; their order is fixed by the format.
  file.Add(1, "attack", 2.f);
  file.Add(1).Event(0, 1.5f).Add("swing");
  file.Add(1).Event(.5f, 1).Add("blade", "box", kPlace, kScale, kPlace, kTurn, "hand");
  file.Add(1).Event(.5f, .5f).Add("SE_SWING");
  file.Add(1).Event(.5f, 1).Add("spark", kPlace, kTurn, kScale, "hand", true, false, true);
  file.Add(1).Event(0, 1).Add("power", 2.5f);
  file.Add(1).Event(1, 1).Add("chest", "flash", false, true, false, kPlace, kTurn, kScale, "SE_HIT");
  file.Add(1).Event(0, 1).Add("combo", 7);
  file.Add(1).Event(1, 3).Add("orb", "fast", kPlace, kTurn, kScale, "hand", true, true, false);
  // Still belongs to the orb and tells how it flies. The test finds the 9 again as the height and
  // kScale as the offset from the end node.
  file.Add(.75f, "curve", "target", true, 1, .5f, glm::vec3(0, 9, 0), kScale);
  file.Add(1).Event(.25f, .25f).Add("ready");
  return file.Finish();
}

class Log : public IReceiver {
 public:
  std::vector<std::string> lines;
  CollisionParameter collision;
  EffectParameter effect, particle;
  // Empties the log, so that a check sees just what was told since the one before.
  std::vector<std::string> Take() { return std::exchange(lines, {}); }

  void NotifyAnimationStart(const std::string& name) override { lines.push_back("animation " + name); }
  void NotifyAnimationFinish(const std::string& name) override { lines.push_back("no animation " + name); }
  void NotifyCollisionStart(const CollisionParameter& c) override {
    collision = c;
    lines.push_back("collision " + c.name);
  }
  void NotifyCollisionFinish(const CollisionParameter& c) override {
    // Compares with the parameters of the last start, so a finish for a different collision shows
    // up in the lines.
    lines.push_back(c == collision ? "no collision" : "another collision");
  }
  void NotifyEffectStart(Effect&, const EffectParameter& p, const std::string& node) override {
    effect = p;
    lines.push_back("effect " + p.name + " at " + node);
  }
  void NotifyEffectFinish(Effect&) override { lines.push_back("no effect"); }
  void NotifyHitStart(Effect&, const EffectParameter& p, const std::string& node,
                      const std::string& soundId) override {
    lines.push_back("hit " + p.name + " at " + node + " with " + soundId);
  }
  void NotifyHitFinish(Effect&) override { lines.push_back("no hit"); }
  void NotifyParticleStart(Effect&, const EffectParameter& p, const std::string& node,
                           const std::string& argument) override {
    particle = p;
    lines.push_back("particle " + p.name + " at " + node + " " + argument);
  }
  void NotifyParticleFinish(Effect&) override { lines.push_back("no particle"); }
  void NotifyPlaySound(const std::string& soundId) override { lines.push_back("sound " + soundId); }
  void NotifyString(const std::string& name) override { lines.push_back("string " + name); }
};

}  // namespace

TEST(Actions, AFileIsToldAsTimePasses) {
  const ContentEntity content = ReadActions(Attack());
  ASSERT_EQ(content.actions.size(), 1u);
  Log log;
  ActionExecutor executor;
  int ended = 0;
  executor.onFinished = [&] { ++ended; };
  executor.Setup(content.actions[0], log);

  // The swing begins at 0 but isn't told yet, because no time has passed.
  executor.Update(0);
  EXPECT_TRUE(log.Take().empty());
  // The time is now .5, exactly where the blade, its sound and the spark begin. They wait for the
  // next step, in which the time goes beyond that.
  executor.Update(.5f);
  EXPECT_THAT(log.Take(), ElementsAre("animation swing", "string ready")) << "what begins at its end waits";
  executor.Update(.5f);
  EXPECT_THAT(log.Take(), ElementsAre("collision blade", "sound SE_SWING", "effect spark at hand"));
  EXPECT_EQ(log.collision.center, kPlace);
  EXPECT_EQ(log.collision.size, kScale);
  EXPECT_EQ(log.effect.rotation, kTurn);
  EXPECT_EQ(log.effect.scale, kScale);
  EXPECT_TRUE(log.effect.followPosition && !log.effect.followRotation && log.effect.objectVerticalBillboard);
  // At 1.25 the blade and the spark have ended at 1. The hit begins and ends at 1, so both are
  // told in one step, with its sound in between.
  executor.Update(.25f);
  EXPECT_THAT(log.Take(), ElementsAre("no collision", "no effect", "hit flash at chest with SE_HIT",
                                      "sound SE_HIT", "no hit", "particle orb at hand fast"));
  ASSERT_TRUE(log.particle.movingSetting);
  EXPECT_EQ(log.particle.movingSetting->height, 9);
  EXPECT_EQ(log.particle.movingSetting->endNodeName, "target");
  EXPECT_EQ(log.particle.movingSetting->endNodeOffset, kScale);

  // At 2.25 the action is over. Finishes that were told before come once more, so a receiver has
  // to bear a second one.
  executor.Update(1);
  EXPECT_THAT(log.Take(),
              ElementsAre("no animation swing", "no collision", "no effect", "no hit", "no particle"))
      << "all is finished at the end, animations once";
  EXPECT_EQ(ended, 1);
  executor.Update(1);
  EXPECT_EQ(ended, 1);
}

TEST(Actions, DamagedFilesAreRefused) {
  const std::string file = Attack();
  // Stops one byte short of the full size: a file cut at whatever place must be refused, also
  // between two lists.
  for (std::size_t size = 0; size < file.size(); ++size) {
    EXPECT_THROW(ReadActions(std::string_view(file).substr(0, size)), TableError) << size << " bytes";
  }
  // A count stands before its elements. The greater one is the maximum of 32 bits, for which a
  // reader must not expect data that isn't there.
  for (const int count : {-1, 0x7FFFFFFF}) {
    EXPECT_THROW(ReadActions(File().Add(count, "attack").Finish()), TableError);
    EXPECT_THROW(ReadActions(File().Add(1, "attack", 2.f, count).Finish()), TableError);
  }
  EXPECT_TRUE(ReadActions(File().Add(0).Finish()).actions.empty());
}

TEST(Actions, AReceiverMayBeginTheNextAction) {
  engine::Engine engine;
  // Starts another action from within a notification, while the player is still busy with the
  // events of the first.
  struct Chain : Log {
    Player* player = nullptr;
    void NotifyString(const std::string& name) override {
      Log::NotifyString(name);
      player->Play("second");
    }
  } log;
  ContentEntity content;
  for (const char* name : {"first", "second"}) {
    content.actions.emplace_back().name = name;
    content.actions.back().totalTime = 1;
  }
  StringEventEntity next;
  next.name = "next";
  AnimationEventEntity wave;
  wave.name = "wave";
  // Two events are due in the same step. The first switches to the other action, so the second
  // must not be told any more: "string next" is expected once.
  content.actions[0].strings = {next, next};
  content.actions[1].animations = {wave};
  Player& player = engine::Object::Create("figure").Add<Player>();
  log.player = &player;
  player.Setup(content, log);
  player.Play("first");
  engine.Step(.1f);
  engine.Step(.1f);
  EXPECT_THAT(log.Take(), ElementsAre("string next", "animation wave", "no animation wave"));
  player.pause = true;
  engine.Step(5);
  int ended = 0;
  player.onFinish = [&] { ++ended; };
  player.pause = false;
  // At most .3 of the action's one second has been played. Had the 5 seconds of the pause counted,
  // it would be over.
  engine.Step(.1f);
  EXPECT_EQ(ended, 0) << "a pause takes no time";
  for (int i = 0; i < 12; ++i) engine.Step(.1f);
  EXPECT_EQ(ended, 1);
}

TEST(Actions, PeopleWriteThemAsText) {
  const char* const kHead = "action\tlength\tfrom\tto\tkind\tname\tnode\ty\tflyTo\tflight\tarc\n";
  // Rows with the same name form one action even if another stands between them, so three rows
  // make two actions. Cells missing at the end of a row are allowed.
  const ContentEntity content = ReadActionText(std::string(kHead) +
                                               "wave\t2\t0\t2\tmotion\tView\n"
                                               "throw\t1\t.5\t.9\tflight\tball\thand\t3\thead\t.4\t5\n"
                                               "wave\t2\t1\t1\tsound\tSE\n");
  ASSERT_EQ(content.actions.size(), 2u);
  Log log;
  ActionExecutor executor;
  executor.Setup(content.actions[0], log);
  executor.Update(1.5f);
  EXPECT_THAT(log.Take(), ElementsAre("animation View", "sound SE"));
  executor.Setup(content.actions[1], log);
  // Drops whatever the change of actions may have told.
  log.Take();
  executor.Update(.6f);
  // The blank at the end is followed by the argument, which is empty here.
  EXPECT_THAT(log.Take(), ElementsAre("particle ball at hand "));
  EXPECT_EQ(log.particle.position, glm::vec3(0, 3, 0));
  EXPECT_EQ(log.particle.scale, glm::vec3(1));
  EXPECT_EQ(log.particle.movingSetting->height, 5);
  EXPECT_THROW(ReadActionText(std::string(kHead) + "wave\t2\t0\t2\tdance\n"), TableError);

  // Columns are found by their names, not by their places: this head has others than the first.
  // The size of a box is its extent in x and z, the height that in y, so 2 and 5 give (2, 5, 2).
  const ContentEntity fight = ReadActionText(
      "action\tlength\tfrom\tto\tkind\tname\tnode\ty\tsize\theight\n"
      "a\t2\t1\t2\thit\tstar\thead\t3\n"
      "a\t2\t1\t2\tbox\tDAMAGE_UP\thead\t1\t2\t5\n");
  const ActionEntity& action = fight.actions.at(0);
  EXPECT_EQ(action.hits.at(0).effectName + action.hits.at(0).nodeName, "starhead");
  EXPECT_EQ(action.collisions.at(0).collisionType, "BOX");
  EXPECT_EQ(action.collisions.at(0).size, glm::vec3(2, 5, 2));
}
