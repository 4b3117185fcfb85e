// Tests the receiver with a real gpsd, to which the test sends the data of a phone.
#include "engine/services/receiver.h"

#include <arpa/inet.h>
#include <fmt/chrono.h>
#include <fmt/format.h>
#include <gps.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <functional>
#include <glm/geometric.hpp>
#include <thread>

#include "tests/engine/services/home_town.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/patience.h"

namespace engine {
namespace {

using Fault = FixSource::Fault;

constexpr std::int64_t kSwitchedOn = 1'714'550'400'000;
constexpr float kNear = 2;  // tolerance for positions in metres

sockaddr_in Local(int port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<std::uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  return address;
}

// A port that is kept for gpsd or a phone. They may share it, because they ask for it by its number; programs
// that let the system choose get another one. The data goes to gpsd, which names the address, too.
struct Port {
  explicit Port(int type) : holder(socket(AF_INET, type | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;  // at all addresses
    socklen_t size = sizeof address;
    const int yes = 1;
    if (bind(holder, reinterpret_cast<const sockaddr*>(&address), size) != 0 ||
        setsockopt(holder, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes) != 0 ||
        getsockname(holder, reinterpret_cast<sockaddr*>(&address), &size) != 0)
      throw std::runtime_error("no port is free");
    number = ntohs(address.sin_port);
  }
  ~Port() { close(holder); }
  Port(const Port&) = delete;
  Port& operator=(const Port&) = delete;
  operator int() const { return number; }

  int holder, number = 0;
};

struct Gpsd {
  explicit Gpsd(int port, std::optional<int> source = {}, const char* kind = "udp") {
    const std::string door = folder.path / "door";  // control socket for adding devices
    const std::string control = std::to_string(port),
                      device = source ? fmt::format("{}://127.0.0.1:{}", kind, *source) : "";
    const char* words[] = {
        "gpsd", "-N", "-n", "-F", door.c_str(), "-S", control.c_str(), source ? device.c_str() : nullptr,
        nullptr};
    for (const char* path : {"/usr/sbin/gpsd", "/usr/local/sbin/gpsd"}) {
      if (posix_spawn(&pid, path, nullptr, nullptr, const_cast<char**>(words), environ) == 0) return;
    }
    throw std::runtime_error("gpsd can't be started");
  }
  ~Gpsd() {
    kill(pid, SIGKILL);
    waitpid(pid, nullptr, 0);
  }
  const TempFolder folder;
  pid_t pid = 0;
};

std::string Sentence(const std::string& words) {
  int sum = 0;
  for (const char c : words) sum ^= c;
  return fmt::format("${}*{:02X}\r\n", words, sum);
}

// Returns an angle in degrees and minutes, as GPS receivers write it.
std::string Angle(double degrees, int width) {
  return fmt::format("{:0{}}{:08.5f}", static_cast<int>(degrees), width, std::fmod(degrees, 1) * 60);
}

struct ReceiverTest : testing::Test {
  ~ReceiverTest() override { close(line); }

  // Returns the NMEA sentences for one second, with or without a position.
  static std::string Words(int second, const std::optional<GeoPoint>& place) {
    const std::tm time = fmt::gmtime(kSwitchedOn / 1000 + second);
    const std::string where =
        place ? fmt::format("{},N,{},E", Angle(place->latitude, 2), Angle(place->longitude, 3)) : ",,,";
    return Sentence(fmt::format("GPRMC,{:%H%M%S}.00,{},{},2.7,90.0,{:%d%m%y},,,{}", time, place ? 'A' : 'V',
                                where, time, place ? 'A' : 'N')) +
           Sentence(
               fmt::format("GPGGA,{:%H%M%S}.00,{},{},08,0.5,3.0,M,30.0,M,,", time, where, place ? 1 : 0));
  }
  void Send(int second, const std::optional<GeoPoint>& place) const {
    const std::string text = Words(second, place);
    const sockaddr_in to = Local(source);
    sendto(line, text.data(), text.size(), 0, reinterpret_cast<const sockaddr*>(&to), sizeof to);
  }
  static bool Wait(const std::function<bool()>& done) {
    for (Patience patience; !done() && !patience.isOver();)
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    return done();
  }
  // Sends a position, and returns what the receiver reports for that second once it has arrived.
  std::optional<Fix> Hear(int second, const std::optional<GeoPoint>& place) {
    const std::int64_t now = kSwitchedOn + second * 1000;
    Send(second, place);
    std::optional<Fix> fix;
    const auto isHeard = [&] {  // gpsd may first repeat the previous position
      fix = receiver.At(now);
      return fix && fix->time == now && glm::length(Way(*place, fix->place)) < kNear;
    };
    if (place) Wait(isHeard);
    return place ? fix : receiver.At(now);
  }

  // Waits until gpsd reports the first position. While it starts, it may miss some.
  bool Begin() {
    using Clock = std::chrono::steady_clock;
    Clock::time_point next;
    return Wait([&] {
      if (receiver.fault() == Fault::None && Clock::now() >= next) {
        Send(0, kHomeTown);
        next = Clock::now() + std::chrono::seconds(2);
      }
      return receiver.At(kSwitchedOn).has_value();
    });
  }

