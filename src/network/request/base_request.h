#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "framework/connection/connection_manager.h"
#include "framework/objects/call.h"
#include "framework/records/json.h"
#include "framework/records/protocol_buffers.h"
#include "framework/records/signing.h"
#include "network/request/error_info.h"
#include "network/request/wait.h"

namespace engine {
struct Texture;
}

namespace network {

using framework::Method;
using framework::Parallels;

// Why the server may get a request again when its answer was lost.
enum class Repeat {
  Harmless,  // a second time changes nothing
  ById,      // every attempt carries the same id, and the server applies it once
  Kept,      // the same, and it outlives the game: what the player has paid for or written
};

struct SendOptions {
  // Hears of every failure but those of the whole session, first of all, and may hear of the same one again.
  // True: it is dealt with.
  std::function<bool(const ErrorInfo&)> onFailure = nullptr;
  Parallels parallel = Parallels::None;
  std::string id = "";        // of a request by id; else it gets a new one
  std::string thing = "";     // that is changed, where the address alone doesn't tell
  int limit = 0, offset = 0;  // the page; 0: all of it
  std::string cookie = "";
};

// A record on its way to the server: its JSON, and the text that stands for it in the signature. Any
// described record converts to it.
struct RequestBody {
  RequestBody() = default;  // none
  template <class Record>
  RequestBody(const Record& record)
      : json(framework::Json<Record>::Serialize(record)), toSign(framework::StringToSign(record)) {}
  std::string json, toSign;
};

// One exchange with a server: builds the URL, sends, reads the reply, and treats every failure by one policy.
// Made with std::make_shared; lives on by itself until its last callback, so callbacks may use `this`.
// Carries one call at a time. This base sends unsigned requests: the meta file and downloads.
//
// It is repeated until it succeeds. Whether a player waits for it (Wait) decides two things: a change that
// the server refuses then ends, with a word, and the attempts come quickly. Else nobody hears of it.
//
// When the player asks again for something before it has succeeded, and doesn't wait for the first time any
// longer, it isn't sent a second time, and the new callbacks get the answer.
//
// A change that is Kept lies on the disk until the server has answered it, and goes on after a restart. Those
// of the same thing are sent one after the other, so that the player's last word stands in the end:
//   asked for ── waits for earlier ones ──▶ sent, again and again ──▶ done or refused ──▶ forgotten
class BaseRequest : public std::enable_shared_from_this<BaseRequest> {
 public:
  // Takes the place of an HTTP status where there is none.
  struct Error {
    enum { Status = 1000, Debug, Client, Timeout, Network, Fatal, AssetBundle, SoundData, Max };
  };
  static constexpr float BASE_BACKOFF = 5;

  // base/path/resource/?query
  std::string url() const;

  // A message through the file cache.
  template <class Message>
  void DownloadPbf(std::function<void(const Message&)> onSuccess) {
    Clear();
    CacheableGetPbf<Message>(std::move(onSuccess), {.parallel = Parallels::P0});
  }

  static bool IsAnyWaitedFor();

  // Whether the kept change with this id has no outcome yet.
  static bool IsUnderWay(const std::string& id);
  // Whether any of the thing has none, or one by this method.
  static bool IsOpen(const std::string& thing, std::optional<Method> method = {});
  // Calls back once none is, at once where there is none.
  static void WhenSettled(const std::string& thing, std::function<void()> then);

  // A change has been answered that was sent more than once. The server may have made that answer long ago:
  // others have since told of what came after.
  static inline engine::Event<> onOldReply;

  // Seconds before the automatic retry after so many others; random, so that clients don't come in waves.
  static float CalcBackoff(int retryCount);

 protected:
  using HeaderFactory = framework::ConnectionManager::HeaderFactory;
  using Connector = framework::Connector;

  // `path` begins with a slash.
  explicit BaseRequest(std::string baseUri, std::string path = "");

  // Begins a new operation: forgets resource and query.
  void Clear();

  template <class T>
  void GetJson(std::function<void(const T&)> onSuccess) {
    Send({.method = Method::Get,
          .repeat = Repeat::Harmless,
          .read = [onSuccess = std::move(onSuccess)](Connector& connector) {
            const std::optional<T> reply = framework::Json<T>::Deserialize(connector.body());
            if (!reply) throw framework::JsonError("no record");
            framework::Call(onSuccess, *reply);
          }});
  }

