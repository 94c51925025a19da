#pragma once

namespace seirinki {

// The flags and values of a save that scripts may write. `bake` rejects scripts that write others.

constexpr bool scripts_may_write_flag(int flag) {
    const auto between = [&](int first, int last) { return flag >= first && flag <= last; };
    return between(53, 599) || between(4292, 4307) || between(6800, 6843) || flag == 27 ||
           flag == 37 || flag == 6461 || flag == 6599 || flag == 6990 || flag == 6992;
}

constexpr bool scripts_may_write_value(int value) {
    return value < 430 || value == 465 || value == 5996 || (value >= 5820 && value <= 5899);
}

}  // namespace seirinki
