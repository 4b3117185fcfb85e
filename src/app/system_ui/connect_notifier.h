#pragma once

#include <cstdint>
#include <functional>

#include "framework/objects/call.h"

namespace App::UI {

// Counts the requests of a screen and tells when the first begins and the last ends. The screen's model owns
// it.
class ConnectNotifier {
 public:
  std::function<void()> onBeginConnecting, onFinishConnecting;

  void Connect() { SetConnecting(true); }
  void Disconnect() { SetConnecting(false); }
  void SetConnecting(bool connecting) {
    const std::int32_t before = m_ConnectCount;
    m_ConnectCount += connecting ? 1 : -1;
    if (before == 0 && m_ConnectCount > 0) {
      BeginConnecting();
    } else if (m_ConnectCount == 0) {
      FinishConnecting();
    }
  }
  bool connecting() const { return m_ConnectCount != 0; }

  // Without counting.
  void BeginConnecting() const { Fwk::Core::Call(onBeginConnecting); }
  void FinishConnecting() const { Fwk::Core::Call(onFinishConnecting); }
  void Clear() { *this = {}; }

 private:
  std::int32_t m_ConnectCount = 0;
};

}  // namespace App::UI
