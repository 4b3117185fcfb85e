#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/services/fixes.h"

namespace engine {

// Receiver gets positions from gpsd, which reads the receiver of this machine, or of a phone that sends its
// position here.
//
//   no gpsd ──► no receiver ──► looking for a position ◄──► fixes
//
// Any of these steps may also lead back to an earlier one. Receiver then tries the next step again by itself.
class Receiver final : public FixSource {
 public:
  explicit Receiver(const std::string& gpsd);  // HOST[:PORT]; empty: gpsd on this machine
  ~Receiver() override;

  std::optional<Fix> At(std::int64_t now) override;
  Fault fault() const override;

 private:
  // The data that a thread receives from gpsd. The thread may hang for a minute on a host name or a dead
  // connection, so nobody waits for it: it ends by itself.
  struct Reports;
  static void Listen(Reports& reports, const std::string& host, const std::string& port);

  // Notices when the receiver has fallen silent.
  void Attend(std::int64_t now);

  std::shared_ptr<Reports> reports_;
  int heard_ = 0, placed_ = 0;  // numbers of the last report, and of the last one with a place
  int often_ = 0;               // reports that have come in quick succession
  std::int64_t heardAt_ = 0;
  std::optional<Fix> fix_;
};

}  // namespace engine
