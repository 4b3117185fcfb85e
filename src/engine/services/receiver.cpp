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

// Milliseconds for which a place stays valid without news. Some devices only report theirs every two minutes.
constexpr std::int64_t kPatience = 150'000;

// HOST[:PORT]
struct Address {
  explicit Address(std::string_view text)
      : host(text.substr(0, text.rfind(':'))), port(text.substr(std::min(host.size() + 1, text.size()))) {}
  bool Answers() const {
    gps_data_t line{};
    const bool isOpen = gps_open(host.c_str(), port.c_str(), &line) == 0;
    if (isOpen) gps_close(&line);
    return isOpen;
  }
  std::string host, port;
};

// Whether a report says that a device was lost: its cable was unplugged, or the phone's app has ended. libgps
// can't parse that report, and keeps its older data.
bool IsLoss(std::string_view report) {
  return report.starts_with(R"({"class":"DEVICE",)") && report.find(R"("activated":0)") != report.npos;
}

// Returns the address of the phone in a report, or nullopt if the device isn't a phone that gpsd connects to.
std::optional<Address> PhoneOf(std::string_view report) {
  constexpr std::string_view kCalled = R"("path":"tcp://)";
  const std::size_t begin = report.find(kCalled);
  if (begin == report.npos) return std::nullopt;
  report.remove_prefix(begin + kCalled.size());
  return Address(report.substr(0, report.find('"')));
}

}  // namespace

struct Receiver::Reports {
  struct Report {
    int number = 0;  // counts reports with a place
    GeoPoint place;
    double accuracy = 0;  // metres; 0: unknown
    std::optional<float> heading;
  };

  void Take(const gps_fix_t& fix) {
    const bool isPlace =
        fix.mode >= MODE_2D && std::abs(fix.latitude) <= 85 && std::abs(fix.longitude) <= 180;
    const std::lock_guard lock(mutex);
    ++heard;
    isSilent = false;
    if (!isPlace) return;
    ++last.number;
    last.place = {fix.latitude, fix.longitude};
    last.accuracy = std::isfinite(fix.eph) ? fix.eph : 0;
    last.heading.reset();
    if (std::isfinite(fix.track)) last.heading = static_cast<float>(fix.track);
  }

  std::atomic<bool> isOver = false, hasGpsd = false, hasReceiver = false, isSilent = false;
  std::mutex mutex;
  int heard = 0;  // number of all reports, also of those without a place
  Report last;
};

Receiver::Receiver(const std::string& gpsd) : reports_(std::make_shared<Reports>()) {
  Address address(gpsd);
  if (address.host.empty()) address.host = "localhost";
  if (address.port.empty()) address.port = DEFAULT_GPSD_PORT;
  std::thread([=, reports = reports_] { Listen(*reports, address.host, address.port); }).detach();
}

Receiver::~Receiver() { reports_->isOver = true; }

FixSource::Fault Receiver::fault() const {
  if (!reports_->hasGpsd) return Fault::NoGpsd;
  return !reports_->hasReceiver || reports_->isSilent ? Fault::NoReceiver : Fault::None;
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
    // Tests a lost phone after every few waits. Gpsd is only asked to connect again once the phone answers,
    // because it forgets a phone that is still gone.
    constexpr int kCallAfter = 5;  // in periods of kWait
    std::optional<Address> phone;
    int waits = 0;
    // After a long silence, the connection is opened again, as a receiver that was plugged in again may need
    // that.
    for (std::int64_t silence = 0; !reports.isOver && (phone || silence < kPatience);) {
      if (!gps_waiting(&data, kWait * 1000)) {
        silence += kWait;
        if (phone && ++waits % kCallAfter == 0 && phone->Answers()) {
          phone.reset();
          gps_stream(&data, WATCH_ENABLE | WATCH_JSON, nullptr);
        }
        continue;
      }
      char report[512]{};  // the beginning of the report
      if (gps_read(&data, report, sizeof report - 1) < 0) break;
      if (IsLoss(report)) {
        reports.hasReceiver = false;
        phone = PhoneOf(report);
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

// Notices a receiver that has fallen silent, such as a phone whose app has ended or that is out of reach. In
// a tunnel, reports continue, only without a place.
void Receiver::Attend(std::int64_t now) {
  constexpr std::int64_t kOften = 10'000, kLongForThose = 60'000;  // milliseconds
  constexpr int kSteady = 10;                                      // reports in a row; gpsd repeats some
  const std::int64_t silence = now - heardAt_;
  if (std::exchange(heard_, reports_->heard) != reports_->heard) {
    often_ = silence < kOften ? often_ + 1 : 0;
    heardAt_ = now;
  } else if (often_ >= kSteady && silence > kLongForThose) {
    reports_->isSilent = true;
  }
}

// Returns the current fix, with the time of this machine: the game compares it with its own clock, and old
// receivers are wrong by years.
std::optional<Fix> Receiver::At(std::int64_t now) {
  constexpr double kBest = 10, kWorst = 60, kVague = 200;  // metres
  Reports::Report report;
  {
    const std::lock_guard lock(reports_->mutex);
    report = reports_->last;
    Attend(now);
  }
  if (std::exchange(placed_, report.number) != report.number && report.accuracy < kVague) {
    const float heading = fix_ ? fix_->heading : 0;
    fix_ =
        Fix{now, report.place, report.heading.value_or(heading), std::clamp(report.accuracy, kBest, kWorst)};
  }
  if (fault() != Fault::None || (fix_ && now - fix_->time > kPatience)) fix_.reset();
  return fix_;
}

}  // namespace engine
