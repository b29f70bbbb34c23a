#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/widgets/Button.h"

namespace Tessivar {

// A button with several statuses: each has objects of its own for how it looks at rest, under the pointer and so on.
class StatusButton : public Engine::Button {
 public:
  struct SelectionStateSpecification {
    Engine::Ref<Engine::Object> normal, highlighted, pressed, disable;  // only the first is required
  };
  struct StatusSpecification {
    std::string status;
    SelectionStateSpecification selectionStateSpecification;
    void Describe(Engine::Fields& fields);
  };

  const std::string& Status() const { return _status; }
  void SetStatus(const std::string& value);
  State ShownState() const { return _state; }
  void SetShownState(State state);

  size_t StatusCount() const { return _statusSpecifications.size(); }
  const std::string& GetStatus(size_t index) const { return _statusSpecifications.at(index).status; }
  const std::map<std::string, SelectionStateSpecification>& StatusToSpecifications();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnUpdate() override;

 private:
  void UpdateDisplay();

  std::vector<StatusSpecification> _statusSpecifications;
  std::map<std::string, SelectionStateSpecification> _statusToSpecifications;
  std::string _status;
  State _state = State::Normal;
};

// Goes on to the next status with each click.
class StatusButtonCycle : public Engine::Component {
 public:
  Engine::Event<std::string> OnClick;
  void SetStatus(const std::string& status);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  StatusButton* Button();
  void OnButtonClicked();

  Engine::Ref<StatusButton> _statusButton;
  size_t _indexStatus = 0;
};

// Shows one of its objects, by the name of a status.
class StatusObject : public Engine::Component {
 public:
  struct StatusSpecification {
    std::string status;
    Engine::Ref<Engine::Object> displayedObject;
    void Describe(Engine::Fields& fields);
  };

  const std::string& Status() const { return _status; }
  void SetStatus(const std::string& value);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  const std::map<std::string, Engine::Ref<Engine::Object>>& StatusToSpecifications();

  std::vector<StatusSpecification> _statusSpecifications;
  std::map<std::string, Engine::Ref<Engine::Object>> _statusToSpecifications;
  std::string _status;
};

// Beside a button: shows one layer while it is on, another while it is off.
class ToggleButton : public Engine::Component {
 public:
  bool IsOn() const { return _isOn; }
  void SetIsOn(bool isOn);
  void OnButtonClicked() { SetIsOn(!_isOn); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override { SetIsOn(_isOn); }

 private:
  Engine::Ref<Engine::Object> _onLayer, _offLayer;
  bool _isOn = false;
};

}  // namespace Tessivar
