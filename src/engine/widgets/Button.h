/*
 * Leads pointer clicks and submits through the same Press, so that one check holds for both.
 */
#pragma once

#include "engine/core/Event.h"
#include "engine/widgets/Selectable.h"

namespace Engine {

class Button : public Selectable, public SubmitHandler {
 public:
  Event<> clicked;

  void OnClicked(const Pointer&) override { Press(); }
  void OnSubmitted() override;
  void Describe(Fields& fields) override;

 private:
  void Press();
};

}  // namespace Engine
