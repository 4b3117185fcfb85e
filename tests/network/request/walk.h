#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/records/make_shape.h"
#include "network/request/api_request.h"
#include "network/request/network_error.h"
#include "network/request/shared_records.h"

// Small services like those of the game: a visit, which may be repeated, a note, which must not, and a list.
namespace walk {

using namespace network;

struct Blocks {
  std::vector<std::string> blockIds;
};
BOOST_DESCRIBE_STRUCT(Blocks, (), (blockIds))

struct Painted {
  std::string addedRankExp;
};
BOOST_DESCRIBE_STRUCT(Painted, (), (addedRankExp))

class Visit : public ApiRequest {
 public:
  Visit() : ApiRequest("/my/states/visit") {}
  void Put(const std::vector<std::string>& ids, std::function<void(const Painted&)> onSuccess,
           std::function<void(const std::string&)> onFailure = nullptr) {
    Clear();
    PutJson(Repeat::ById, Blocks{ids}, WithData(std::move(onSuccess)),
            {.onFailure =
                 [onFailure](const ErrorInfo& e) {
                   if (!e.Is(400, network::NetworkError::BAD_REQUEST_BLOCK_RANGE)) return false;
                   onFailure(e.code);
                   return true;
                 },
             .parallel = Parallels::P1});
  }
};

struct NewNote {
  std::string title;
  network::records::NoteLocationData location;
};
BOOST_DESCRIBE_STRUCT(NewNote, (), (title, location))
struct MadeNote {
  std::optional<network::records::Note> note;
};
BOOST_DESCRIBE_STRUCT(MadeNote, (), (note))

class Notes : public ApiRequest {
 public:
  Notes() : ApiRequest("/my/notes") {}
  void Post(const NewNote& note, std::function<void(const MadeNote&)> onSuccess) {
    Clear();
    PostJson(Repeat::ById, note, WithData(std::move(onSuccess)));
  }
  void GetPaging(int limit, int offset,
                 std::function<void(const std::vector<network::records::Note>&, std::int32_t)> onSuccess) {
    Clear();
    query_ = "_sort=title";
    GetJson(WithPage(std::move(onSuccess)), {.limit = limit, .offset = offset});
  }
};

}  // namespace walk
