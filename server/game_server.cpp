#include "server/game_server.h"

#include <fmt/chrono.h>
#include <fmt/format.h>
#include <httplib.h>
#include <spdlog/sinks/rotating_file_sink.h>
#include <spdlog/sinks/stdout_sinks.h>
#include <spdlog/spdlog.h>
#include <sys/socket.h>
#include <sys/stat.h>

#include <condition_variable>
#include <mutex>
#include <optional>
#include <random>
#include <stdexcept>
#include <thread>
#include <vector>

#include "server/api.h"
#include "server/connections.h"
#include "server/downloads.h"
#include "server/help.h"
#include "server/spoil.h"

namespace server {

namespace {

using Clock = std::chrono::steady_clock;

constexpr char kHost[] = "127.0.0.1";
constexpr std::string_view kApi = "/api/v1";

constexpr size_t kLongestBody = 1 << 20;  // bytes; several times the game's largest request

// Opens the log, which has one line for each request. Other users of the machine can't read it.
std::shared_ptr<spdlog::logger> OpenLog(const std::filesystem::path& file) {
  if (file.empty()) return nullptr;
  spdlog::file_event_handlers handlers;
  handlers.after_open = [](const std::string&, std::FILE* opened) { fchmod(fileno(opened), 0600); };
  const spdlog::sink_ptr sink = file == "-"
                                    ? spdlog::sink_ptr(std::make_shared<spdlog::sinks::stdout_sink_mt>())
                                    : std::make_shared<spdlog::sinks::rotating_file_sink_mt>(
                                          file.string(), 4 << 20, 1, false, handlers);
  const auto log = std::make_shared<spdlog::logger>("requests", sink);
  log->set_pattern("%Y-%m-%d %H:%M:%S %v");
  log->flush_on(spdlog::level::info);
  return log;
}

}  // namespace

class GameServer::Impl {
 public:
  explicit Impl(const Settings& settings)
      : settings_(settings),
        tables_(settings.masterdata),
        api_(settings.data, town_, tables_, settings.gifts, settings.clock),
        log_(OpenLog(settings.log)) {
    http_.new_task_queue = [] { return new Connections; };
    http_.set_keep_alive_max_count(1 << 30);
    http_.set_keep_alive_timeout(7);  // seconds; the library wakes up often for each open connection
    http_.set_tcp_nodelay(true);
    http_.set_payload_max_length(kLongestBody);
    http_.set_socket_options([this](int handle) {
      const int yes = 1;  // allows a restart on the same port, but not two servers
      setsockopt(handle, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
      listener_ = handle;
    });
    http_.Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
      Serve(request, response);
    });
    const auto withBody = [this](const httplib::Request& request, httplib::Response& response,
                                 const httplib::ContentReader& read) {
      httplib::Request whole = request;
      if (ReadBody(read, whole)) Serve(whole, response);
    };
    http_.Post(".*", withBody).Put(".*", withBody).Delete(".*", withBody);

    port_ = settings.port == 0 ? http_.bind_to_any_port(kHost) : settings.port;
    if (port_ <= 0 || (settings.port != 0 && !http_.bind_to_port(kHost, port_))) {
      throw std::runtime_error(fmt::format("port {} is taken: --port 0 finds a free one", settings.port));
    }
    listen(listener_, 1024);  // the library would only queue five connections
    thread_ = std::thread([this] { http_.listen_after_bind(); });
    while (!http_.is_running()) std::this_thread::yield();
  }

  ~Impl() { Stop(); }

