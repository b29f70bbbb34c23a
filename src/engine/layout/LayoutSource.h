#pragma once

namespace Engine {

enum Axis { kHorizontal, kVertical };  // index into Vec2

// What something would like to measure along an axis. Below 0: nothing said.
struct SizeWish {
  float minimum = -1;
  float preferred = -1;
  float flexible = -1;  // its share of the room that is left over
};

// A component whose content has a size of its own: a label, an image, a group.
//
// Layout asks in every frame, so an answer that costs something (a measured text) is kept with the values it came from.
// Heights are asked when the object has its width.
class LayoutSource {
 public:
  virtual ~LayoutSource() = default;
  virtual SizeWish WishedSize(Axis axis) = 0;
};

}  // namespace Engine
