#pragma once

#include <locale>
#include <string>

namespace Engine {

// How the user's country writes things; the plain way where the device doesn't say.
const std::locale& UserLocale();

// A number with as many digits as it needs and the user's decimal point.
std::string NumberText(float number);

}  // namespace Engine
