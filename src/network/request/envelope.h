#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "framework/records/shape.h"

// The common form of all JSON replies of the game's server. T is the data of the resource.
namespace network::records {
namespace Common {

struct Meta {
  std::int16_t status = 0;
};
BOOST_DESCRIBE_STRUCT(Meta, (), (status))

// An event of the game, sent along with the next reply.
struct Events {
  std::string type, payload;
};
BOOST_DESCRIBE_STRUCT(Events, (), (type, payload))

struct ErrorMeta : Meta {
  std::int32_t errorCode = 0;
  std::string errorMessage;
};
BOOST_DESCRIBE_STRUCT(ErrorMeta, (Meta), (errorCode, errorMessage))

struct ErrorData {
  std::string message;  // text for the player
};
BOOST_DESCRIBE_STRUCT(ErrorData, (), (message))

struct Buffer {
  std::vector<std::uint8_t> data;
};
BOOST_DESCRIBE_STRUCT(Buffer, (), (data))

struct None {};
BOOST_DESCRIBE_STRUCT(None, (), ())

}  // namespace Common

namespace Responses {

struct ApiResponse {
  std::optional<Common::Meta> meta;
  std::vector<Common::Events> ev;
};
BOOST_DESCRIBE_STRUCT(ApiResponse, (), (meta, ev))

using Success = ApiResponse;  // a reply without data

template <class T>
struct Resource : ApiResponse {
  std::optional<T> data;
  BOOST_DESCRIBE_CLASS(Resource, (ApiResponse), (data), (), ())
};

template <class T>
struct List : ApiResponse {
  struct Data {
    std::vector<T> values;
    BOOST_DESCRIBE_CLASS(Data, (), (values), (), ())
  };
  std::optional<Data> data;
  BOOST_DESCRIBE_CLASS(List, (ApiResponse), (data), (), ())
};

template <class T>
struct Paging : ApiResponse {
  struct Data {
    std::vector<T> values;
    std::int32_t totalCount = 0;
    BOOST_DESCRIBE_CLASS(Data, (), (values, totalCount), (), ())
  };
  std::optional<Data> data;
  BOOST_DESCRIBE_CLASS(Paging, (ApiResponse), (data), (), ())
};

template <class T, class U>
struct PagingAndValue : ApiResponse {
  struct Data {
    std::vector<T> values;
    std::int32_t totalCount = 0;
    std::optional<U> value;
    BOOST_DESCRIBE_CLASS(Data, (), (values, totalCount, value), (), ())
  };
  std::optional<Data> data;
  BOOST_DESCRIBE_CLASS(PagingAndValue, (ApiResponse), (data), (), ())
};

struct ErrorResponse {
  std::optional<Common::ErrorMeta> meta;
  std::optional<Common::ErrorData> data;
};
BOOST_DESCRIBE_STRUCT(ErrorResponse, (), (meta, data))

}  // namespace Responses
}  // namespace network::records