  // Downloads through the file cache. What its reader throws at is dropped from there, and fetched anew.
  void CacheableGet(std::function<void(const std::string& bytes)> read, SendOptions options = {});
  template <class Message>
  void CacheableGetPbf(std::function<void(const Message&)> onSuccess, SendOptions options = {}) {
    CacheableGet(
        [onSuccess = std::move(onSuccess)](const std::string& bytes) {
          framework::Call(onSuccess, framework::ProtocolBuffers<Message>::Deserialize(bytes));
        },
        std::move(options));
  }
  void CacheableGetTexture(std::function<void(std::shared_ptr<engine::Texture>)> onSuccess,
                           SendOptions options = {});

  HeaderFactory headers;
  std::string m_BaseUri, m_Path;
  std::string m_Resource;  // last part of the path: an id or a verb
  std::string m_Query;     // without "?"

  // A send operation with all it takes to repeat it.
  struct Call {
    Method method;
    Repeat repeat;
    std::function<void(Connector&)> read;  // a reply with a status of success
    SendOptions options = {};
    RequestBody body = {};
    framework::FormData form = {};
    bool isSigned = false;
    bool cached = false;  // through the file cache
    std::string url = "", id = "";
    int errorCount = 0;
    bool isRepeated = false;               // the server may have answered long ago
    bool isOpen = false;                   // an answer may still come
    std::shared_ptr<Wait> wait = nullptr;  // for it; none: nobody waits

    // Of one that is kept:
    std::filesystem::path file = {};   // none once it has its outcome
    std::string path = "";             // behind the address of the service, which another release may change
    framework::Headers location = {};  // where the player has asked for it
    std::vector<std::function<void()>> afterwards = {};  // what waits for its outcome

    bool ChangesTheSameAs(const Call& other) const {
      return !file.empty() && !other.file.empty() && options.thing == other.options.thing;
    }

    bool IsWaitedFor() const { return wait != nullptr && !wait->isLeft; }

    bool AsksTheSameAs(const Call& other) const {
      return method == other.method && url == other.url && body.toSign == other.body.toSign;
    }
  };
  void Send(Call call);

 private:
  using CallRef = std::shared_ptr<Call>;

  static inline std::vector<std::weak_ptr<Call>> m_Calls;

  void SetPaging(int limit, int offset);
  static std::vector<CallRef> Calls();  // in the order in which they were made
  bool TakeUp(Call& call);              // one that was left

  // -- What is kept: see outbox.cpp
  friend class LeftChange;
  void Keep(Call& call) const;
  static void Write(const Call& call);
  static void Forget(Call& call, const std::string& answer = "");  // it has its outcome
  static CallRef Earlier(const Call& call);  // the first open change of the same thing, if made before
  static bool HasLater(const Call& call);
  static void CallAfterAll(const std::string& thing, std::function<void()> then);
  static bool IsWaitedFor(const Call& call);  // also by a later change of the same thing

  void Attempt(const CallRef& call);
  void OnFinish(const CallRef& call, Connector* connector);
  void OnError(const CallRef& call, Connector* connector);
  void Fail(const CallRef& call, int status, std::string debugText, Connector* connector);

  // What becomes of a failure.
  void OnFailure(const CallRef& call, ErrorInfo errorInfo);
  bool CheckServerRequiredError(const CallRef& call, ErrorInfo& errorInfo);
  void RetryLater(const CallRef& call, const ErrorInfo& errorInfo);
  void GiveUp(const CallRef& call, ErrorInfo errorInfo);
  std::function<void()> Retry(const CallRef& call);
  // Tells the service of a failure, perhaps for the second time.
  std::function<void()> Tell(const CallRef& call, const ErrorInfo& errorInfo);

  std::string m_QueryParameter;  // with the page
  const framework::ConnectionManager::Session m_Session;
};

// Sends what the player has paid for or written in an earlier run of the game, and tells what becomes of it.
void ResumeChanges();

}  // namespace network
