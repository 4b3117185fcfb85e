#pragma once

namespace screens {

struct MyMessageBox {
  static constexpr char kName[] = "MyMessageBox";
};

struct PresentBox {
  static constexpr char kName[] = "PresentBox";
};

// Which of them is Home's inbox. Developers switch it.
inline bool msMyMessageBoxEnable = true;

}  // namespace screens
