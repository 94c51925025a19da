/*
 * Fills a DesignTables with vectors taken from the constant game tables, so the originals stay as
 * they are when a test changes a row. The two overloads of `copy` turn a list into a flat vector
 * and a table of lists into a nested one. The enemy stats take another path: they are unpacked
 * from a binary asset whenever the struct is built.
 */
#include "data_tables/design.h"
#include "support/paths.h"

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
    // Each row keeps its own length, so the result can be ragged.
    for (int row = 0; row < table.size(); ++row) rows.push_back(copy(table[row]));
    return rows;
}

std::vector<EnemyStats> read_enemy_stats() {
    // Binary mode stops platforms that translate line ends from changing the packed bytes.
    std::ifstream file(assets_folder() + "/data/set1_023.bin", std::ios::binary);
    return unpack_enemy_stats(std::string{std::istreambuf_iterator<char>(file), {}});
}

}  // namespace

// Of `gatya_box_table` only list 0 is taken, so `gacha_prizes` is flat.
DesignTables::DesignTables()
    : skills(copy(GDAT::skill_data_tbl)),
      compound_ranks(copy(GDAT::sp_skill_master_lv_tbl)),
      support(copy(GDAT::sup_skill_tbl)),
      monsters(copy(GDAT::monster_dat_tbl2)),
      stats(read_enemy_stats()),
      skill_sets(copy(GDAT::monster_skill_tbl)),
      scripts(copy(GDAT::btl_emy_thk_tbl)),
      groups(copy(GDAT::monster_group_tbl)),
      area_groups(copy(GDAT::map_monster_group_tbl)),
      monster_book(copy(GDAT::mon_zukan_narabi_tbl2)),
      speeches(copy(GDAT::msg_tbl_idx_tbl)),
      items(copy(GDAT::item_dat_tbl)),
      battle_items(copy(GDAT::btlItemDataTbl)),
      prices(copy(GDAT::item_price_tbl)),
      shops(copy(GDAT::item_shop_list)),
      gacha_prizes(copy(GDAT::gatya_box_table[0])),
      missions(copy(GDAT::panelMissionData)),
      roulette(copy(GDAT::rouletteItemTbl)),
      members(copy(GDAT::init_ply_data)),
      formation_goals(copy(GDAT::jinkei_exp_tbl)) {}

}  // namespace seirinki
