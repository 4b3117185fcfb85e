#include "server/signature.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <stdexcept>

#include "framework/text/sha256.h"

namespace server {

namespace {

// Letters count without regard to case first; between equals the lower-case letter leads.
bool NameBefore(const std::string& a, const std::string& b) {
  const auto lower = [](unsigned char c) { return std::tolower(c); };
  const auto less = [&](char x, char y) { return lower(x) < lower(y); };
  if (std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(), less)) return true;
  if (std::lexicographical_compare(b.begin(), b.end(), a.begin(), a.end(), less)) return false;
  return a > b;
}

// Walks the text once, character by character. It shares nothing with the JSON library that reads the
// request, so that a body can't mean one thing to the signature and another to the game.
class Walk {
 public:
  explicit Walk(std::string_view text) : text_(text) {}

  std::string Whole() {
    bool null = false;
    const std::string result = Value(null, "", 0);
    Space();
    if (at_ != text_.size()) Fail();
    return result;
  }

 private:
  [[noreturn]] void Fail() const {
    throw std::invalid_argument("the body is no JSON at character " + std::to_string(at_));
  }
  void Space() {
    while (at_ < text_.size() && std::string_view(" \t\r\n").find(text_[at_]) != std::string_view::npos)
      ++at_;
  }
  char Next() {
    if (at_ == text_.size()) Fail();
    return text_[at_++];
  }
  bool Take(char c) {
    Space();
    if (at_ == text_.size() || text_[at_] != c) return false;
    ++at_;
    return true;
  }
  bool TakeWord(std::string_view word) {
    if (text_.substr(at_, word.size()) != word) return false;
    at_ += word.size();
    return true;
  }

  std::string Value(bool& null, const std::string& name, int depth) {
    Space();
    if (depth > 25) Fail();
    if (Take('{')) return Object(depth);
    if (Take('[')) return List(depth);
    if (Take('"')) return Text();
    if (TakeWord("true")) return "true";
    if (TakeWord("false")) return "false";
    if (TakeWord("null")) {
      null = true;
      return "";
    }
    return Number(name);
  }

  std::string Object(int depth) {
    std::vector<std::pair<std::string, std::string>> members;
    for (bool first = true; !Take('}'); first = false) {
      if ((!first && !Take(',')) || !Take('"')) Fail();
      const std::string name = Text();
      if (!Take(':')) Fail();
      bool null = false;
      std::string value = Value(null, name, depth + 1);
      if (!null) members.emplace_back(name, std::move(value));
    }
    std::sort(members.begin(), members.end(),
              [](const auto& a, const auto& b) { return NameBefore(a.first, b.first); });
    std::string result;
    for (const auto& [name, value] : members) {
      if (!result.empty()) result += '&';
      result += name + "=" + value;
    }
    return result;
  }

  std::string List(int depth) {
    std::string result;
    for (bool first = true; !Take(']'); first = false) {
      if (!first && !Take(',')) Fail();
      if (!first) result += ',';
      bool null = false;
      result += Value(null, "", depth + 1);
    }
    return result;
  }

  std::string Number(const std::string& name) {
    const size_t start = at_;
    while (at_ < text_.size() && (std::isalnum(static_cast<unsigned char>(text_[at_])) ||
                                  std::string_view("+-.").find(text_[at_]) != std::string_view::npos)) {
      ++at_;
    }
    const std::string_view token = text_.substr(start, at_ - start);
    double value = 0;
    const auto [end, error] = std::from_chars(token.data(), token.data() + token.size(), value);
    if (token.empty() || end != token.data() + token.size()) Fail();
    // The one single-precision number in a request: the body may need more digits for it than are signed.
    if (name == "radius") return fmt::format("{:.7G}", value);
    return std::string(token);
  }

  std::string Text() {
    std::string result;
    for (char c = Next(); c != '"'; c = Next()) {
      if (c != '\\') {
        result += c;
        continue;
      }
      switch (c = Next()) {
        case 'b':
          result += '\b';
          break;
        case 'f':
          result += '\f';
          break;
        case 'n':
          result += '\n';
          break;
        case 'r':
          result += '\r';
          break;
        case 't':
          result += '\t';
          break;
        case 'u':
          AppendUtf8(result, CodePoint());
          break;
        default:
          result += c;
      }
    }
    return result;
  }

  uint32_t Unit() {
    uint32_t unit = 0;
    const std::string_view digits = text_.substr(at_, 4);
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
    if (digits.size() != 4 || end != digits.data() + 4) Fail();
    at_ += 4;
    return unit;
  }

  uint32_t CodePoint() {
    const uint32_t unit = Unit();
    if (unit < 0xd800 || unit >= 0xdc00 || !TakeWord("\\u")) return unit;
    return 0x10000 + ((unit - 0xd800) << 10) + (Unit() - 0xdc00);
  }

  static void AppendUtf8(std::string& out, uint32_t code) {
    if (code < 0x80) {
      out += char(code);
    } else if (code < 0x800) {
      out += {char(0xc0 | code >> 6), char(0x80 | (code & 63))};
    } else if (code < 0x10000) {
      out += {char(0xe0 | code >> 12), char(0x80 | (code >> 6 & 63)), char(0x80 | (code & 63))};
    } else {
      out += {char(0xf0 | (code >> 18 & 7)), char(0x80 | (code >> 12 & 63)), char(0x80 | (code >> 6 & 63)),
              char(0x80 | (code & 63))};
    }
  }

  std::string_view text_;
  size_t at_ = 0;
};

}  // namespace

std::string CanonicalText(std::string_view json) { return Walk(json).Whole(); }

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
