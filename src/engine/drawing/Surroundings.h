#pragma once

#include "engine/drawing/DrawList.h"

namespace Engine {

class Canvas;

// What an object's ancestors decide about how it is drawn and touched.
struct Surroundings {
  const Canvas* canvas = nullptr;  // none: it stands free in space
  const MaskArea* mask = nullptr;
  float opacity = 1;
  bool takesPointer = true;
  bool isHidden = false;
  bool isOrnament = false;
};

}  // namespace Engine
