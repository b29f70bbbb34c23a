#include <google/protobuf/stubs/logging.h>

#include "foundation/QlorLogger.h"
#include "foundation/Reflection.h"
#include "server/FrameReader.h"
#include "server/OstrelayHelper.h"

using namespace Tessivar;

namespace {

// What the client does with a frame before it asks whom it is for.
void Open(std::string_view content) {
  mm::Packet packet;
  if (!packet.ParseFromArray(content.data(), static_cast<int>(content.size()))) return;
  auto* request = OstrelayHelper::GetRequestByMessage(packet.payload());
  if (request) Reflection::PrettyPrintFromMessage(*request, {});
  OstrelayHelper::GetObjectFromDeflateData<async::GameList>(packet.payload().lobby_game_list_request().game_list());
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  google::protobuf::SetLogHandler(nullptr);
  QlorLogger::SetLogLevel(QlorLogger::Severity::Fatal);
  return 0;
}

// The first byte says how large the pieces are in which the stream comes.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  std::string_view stream(reinterpret_cast<const char*>(data) + 1, size - 1);
  size_t piece = size_t{1} + data[0];
  FrameReader reader;
  for (size_t at = 0; at < stream.size(); at += piece) {
    if (!reader.Read(stream.substr(at, piece), Open)) return 0;
  }
  // The same bytes as one frame, and as one list.
  Open(stream);
  OstrelayHelper::GetObjectFromDeflateData<async::GameList>(stream);
  return 0;
}
