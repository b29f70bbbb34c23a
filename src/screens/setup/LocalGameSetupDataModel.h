#pragma once

#include "screens/setup/GameSetupDataModel.h"

namespace Tessivar {

// The seats of a game on this device.
class LocalGameSetupDataModel : public GameSetupDataModel {
 public:
  using GameSetupDataModel::GameSetupDataModel;

  static std::unique_ptr<LocalGameSetupDataModel> CreateGameSetupDataModel(const std::string& gameModeKey) {
    auto model = std::make_unique<LocalGameSetupDataModel>(gameModeKey);
    model->LoadPlayersFromStore();
    return model;
  }
};

}  // namespace Tessivar
