#include "field/entities/things/thing_view.h"

#include <gtest/gtest.h>

#include "engine/render/mesh.h"
#include "field/look/box_models.h"

namespace field {

namespace {

constexpr int kGift = 600010001;

}  // namespace

TEST(ThingForms, TheLidBesideAnOpenedBoxDoesNotWidenItsShadow) {
  const ThingForms closed(kGift), opened(OpenedBox(kGift));
  EXPECT_NEAR(opened.shadow->bounds.max.x, closed.shadow->bounds.max.x, .5f);
  EXPECT_GT(opened.shadow->bounds.max.x, 3);
}

}  // namespace field
