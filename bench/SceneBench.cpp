/*
 * Times how fast a template of a hundred objects is instantiated and destroyed. The template is
 * generated as XML in a temporary folder, which serves as the asset folder while the benchmark
 * runs. Part gives the loader a text, a number, a color and a reference to read.
 */
#include <benchmark/benchmark.h>

#include <fstream>

#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Fields.h"
#include "engine/scene/TemplateBuilder.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

class Part : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("text", _text);
    fields("width", _width);
    fields("color", _color);
    // The children name "root" here, so loading them includes resolving a reference to another
    // object.
    fields("target", _target);
  }

 private:
  std::string _text;
  float _width = 0;
  Color _color;
  Ref<Part> _target;
};

// One iteration: a template of 100 objects with two components each, created and enabled, then gone.
void InstantiateTemplate(benchmark::State& state) {
  ComponentRegistry::Add<Part>("BenchPart");
  std::string text = R"(<object id="root" size="800 600"><BenchPart text="root"/>)";
  for (int i = 0; i < 99; ++i) {
    text += R"(<object name="Child" rect="top-left" size="96 96" position="24 -24">
        <BenchPart text="a text of some length" width="12.5" color="#f3c364" target="root"/><BenchPart/></object>)";
  }
  auto folder = std::filesystem::temp_directory_path() / "scene-bench";
  std::filesystem::create_directories(folder / "templates");
  // The stream is a temporary, so the file is closed at the end of this statement, before the
  // world reads it.
  std::ofstream(folder / "templates/hundred.xml") << text << "</object>";
  auto old = AssetFolder();
  SetAssetFolder(folder);
  {
    World world;
    for (auto _ : state) {
      world.Instantiate("hundred").Destroy();
      state.PauseTiming();
      // This frame runs with the timer paused, so only Instantiate and Destroy are measured.
      world.Step(0.01f);
      state.ResumeTiming();
    }
  }
  SetAssetFolder(old);
}
BENCHMARK(InstantiateTemplate)->Unit(benchmark::kMicrosecond);

}  // namespace
