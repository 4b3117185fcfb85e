#include "app/system_ui/system_ui.h"

#include <fmt/chrono.h>
#include <spdlog/spdlog.h>

#include <ctime>

#include "framework/device/native_dialog.h"
#include "ui/roots/back_key.h"

namespace App::UI {

using engine::Object;
using Fwk::Core::NativeDialog;
using Fwk::Network::ConnectionManager;
using General::TimeManager;

namespace {

constexpr char kEarliest[] = "1970-01-01 00:00", kLatest[] = "2038-01-19 12:14";

std::string ToText(General::DateTime date) {
  return fmt::format("{:%Y-%m-%d %H:%M}", fmt::gmtime(date.time_since_epoch().count()));
}

std::optional<General::DateTime> ToDate(const std::string& text) {
  std::tm fields{};
  const char* end = strptime(text.c_str(), "%Y-%m-%d %H:%M", &fields);
  if (end == nullptr || *end != '\0') return std::nullopt;
  return General::DateTime(std::chrono::seconds(timegm(&fields)));
}

}  // namespace

// ---- Connecting sign

void SystemUI::OnStart() {
  Object* root = m_FindRoot();
  if (root == nullptr || m_ConnectingIconPrefab == nullptr) return;
  m_ConnectingIcon = engine::Instantiate(*m_ConnectingIconPrefab, root);
  ShowConnecting();
  m_Listener = ConnectionManager::AddListenerOfConnection([this](bool connecting) {
    m_ConnectionManagerConnecting = connecting;
    ShowConnecting();
  });
}

void SystemUI::OnDestroySingleton() {
  ConnectionManager::RemoveListenerOfConnection(m_Listener);
  if (m_ConnectingIcon) engine::Destroy(*m_ConnectingIcon);
}

std::shared_ptr<void> SystemUI::AddConnecting() {
  SystemUI* ui = instance();
  if (ui == nullptr) return nullptr;
  auto activity = ui->m_Activity.lock();
  if (activity == nullptr) {
    activity = std::shared_ptr<void>(ui, [ui = engine::Ref<SystemUI>(*ui)](void*) {
      if (ui) ui->ShowConnecting();
    });
    ui->m_Activity = activity;
    ui->ShowConnecting();
  }
  return activity;
}

void SystemUI::SetVisibleConnectingIcon(bool visible) {
  m_VisibleConnectingIcon = visible;
  ShowConnecting();
}

void SystemUI::ShowConnecting() {
  const bool connecting = m_ConnectionManagerConnecting || !m_Activity.expired();
  if (m_ConnectingIcon) m_ConnectingIcon->SetActive(connecting && m_VisibleConnectingIcon);
}

// ---- Windows

void SystemUI::ClearAll() {
  if (const Object* root = m_FindRoot()) {
    std::vector<engine::Ref<Object>> windows;
    for (const auto& child : root->children()) {
      if (!(m_ConnectingIcon == child.get())) windows.emplace_back(*child);
    }
    for (const auto& window : windows) engine::Destroy(*window);
  }
  m_ConnectionManagerConnecting = false;
  ShowConnecting();
}

// ---- Pickers

void SystemUI::BeginPicking() { m_PickerLock = Fwk::Scene::BackKey::Hold(); }

void SystemUI::EndPicking(bool decided) {
  m_PlaySound(decided);
  m_PickerLock = nullptr;
}

std::function<void(const std::string&)> SystemUI::TakeDate(std::function<void(DateTime)> onSet) {
  return [this, onSet = std::move(onSet)](const std::string& text) {
    EndPicking(true);
    if (const auto date = ToDate(text)) onSet(RoundToMinMax(*date));
  };
}

void SystemUI::NativeDatePickerDialog(DateTime dateTime, std::function<void(DateTime)> onSetDate) {
  BeginPicking();
  NativeDialog::NativeDatePickerDialog(ToText(dateTime), kEarliest, kLatest, *this,
                                       TakeDate(std::move(onSetDate)), [this] { EndPicking(false); });
}

void SystemUI::NativeTimePickerDialog(DateTime dateTime, std::function<void(DateTime)> onSetTime) {
  BeginPicking();
  NativeDialog::NativeTimePickerDialog(ToText(dateTime), *this, TakeDate(std::move(onSetTime)),
                                       [this] { EndPicking(false); });
}

void SystemUI::NativeImagePickerDialog(OnSetImage onSetImage) {
  BeginPicking();
  NativeDialog::NativeImagePickerDialog(
      *this,
      [this, onSetImage](const std::string& name) {
        const std::string data = NativeDialog::NativeImagePickerData();
        EndPicking(true);
        onSetImage(name, data.empty() ? std::nullopt : std::optional(data));
      },
      [this, onSetImage] {
        EndPicking(false);
        onSetImage("", std::nullopt);
      });
}

SystemUI::DateTime SystemUI::RoundToMinMax(DateTime date) {
  if (TimeManager::instance() == nullptr) return date;
  const std::int64_t seconds = TimeManager::DateToUnixTime(date);
  const std::int64_t held = std::clamp<std::int64_t>(seconds, 0, INT32_MAX);
  return held == seconds ? date : TimeManager::UnixTimeToDate(held);
}

}  // namespace App::UI
