#pragma once

#include "engine/drawing/Image.h"
#include "engine/layout/LinearGroup.h"
#include "ui/ResponsiveModifier.h"

namespace Tessivar {

struct RectSpecification {
  Engine::Vec2 anchoredPosition{0}, sizeDelta{0}, anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f};
  float zPosition = 0;
  Engine::Vec3 rotation{0}, scale{1};
  void Describe(Engine::Fields& fields);
};

// Places its rectangle; between two aspects, somewhere between.
class RectModifier : public ResponsiveModifier<RectSpecification> {
 public:
  enum Parameters : uint32_t { FrameAndAnchors = 1, Pivot = 2, Rotation = 4, Scale = 8 };
  void Describe(Engine::Fields& fields) override;

 protected:
  void Apply(const RectSpecification& specification) override;
  void Apply(const RectSpecification& lower, const RectSpecification& upper, float share) override;

 private:
  unsigned _parameters = FrameAndAnchors;
};

struct LayoutGroupSpecification {
  Engine::Padding padding;
  float spacing = 0;
  Engine::Alignment childAlignment = Engine::Alignment::TopLeft;
  void Describe(Engine::Fields& fields);
};

class LayoutGroupModifier : public ResponsiveModifier<LayoutGroupSpecification> {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void Apply(const LayoutGroupSpecification& specification) override;

 private:
  Engine::Ref<Engine::LinearGroup> _referenceLayoutGroup;
};

struct ObjectsSpecification {
  std::vector<bool> active;  // by object
  void Describe(Engine::Fields& fields);
};

// Switches objects on and off.
class ObjectModifier : public ResponsiveModifier<ObjectsSpecification> {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void Apply(const ObjectsSpecification& specification) override;

 private:
  std::vector<Engine::Ref<Engine::Object>> _objects;
};

// A sprite for each display mode.
class ImageModifier : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  struct DisplayModeToSprite {
    DisplayMode displayMode = DisplayMode::Unknown;
    Engine::Sprite sprite;
    void Describe(Engine::Fields& fields);
  };
  void ShowSprite();

  std::vector<DisplayModeToSprite> _displayModeToSprite;
};

}  // namespace Tessivar
