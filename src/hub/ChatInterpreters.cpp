/*
 * Shapes what is shown and what is sent. Init lets an interpreter build its tables once and then
 * wait for a chat to announce itself; it leaves the chat it had and joins the new one. For
 * received lines the interpreters change the shown fields of the entry itself, so each builds on
 * what earlier ones left there, and their order matters. For lines to send they return the new
 * text, and a whisper also adds its recipient.
 */
#include "hub/ChatInterpreters.h"

#include <fmt/format.h>

#include "engine/core/Utf8.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

// --- Joining chats

void ChatInterpreter::Init() {
  if (std::exchange(_init, true)) return;
  BuildTables();
  CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, ChatCreationNotification::identifier, [this](const Notification& notification) {
        ChatCreationEvent(&static_cast<const ChatCreationNotification&>(notification).Chat());
      });
}

void ChatInterpreter::ChatCreationEvent(Chat* chat) {
  if (_chat) Leave(*_chat);
  _chat = chat;
  if (chat) Join(*chat);
}

void HelpInterpreter::Join(Chat& chat) {
  HelpReceptionInterpreter::Join(chat);
  chat.RegisterSendingInterpreter(*this);
}

// The chat keeps bare pointers in a list for each kind, so whoever joined two lists has to leave
// both.
void HelpInterpreter::Leave(Chat& chat) {
  HelpReceptionInterpreter::Leave(chat);
  chat.UnregisterSendingInterpreter(*this);
}

// --- Data

void PremadeSentenceData::CodeLinkData::Describe(Engine::Fields& fields) {
  fields("code", Code);
  fields("short", TranslationKeyResum);
  fields("key", TranslationKey);
}

void PremadeSentenceData::Describe(Engine::Fields& fields) { fields("sentences", CodeLinkDatas); }

void SmileyInput::SmileyInputData::Describe(Engine::Fields& fields) {
  fields("texts", TextModels);
  fields("sprite", SpriteCode);
}

void SmileyInput::Describe(Engine::Fields& fields) { fields("smileys", SmileyDatas); }

// --- Codes

void CodeInterpreter::BuildTables() {
  const std::string kPrefix = "Chat.AdministrativeMessage.";
  _codeToTranslationKeys = {{1, kPrefix + "Welcome.ingame"},       {2, kPrefix + "Report.advertisement"},
                            {3, kPrefix + "Report.advertisement"}, {4, kPrefix + "Report.thanks"},
                            {5, kPrefix + "Report.coolDown"},      {6, kPrefix + "Help.help"},
                            {9, kPrefix + "Welcome.lobby"}};
  if (!premadeSentenceData) return;
  for (auto& sentence : premadeSentenceData->CodeLinkDatas) {
    // emplace keeps what is there: a sentence with code 4 does not replace the thanks for a
    // report, and of two sentences with the same code the first one counts.
    _codeToTranslationKeys.emplace(sentence.Code, sentence.TranslationKey);
  }
}

const std::string* CodeInterpreter::KeyFor(int32_t code) const {
  auto found = _codeToTranslationKeys.find(code);
  if (found != _codeToTranslationKeys.end()) return &found->second;
  QlorLogger::Warning("CodeInterpreter", [&] { return fmt::format("Code server not found {}", code); });
  return nullptr;
}

void CodeInterpreter::Interpret(ChatEntry& entry) {
  if (entry.CodeSystem < 1) return;
  // An unknown code leaves the text that came with the line.
  if (auto* key = KeyFor(entry.CodeSystem)) entry.TextInterpreted = Text(*key);
}

std::string CodeInterpreter::Interpret(const std::string& message, int32_t codeSystem, int32_t, std::vector<int32_t>&) {
  auto* key = codeSystem > 0 ? KeyFor(codeSystem) : nullptr;
  return key ? Text(*key) : message;
}

// --- Who and when

void DateInterpreter::Interpret(ChatEntry& entry) {
  using namespace Engine::Clock;
  // Days are those of local time: at an offset of two hours, 23:30 UTC already belongs to the next
  // day. Each time gets its own offset, as summer time may have begun or ended between them. Lines
  // of other days keep the short date.
  auto dayOf = [](Engine::UtcTime time) { return std::chrono::floor<std::chrono::days>(time + UtcOffset(time)); };
  if (dayOf(entry.DateTime) == dayOf(Now())) entry.DateTimeInterpreted = ShortTime(entry.DateTime);
}

void PseudoInterpreter::Interpret(ChatEntry& entry) {
  if (entry.IsFromMe) entry.PlayerNameInterpreted = Text("Chat.Pseudo.Me");
}

// --- Faces

void SmileyInterpreter::BuildTables() {
  if (!_smileyInput) return;
  for (auto& smiley : _smileyInput->SmileyDatas) {
    // Received texts have lost their tags before they get here, so the faces are treated alike, or
    // one with an angle bracket might not be found.
    for (auto& text : smiley.TextModels) _modelToSpriteCode[Engine::WithoutTags(text)] = smiley.SpriteCode;
  }
}

