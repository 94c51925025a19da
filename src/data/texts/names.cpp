#include "data/texts/names.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> personal_data_idx{"personal_data_idx", {
    "身　長", " ", "体　重", "好き", "嫌い",
}};

// clang-format on

}  // namespace seirinki::GDAT
