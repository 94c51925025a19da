#pragma once

#include <string_view>

namespace rt {

/// Tells the developer something in one line.
void log(std::string_view message);

/// The same, but each message only the first time: for what would repeat every frame.
void log_once(std::string_view message);

}  // namespace rt