  void Stop() {
    {
      std::lock_guard lock(mutex_);
      stopping_ = true;
    }
    wake_.notify_all();
    if (!thread_.joinable()) return;
    http_.stop();
    while (http_.is_running()) {  // closes idle connections, which would otherwise last until their timeout
      CloseConnections(port_);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    thread_.join();
  }

  void Misbehave(Fault fault) {
    std::lock_guard lock(mutex_);
    faults_.push_back(std::move(fault));
  }

  void Behave() {
    std::lock_guard lock(mutex_);
    faults_.clear();
  }

  int port() const { return port_; }

 private:
  std::optional<Fault> TakeFault(const httplib::Request& request) {
    std::lock_guard lock(mutex_);
    for (auto fault = faults_.begin(); fault != faults_.end(); ++fault) {
      const bool isMeant = request.path.find(fault->path) != std::string::npos &&
                           !(fault->sparesReading && request.method == "GET");
      if (!isMeant || static_cast<int>(chance_() % 100) >= fault->percent) continue;
      const Fault found = *fault;
      if (--fault->times <= 0) faults_.erase(fault);
      return found;
    }
    return std::nullopt;
  }

  void Wait(std::chrono::milliseconds delay) {
    std::unique_lock lock(mutex_);
    wake_.wait_for(lock, delay, [this] { return stopping_; });
  }

  static bool ReadBody(const httplib::ContentReader& read, httplib::Request& request) {
    // A request without these headers has no body. The library would wait for the end of the connection.
    if (!request.has_header("Content-Length") && !request.has_header("Transfer-Encoding")) return true;
    std::string* part = &request.body;
    const auto add = [&](const char* data, size_t size) {
      part->append(data, size);
      return true;
    };
    const auto beginField = [&](const httplib::MultipartFormData& field) {
      part = &request.files.emplace(field.name, field)->second.content;
      return true;
    };
    return request.is_multipart_form_data() ? read(beginField, add) : read(add);
  }

  // Whether a browser sends this for a page of somebody else, who may have found the port. With whatever
  // could change something, browsers send the origin of the page. The server's own pages only have links.
  static bool IsForeign(const httplib::Request& request) {
    const std::string host = request.get_header_value("Host"), name = host.substr(0, host.find(':'));
    return request.has_header("Origin") || (name != kHost && name != "localhost");
  }

  void Serve(const httplib::Request& request, httplib::Response& response) {
    const auto start = Clock::now();
    const std::optional<Fault> fault = TakeFault(request);
    if (fault && fault->kind == Fault::Delay) Wait(fault->delay);
    if (fault && fault->kind == Fault::Reset) {
      ResetConnection(port_, request.remote_port);
    } else if (fault && fault->kind == Fault::Error) {
      Send(ErrorAnswer(fault->status, fault->code, fault->message), response);
    } else {
      Answer(request, response);
    }

    if (!response.has_header("X-SERVER-TIME")) SetTime(settings_.clock(), response);
    if (fault && fault->kind >= Fault::Omit && response.status == 200)
      Spoil(*fault, response.get_header_value("Content-Type") == kJson, response.body);
    if (fault && (fault->kind == Fault::LateAnswer || fault->kind == Fault::Omit)) Wait(fault->delay);
    if (fault && fault->kind == Fault::LoseAnswer) ResetConnection(port_, request.remote_port);
    if (fault && fault->kind == Fault::Truncate) EndAfter(response.body.size() / 2, response);
    Log(request, response.status, Clock::now() - start);
  }

  void Answer(const httplib::Request& request, httplib::Response& response) {
    if (IsForeign(request))
      return Send(ErrorAnswer(403, NetworkError::FORBIDDEN, "", "for programs of this machine only"),
                  response);
    const std::string& path = request.path;
    const std::string host = request.get_header_value("Host");
    if (path.starts_with(kApi)) {
      Send(api_.Handle(request, path.substr(kApi.size())), response);
      if (path.find("/my/tiles/") != std::string::npos) response.set_header("Cache-Control", "max-age=600");
      return;
    }
    constexpr std::string_view kNotes = "/resource/notes/", kHelp = "/help";
    const std::time_t now = std::chrono::system_clock::to_time_t(settings_.clock());
    File file;
    if (path.starts_with("/meta/data.json")) {
      file = {kJson, MetaFile(host, settings_.clientBuild, tables_.Version(now), IsEnglish(request))};
    } else if (path == "/store") {  // the page for players with an outdated client
      file = {"text/html",
              "<title>walkmap</title><p>A newer walkmap is there: <code>git pull</code>, then "
              "<code>./run</code>."};
    } else if (path.starts_with(kHelp)) {
      file = {"text/html; charset=utf-8",
              HelpPage(settings_.help, path.substr(kHelp.size()), tables_.TermsOfService())};
      file.found = !file.content.empty();
    } else if (path.starts_with(kNotes)) {
      file.content = api_.NoteImage(path.substr(kNotes.size()));
      file.type = file.content.starts_with("\x89PNG") ? "image/png" : "image/jpeg";
      file.found = !file.content.empty();
    } else if (path.starts_with("/manage/") && path.find("/appResource/get") != std::string::npos) {
      file = {kJson, RunningVersions(settings_.clientBuild, tables_.Version(now))};
    } else {
      file = Download(path, town_, tables_, settings_.sounds, now);
    }
    response.status = file.found ? 200 : 404;
    response.set_content(std::move(file.content), file.type);
    if (file.found && file.type != kJson) response.set_header("Cache-Control", "max-age=604800");
  }

  static void SetTime(std::chrono::system_clock::time_point time, httplib::Response& response) {
    const auto since = std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch());
    response.set_header("X-SERVER-TIME", std::to_string(since.count()));
    response.set_header("Date", fmt::format("{:%a, %d %b %Y %H:%M:%S GMT}",
                                            fmt::gmtime(std::chrono::system_clock::to_time_t(time))));
  }

  static void Send(server::Answer answer, httplib::Response& response) {
    SetTime(answer.written, response);
    response.status = answer.status;
    response.set_content(std::move(answer.body), kJson);
  }

  // Sends the first bytes of the answer and then ends the connection.
  static void EndAfter(size_t size, httplib::Response& response) {
    const std::string body = std::move(response.body);
    const std::string type = response.get_header_value("Content-Type");
    response.body.clear();
    response.headers.erase("Content-Type");
    response.set_content_provider(body.size(), type, [body, size](size_t, size_t, httplib::DataSink& sink) {
      sink.write(body.data(), size);
      return false;
    });
  }

  void Log(const httplib::Request& request, int status, Clock::duration took) {
    if (log_)
      log_->info("{} {} {} {:.1f}", request.method, request.path, status,
                 std::chrono::duration<double, std::milli>(took).count());
  }

  // The library compresses bodies only if their type is exactly "application/json". Between two programs on
  // one machine, that would only cost time.
  static constexpr char kJson[] = "application/json; charset=utf-8";

  const Settings settings_;
  town::Town town_;
  Tables tables_;
  Api api_;
  httplib::Server http_;
  int port_ = 0, listener_ = -1;
  std::shared_ptr<spdlog::logger> log_;
  std::thread thread_;

  std::mutex mutex_;  // protects the members below
  bool stopping_ = false;
  std::condition_variable wake_;
  std::vector<Fault> faults_;
  std::minstd_rand chance_{std::random_device{}()};
};

GameServer::GameServer(const Settings& settings) : impl_(std::make_unique<Impl>(settings)) {}
GameServer::~GameServer() = default;

int GameServer::port() const { return impl_->port(); }
std::string GameServer::address() const { return fmt::format("http://{}:{}", kHost, port()); }
void GameServer::Misbehave(Fault fault) { impl_->Misbehave(std::move(fault)); }
void GameServer::Behave() { impl_->Behave(); }
void GameServer::Stop() { impl_->Stop(); }

}  // namespace server
