#include "field/labels/taken_places.h"

#include <gtest/gtest.h>

namespace field {

namespace {

// The first label lies on a button, the second one on an icon, and the third one is free.
TEST(TakenPlacesTest, EachWriterKeepsClearOfThoseBefore) {
  engine::Engine engine;
  auto& places = engine::Object::Create("places").Add<TakenPlaces>();
  const std::vector<LabelBox> button{{{100, 100}, {60, 60}}}, icon{{{300, 100}, {50, 50}}};
  places.Set(TakenPlaces::Controls, button);
  places.Set(TakenPlaces::Icons, icon);
  const auto shown = [&](TakenPlaces::Writer writer) {
    // One unit of the labels is two pixels.
    std::vector<LabelBox> labels{{{50, 50}, {40, 17}}, {{150, 50}, {40, 17}}, {{250, 50}, {40, 17}}};
    places.Arrange(writer, labels, 2);
    std::string at;
    for (const LabelBox& label : labels) at += label.shown ? 'x' : '-';
    return at;
  };
  EXPECT_EQ(shown(TakenPlaces::NamesOfPlaces), "--x");
  EXPECT_EQ(shown(TakenPlaces::NamesOfRegions), "--x");
  EXPECT_EQ(shown(TakenPlaces::NamesOfThings), "--x") << "what comes after it doesn't count";
  EXPECT_EQ(shown(TakenPlaces::NamesOfRegions), "---");
  places.Set(TakenPlaces::NamesOfThings, {});
  places.Set(TakenPlaces::Controls, {});
  EXPECT_EQ(shown(TakenPlaces::NamesOfRegions), "x-x");
}

}  // namespace

}  // namespace field
