#pragma once

#include <string_view>

namespace rt {

/// Writes one line to the standard error stream, for developers.
void log(std::string_view message);

/// Logs a message only the first time, for messages that would repeat every frame.
void log_once(std::string_view message);

}  // namespace rt
