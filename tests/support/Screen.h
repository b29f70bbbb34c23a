/*
 * Builds a small application in code, without loading a scene of the game, for tests of widgets
 * and screens. The driver brings up the engine and registers the field and component types, then
 * the canvas and the application object are created in its world, and one step runs before the
 * test takes over. Put and Panel add objects below that canvas, while SetField reaches described
 * fields by name.
 */
#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/input/EventSystem.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/CoreApplicationDelegate.h"
#include "foundation/EventManager.h"
#include "foundation/Foundation.h"
#include "foundation/screen/AvatarManager.h"
#include "foundation/screen/FoundationScreen.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "tests/support/AppDriver.h"
#include "ui/UserInterface.h"

// An application with its navigation, an empty canvas, and short ways to put something on it.
struct Screen {
  // Must stay the first member: members are initialized in this order, and the two references
  // below are bound to objects created once the driver exists.
  AppDriver driver;
  Engine::Object& canvas;
  Tessivar::CoreApplication& application;

  explicit Screen(float step = 0.1f) : driver(Setup(step)), canvas(MakeCanvas()), application(MakeApplication()) {
    driver.Step();
  }

  static AppDriver::Setup Setup(float step) {
    return {.step = step, .compose = [] {
              Tessivar::RegisterFoundation();
              Tessivar::RegisterFoundationScreen();
              Tessivar::RegisterUserInterface();
            }};
  }
  static Engine::Object& MakeCanvas() {
    Engine::Object::Create("Events").Add<Engine::EventSystem>();
    auto& canvas = Engine::Object::Create("Canvas");
    canvas.Add<Engine::Canvas>();
    return canvas;
  }
  static Tessivar::CoreApplication& MakeApplication() {
    auto& application = Engine::Object::Create("Application");
    application.Add<Tessivar::CoreApplicationDelegate>();
    application.Add<Tessivar::SceneTransitionManager>();
    application.Add<Tessivar::EventManager>();
    application.Add<Tessivar::AvatarManager>();
    // CoreApplication comes last, when the delegate and the managers are already on the same
    // object.
    return application.Add<Tessivar::CoreApplication>();
  }

  // Something to press, `position` from the middle.
  template <class T>
  T& Put(const std::string& name, Engine::Vec2 position, Engine::Object* parent = nullptr,
         Engine::Vec2 size = {100, 50}) {
    // Without a parent the object goes straight onto the canvas.
    auto& object = Engine::Object::Create(name, parent ? parent : &canvas);
    object.Transform().SetAnchoredPosition(position);
    object.Transform().SetSize(size);
    object.Add<Engine::Image>();
    return object.Add<T>();
  }
  Engine::Object& Panel(const std::string& name) {
    auto& object = Engine::Object::Create(name, &canvas);
    // Anchors in opposite corners stretch the panel over the whole canvas, so it needs no size.
    object.Transform().SetAnchors({0, 0}, {1, 1});
    return object;
  }
};

// Sets a field as a data file would.
template <class T, class V>
void SetField(T& described, const char* name, V value) {
  Engine::FieldFinder field(name);
  // Describe walks through the fields, and the finder keeps the address and type of the one with
  // this name.
  described.Describe(field);
  // The type must match exactly, since the value is written through a cast pointer. V is deduced
  // from the argument: 1 is an int and throws for a float field, and a string literal is a const
  // char*, not a std::string.
  if (!field.value || *field.type->type != typeid(V)) throw std::runtime_error(std::string("no such field: ") + name);
  *static_cast<V*>(field.value) = std::move(value);
}
