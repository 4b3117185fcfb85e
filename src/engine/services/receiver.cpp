#include "engine/services/receiver.h"

#include <gps.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <mutex>
#include <string_view>
#include <thread>

namespace engine {

namespace {

// Milliseconds for which a place holds without news: some devices tell of theirs every two minutes.
constexpr std::int64_t kPatience = 150'000;

// The cable is out, or the phone's app has ended. libgps can't read that, and keeps what it read before.
bool IsLoss(std::string_view report) {
  return report.starts_with(R"({"class":"DEVICE",)") && report.find(R"("activated":0)") != report.npos;
}

}  // namespace

struct Receiver::Reports {
  struct Report {
    int number = 0;  // counts them
    GeoPoint place;
    double accuracy = 0;  // metres; 0: not told
    std::optional<float> heading;
  };

  void Take(const gps_fix_t& fix) {
    const bool isPlace =
        fix.mode >= MODE_2D && std::abs(fix.latitude) <= 85 && std::abs(fix.longitude) <= 180;
    const std::lock_guard lock(mutex);
    if (!isPlace) return;
    ++last.number;
    last.place = {fix.latitude, fix.longitude};
    last.accuracy = std::isfinite(fix.eph) ? fix.eph : 0;
    last.heading.reset();
    if (std::isfinite(fix.track)) last.heading = static_cast<float>(fix.track);
  }

  std::atomic<bool> isOver = false, hasGpsd = false, hasReceiver = false;
  std::mutex mutex;
  Report last;
};

Receiver::Receiver(const std::string& gpsd) : reports_(std::make_shared<Reports>()) {
  const std::size_t colon = std::min(gpsd.rfind(':'), gpsd.size());
  const std::string host = gpsd.substr(0, colon), port = gpsd.substr(std::min(colon + 1, gpsd.size()));
  std::thread([reports = reports_, host = host.empty() ? "localhost" : host,
               port = port.empty() ? DEFAULT_GPSD_PORT : port] {
    Listen(*reports, host, port);
  }).detach();
}

Receiver::~Receiver() { reports_->isOver = true; }

FixSource::Fault Receiver::fault() const {
  return !reports_->hasGpsd ? Fault::NoGpsd : !reports_->hasReceiver ? Fault::NoReceiver : Fault::None;
}

void Receiver::Listen(Reports& reports, const std::string& host, const std::string& port) {
  using namespace std::chrono_literals;
  constexpr int kWait = 200;  // milliseconds
  for (bool isTold = false; !reports.isOver; std::this_thread::sleep_for(1s)) {
    gps_data_t data{};
    reports.hasGpsd = gps_open(host.c_str(), port.c_str(), &data) == 0;
    if (!reports.hasGpsd) {
      reports.hasReceiver = false;
      if (!reports.isOver && !std::exchange(isTold, true))
        spdlog::warn("no gpsd answers at {}:{}", host, port);
      continue;
    }
    isTold = false;
    gps_stream(&data, WATCH_ENABLE | WATCH_JSON, nullptr);
    // After that, a receiver that was plugged in again needs a new start.
    for (std::int64_t silence = 0; !reports.isOver && silence < kPatience;) {
      if (!gps_waiting(&data, kWait * 1000)) {
        silence += kWait;
        continue;
      }
      char report[512]{};  // its beginning
      if (gps_read(&data, report, sizeof report - 1) < 0) break;
      if (IsLoss(report)) {
        reports.hasReceiver = false;
        continue;
      }
      if ((data.set & DEVICELIST_SET) != 0) reports.hasReceiver = data.devices.ndevices > 0;
      if ((data.set & MODE_SET) == 0) continue;
      silence = 0;
      reports.hasReceiver = true;
      reports.Take(data.fix);
    }
    gps_close(&data);
  }
}

// The time is that of this machine: the game compares it with its own, and old receivers are wrong by years.
std::optional<Fix> Receiver::At(std::int64_t now) {
  constexpr double kBest = 10, kWorst = 60, kVague = 200;  // metres
  Reports::Report report;
  {
    const std::lock_guard lock(reports_->mutex);
    report = reports_->last;
  }
  if (std::exchange(heard_, report.number) != report.number && report.accuracy < kVague) {
    const float heading = fix_ ? fix_->heading : 0;
    fix_ =
        Fix{now, report.place, report.heading.value_or(heading), std::clamp(report.accuracy, kBest, kWorst)};
  }
  if (fault() != Fault::None || (fix_ && now - fix_->time > kPatience)) fix_.reset();
  return fix_;
}

}  // namespace engine
