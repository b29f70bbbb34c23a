#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/scene/Template.h"
#include "engine/text/InputField.h"
#include "hub/ChatNotifications.h"
#include "ui/TableView.h"

namespace Tessivar {

class ChatContent;

// The view of the chat: its lines, and the field to write another one.
class ChatContentController : public Engine::Component, private ITableViewDataSource {
 public:
  ~ChatContentController() override;

  void Init(ChatContent& chatContent, bool userUnderCoppa, std::optional<int64_t> gameID);
  // Where the user's lines go: to this game, or to the lobby.
  void SetGameID(std::optional<int64_t> gameID);
  std::optional<int64_t> GameID() const { return _gameId; }

  void AddMessage();  // there is a new line at the end
  void Clean();       // all may look different

  void Send();
  void SubmitInputField(const std::string& message);
  // Opens the field for typing, if the user has the chat before him, or closes it.
  void SetInputState(bool allowToSendMessage);
  void MessageTyping(const std::string& message);

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnLateUpdate() override;

 private:
  int32_t GetNumberOfCellsInTableView(TableView& tableView) override;
  float GetHeightForCellIndexInTableView(TableView& tableView, int32_t index) override;
  TableViewCell& GetCellForIndexInTableView(TableView& tableView, int32_t index) override;

  void ObserveRequests();
  void SetConnectedToLobby(bool isConnected);
  void OnEnteredLobby();
  void OnExitedLobby();
  bool CanSend() const;
  void ShowConnection();
  // Whether the newest line is on the screen, or about to be.
  bool IsAtEnd() const;
  void GoToEnd();
  void Reload();

  Engine::Ref<Engine::InputField> _inputField;
  Engine::Ref<TableView> _tableView;
  Engine::Ref<Engine::Object> _talk, _coppaNotice, _notInLobbyMessage, _inLobbyIndicator, _outOfLobbyIndicator,
      _noConnectionMessage;

  Engine::Ref<ChatContent> _chatContent;
  bool _lockMultiSetting = false;
  bool _isOutside = true;  // of the lobby and of any game
  std::optional<int64_t> _gameId;

  bool _needsReload = false, _isFollowing = false;                  // and whether to stay at the end then
  bool _wasAtEnd = true;                                            // in the last frame
  Engine::Vec2 _tableSize{0};                                       // for which the rows were laid out
  std::map<std::string, Engine::Template<Engine::Object>> _models;  // built once each
  Engine::Subscriptions _whileInitialized;
};

}  // namespace Tessivar
