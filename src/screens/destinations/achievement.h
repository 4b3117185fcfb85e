#pragma once

namespace screens {

struct Achievement {
  static constexpr char kName[] = "Achievement";
};

}  // namespace screens