void SmileyInterpreter::Interpret(ChatEntry& entry) {
  entry.TextInterpreted = Analyze(entry.TextInterpreted);
  entry.PlayerNameInterpreted = Analyze(entry.PlayerNameInterpreted);
}

// Words between blanks; a face that stands alone is a large one.
std::string SmileyInterpreter::Analyze(const std::string& text) const {
  std::string analyzed;
  // Two blanks in a row enclose an empty word, so "a  b" keeps both. An empty text makes one
  // round: end is 0, start becomes 1 and the loop stops.
  for (size_t start = 0; start <= text.size();) {
    size_t end = std::min(text.find(' ', start), text.size());
    std::string_view word = std::string_view(text).substr(start, end - start);
    auto smiley = _modelToSpriteCode.find(word);
    if (start > 0) analyzed += ' ';
    if (smiley == _modelToSpriteCode.end()) {
      analyzed += word;
    } else {
      // The word has to be the whole text: in "ok :)" it has 2 units of 5 and stays small. Nothing
      // follows a lone face here, so the size tag is left open.
      if (word.size() == text.size()) analyzed += "<size=250%>";
      analyzed += "<sprite name=\"" + smiley->second + "\"> ";
    }
    start = end + 1;
  }
  return analyzed;
}

// --- Looks

void StyleInterpreter::Models::Describe(Engine::Fields& fields) {
  fields("other", other);
  fields("buddies", buddies);
  fields("player", player);
  fields("system", system);
}

void StyleInterpreter::Describe(Engine::Fields& fields) {
  fields("models", _models);
  fields("small", _smallModels);
}

void StyleInterpreter::Interpret(ChatEntry& entry) {
  constexpr int32_t kLastSystemCode = 255;
  auto* preferences = CoreApplication::Instance()->Preferences();
  bool isSmall = preferences && preferences->InterfaceDisplayMode() == Preferences::DisplayMode::Small;
  auto& models = isSmall ? _smallModels : _models;
  // The first match wins, so a line with a code from 1 to 255 looks like a system line even if it
  // is the user's own. Code 256 falls through to the look of its sender.
  entry.ChatItemModel = entry.CodeSystem >= 1 && entry.CodeSystem <= kLastSystemCode ? models.system
                        : entry.IsFromMe                                             ? models.player
                        : entry.Isbuddy                                              ? models.buddies
                                                                                     : models.other;
}

// --- Whispers

// What is sent keeps the blank behind the name.
void WhisperInterpreter::Interpret(ChatEntry& entry) {
  constexpr size_t kSpeakersKept = 1000;
  // A whisper "/Bob hi" is sent as " hi", and its blank goes here. This comes before the return,
  // so that the user's own lines lose it too, and before the whisper mark is put in front.
  if (entry.TextInterpreted.starts_with(' ')) entry.TextInterpreted.erase(0, 1);
  if (entry.IsFromMe) return;
  if (entry.ReceiptedIdList && entry.ReceiptedIdList->size() == 1) {
    entry.TextInterpreted = Text("Chat.Whisper.Main") + entry.TextInterpreted;
  }
  if (entry.CodeSystem > 0 || entry.PlayerName.size() > Chat::MessageLengthMaximum) return;
  // Kept under the raw name, since the interpreted one may hold sprites by now. A name heard again
  // from another account then means that account.
  _pseudoToId[entry.PlayerName] = entry.GlobalPlayerID;
  if (_pseudoToId.size() > kSpeakersKept) _pseudoToId.erase(_pseudoToId.begin());  // known again when he speaks again
}

// Whoever has left the lobby or the table since is still meant: a secret isn't for all others.
int32_t WhisperInterpreter::AccountOf(std::string_view name) const {
  auto* server = CoreApplication::Instance()->OstrelayManager();
  auto* general = server ? server->GeneralWorkflow() : nullptr;
  // The workflow's answer goes first, so a name now borne by someone else does not reach the one
  // who spoke under it earlier. 0 means that nobody was found.
  if (int32_t account = general ? general->AccountOf(name) : 0; account > 0) return account;
  auto spoken = _pseudoToId.find(name);
  return spoken == _pseudoToId.end() ? 0 : spoken->second;
}

std::string WhisperInterpreter::Interpret(const std::string& message, int32_t, int32_t,
                                          std::vector<int32_t>& recipientIds) {
  auto line = Engine::Utf8::Trimmed(message);  // what was pasted may begin with a blank
  if (!line.starts_with('/')) return message;
  // Names may contain blanks, so the longest candidate is tried first. "/Ann Lee hi there" asks
  // for "Ann Lee hi there", then "Ann Lee hi", then "Ann Lee"; if that one is known, " hi there"
  // is sent. If the whole line is a name, the rest is empty. The slash at 0 keeps end at 1 or
  // more, so end - 1 can't wrap.
  for (size_t end = line.size(); end != line.npos; end = line.rfind(' ', end - 1)) {
    int32_t account = AccountOf(line.substr(1, end - 1));
    if (account <= 0) continue;
    recipientIds.push_back(account);
    return std::string(line.substr(end));
  }
  return message;
}

}  // namespace Tessivar
