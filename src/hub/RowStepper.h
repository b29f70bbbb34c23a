#pragma once

#include "engine/widgets/ScrollView.h"

namespace Tessivar {

// Beside a scroll view with a row of buttons that is wider than it: goes on through the row, and from its end back to
// the start. What keys select comes into sight.
class RowStepper : public Engine::Component {
 public:
  void Next();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override { _view = Owner().Find<Engine::ScrollView>(); }
  void OnLateUpdate() override;

 private:
  // Of an object in the row: where it lies in the view.
  Engine::Rect PlaceOf(const Engine::Object& object) const;
  // Brings it to the left edge, or as near as the row allows.
  void GoTo(const Engine::Object& object);
  Engine::Routine Move(float target);

  Engine::Ref<Engine::ScrollView> _view;
  Engine::Ref<Engine::Object> _nextButton;  // not needed while all is in sight
  Engine::Ref<Engine::Object> _followed;
  Engine::RoutineHandle _movement;
};

}  // namespace Tessivar
