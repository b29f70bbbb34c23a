#pragma once

namespace Engine {

// Makes buttons, toggles, sliders, scroll views and drop-downs known to data files.
void RegisterWidgets();

}  // namespace Engine
