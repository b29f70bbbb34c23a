/*
 * Keeps the chat tab going for the signed-in user: it loads the view, opens a Chat with its
 * workflow and passes lines between the two. Events drive it: a change of user closes the chat and
 * may open another, a change of game or a new connection asks for the history again, and a new
 * language reshapes the lines. The view fetches lines from here by index, while word of new ones
 * comes through the notification centre.
 */
#include "hub/ChatContent.h"

#include "foundation/CoreApplication.h"
#include "hub/ChatContentController.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/CommunityHubLayout.h"
#include "hub/ShownOnlineGame.h"
#include "hub/SignedInServer.h"
#include "webservices/OAuthGate.h"
#include "webservices/User.h"

namespace Tessivar {

namespace {
constexpr auto kModuleName = "ChatContent";
}

void ChatContent::Start() {
  _activityType = ActivityType::Active;
  Refresh();
}

void ChatContent::Refresh() {
  if (_chat && IsConnected()) _chat->Refresh();
  if (_controller) _controller->Clean();
}

// --- The view and its chat

void ChatContent::LoadDisplayedContent(Preferences::DisplayMode displayMode) {
  if (_root) return;
  auto& application = *CoreApplication::Instance();
  auto& skin = application.CommunityHubLauncher()->Skin();
  _controller = Load<ChatContentController>(skin.chatContentTemplates, displayMode, kModuleName);
  if (!_controller) return;
  SetTabIcons(skin.chatContentIcons);
  _whileLoaded +=
      ShownOnlineGame::Current().OnSwitchToGame.Subscribe(this, [this](int64_t gameId) { SetGameID(gameId); });
  _whileLoaded += application.LocalizationManager()->OnLanguageChanged.Subscribe(this, &ChatContent::Refresh);
  if (auto* hub = application.CommunityHub()) {
    _whileLoaded += hub->UserDetailsDidChange.Subscribe(this, &ChatContent::OpenChatForUser);
    _whileLoaded += hub->ostrelayConnectionDidChange.Subscribe(this, [this](bool isConnected) {
      if (isConnected) LoadHistory();
    });
  }
  OpenChatForUser();
}

// Who the user is may turn out only later, and then whether he is a child.
void ChatContent::OpenChatForUser() {
  auto* gate = CoreApplication::Instance()->OAuthGate();
  auto user = gate ? gate->UserDetails() : nullptr;
  auto reader = user ? std::optional(Reader{user->UserId, user->Coppa.value_or(false)}) : std::nullopt;
  // With the same user and the same age flag the open chat and its lines stay. Should Coppa turn
  // from unset, which is read as false, to true, the readers differ and the chat is closed.
  if (reader == _reader) return;
  CloseChat();
  _reader = reader;
  if (!_controller) return;
  if (!_reader) return _controller->Clean();  // what was said is not for whoever comes next
  // Must come before OpenChat, whose LoadHistory reads the game id that is set here. No chat
  // exists while Init runs, so a LoadHistory called from within it returns at once.
  _controller->Init(*this, _reader->isUnderCoppa, ShownOnlineGame::Current().GameId());
  if (!_reader->isUnderCoppa) OpenChat();
}

void ChatContent::OpenChat() {
  auto& application = *CoreApplication::Instance();
  _chatWorkflow = std::make_unique<ChatWorkflow>();
  _whileOpen += application.NotificationCenter().AddObserver(this, NewChatEntryNotification::identifier,
                                                             &ChatContent::OnNewEntry);
  _chat = std::make_unique<Chat>(*_chatWorkflow);
  _controller->SetInputState(_chat->CanSendMessage);
  auto* manager = application.OstrelayManager();
  if (manager && manager->ServerConnection()) _chatWorkflow->Init(*manager);
  LoadHistory();
}

void ChatContent::CloseChat() {
  // Listening ends first. Then the chat goes before the workflow, because it holds a reference to
  // it.
  _whileOpen.End();
  _chat.reset();
  _chatWorkflow.reset();
}

void ChatContent::DisposeDisplayedContent() {
  CloseChat();
  _whileLoaded.End();
  // Forgotten, so that a later load for the same user is not taken for no change and opens the
  // chat again.
  _reader.reset();
  _controller = nullptr;
  Dispose();
}

// --- What it shows

// Without a connection there is nobody to ask: the next one brings it.
void ChatContent::LoadHistory() {
  if (!_chat) return;
  if (IsConnected()) _chatWorkflow->RefreshHistory(_controller->GameID());
  _chat->Clear();
  Refresh();
}

void ChatContent::SetGameID(std::optional<int64_t> gameID) {
  if (!_controller || _controller->GameID() == gameID) return;  // a new link has brought the history already
  _controller->SetGameID(gameID);
  LoadHistory();
}

void ChatContent::OnNewEntry(const NewChatEntryNotification& notification) {
  QlorLogger::Trace(kModuleName, [&] { return "Receive new message " + notification.Entry().ToString(); });
  if (!_controller) return;
  // The address tells a new line from an old one: with 3 lines, only the entry at index 2 is added
  // as a single row, and another one makes the whole table reload.
  bool isNewest = &notification.Entry() == GetEntry(GetItemCount() - 1);
  isNewest ? _controller->AddMessage() : _controller->Clean();  // old ones are told again when their look changes
}

bool ChatContent::IsConnected() const { return SignedInServer::Get() != nullptr; }

bool ChatContent::IsInFront() const {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  auto* layout = hub ? hub->CommunityHubLayout() : nullptr;
  return !layout || layout->IsInFront(*this);
}

// --- What the user says

std::string ChatContent::NewTypingMessage(const std::string& message) const {
  return _chat ? _chat->MessageTyping(message) : message;
}

bool ChatContent::SendNewMessage(const std::string& message, std::optional<int64_t> gameID, int32_t broadCastCode) {
  return _chat && _chat->SendMessage(message, gameID, broadCastCode, 0);
}

void ChatContent::SendNewMessage(int32_t code, std::optional<int64_t> gameID) {
  // The words only stand in for the sentence: code 12 goes as "CodeSystem 12" together with the
  // number 12, by which CodeInterpreter finds the text if it knows the code.
  if (_chat) _chat->SendMessage("CodeSystem " + std::to_string(code), gameID, 0, code);
}

}  // namespace Tessivar
