#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/services/fixes.h"

namespace engine {

// The receiver of this machine, or of a phone that sends its position here: gpsd tells of both.
//
//   no gpsd ──► no receiver ──► looking for a position ◄──► fixes
//
// Each step back happens as easily, and all go on by themselves.
class Receiver final : public FixSource {
 public:
  explicit Receiver(const std::string& gpsd);  // HOST[:PORT]; empty: that of this machine
  ~Receiver() override;

  std::optional<Fix> At(std::int64_t now) override;
  Fault fault() const override;

 private:
  // What a thread hears from gpsd. It may hang on a name or a dead line for a minute, and then ends by
  // itself.
  struct Reports;
  static void Listen(Reports& reports, const std::string& host, const std::string& port);

  // Notices when the receiver has fallen silent.
  void Attend(std::int64_t now);

  std::shared_ptr<Reports> reports_;
  int heard_ = 0, placed_ = 0;  // the numbers of the last report, and of the last with a place
  int often_ = 0;               // reports that have come in close order
  std::int64_t heardAt_ = 0;
  std::optional<Fix> fix_;
};

}  // namespace engine
