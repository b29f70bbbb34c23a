#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/DataFile.h"
#include "engine/scene/Object.h"

namespace Engine {

// The objects that a file names by id; a used template has a scope of its own within. A template made from another one
// knows that one's names, too.
class TemplateScope {
 public:
  void Name(std::string_view id, Object& object) { _objects.emplace_back(id, &object); }
  TemplateScope& Inner(std::string_view id);
  TemplateScope& Base();
  Object* Find(std::string_view path) const;  // "seat0/clock" reaches into a used template

 private:
  std::vector<std::pair<std::string_view, Object*>> _objects;
  std::vector<std::pair<std::string_view, std::unique_ptr<TemplateScope>>> _inner;
  std::unique_ptr<TemplateScope> _base;
};

// Builds trees of objects from data files. No call of theirs has run when it is done; World brings them to life.
class TemplateBuilder {
 public:
  // None when the file is missing or broken.
  static std::unique_ptr<Object> Build(const std::string& path);
  // None either when a file is missing that its fields name: half a scene would fail in every frame.
  static std::vector<std::unique_ptr<Object>> BuildScene(const std::string& path);
  // Reads the file and all the templates it uses, so that building needs no disk. Whether all can be read.
  static bool Prepare(const std::string& path);

 private:
  // A component whose fields are set once the whole tree stands.
  struct Pending {
    Component* component;
    std::shared_ptr<const DataFile> file;
    pugi::xml_node node;
    const TemplateScope* scope;
  };

  std::unique_ptr<Object> BuildObject(const std::shared_ptr<const DataFile>& file, pugi::xml_node node, Object* parent,
                                      TemplateScope& scope);
  void Fill(Object& object, const std::shared_ptr<const DataFile>& file, pugi::xml_node node, TemplateScope& scope,
            TemplateScope* used);
  void UseTemplate(Object& object, const std::string& path, const DataFile& by, pugi::xml_node at,
                   TemplateScope& scope);
  void ChangeInner(const std::shared_ptr<const DataFile>& file, pugi::xml_node node, TemplateScope& scope,
                   TemplateScope* used);
  void SetAttributes(Object& object, const DataFile& file, pugi::xml_node node);
  void SetFields();

  std::vector<Pending> _pending;
  std::vector<std::string> _using;  // to refuse templates that use themselves
};

}  // namespace Engine
