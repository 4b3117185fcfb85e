#pragma once

#include <string>

// A test fails on every error line in the log that it did not announce. Announce one with
//   ExpectError expected("could not read");
// which also fails when no such line came before the end of its scope, unless chance decides whether it
// comes.
class ExpectError {
 public:
  enum Need { Always, Perhaps };
  explicit ExpectError(std::string part, Need need = Always);
  ~ExpectError();
  ExpectError(const ExpectError&) = delete;
  ExpectError& operator=(const ExpectError&) = delete;

  const std::string& part() const { return part_; }
  int seen = 0;

 private:
  std::string part_;
  Need need_;
};
