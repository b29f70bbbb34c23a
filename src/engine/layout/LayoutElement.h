/*
 * Lets an object state its layout wishes by hand. Layout::WishOf reads them through WishedSize and
 * puts each value that is 0 or more in place of what the object's other components say.
 * LayoutGroup looks only at the flag for ignoring layout, and then leaves the object out of both
 * measuring and placing. The setters only store values; the next layout picks them up.
 */
#pragma once

#include "engine/layout/LayoutSource.h"
#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"

namespace Engine {

// Wishes that are set by hand, in place of what the object's content says. Below 0: the content decides.
class LayoutElement : public Component, public LayoutSource {
 public:
  float MinWidth() const { return _minWidth; }
  float MinHeight() const { return _minHeight; }
  float PreferredHeight() const { return _preferredHeight; }
  void SetMinWidth(float width) { _minWidth = width; }
  void SetMinHeight(float height) { _minHeight = height; }
  void SetPreferredWidth(float width) { _preferredWidth = width; }
  void SetPreferredHeight(float height) { _preferredHeight = height; }
  void SetFlexibleWidth(float share) { _flexibleWidth = share; }
  void SetFlexibleHeight(float share) { _flexibleHeight = share; }

  // Its object is left out by the group it is in.
  bool IgnoresLayout() const { return _ignoresLayout; }
  void SetIgnoresLayout(bool ignores) { _ignoresLayout = ignores; }

  // Values go out as they are, -1 included, because WishOf needs to see which ones are unset.
  SizeWish WishedSize(Axis axis) override {
    return axis == kHorizontal ? SizeWish{_minWidth, _preferredWidth, _flexibleWidth}
                               : SizeWish{_minHeight, _preferredHeight, _flexibleHeight};
  }

  void Describe(Fields& fields) override {
    fields("minWidth", _minWidth);
    fields("minHeight", _minHeight);
    fields("preferredWidth", _preferredWidth);
    fields("preferredHeight", _preferredHeight);
    fields("flexibleWidth", _flexibleWidth);
    fields("flexibleHeight", _flexibleHeight);
    fields("ignoresLayout", _ignoresLayout);
  }

 private:
  // 0 is a real wish and differs from -1: a preferred width of 0 overrides a label's width, while
  // -1 lets it through.
  float _minWidth = -1, _minHeight = -1, _preferredWidth = -1, _preferredHeight = -1;
  float _flexibleWidth = -1, _flexibleHeight = -1;
  bool _ignoresLayout = false;
};

}  // namespace Engine
