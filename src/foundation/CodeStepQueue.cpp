#include "foundation/CodeStepQueue.h"

#include <fmt/format.h>

#include <algorithm>

#include "foundation/QlorTester.h"

namespace Tessivar {

using Severity = QlorLogger::Severity;

namespace {

constexpr auto kModuleName = "CodeStepQueue";

}  // namespace

bool CodeStepQueue::Contains(const CodeStepQueue* queue) const {
  return std::any_of(_blocks.begin(), _blocks.end(), [queue](auto& block) { return block.get() == queue; });
}

std::shared_ptr<CodeStepQueue> CodeStepQueue::SubQueueWithName(const std::string& name) const {
  auto found = std::find_if(_blocks.begin(), _blocks.end(), [&](auto& block) { return block->_name == name; });
  return found == _blocks.end() ? nullptr : *found;
}

std::shared_ptr<CodeStepQueue> CodeStepQueue::SubQueueAtIndex(int index) const {
  bool exists = index >= 0 && static_cast<size_t>(index) < _blocks.size();
  auto message = [index] { return fmt::format("SubQueueAtIndex invalid index:{}", index); };
  return QlorTester::Test(exists, Severity::Error, kModuleName, message, 1) ? _blocks[index] : nullptr;
}

void CodeStepQueue::Push(Action code, const std::string& name) {
  if (!QlorTester::Test(code != nullptr, Severity::Error, kModuleName, "Trying to Push a null code", 2)) return;
  QlorTester::Test(!name.empty(), Severity::Warning, kModuleName, "Trying to Push a code without name", 3);
  if (!QlorTester::Test(!_code, Severity::Error, kModuleName, "Trying to Push a queue while Code is not null", 4)) {
    return;
  }
  _blocks.push_back(std::make_shared<CodeStepQueue>(std::move(code), name));
  QlorLogger::Debug(kModuleName,
                    [&] { return fmt::format("Pushing code [{}] ({})\n{}", name, ToString(), PrettyPrint(0)); });
}

void CodeStepQueue::Push(std::shared_ptr<CodeStepQueue> queue) {
  if (!QlorTester::Test(queue != nullptr, Severity::Error, kModuleName, "Trying to Push a null queue", 5)) return;
  if (!QlorTester::Test(!_code, Severity::Error, kModuleName, "Trying to Push a queue while Code is not null", 6)) {
    return;
  }
  _blocks.push_back(queue);
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Pushing queue {{{}}} ({})\n{}", queue->_name, ToString(), PrettyPrint(0));
  });
}

bool CodeStepQueue::Step() {
  if (_code) {
    RunCode();
    return true;
  }
  if (_blocks.empty()) return false;
  auto child = _blocks.front();  // its code may clear or refill this queue
  bool didRun = child->Step();
  if (!_blocks.empty() && _blocks.front() == child && child->IsEmpty()) _blocks.pop_front();
  return didRun;
}

void CodeStepQueue::RunCode() {
  auto code = _code;  // stays set while it runs, but may be cleared by it
  QlorLogger::Debug(kModuleName, [&] { return "Will execute {" + _name + "}"; });
  try {
    code();
    QlorLogger::Debug(kModuleName, [&] { return "Did execute {" + _name + "}"; });
  } catch (...) {
    QlorLogger::Error(kModuleName, [&] {
      return "Exception thrown while running {" + _name + "} " + QlorLogger::CurrentExceptionText();
    });
  }
  _code = nullptr;
}

void CodeStepQueue::Run() {
  auto dump = [this] { return Dump(); };
  QlorLogger::Debug(kModuleName, [&] { return "Will run " + Dump(); });
  while (Step()) QlorLogger::Debug(kModuleName, dump);
  QlorLogger::Debug(kModuleName, [&] { return "Did run " + Dump(); });
}

void CodeStepQueue::Clear() {
  if (IsEmpty()) return;
  QlorLogger::Warning(kModuleName, [&] { return fmt::format("Clearing {} blocks", _blocks.size()); });
  _blocks.clear();
  _code = nullptr;
}

std::string CodeStepQueue::ToString() const {
  if (_code) return "[" + _name + "]";
  if (_blocks.empty()) return "{" + _name + ": (empty)}";
  std::string contents = fmt::format("({} blocks) ", _blocks.size());
  for (auto& block : _blocks) {
    if (block != _blocks.front()) contents += " < ";
    contents += block->ToString();
  }
  return "{" + _name + ": " + contents + "}";
}

std::string CodeStepQueue::PrettyPrint(int indentationLevel) const {
  std::string text;
  for (int level = 1; level < indentationLevel; ++level) text += "      ";
  if (indentationLevel > 0) text += "  '-- ";
  if (_code) return text + "[" + _name + "]";
  text += _name + " ";
  if (_blocks.empty()) return text + "(empty)";
  text += fmt::format("({} blocks) ", _blocks.size());
  for (auto& block : _blocks) text += "\n" + block->PrettyPrint(indentationLevel + 1);
  return text;
}

}  // namespace Tessivar
