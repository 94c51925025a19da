#include "data_tables/design.h"

#include <cstdint>
#include <fstream>
#include <iterator>

namespace seirinki {
namespace {

template <class T>
std::vector<T> copy(const List<T>& list) {
    return {list.begin(), list.end()};
}

template <class T>
std::vector<std::vector<T>> copy(const Table<T>& table) {
    std::vector<std::vector<T>> rows;
    for (int row = 0; row < table.size(); ++row) rows.push_back(copy(table[row]));
    return rows;
}

/// The statistics as the game reads them: rows and columns (16 bits each), then 32-bit cells.
std::vector<EnemyStats> read_enemy_stats() {
    std::ifstream file(SEIRINKI_ASSETS "/set1_023.bin", std::ios::binary);
    const std::vector<char> bytes{std::istreambuf_iterator<char>(file), {}};
    const auto number = [&](std::size_t at, int count) {
        std::uint32_t value = 0;
        for (int i = 0; i < count && at + i < bytes.size(); ++i) {
            value |= static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[at + i]))
                     << (8 * i);
        }
        return static_cast<int>(value);
    };
    std::vector<EnemyStats> rows(number(0, 2));
    std::size_t at = 4;
    for (EnemyStats& row : rows) {
        for (int& cell : row) {
            cell = number(at, 4);
            at += 4;
        }
    }
    return rows;
}

}  // namespace

Design::Design()
    : skills(copy(GDAT::skill_data_tbl)),
      compound_ranks(copy(GDAT::sp_skill_master_lv_tbl)),
      support(copy(GDAT::sup_skill_tbl)),
      monsters(copy(GDAT::monster_dat_tbl2)),
      stats(read_enemy_stats()),
      skill_sets(copy(GDAT::monster_skill_tbl)),
      scripts(copy(GDAT::btl_emy_thk_tbl)),
      groups(copy(GDAT::monster_group_tbl)),
      area_groups(copy(GDAT::map_monster_group_tbl)),
      book(copy(GDAT::mon_zukan_narabi_tbl2)),
      speeches(copy(GDAT::msg_tbl_idx_tbl)),
      items(copy(GDAT::item_dat_tbl)),
      battle_items(copy(GDAT::btlItemDataTbl)),
      prices(copy(GDAT::item_price_tbl)),
      shops(copy(GDAT::item_shop_list)),
      box(copy(GDAT::gatya_box_table[0])),
      missions(copy(GDAT::panelMissionData)),
      roulette(copy(GDAT::rouletteItemTbl)),
      members(copy(GDAT::init_ply_data)),
      formation_goals(copy(GDAT::jinkei_exp_tbl)) {}

}  // namespace seirinki
