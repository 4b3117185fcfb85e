#include "network/request/api_request.h"
#include "network/request/hooks.h"
#include "network/request/outbox.h"

namespace network {
namespace {

// Sends a change that an earlier run of the game has left. The code that waited for its answer no longer
// exists.
class LeftChange : public ApiRequest {
 public:
  explicit LeftChange(const Outbox::ChangeRef& change) : ApiRequest(change->path) {}

  void Send(const Outbox::ChangeRef& change) {
    const auto wait = std::make_shared<Wait>();
    wait->isLeft = true;
    wait->notice = {change->done, change->refused, change->subject};
    const Wait::Scope scope(wait);
    RequestBody body;
    body.json = change->body;
    body.toSign = change->toSign;
    framework::FormData form;
    if (!change->field.empty()) form = {{change->field, change->picture, change->fileName, change->mimeType}};
    ApiRequest::Send(
        {.method = change->verb(),
         .repeat = change->countsByItself ? Repeat::KeptDeed : Repeat::KeptWord,
         .read = [change, wait](framework::Connector& reply) { Read(*change, *wait, reply.body()); },
         .options = {.id = change->id, .thing = change->thing},
         .body = std::move(body),
         .form = std::move(form),
         .isSigned = true,
         .change = change});
  }

 private:
  // Passes the answer to the game, and notifies the player. The answer may be old, so the game also requests
  // the changed data again.
  static void Read(const KeptChange& change, const Wait& wait, const std::string& answer) {
    using framework::Required;
    onReply.Raise(Required(framework::Json<records::Responses::ApiResponse>::Deserialize(answer)));
    const std::string subject =
        framework::CallOr(hooks.readLateAnswer, std::string(), change.verb(), change.path, answer);
    if (wait.hasWritten && !change.done.empty())
      Wait::onNews.Raise(change.done, subject.empty() ? change.subject : subject);
  }
};

}  // namespace

void Outbox::Resume() {
  for (const ChangeRef& change : Changes(Mine())) {
    if (!change->isRefused && change->sender.expired()) std::make_shared<LeftChange>(change)->Send(change);
  }
}

}  // namespace network
