#pragma once

#include <GameOnDisk.pb.h>
#include <Tessivar.pb.h>

#include <string>
#include <vector>

#include "server/Protocol.h"

// All moves of a game's record, one a line, and the scores by seat.
inline std::string MovesOf(const std::string& opaqueState, const std::vector<uint32_t>& scores) {
  TessivarProto::Commit commit;
  commit.ParseFromString(opaqueState);
  std::string text;
  for (auto& move : commit.actions()) text += move.ShortDebugString() + "\n";
  for (uint32_t score : scores) text += std::to_string(score) + " ";
  return text + "\n";
}

// As the server knows them.
inline std::string MovesOf(const Tessivar::async::StatusReport& game) {
  QuenlorNetProto::GameOnDisk record;
  TessivarProto::StateSummary summary;
  record.ParseFromString(game.data());
  summary.ParseFromString(game.summary_data());
  return MovesOf(record.opaque_state(), {summary.scores().begin(), summary.scores().end()});
}
