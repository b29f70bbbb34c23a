/*
 * Shows the lines of a chat in a table of reused cells and hands what the user writes to the
 * ChatContent given to Init. Clean, GoToEnd and a change of size only set flags, for which
 * OnLateUpdate reloads at most once a frame; AddMessage inserts a row at once if the table is in
 * step with the list. An empty game id stands for the lobby or for being nowhere, which _isOutside
 * tells apart. The lobby's events and SetGameID move that target and open or close the field with
 * it.
 */
#include "hub/ChatContentController.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Utf8.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"
#include "hub/ChatContent.h"
#include "hub/IChatMessage.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

namespace {

LobbyWorkflow* Lobby() {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  return manager ? manager->LobbyWorkflow() : nullptr;
}

void Show(Engine::Ref<Engine::Object>& object, bool isShown) {
  if (object) object->SetActive(isShown);
}

}  // namespace

ChatContentController::~ChatContentController() {
  // The table keeps a pointer to its source, which must not outlive this object; a source set by
  // someone else since is left alone.
  if (_tableView && _tableView->DataSource() == this) _tableView->SetDataSource(nullptr);
}

void ChatContentController::Describe(Engine::Fields& fields) {
  fields("inputField", _inputField);
  fields("table", _tableView);
  fields("talk", _talk);
  fields("coppaNotice", _coppaNotice);
  fields("notInLobbyMessage", _notInLobbyMessage);
  fields("inLobbyIndicator", _inLobbyIndicator);
  fields("outOfLobbyIndicator", _outOfLobbyIndicator);
  fields("noConnectionMessage", _noConnectionMessage);
  fields("Send", &ChatContentController::Send);
  fields("SubmitInputField", &ChatContentController::SubmitInputField);
}

void ChatContentController::Init(ChatContent& chatContent, bool userUnderCoppa, std::optional<int64_t> gameID) {
  // Init runs again for another user, and subscriptions left from the last time would answer each
  // event twice.
  _whileInitialized.End();
  Show(_coppaNotice, userUnderCoppa);
  Show(_talk, !userUnderCoppa);
  if (userUnderCoppa) return;
  if (!_chatContent) ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(*_inputField);
  _chatContent = &chatContent;
  _tableView->SetDataSource(this);
  _whileInitialized += _inputField->valueChanged.Subscribe(this, &ChatContentController::MessageTyping);
  ObserveRequests();
  auto* lobby = Lobby();
  if (lobby) {
    _whileInitialized += lobby->EnteredLobby.Subscribe(this, &ChatContentController::OnEnteredLobby);
    _whileInitialized += lobby->ExitedLobby.Subscribe(this, &ChatContentController::OnExitedLobby);
  }
  // The lobby may have been entered before anyone listened here, so its state is asked once. In
  // the lobby the given game id is not used.
  if (lobby && lobby->State() == LobbyWorkflow::LobbyState::InLobby) return OnEnteredLobby();
  SetGameID(gameID);
  OnExitedLobby();
}

void ChatContentController::ObserveRequests() {
  auto& center = CoreApplication::Instance()->NotificationCenter();
  auto onMessage = [this](const Notification& notification) {
    auto& request = static_cast<const NewMessageForChatControllerNotification&>(notification);
    if (!CanSend()) return;
    auto gameId = request.GameID() ? request.GameID() : _gameId;
    _chatContent->SendNewMessage(request.Message(), gameId, request.BroadCastCode());
    _inputField->Select();
  };
  auto onSentence = [this](const Notification& notification) {
    auto& request = static_cast<const NewPremadeSentenceForChatControllerNotification&>(notification);
    if (!CanSend()) return;
    _chatContent->SendNewMessage(request.Code(), request.GameID() ? request.GameID() : _gameId);
    _inputField->Select();
  };
  _whileInitialized += center.AddObserver(this, NewMessageForChatControllerNotification::identifier, onMessage);
  _whileInitialized +=
      center.AddObserver(this, NewPremadeSentenceForChatControllerNotification::identifier, onSentence);
  _whileInitialized += center.AddObserver(this, HistoryChatSent::identifier, [this](auto&) { GoToEnd(); });
}

