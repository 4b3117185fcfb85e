#pragma once

#include <string>

// Announces an error in the log. A test fails on every error that it hasn't announced:
//   ExpectError expected("could not read");
// It also fails if no such error has been logged by the end of the scope, unless the error depends on chance.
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
