#pragma once

#include <string>

namespace seirinki {

/// Returns the version of this game as one number: 123 is 1.2.3.
constexpr int version_code() { return 100; }

/// Returns a version in the form that players see: 1234 is "12.3.4".
std::string ver_str_get(int code = version_code());

/// Returns the date on which this build was configured: "2026.12.24".
std::string build_date();

}  // namespace seirinki
