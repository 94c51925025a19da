#pragma once

#include <string>

namespace seirinki {

/// The version of this game as one number: 123 is 1.2.3.
constexpr int version_code() { return 100; }

/// A version as players read it: 1234 is "12.3.4".
std::string ver_str_get(int code = version_code());

/// The day on which the build of this copy was configured: "2026.12.24".
std::string build_date();

}  // namespace seirinki
