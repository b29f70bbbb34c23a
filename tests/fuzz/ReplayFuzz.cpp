#include <google/protobuf/stubs/logging.h>

#include "foundation/QlorTester.h"
#include "tests/support/Playout.h"

using namespace Tessivar::RulesEngine;

namespace {

// Opens a record the way the game does, and plays it. Refusing it is fine, anything worse is not.
void Open(QuenlorNetProto::GameOnDisk gameOnDisk) {
  try {
    Replay record;
    record.Load(std::move(gameOnDisk));
    record.PrettyPrint();
    auto settings = record.LoadGameSettings();
    Playout playout;
    Replay recordedAgain;
    playout.Start(settings ? settings->seed : 0, &recordedAgain);
    for (auto& action : record.GenerateReplayActions()) action(&playout, &playout.Current());
    if (settings) recordedAgain.SaveGameSettings(*settings);
    recordedAgain.Save();
  } catch (const std::exception&) {
  }
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  google::protobuf::SetLogHandler(nullptr);
  Tessivar::QlorTester::SetFailedConditionHandler([](auto, auto&, auto&, auto) {});
  return 0;
}

// The first byte tells whether the others are a whole record, or only its moves.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  std::string bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
  QuenlorNetProto::GameOnDisk gameOnDisk;
  if (data[0] & 1) {
    gameOnDisk.set_opaque_state(bytes);
  } else if (!gameOnDisk.ParseFromString(bytes)) {
    return 0;
  }
  Open(std::move(gameOnDisk));
  return 0;
}
