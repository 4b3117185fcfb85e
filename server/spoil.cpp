#include "server/spoil.h"

#include <nlohmann/json.hpp>
#include <random>

namespace server {

namespace {

using nlohmann::json;

size_t Below(size_t count) {
  thread_local std::minstd_rand chance(std::random_device{}());
  return chance() % count;
}

void OmitAll(json& record, const std::string& part) {
  if (record.is_object()) record.erase(part);
  for (json& member : record) {
    if (member.is_structured()) OmitAll(member, part);
  }
}

// Removes or changes a random member of the record, at any depth.
void SpoilOne(json& record, bool omit) {
  if (record.empty()) return;
  const auto member = std::next(record.begin(), static_cast<std::ptrdiff_t>(Below(record.size())));
  if (member->is_structured() && !member->empty() && Below(3) > 0) {
    SpoilOne(*member, omit);
  } else if (omit) {
    record.erase(member);
  } else {
    *member = member->is_string() ? json::array({1}) : json("one");
  }
}

}  // namespace

void Spoil(const Fault& fault, bool isJson, std::string& body) {
  if (!isJson) {
    body = fault.kind == Fault::Reshape ? "<html>" : body.substr(0, Below(body.size() + 1));
    return;
  }
  json reply = json::parse(body);
  if (fault.kind == Fault::Null) {
    reply["data"] = nullptr;
  } else if (fault.part.empty()) {
    SpoilOne(reply, fault.kind == Fault::Omit);
  } else {
    OmitAll(reply, fault.part);
  }
  body = reply.dump();
}

}  // namespace server
