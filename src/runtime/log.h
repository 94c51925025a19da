#pragma once

#include <string_view>

namespace rt {

/// Writes one line to standard error, for developers.
void log(std::string_view message);

/// Logs a message only the first time. Use it for messages that would otherwise repeat every frame.
void log_once(std::string_view message);

}  // namespace rt
