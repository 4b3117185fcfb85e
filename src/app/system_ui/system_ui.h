#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/scene/catalogue.h"
#include "framework/clock/time_manager.h"
#include "framework/connection/connection_manager.h"
#include "framework/objects/singleton.h"

namespace App::UI {

// What lies above every screen: the sign that the game talks to the server, the windows of the system, and
// the device's own windows for picking a date, a time or a picture. One object of the first scene owns it.
class SystemUI : public Fwk::Core::SingletonBehaviour<SystemUI> {
 public:
  using DateTime = General::DateTime;

  // -- Settings
  std::shared_ptr<const engine::Template> m_ConnectingIconPrefab;
  std::function<engine::Object*()> m_FindRoot = [] { return nullptr; };  // the layer "Root System"
  std::function<void(bool decided)> m_PlaySound = [](bool) {};           // of a picker's end

  // -- The sign shows while requests are sent, or as long as anybody keeps what this returns.
  static std::shared_ptr<void> AddConnecting();
  bool visibleConnectingIcon() const { return m_VisibleConnectingIcon; }
  void SetVisibleConnectingIcon(bool visible);  // false hides it whatever happens

  // The back key is held until the player has chosen. Without a choice no date or time is set.
  void NativeDatePickerDialog(DateTime dateTime, std::function<void(DateTime)> onSetDate);
  void NativeTimePickerDialog(DateTime dateTime, std::function<void(DateTime)> onSetTime);
  // No data: nothing was chosen, or the picture can't be read.
  using OnSetImage = std::function<void(const std::string& name, const std::optional<std::string>& data)>;
  void NativeImagePickerDialog(OnSetImage onSetImage);
  // Into what the server's 32-bit times can hold.
  static DateTime RoundToMinMax(DateTime date);

  // Takes all windows away.
  void ClearAll();

  void OnStart() override;

 protected:
  void OnDestroySingleton() override;

 private:
  void ShowConnecting();
  void BeginPicking();
  void EndPicking(bool decided);
  std::function<void(const std::string&)> TakeDate(std::function<void(DateTime)> onSet);

  engine::Ref<engine::Object> m_ConnectingIcon;
  std::weak_ptr<void> m_Activity;  // of all who wait
  bool m_ConnectionManagerConnecting = false;
  bool m_VisibleConnectingIcon = true;
  Fwk::Network::ConnectionManager::ConnectionEvent::Id m_Listener = 0;
  std::shared_ptr<void> m_PickerLock;
};

}  // namespace App::UI