// --- Where the user's lines go

void ChatContentController::SetInputState(bool allowToSendMessage) {
  if (!allowToSendMessage) {
    _inputField->Deactivate();
  } else if (_chatContent && _chatContent->IsInFront()) {
    _inputField->Activate();
  }
}

void ChatContentController::SetGameID(std::optional<int64_t> gameID) {
  _gameId = gameID;
  SetInputState(gameID.has_value());
  // Only cleared here: without a game, being outside depends on the lobby, so OnEnteredLobby and
  // OnExitedLobby decide it.
  if (gameID) _isOutside = false;
}

void ChatContentController::SetConnectedToLobby(bool isConnected) {
  Show(_inLobbyIndicator, isConnected);
  Show(_outOfLobbyIndicator, !isConnected);
}

void ChatContentController::OnEnteredLobby() {
  if (Lobby()->State() != LobbyWorkflow::LobbyState::InLobby) return;  // he has left it at once, for a table
  // Reads and empties the game id in one step: if it was 42, wasAtTable is true. It has to be
  // empty before LoadHistory below, which asks for the history of GameID().
  bool wasAtTable = std::exchange(_gameId, std::nullopt).has_value();
  SetConnectedToLobby(true);
  SetInputState(true);
  _isOutside = false;
  if (wasAtTable) _chatContent->LoadHistory();  // what was said there is no talk of the lobby
}

void ChatContentController::OnExitedLobby() {
  SetConnectedToLobby(false);
  // With a game id already set, leaving the lobby means going to a table, so the field stays open.
  if (_gameId) return;
  SetInputState(false);
  _isOutside = true;
}

// --- Writing

bool ChatContentController::CanSend() const { return _chatContent && _chatContent->IsConnected(); }

void ChatContentController::Send() { SubmitInputField(_inputField->Text()); }

// What cannot be sent stays in the field.
void ChatContentController::SubmitInputField(const std::string& message) {
  if (Engine::Utf8::IsBlank(message) || !CanSend()) return;
  if (_chatContent->SendNewMessage(message, _gameId, 0)) _inputField->SetText("");
  _inputField->Select();
}

void ChatContentController::MessageTyping(const std::string& message) {
  // The lock skips one call, meant for the change that SetText below makes itself. The same step
  // releases it, so that the next change is interpreted again.
  if (std::exchange(_lockMultiSetting, false) || !_chatContent) return;
  std::string shown = _chatContent->NewTypingMessage(message);
  if (shown == message) return;
  _lockMultiSetting = true;
  // The caret keeps its distance from the end of the text. With 5 units written, the caret at 5
  // and 8 shown, 13 less 5 puts it at 8, the end again. The sum comes first and min limits what is
  // taken off, since an unsigned size would wrap below zero.
  size_t caret = _inputField->CaretPosition() + shown.size();
  _inputField->SetText(shown);
  _inputField->SetCaretPosition(caret - std::min(caret, message.size()));
}

// --- The lines

void ChatContentController::Clean() {
  // Whoever was at the end is to stay there. Once set, the flag holds until Reload takes it,
  // however often this runs before.
  _isFollowing = _isFollowing || IsAtEnd();
  _needsReload = true;
}

bool ChatContentController::IsAtEnd() const {
  return _tableView->IsMovingToCell() || _tableView->IndexLastCellVisible() >= _tableView->MaxIndex() - 1;
}

