#pragma once

namespace screens {

struct MyMessageBox {
  static constexpr char kName[] = "MyMessageBox";
};

struct PresentBox {
  static constexpr char kName[] = "PresentBox";
};

// Which of them Home opens as the inbox. Developers switch it.
inline bool opensMyMessages = true;

}  // namespace screens
