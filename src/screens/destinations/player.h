#pragma once

namespace screens {

struct PlayerStatus {
  static constexpr char kName[] = "PlayerStatus";
};

struct SkinSelection {
  static constexpr char kName[] = "SkinSelection";
};

struct OptionSetting {
  static constexpr char kName[] = "OptionSetting";
};

}  // namespace screens
