// What the player has paid for or written, on the disk until the server has answered it: a file each,
// numbered in their order, in a folder of the player's own. Behind a line of JSON stand the bytes of a
// picture.
#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/address/address.h"
#include "engine/files/files.h"
#include "engine/services/services.h"
#include "framework/records/make_shape.h"
#include "framework/text/placeholders.h"
#include "network/request/api_request.h"
#include "network/request/hooks.h"
#include "network/request/request_header.h"

namespace network {

namespace fs = std::filesystem;

namespace {

struct KeptChange {
  std::string id, thing, path, body, toSign;
  std::int32_t method = 0;
  std::string place, time;                // the location's headers
  std::string done, refused, subject;     // of the notice
  std::string field, fileName, mimeType;  // of the picture
};
BOOST_DESCRIBE_STRUCT(KeptChange, (),
                      (id, thing, path, body, toSign, method, place, time, done, refused, subject, field,
                       fileName, mimeType))

constexpr char kPlace[] = "x-location", kTime[] = "x-location-time";

fs::path Folder() {
  return engine::Services::Current().folders.state / ("changes-" + engine::Escaped(hooks.account->playerId));
}

std::vector<fs::path> Files() {
  std::vector<fs::path> files;
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(Folder(), none)) {
    if (entry.path().extension() == ".change") files.push_back(entry.path());
  }
  std::ranges::sort(files);
  return files;
}

fs::path NextFile() {
  static int last = 0;
  const auto files = Files();
  if (!files.empty()) last = std::max(last, std::atoi(files.back().stem().c_str()));
  return Folder() / fmt::format("{:09}.change", ++last);
}

// A picture, or a note, by the server's name.
struct Made {
  struct Note {
    std::string id;
    BOOST_DESCRIBE_CLASS(Note, (), (id), (), ())
  };
  std::string imageId;
  std::optional<Note> note;
};
BOOST_DESCRIBE_STRUCT(Made, (), (imageId, note))

std::string NameOfMade(const std::string& answer) try {
  const auto reply = framework::Json<records::Responses::Resource<Made>>::Deserialize(answer);
  if (!reply || !reply->data) return "";
  return reply->data->note ? reply->data->note->id : reply->data->imageId;
} catch (const framework::JsonError&) {
  return "";
}

}  // namespace

void BaseRequest::Keep(Call& call) const {
  call.path = call.url.substr(m_BaseUri.size());
  if (call.options.thing.empty()) call.options.thing = call.path;
  call.location = RequestHeader::CreateLocationHeader();
  call.file = NextFile();
  Write(call);
  // Who has had another word since reads only of that one.
  for (const CallRef& earlier : Calls()) {
    const bool isOvertaken =
        call.method == Method::Put && earlier->path == call.path && earlier->ChangesTheSameAs(call);
    if (isOvertaken && earlier->wait) earlier->wait->hasWritten = false;
  }
}

void BaseRequest::Write(const Call& call) {
  const Wait::Notice notice = call.wait ? call.wait->notice : Wait::Notice();
  const framework::FormDataFile picture = call.form.empty() ? framework::FormDataFile() : call.form.front();
  const KeptChange kept{.id = call.id,
                        .thing = call.options.thing,
                        .path = call.path,
                        .body = call.body.json,
                        .toSign = call.body.toSign,
                        .method = static_cast<std::int32_t>(call.method),
                        .place = call.location.at(kPlace),
                        .time = call.location.at(kTime),
                        .done = notice.done,
                        .refused = notice.refused,
                        .subject = notice.subject,
                        .field = picture.fieldName,
                        .fileName = picture.fileName,
                        .mimeType = picture.mimeType};
  engine::WriteFile(call.file, framework::Json<KeptChange>::Serialize(kept) + "\n" + picture.data);
}

// Until then, later changes name by its id what it was to make.
void BaseRequest::Forget(Call& call, const std::string& answer) {
  if (call.file.empty()) return;
  const std::string made = NameOfMade(answer);
  for (const CallRef& later : Calls()) {
    if (later.get() == &call || !later->ChangesTheSameAs(call)) continue;
    for (std::string* text :
         {&later->options.thing, &later->url, &later->path, &later->body.json, &later->body.toSign})
      *text = framework::ReplaceAll(std::move(*text), call.id, made);
    Write(*later);
  }
  std::error_code ignored;
  fs::remove(call.file, ignored);
  call.file.clear();
  for (auto& then : std::exchange(call.afterwards, {}))
    framework::ConnectionManager::instance()->ScheduleRetry(std::move(then), 0);
}

