/*
 * Defines digits and signs as text in two widths; the header's extern declarations give these
 * constexpr tables external linkage.
 */
#include "data/texts/interface.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> num_str_large{"num_str_large", {
    "０", "１", "２", "３", "４", "５", "６", "７", "８", "９",
}};
constexpr List<std::string_view> num_str_small{"num_str_small", {
    "0", "1", "2", "3", "4", "5", "6", "7", "8", "9",
}};

// Half width comes first, then full width, as in `plus_str`.
constexpr List<std::string_view> minus_str{"minus_str", {"-", "－"}};
constexpr List<std::string_view> plus_str{"plus_str", {"+", "＋"}};

// clang-format on

}  // namespace seirinki::GDAT