void ChatContentController::AddMessage() {
  int32_t count = _chatContent ? _chatContent->GetItemCount() : 0;
  // A full chat drops its oldest line for a new one. If 100 rows are shown and the count is still
  // 100, row 0 goes and the new line becomes row 99. If the numbers still don't fit, say 97 rows
  // for 100 lines, one insertion can't put it right and everything is reloaded.
  bool hasLostOldest = !_needsReload && count > 0 && _tableView->MaxIndex() == count;
  if (hasLostOldest) _tableView->RemoveCellAtIndex(0);
  if (_needsReload || _tableView->MaxIndex() != count - 1) return Clean();
  if (IsAtEnd()) {
    _tableView->InsertCellAtIndexAndFocusOnIt(count - 1, TableView::CellAnchor::Bottom, true);
  } else {
    _tableView->InsertCellAtIndex(count - 1);
  }
}

void ChatContentController::GoToEnd() {
  _isFollowing = true;
  _needsReload = true;
}

void ChatContentController::OnLateUpdate() {
  ShowConnection();
  if (!_chatContent) return;
  // A panel of another width breaks the lines anew; a lower one, with a keyboard below it, still shows the newest.
  auto size = _tableView->Transform().Size();
  if (std::exchange(_tableSize, size) != size) {
    // The state of the last frame counts, because the new size may already hide the newest line: a
    // table cut from ten visible rows to six would seem to have been scrolled up.
    _isFollowing = _isFollowing || _wasAtEnd;
    _needsReload = true;
  }
  if (std::exchange(_needsReload, false)) Reload();
  _wasAtEnd = IsAtEnd();
}

void ChatContentController::Reload() {
  _tableView->ReloadData();
  bool isFollowing = std::exchange(_isFollowing, false);
  // With 20 lines row 19 gets the focus; without any, last is -1 and nothing is focused.
  int32_t last = _tableView->MaxIndex() - 1;
  if (isFollowing && last >= 0) _tableView->FocusOnCellAtIndex(last, TableView::CellAnchor::Bottom, false);
}

// What was said while there was a connection can still be read.
void ChatContentController::ShowConnection() {
  Show(_noConnectionMessage, !CanSend());
  Show(_notInLobbyMessage, _isOutside && (!_chatContent || _chatContent->GetItemCount() == 0));
}

int32_t ChatContentController::GetNumberOfCellsInTableView(TableView&) {
  return _chatContent ? _chatContent->GetItemCount() : 0;
}

float ChatContentController::GetHeightForCellIndexInTableView(TableView& tableView, int32_t index) {
  auto* entry = _chatContent->GetEntry(index);
  if (!entry || !entry->ChatItemModel) return 0;
  // The model itself measures the text, so no cell is needed just to learn a height. try_emplace
  // keeps the template already stored under the path, which GetCellForIndexInTableView uses too.
  auto& model = _models.try_emplace(entry->ChatItemModel.Path(), entry->ChatItemModel).first->second.Read();
  auto* message = model.FindInChildren<IChatMessage>(true);
  return message ? message->ComputePreferredHeight(entry->TextInterpreted, tableView.ContentWidth()) : 0;
}

TableViewCell& ChatContentController::GetCellForIndexInTableView(TableView& tableView, int32_t index) {
  auto& entry = *_chatContent->GetEntry(index);
  auto& model = _models.try_emplace(entry.ChatItemModel.Path(), entry.ChatItemModel).first->second;
  // Cells are found again by the name of their model, so models with different looks need
  // different names.
  auto* cell = tableView.GetReusableCell(model.Read().Name());
  if (!cell) cell = model.Instantiate(&tableView.Owner()).Find<TableViewCell>();
  auto* message = cell ? cell->Owner().FindInChildren<IChatMessage>(true) : nullptr;
  if (!message) throw std::runtime_error(model.Path() + " shows no message");
  // A reused cell still holds another line, so its text, date and name are all set again.
  message->SetText(entry.TextInterpreted, entry.DateTimeInterpreted, entry.PlayerNameInterpreted);
  return *cell;
}

}  // namespace Tessivar
