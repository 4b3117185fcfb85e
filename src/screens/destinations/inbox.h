#pragma once

namespace screens {

struct MyMessageBox {
  static constexpr char kName[] = "MyMessageBox";
};

struct PresentBox {
  static constexpr char kName[] = "PresentBox";
};

// Whether the inbox of Home is MyMessageBox or PresentBox. Developers can switch it.
inline bool opensMyMessages = true;

}  // namespace screens
