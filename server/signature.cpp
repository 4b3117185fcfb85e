#include "server/signature.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "framework/text/sha256.h"

namespace server {

namespace {

// Compares names ignoring case; if they are equal then, lower case comes first.
bool NameBefore(const std::string& a, const std::string& b) {
  const auto lower = [](unsigned char c) { return std::tolower(c); };
  const auto less = [&](char x, char y) { return lower(x) < lower(y); };
  if (std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(), less)) return true;
  if (std::lexicographical_compare(b.begin(), b.end(), a.begin(), a.end(), less)) return false;
  return a > b;
}

// Converts JSON to the signed text, with numbers exactly as they are written.
class Reader : public nlohmann::json_sax<nlohmann::json> {
 public:
  std::string Whole() { return std::move(open_[0].members.at(0).second); }

  bool null() override { return open_.back().is_object || Add(""); }
  bool boolean(bool value) override { return Add(value ? "true" : "false"); }
  bool number_integer(int64_t value) override { return Add(std::to_string(value)); }
  bool number_unsigned(uint64_t value) override { return Add(std::to_string(value)); }
  // The radius is the only single-precision number in a request. The body may contain more digits than are
  // signed.
  bool number_float(double value, const std::string& text) override {
    return Add(open_.back().name == "radius" ? fmt::format("{:.7G}", value) : text);
  }
  bool string(std::string& text) override { return Add(std::move(text)); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Begin(true); }
  bool key(std::string& name) override {
    open_.back().name = std::move(name);
    return true;
  }
  bool end_object() override { return End(); }
  bool start_array(size_t) override { return Begin(false); }
  bool end_array() override { return End(); }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
    throw std::invalid_argument(error.what());
  }

 private:
  struct Open {
    bool is_object = false;
    std::string name;  // name of the next member
    std::vector<std::pair<std::string, std::string>> members;
  };

  bool Add(std::string text) {
    open_.back().members.emplace_back(open_.back().name, std::move(text));
    return true;
  }
  bool Begin(bool is_object) {
    open_.push_back({is_object, {}, {}});
    return true;
  }
  bool End() {
    auto [is_object, last, members] = std::move(open_.back());
    open_.pop_back();
    if (is_object) std::ranges::sort(members, NameBefore, &std::pair<std::string, std::string>::first);
    std::string text;
    for (const auto& [name, value] : members) {
      if (&value != &members[0].second) text += is_object ? '&' : ',';
      text += is_object ? name + "=" + value : value;
    }
    return Add(std::move(text));
  }

  std::vector<Open> open_{1};
};

}  // namespace

std::string CanonicalText(std::string_view json) {
  Reader reader;
  nlohmann::json::sax_parse(json, &reader);
  return reader.Whole();
}

std::string CanonicalText(const std::vector<std::pair<std::string, std::string>>& form) {
  std::string result;
  for (const auto& [name, bytes] : form)
    result += (result.empty() ? "" : "&") + name + "=" + framework::Sha256(bytes);
  return result;
}

std::string Signature(std::string_view address, std::string_view body, std::string_view secret,
                      std::string_view time) {
  return framework::Sha256(fmt::format("{}{}{}{}", address, body, secret, time));
}

}  // namespace server