  const Port port{SOCK_STREAM}, source{SOCK_DGRAM};
  const int line = socket(AF_INET, SOCK_DGRAM, 0);
  Receiver receiver{fmt::format("127.0.0.1:{}", port.number)};
};

TEST_F(ReceiverTest, WaitsForGpsdAndForItsReturn) {
  EXPECT_EQ(receiver.fault(), Fault::NoGpsd);
  EXPECT_EQ(receiver.At(kSwitchedOn), std::nullopt);
  for (int second = 0; second < 100; second += 50) {
    const Gpsd gpsd(port, source);
    EXPECT_TRUE(Wait([&] {
      Send(second, kHomeTown);
      return receiver.At(kSwitchedOn + second * 1000).has_value() && receiver.fault() == Fault::None;
    }));
  }
  EXPECT_TRUE(Wait([&] { return receiver.fault() == Fault::NoGpsd; }));
  EXPECT_EQ(receiver.At(kSwitchedOn + 100'000), std::nullopt);
}

TEST_F(ReceiverTest, KnowsWhetherAnythingIsPluggedIn) {
  const Gpsd gpsd(port);
  EXPECT_TRUE(Wait([&] { return receiver.fault() == Fault::NoReceiver; }));
}

// A phone that saves its battery reports its position rarely. If it stops, the position expires in the end.
TEST_F(ReceiverTest, KeepsAPlaceForAsLongAsAnyDeviceTakes) {
  const Gpsd gpsd(port, source);
  ASSERT_TRUE(Begin());
  int second = 0;
  for (const int every : {1, 1, 1, 1, 1, 60, 120}) {
    for (int i = 1; i < every; ++i) EXPECT_TRUE(receiver.At(kSwitchedOn + (second + i) * 1000)) << second + i;
    second += every;
    ASSERT_TRUE(Hear(second, kHomeTown + GeoPoint{0, second * 1e-5}));
  }
  EXPECT_FALSE(receiver.At(kSwitchedOn + (second + 151) * 1000));
}

TEST_F(ReceiverTest, MissesWhoHasToldEachSecond) {
  const Gpsd gpsd(port, source);
  ASSERT_TRUE(Begin());
  int second = 1;
  for (; second <= 30; ++second) ASSERT_TRUE(Hear(second, kHomeTown + GeoPoint{0, second * 1e-5}));
  EXPECT_TRUE(receiver.At(kSwitchedOn + (second + 50) * 1000));
  EXPECT_EQ(receiver.fault(), Fault::None);
  second += 70;
  EXPECT_FALSE(receiver.At(kSwitchedOn + second * 1000));
  EXPECT_EQ(receiver.fault(), Fault::NoReceiver);
  Send(second, std::nullopt);
  EXPECT_TRUE(Wait([&] { return receiver.fault() == Fault::None; })) << "it is back, if in a tunnel";
}

// A phone with an app that waits for gpsd to connect.
struct Phone {
  explicit Phone(int port) : door(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    const int yes = 1;
    setsockopt(door, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    const sockaddr_in address = Local(port);
    if (bind(door, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 || listen(door, 4) != 0)
      throw std::runtime_error("the phone can't wait to be called");
  }
  ~Phone() {
    for (const int caller : callers) close(caller);
    close(door);
  }
  void Tell(const std::string& words) {
    for (int caller; (caller = accept(door, nullptr, nullptr)) >= 0;) callers.push_back(caller);
    for (const int caller : callers) send(caller, words.data(), words.size(), MSG_NOSIGNAL);
  }
  int door;
  std::vector<int> callers;
};

TEST_F(ReceiverTest, CallsAPhoneAgainThatWasGone) {
  const Port own(SOCK_STREAM);
  auto phone = std::make_unique<Phone>(own);
  const Gpsd gpsd(port, own, "tcp");
  int second = 0;
  const auto isHeard = [&] {
    phone->Tell(Words(++second, kHomeTown));
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    return receiver.At(kSwitchedOn + second * 1000).has_value();
  };
  ASSERT_TRUE(Wait(isHeard));
  phone.reset();
  ASSERT_TRUE(Wait([&] { return receiver.fault() == Fault::NoReceiver; }));
  std::this_thread::sleep_for(std::chrono::seconds(3));  // long enough for gpsd to give up
  phone = std::make_unique<Phone>(own);
  EXPECT_TRUE(Wait(isHeard));
}

// A second client of gpsd. It tells the test that gpsd has passed on a second, even without a position.
struct Witness {
  explicit Witness(int port) {
    gps_open("127.0.0.1", std::to_string(port).c_str(), &data);
    gps_stream(&data, WATCH_ENABLE | WATCH_JSON, nullptr);
  }
  ~Witness() { gps_close(&data); }
  bool Hears(int second) {
    if (gps_waiting(&data, 0)) gps_read(&data, nullptr, 0);
    return data.fix.time.tv_sec >= kSwitchedOn / 1000 + second;
  }
  gps_data_t data{};
};

// The way takes half an hour: a walk to the station with a tunnel, ten minutes by train, and a wait under a
// roof.
TEST_F(ReceiverTest, FollowsAWayWithATunnelAndATrain) {
  const Gpsd gpsd(port, source);
  ASSERT_TRUE(Begin());
  Witness witness(port);
  double metres = 0;
  std::optional<Fix> last;
  for (int second = 1; second <= 1800; ++second) {
    const bool isTunnel = second > 300 && second <= 420, isTrain = second > 600 && second <= 1200,
               isWaiting = second > 1200;
    metres += isTrain ? 20 : isWaiting ? 0 : 1.4;
    const double tremble = isWaiting ? 4 * std::sin(second * .7) : 0;
    const GeoPoint place = kHomeTown + GeoPoint{tremble / 110'925, metres / 91'700};
    const auto fix = Hear(second, isTunnel ? std::nullopt : std::optional(place));
    ASSERT_TRUE(fix) << second;
    if (isTunnel) {
      ASSERT_TRUE(Wait([&] { return witness.Hears(second); }));
      // Gives the receiver's thread time to read the data before the next second is sent.
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    if (!isTunnel) ASSERT_LT(glm::length(Way(place, fix->place)), kNear) << second;
    last = fix;
  }
  EXPECT_NEAR(last->heading, 90, 1);
}

}  // namespace
}  // namespace engine
