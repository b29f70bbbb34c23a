#pragma once

#include <map>

#include "engine/scene/DataAsset.h"
#include "engine/scene/Fields.h"
#include "hub/Chat.h"

namespace Tessivar {

// What a chat view's scene carries to shape its lines. Each joins every new chat, in the order in which they stand, and
// leaves the one before.
class ChatInterpreter : public Engine::Component {
 public:
  // Needed only by those who want it before it is created.
  void Init();

 protected:
  void OnCreated() override { Init(); }
  void OnDestroyed() override { ChatCreationEvent(nullptr); }
  virtual void BuildTables() {}
  virtual void Join(Chat& chat) = 0;
  virtual void Leave(Chat& chat) = 0;

 private:
  void ChatCreationEvent(Chat* chat);

  Engine::Ref<Chat> _chat;
  bool _init = false;
};

class HelpReceptionInterpreter : public ChatInterpreter, public IReceptionInterpreter {
 protected:
  void Join(Chat& chat) override { chat.RegisterReceptionInterpreter(*this); }
  void Leave(Chat& chat) override { chat.UnregisterReceptionInterpreter(*this); }
};

class HelpSendingInterpreter : public ChatInterpreter, public ISendingInterpreter {
 protected:
  void Join(Chat& chat) override { chat.RegisterSendingInterpreter(*this); }
  void Leave(Chat& chat) override { chat.UnregisterSendingInterpreter(*this); }
};

class HelpInterpreter : public HelpReceptionInterpreter, public ISendingInterpreter {
 public:
  using IReceptionInterpreter::Interpret;
  using ISendingInterpreter::Interpret;

 protected:
  void Join(Chat& chat) override;
  void Leave(Chat& chat) override;
};

// Sentences that everybody reads in his own language, told by a code.
class PremadeSentenceData : public Engine::DataAsset {
 public:
  struct CodeLinkData {
    int32_t Code = 0;
    std::string TranslationKeyResum, TranslationKey;  // on its button, and in full
    void Describe(Engine::Fields& fields);
  };
  std::vector<CodeLinkData> CodeLinkDatas;
  void Describe(Engine::Fields& fields) override;
};

// The texts that stand for little faces.
class SmileyInput : public Engine::DataAsset {
 public:
  struct SmileyInputData {
    std::vector<std::string> TextModels;
    std::string SpriteCode;
    void Describe(Engine::Fields& fields);
  };
  std::vector<SmileyInputData> SmileyDatas;
  void Describe(Engine::Fields& fields) override;
};

// Puts the user's language in the place of codes.
class CodeInterpreter : public HelpInterpreter {
 public:
  Engine::Asset<PremadeSentenceData> premadeSentenceData;
  void Interpret(ChatEntry& entry) override;
  std::string Interpret(const std::string& message, int32_t codeSystem, int32_t broadcastCode,
                        std::vector<int32_t>& recipientIds) override;
  void Describe(Engine::Fields& fields) override { fields("sentences", premadeSentenceData); }

 protected:
  void BuildTables() override;

 private:
  const std::string* KeyFor(int32_t code) const;
  std::map<int32_t, std::string> _codeToTranslationKeys;
};

// Today's lines tell the time, earlier ones the day.
class DateInterpreter : public HelpReceptionInterpreter {
 public:
  void Interpret(ChatEntry& entry) override;
};

// One's own lines are by "me".
class PseudoInterpreter : public HelpReceptionInterpreter {
 public:
  void Interpret(ChatEntry& entry) override;
};

class SmileyInterpreter : public HelpReceptionInterpreter {
 public:
  void Interpret(ChatEntry& entry) override;
  void Describe(Engine::Fields& fields) override { fields("smileys", _smileyInput); }

 protected:
  void BuildTables() override;

 private:
  std::string Analyze(const std::string& text) const;
  Engine::Asset<SmileyInput> _smileyInput;
  std::map<std::string, std::string, std::less<>> _modelToSpriteCode;
};

// Chooses what shows a line: by who wrote it, and by how large the interface is.
class StyleInterpreter : public HelpReceptionInterpreter {
 public:
  void Interpret(ChatEntry& entry) override;
  void Describe(Engine::Fields& fields) override;

 private:
  struct Models {
    Engine::Template<Engine::Object> other, buddies, player, system;
    void Describe(Engine::Fields& fields);
  };
  Models _models, _smallModels;
};

// "/Anna hello" is for Anna alone, if the game server has told of her or she has said something, wherever she is now.
// Names may have blanks in them: the longest one that fits counts.
class WhisperInterpreter : public HelpInterpreter {
 public:
  void Interpret(ChatEntry& entry) override;
  std::string Interpret(const std::string& message, int32_t codeSystem, int32_t broadcastCode,
                        std::vector<int32_t>& recipientIds) override;

 private:
  int32_t AccountOf(std::string_view name) const;  // 0 for nobody
  std::map<std::string, int32_t, std::less<>> _pseudoToId;
};

}  // namespace Tessivar
