#include "app/boot/busy_sign.h"

#include "tests/engine/canvas/canvas_test.h"

namespace app {
namespace {

using namespace engine;

TEST_F(CanvasTest, TheWheelIsSeenOnlyByThoseWhoWait) {
  Object& sign = Instantiate("sign", root.get(), BuildBusySign);
  const auto isSeen = [&] { return sign.Get<CanvasGroup>()->alpha() > 0; };
  for (int wait = 0; wait < 3; ++wait) {  // waits that are too short to show the sign
    sign.SetActive(true);
    Frame(6);
    EXPECT_FALSE(isSeen());
    sign.SetActive(false);
    Frame();
  }
  sign.SetActive(true);
  Frame(10);
  EXPECT_LT(sign.Get<CanvasGroup>()->alpha(), .2f) << "it may be over just now";
  Frame(15);
  EXPECT_EQ(sign.Get<CanvasGroup>()->alpha(), 1);
}

}  // namespace
}  // namespace app
