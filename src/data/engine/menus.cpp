#include "data/engine/menus.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<int> SakusenListNarabi{"SakusenListNarabi", {0, 3, 4, 5}};

constexpr List<std::string_view> sakusen_name_tbl{"sakusen_name_tbl", {
    "バランスタイプ", "攻撃タイプ", "支援タイプ", "節約タイプ", "カスタム",
}};

// clang-format on

}  // namespace seirinki::SYSDAT