BaseRequest::CallRef BaseRequest::Earlier(const Call& call) {
  for (const CallRef& each : Calls()) {
    if (each.get() == &call) break;
    if (each->ChangesTheSameAs(call)) return each;
  }
  return nullptr;
}

bool BaseRequest::HasLater(const Call& call) {
  const auto calls = Calls();
  const auto last = std::find_if(calls.rbegin(), calls.rend(),
                                 [&](const CallRef& each) { return each->ChangesTheSameAs(call); });
  return last != calls.rend() && last->get() != &call;
}

bool BaseRequest::IsWaitedFor(const Call& call) {
  return call.IsWaitedFor() || std::ranges::any_of(Calls(), [&](const CallRef& each) {
           return each->ChangesTheSameAs(call) && each->IsWaitedFor();
         });
}

bool BaseRequest::IsUnderWay(const std::string& id) {
  return std::ranges::any_of(Calls(),
                             [&](const CallRef& call) { return !call->file.empty() && call->id == id; });
}

bool BaseRequest::IsOpen(const std::string& thing, std::optional<Method> method) {
  return std::ranges::any_of(Calls(), [&](const CallRef& call) {
    return !call->file.empty() && call->options.thing == thing &&
           method.value_or(call->method) == call->method;
  });
}

void BaseRequest::WhenSettled(const std::string& thing, std::function<void()> then) {
  if (!IsOpen(thing)) return framework::Call(then);
  for (const CallRef& call : Calls()) {
    if (call->options.thing == thing) call->errorCount = 0;  // its attempts come quickly again
  }
  framework::ConnectionManager::instance()->RetryNow();
  CallAfterAll(thing, std::move(then));
}

void BaseRequest::CallAfterAll(const std::string& thing, std::function<void()> then) {
  for (const CallRef& call : Calls()) {
    if (call->file.empty() || call->options.thing != thing) continue;
    call->afterwards.push_back([=] { CallAfterAll(thing, then); });
    return;
  }
  framework::Call(then);
}

// ---- After a restart

class LeftChange : public ApiRequest {
 public:
  explicit LeftChange(const std::string& path) : ApiRequest(path) {}

  void Resume(const fs::path& file, const KeptChange& kept, std::string picture) {
    const auto wait = std::make_shared<Wait>();
    wait->isLeft = true;
    wait->notice = {kept.done, kept.refused, kept.subject};
    Call call{.method = static_cast<Method>(kept.method),
              .repeat = Repeat::Kept,
              .read = [kept](Connector& reply) { Read(kept, reply.body()); },
              .options = {.thing = kept.thing},
              .body = {},
              .isSigned = true,
              .id = kept.id,
              .isRepeated = true,
              .wait = wait,
              .file = file,
              .path = kept.path};
    call.body.json = kept.body;
    call.body.toSign = kept.toSign;
    call.location = {{kPlace, kept.place}, {kTime, kept.time}};
    if (!kept.field.empty()) call.form = {{kept.field, std::move(picture), kept.fileName, kept.mimeType}};
    Send(std::move(call));
  }

 private:
  // What it has changed is asked for anew, as after every old answer.
  static void Read(const KeptChange& kept, const std::string& answer) {
    using framework::Required;
    onReply.Raise(Required(framework::Json<records::Responses::ApiResponse>::Deserialize(answer)));
    const std::string subject = framework::CallOr(hooks.readLateAnswer, std::string(),
                                                  static_cast<Method>(kept.method), kept.path, answer);
    if (!kept.done.empty()) Wait::onNews.Raise(kept.done, subject.empty() ? kept.subject : subject);
  }
};

void ResumeChanges() {
  for (const fs::path& file : Files()) {
    const auto bytes = engine::ReadFile(file);
    if (!bytes) continue;
    const std::size_t end = std::min(bytes->find('\n'), bytes->size());
    try {
      const auto kept = framework::Required(framework::Json<KeptChange>::Deserialize(bytes->substr(0, end)));
      if (BaseRequest::IsUnderWay(kept.id)) continue;
      std::make_shared<LeftChange>(kept.path)->Resume(file, kept,
                                                      bytes->substr(std::min(end + 1, bytes->size())));
    } catch (const std::exception&) {
      engine::SetAside(file);
    }
  }
}

}  // namespace network
