#pragma once

#include <map>
#include <string>
#include <vector>

#include "masterdata/store/table_source.h"

// A source of tables whose requests wait until the test answers them.
class FakeSource : public masterdata::TableSource {
 public:
  void Fetch(const std::string& file, OnFinish onFinish, OnError onError) override {
    waiting[file] = {std::move(onFinish), std::move(onError)};
    fetched.push_back(file);
  }
  void Forget(const std::string& file) override { forgotten.push_back(file); }

  void Answer(const std::string& file, const std::string& bytes) { Take(file).onFinish(bytes); }
  void Fail(const std::string& file, int code, const std::string& reason) {
    Take(file).onError(code, reason);
  }
  void AnswerAllEmpty() {
    while (!waiting.empty()) Answer(waiting.rbegin()->first, "");
  }

  struct Request {
    OnFinish onFinish;
    OnError onError;
  };
  std::map<std::string, Request> waiting;
  std::vector<std::string> fetched, forgotten;

 private:
  Request Take(const std::string& file) {
    auto found = waiting.extract(file);
    if (found.empty()) throw std::logic_error("nobody waits for " + file);
    return std::move(found.mapped());
  }
};
