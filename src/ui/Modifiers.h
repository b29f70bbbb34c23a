#pragma once

#include "engine/drawing/Image.h"
#include "engine/layout/LinearGroup.h"
#include "engine/text/Label.h"
#include "ui/ResponsiveModifier.h"

namespace Tessivar {

// A place in the words of objects: rect="top" position="0 -20" size="60 60".
class RectSpecification {
 public:
  void Describe(Engine::Fields& fields);
  // The place with all that is named here.
  Engine::Placement Of(Engine::Placement place) const;
  // What is named here and not there, if anything.
  std::string_view MissingIn(const RectSpecification& other) const;

 private:
  struct Attribute {
    const char* name;
    unsigned values;
    std::string text;
    friend bool ParseField(std::string_view text, Attribute& attribute) {
      if (!Engine::Placement().Set(attribute.name, text)) return false;
      attribute.text = text;
      return true;
    }
  };
  std::vector<Attribute> _attributes;
};

// Places its rectangle; between two aspects, somewhere between. What no specification names stays as it is.
class RectModifier : public ResponsiveModifier<RectSpecification> {
 public:
  enum Parameters : uint32_t { FrameAndAnchors = 1, Pivot = 2, Rotation = 4, Scale = 8 };
  bool HasFrameAndAnchors() const { return _parameters & FrameAndAnchors; }
  bool HasPivot() const { return _parameters & Pivot; }
  bool HasRotation() const { return _parameters & Rotation; }
  bool HasScale() const { return _parameters & Scale; }
  void Describe(Engine::Fields& fields) override;

 protected:
  void Apply(const RectSpecification& specification) override { Apply(specification, specification, 0); }
  void Apply(const RectSpecification& lower, const RectSpecification& upper, float share) override;

 private:
  unsigned _parameters = FrameAndAnchors | Pivot | Rotation | Scale;  // nothing else is touched, even if it is named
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

struct LabelSpecification {
  float size = 20, lineSpacing = 1;
  void Describe(Engine::Fields& fields);
};

// Sets the size of the label on its object, and how far its lines are apart.
class LabelModifier : public ResponsiveModifier<LabelSpecification> {
 protected:
  void Apply(const LabelSpecification& specification) override;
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
