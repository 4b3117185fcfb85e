/*
 * Tests how attack and defence change a hit, and how efficacies are applied to actors and taken
 * back. The fixture has two actors and listens to the signals of `me`, the one who acts, so `news`
 * lists each success and failure in order. Execute() builds the efficacies from plain data and
 * runs them on both actors.
 */
#include <gmock/gmock.h>

#include "devtools/actors/actor_work.h"
#include "devtools/actors/attribute_icons.h"

using namespace devtools;
using enum AttributeType;
using testing::ElementsAre;

namespace {

using Whom = EfficacyWork::Whom;

struct Actors : testing::Test {
  Actors() {
    me.onEfficacySucceeded.Add(
        [this](const auto& efficacy, const ActorWork& on) { Tell(efficacy, on, " on "); });
    me.onEfficacyFailed.Add(
        [this](const auto& efficacy, const ActorWork& on) { Tell(efficacy, on, " fails on "); });
  }
  void Tell(const EfficacyWork& efficacy, const ActorWork& on, const char* how) {
    news.push_back(efficacy.data.name + how + (&on == &me ? "me" : "the other"));
  }
  void Execute(const std::vector<EfficacyWork::Data>& efficacies, bool force = false) {
    list.clear();
    for (const auto& data : efficacies) list.push_back(std::make_shared<EfficacyWork>(data));
    // ExecuteOneShot() removes what it has carried out from `list`. This copy keeps the
    // efficacies, so that a test can end them later.
    begun = list;
    ExecuteOneShot(list, {me, other}, force);
  }
  int Harm(AttributeType attribute) const { return HarmOf(100, attribute, me, other); }

  ActorWork me, other;
  EfficacyWorkList list, begun;
  std::vector<std::string> news;
};

TEST_F(Actors, AHitCostsWhatBothSidesMakeOfIt) {
  EXPECT_EQ(Harm(Fire), 100);
  me.attack.Add(FlagsOf(Fire, Light), 20, .5f);
  // Attack adds its value and then multiplies: (100 + 20) * 1.5 = 180. Cold isn't among the flags
  // and stays at 100.
  EXPECT_EQ(Harm(Fire), 180);
  EXPECT_EQ(Harm(Cold), 100);
  const int fur = other.defence.Add(FlagsOf(Cold, Fire), 10, 1);
  // Defence divides first and then subtracts: 180 / 2 - 10 = 80, and for cold 100 / 2 - 10 = 40.
  EXPECT_EQ(Harm(Fire), 80);
  EXPECT_EQ(Harm(Cold), 40);
  other.defence.Add(kAllAttributes, 0, -.5f);
  // A coefficient below 1 makes the hit worse: 100 / .5 = 200.
  EXPECT_EQ(Harm(Slash), 200);
  EXPECT_TRUE(other.defence.Remove(fur));
  EXPECT_FALSE(other.defence.Remove(fur));
  EXPECT_EQ(Harm(Cold), 200);
  other.defence.Add(FlagsOf(Beat), 1000, 0);
  EXPECT_EQ(Harm(Beat), 0) << "nobody is healed by a hit";
  other.defence.Add(FlagsOf(Slash), 0, -7);
  // The sum would be 1 - .5 - 7 = -6.5, but the divisor stops at .1, so 100 becomes 1000.
  EXPECT_EQ(Harm(Slash), 1000) << "nor open to everything";
}

TEST_F(Actors, EfficaciesTakeHoldOrFailOnEachByItself) {
  // Where nothing else is given, an efficacy goes to the other actor and changes the defence. An
  // accuracy of 0 fails.
  Execute({{.name = "skin", .whom = Whom::Myself, .coefficient = 1},
           {.name = "fear", .side = &ActorWork::attack, .coefficient = -.5f, .accuracy = 0},
           {.name = "night", .whom = Whom::All, .flags = FlagsOf(Dark), .value = 5}});
  EXPECT_THAT(news,
              ElementsAre("skin on me", "fear fails on the other", "night on me", "night on the other"));
  EXPECT_EQ(me.defence.GetCoefficient(kAllAttributes), 2);
  EXPECT_EQ(other.attack.GetCoefficient(kAllAttributes), 1);
  EXPECT_EQ(other.defence.GetValue(FlagsOf(Dark)), 5);
  // Ending takes back just what was applied. The failed fear changed nothing and can be ended too.
  for (const auto& efficacy : begun) efficacy->EndEfficacy();
  EXPECT_EQ(me.defence.GetCoefficient(kAllAttributes), 1);
  EXPECT_EQ(other.defence.GetValue(FlagsOf(Dark)), 0);

  // With `force`, even an accuracy of 0 succeeds.
  Execute({{.name = "fear", .side = &ActorWork::attack, .coefficient = -.5f, .accuracy = 0}}, true);
  EXPECT_EQ(news.back(), "fear on the other");
}

TEST_F(Actors, WhatRunsByTimeWaitsForTheServer) {
  Execute({{.name = "skin"}, {.name = "circle", .updateTrigger = EfficacyWork::UpdateTrigger::Time}});
  // What is triggered by time is left in the list and not carried out, so there is no news of it.
  ASSERT_EQ(list.size(), 1u);
  EXPECT_EQ(list[0]->data.name, "circle");
  EXPECT_THAT(news, ElementsAre("skin on the other"));
}

TEST_F(Actors, SignsStandInOneOrder) {
  me.defence.Add(FlagsOf(Light, Fire, Slash), 0, .5f);
  me.defence.Add(FlagsOf(Fire, Cold), 0, -.7f);
  // The coefficients add up: slash and light have +.5, fire .5 - .7 = -.2 and cold -.7. The order
  // follows neither the flags as given nor the strength, as fire stands before the weaker cold.
  EXPECT_THAT(StrongAttributes(me.defence), ElementsAre(Slash, Light));
  EXPECT_THAT(WeakAttributes(me.defence), ElementsAre(Fire, Cold));
}

}  // namespace
