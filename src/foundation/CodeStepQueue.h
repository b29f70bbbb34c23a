#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

namespace Tessivar {

// Named pieces of code in a tree, run one a call: a node is either a step, with code to run once, or a queue of nodes.
// The first step found by always going into the first child runs next. Code may push more steps into queues that wait;
// they run before whatever follows those queues.
class CodeStepQueue {
 public:
  using Action = std::function<void()>;

  explicit CodeStepQueue(std::string name) : _name(std::move(name)) {}
  CodeStepQueue(Action code, std::string name) : _name(std::move(name)), _code(std::move(code)) {}

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  const Action& Code() const { return _code; }
  void SetCode(Action code) { _code = std::move(code); }

  bool IsEmpty() const { return _blocks.empty() && !_code; }
  bool Contains(const CodeStepQueue* queue) const;
  // Direct children only; none when there is no such child.
  std::shared_ptr<CodeStepQueue> SubQueueWithName(const std::string& name) const;
  std::shared_ptr<CodeStepQueue> SubQueueAtIndex(int index) const;

  void Push(Action code, const std::string& name);
  // Whoever keeps the queue may go on filling it.
  void Push(std::shared_ptr<CodeStepQueue> queue);

  // Returns whether a step ran. An empty queue in the way costs a call that returns false: IsEmpty tells the end.
  bool Step();
  void Run();  // until a step returns false
  void Clear();

  std::string ToString() const;
  std::string PrettyPrint(int indentationLevel) const;

 private:
  void RunCode();
  std::string Dump() const { return ToString() + "\n" + PrettyPrint(0); }

  std::string _name;
  Action _code;
  std::deque<std::shared_ptr<CodeStepQueue>> _blocks;
};

}  // namespace Tessivar
