/*
 * Collects the cells of the game tables that hold numbers of other things, and finds those whose
 * number is invalid. `references` passes one Collector through the add functions, where each call
 * pairs a column with a ReferenceTarget and stores row and number of the cells that aren't marked
 * as empty. `find_invalid_references` later runs the target's check on each stored cell and words
 * the errors. Depending on the target, a check compares with a row count or a fixed range, or
 * looks into the assets folder.
 */
#include "data_tables/references.h"

#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>

#include "battle/flow/battlers.h"
#include "data/engine/battle.h"
#include "data/engine/boosts.h"
#include "data/engine/keys.h"
#include "data/engine/maps.h"
#include "data/engine/menus.h"
#include "data/engine/scripts.h"
#include "data/engine/sprites.h"
#include "data/engine/treasure.h"
#include "data/engine/world.h"
#include "data/tables/activities.h"
#include "data/tables/ailments.h"
#include "data/tables/arena.h"
#include "data/tables/auto_battle.h"
#include "data/tables/battle_areas.h"
#include "data/tables/battle_backgrounds.h"
#include "data/tables/battle_cast.h"
#include "data/tables/battle_commands.h"
#include "data/tables/battle_effects.h"
#include "data/tables/battle_items.h"
#include "data/tables/elements.h"
#include "data/tables/encounters.h"
#include "data/tables/enemies.h"
#include "data/tables/enemy_looks.h"
#include "data/tables/equipment.h"
#include "data/tables/equipment_slots.h"
#include "data/tables/formations.h"
#include "data/tables/growth.h"
#include "data/tables/items.h"
#include "data/tables/map_files.h"
#include "data/tables/menus.h"
#include "data/tables/missions.h"
#include "data/tables/monster_book.h"
#include "data/tables/numbers.h"
#include "data/tables/options.h"
#include "data/tables/shops.h"
#include "data/tables/skill_lists.h"
#include "data/tables/skills.h"
#include "data/texts/battle.h"
#include "data/texts/interface.h"
#include "data/texts/quests.h"
#include "platform/sound_driver.h"
#include "render/pattern_tables.h"
#include "support/paths.h"

namespace seirinki {
namespace {

// ---- valid numbers

template <const auto& table>
bool is_row_of(int number) {
    // The size has to be compared because a lookup alone may not reveal a bad number:
    // `item_price_tbl`, for one, answers an index out of range with a fallback row. The table is a
    // template argument so that each instance is a plain function of one int, as ReferenceTarget
    // requires.
    return number >= 0 && number < table.size();
}

const PatternLists& patterns() {
    // Parsed on the first call and kept until the program ends, so the checks can ask for patterns
    // cell by cell without reading the file again.
    static const PatternLists lists = [] {
        std::ifstream file(assets_folder() + "/pictures/patterns.txt");
        return PatternLists(std::string(std::istreambuf_iterator<char>(file), {}));
    }();
    return lists;
}

/// Whether an enemy of this kind and colour has a portrait for the display of the turn order.
bool has_face(int kind, int colour) {
    // Each kind has ten entries in a row, one per colour: kind 3 in colour 2 is entry 32. A colour
    // above 9 would land among the entries of the next kind.
    const auto face = patterns().table("foes_ptn")[kind * 10 + colour];
    // The test for empty must come first, since the third value can't be read from an empty entry.
    // A third value of 0 or 1 counts as no portrait.
    return !face.empty() && face[2] > 1;
}

/// Whether the system images have a pattern with this number.
bool has_pattern(int number) {
    struct Sheet {
        const char* table;
        // The pattern number that belongs to entry 0 of the table.
        int first;
    };
    // `help_ptn` is listed twice, so 1734 and 1802 both lead to its entry 0.
    static constexpr Sheet kSheets[] = {
        {"nsys00_ptn", 0},  {"sys01_ptn", 262}, {"sys02_ptn", 584}, {"sys04_ptn", 639},
        {"sys05_ptn", 965}, {"sys06_ptn", 998}, {"help_ptn", 1734}, {"help_ptn", 1802},
    };
    // Sheets have no upper limit here, so a number is tried on one after the other until an entry
    // fits. Pattern 600 is tried as entry 600 of `nsys00_ptn`, then 338 of `sys01_ptn`, then 16 of
    // `sys02_ptn`. For later sheets the difference is negative, 600 - 639 = -39, so this relies on
    // the lookup giving an empty rectangle for such entries.
    for (const Sheet& sheet : kSheets) {
        const auto rectangle = patterns().table(sheet.table)[number - sheet.first];
        if (!rectangle.empty() && rectangle[2] > 0) return true;
    }
    return false;
}

// Pads with zeros on the left but never shortens: 7 with a count of 3 becomes "007", while 1234
// stays "1234".
std::string digits(int number, std::size_t count) {
    std::string text = std::to_string(number);
    // The comparison also protects the subtraction, which is unsigned and would wrap round for a
    // text longer than `count`.
    return text.size() < count ? std::string(count - text.size(), '0') + text : text;
}

bool has_file(const std::string& name) {
    return std::filesystem::exists(std::string(assets_folder()) + "/" + name);
}

// The name is the word that an error line puts before the number. Targets made with `is_row_of`
// accept 0 up to the number of rows minus one.
constexpr ReferenceTarget kItem{"item", is_row_of<GDAT::item_dat_tbl>};
constexpr ReferenceTarget kSkill{"skill", is_row_of<GDAT::skill_data_tbl>};
constexpr ReferenceTarget kMonster{"monster", is_row_of<GDAT::monster_dat_tbl2>};
constexpr ReferenceTarget kGroup{"monster group", is_row_of<GDAT::monster_group_tbl>};
constexpr ReferenceTarget kSpeech{"speech", is_row_of<GDAT::btl_msg_tbl>};
constexpr ReferenceTarget kFormation{"formation", is_row_of<GDAT::jinkei_narabi_tbl>};
constexpr ReferenceTarget kOption{"option", is_row_of<GDAT::sys_sav_tbl>};
constexpr ReferenceTarget kSoftKey{"soft key text", is_row_of<GDAT::sftKeyTbl>};
constexpr ReferenceTarget kMap{"map", is_row_of<GDAT::map_stems>};
constexpr ReferenceTarget kDestination{"destination", is_row_of<SYSDAT::world_point_table>};
constexpr ReferenceTarget kPadPicture{"pad picture", is_row_of<SYSDAT::texture_tbl>};
constexpr ReferenceTarget kMutation{"mutation colour", is_row_of<GDAT::emyColerTbl>};
constexpr ReferenceTarget kAnimation{"animation", is_row_of<GDAT::emy_anime_name_tbl>};
constexpr ReferenceTarget kPanel{"wheel panel", is_row_of<GDAT::rlt_stop_arrow_tbl>};
constexpr ReferenceTarget kStageLight{"battle background", is_row_of<GDAT::btl_d_light_tbl>};

constexpr ReferenceTarget kPattern{"pattern", has_pattern};
// The test for negative numbers comes first, so `sound_name` is only asked about numbers from 0
// up.
constexpr ReferenceTarget kMusic{
    "music",
    [](int music) { return music >= 0 && has_file("sounds/" + sound_name(music) + ".ogg"); }};
// File names have at least three digits: number 7 needs set_007.png.
constexpr ReferenceTarget kHelpPicture{
    "help picture",
    [](int number) { return has_file("pictures/set_" + digits(number, 3) + ".png"); }};
// The number packs two values: the low byte is the kind, the bits above it are the colour. 515 is
// 2 * 256 + 3, so it needs the model mon03.glb, the texture mon03p2.png and the portrait of kind 3
// in colour 2. If one of the three is absent, the reference is invalid.
constexpr ReferenceTarget kMonsterLook{
    "monster picture", [](int look) {
        const std::string name = "mon" + digits(look & 0xff, 2);
        return has_file("models/mon/" + name + ".glb") &&
               has_file("models/mon/texture/" + name + "p" + std::to_string(look >> 8) + ".png") &&
               has_face(look & 0xff, look >> 8);
    }};

// The limits of this target and the next two are written out as numbers, not taken from a
// container, so they don't follow by themselves if the ranges change.
constexpr ReferenceTarget kSavedShort{"saved short", [](int at) { return at >= 0 && at < 11000; }};
constexpr ReferenceTarget kSavedByte{"saved byte", [](int at) { return at >= 0 && at < 7000; }};
constexpr ReferenceTarget kSystemByte{"system byte", [](int at) { return at >= 0 && at < 356; }};
constexpr ReferenceTarget kPartyArea{"party area",
                                     [](int area) { return area >= 0 && area < kPartyAreas; }};
constexpr ReferenceTarget kEnemyArea{
    "enemy area", [](int area) { return area >= kFirstEnemyArea && area < kAreas; }};
// Families 0 to 5 and 9 are valid; 6, 7 and 8 lie in a gap.
constexpr ReferenceTarget kElementFamily{
    "element family", [](int family) { return (family >= 0 && family < 6) || family == 9; }};

// ---- columns that refer to these numbers

class Collector {
  public:
    /// Adds a column of a list. Cells with the value `none` refer to nothing on purpose.
    template <class Row, class Read = std::identity>
    void column(const List<Row>& list, ReferenceTarget target, Read number = {}, int none = -1) {
        ReferenceColumn column{list.name, target, {}};
        // The row counts skipped cells too, so an error names the true row of the table.
        for (int row = 0; row < list.size(); ++row) {
            // `std::invoke` lets `number` be a pointer to a member, a lambda or, by default, the
            // identity for lists of plain numbers.
            add(column, row, std::invoke(number, list[row]), none);
        }
        // A column is stored even if all its cells were skipped, so users must expect an empty
        // `cells`.
        all.push_back(std::move(column));
    }

    /// Adds a column of all lists in a table. Errors are reported with the number of the list as
    /// their row.
    template <class Row, class Read = std::identity>
    void columns(const Table<Row>& table, ReferenceTarget target, Read number = {}, int none = -1) {
        ReferenceColumn column{table.name, target, {}};
        for (int row = 0; row < table.size(); ++row) {
            // The place inside the list isn't kept, so two bad cells in list 4 both appear as row
            // 4.
            for (const Row& cell : table[row]) add(column, row, std::invoke(number, cell), none);
        }
        all.push_back(std::move(column));
    }

    // Columns in the order of the calls, which is also the order of the error lines.
    std::vector<ReferenceColumn> all;

  private:
    static void add(ReferenceColumn& column, int row, int number, int none) {
        // Just the one value `none` is dropped. With the default, -1 disappears here, but -2 is
        // stored and goes to the target's check.
        if (number != none) column.cells.push_back({row, number});
    }
};

void add_battle_references(Collector& to) {
    using namespace GDAT;
    // The braces need lists of one type; a list with another row type must have its own call.
    for (const auto& icons :
         {stat_darw_icon_tbl, stat_darw_ticon_tbl, stat_moji_icon_list, btl_stat_updown_icon,
          tagCharaIconTbl, mon_icon_tbl, mon_target_icon_tbl}) {
        to.column(icons, kPattern);
    }
    to.columns(heal_item_tbl, kItem);
    for (const auto& items : {hp_heal_item_tbl, all_hp_heal_item_tbl, sp_heal_item_tbl,
                              all_sp_heal_item_tbl, revival_item_tbl}) {
        to.column(items, kItem);
    }
    for (const auto& skills : {hp_heal_skl_tbl_num, zen_hp_heal_skl_tbl, revival_skl_tbl,
                               zen_revival_skl_tbl, nonEffectSkillTbl, bskillTypeTbl, mskillTypeTbl,
                               waitSkillTbl, nonWaitSkillTbl, nonHoseiSkillTbl}) {
        // In these lists 999 stands for no skill. It replaces the default, so a -1 here would be
        // reported as an invalid skill.
        to.column(skills, kSkill, {}, 999);
    }
    to.column(btlItemDataTbl, kSkill, [](const BattleItem& item) {
        // The amount is a skill number only for items with this effect. For the others -1 makes
        // the collector skip the cell, so an ordinary amount isn't taken for a skill.
        return item.effects == battle_item_effect::attacks_repeatedly ? item.amount : -1;
    });
    to.columns(areaRinsetuChkTbl, kPartyArea);
    to.columns(emyAreaRinsetuChkTbl, kEnemyArea);
    to.column(SYSDAT::btlEmyStatusDrawAreaOrder, kEnemyArea);

    to.column(btl_btbg_tbl, kStageLight);
    to.columns(btl_btbg_chg_tbl, kStageLight, &AreaBackground::background);
    to.columns(world_ptn_btl_btbg_tbl, kStageLight, &GroundBackground::background);
    to.columns(world_ptn_btl_btbg_tbl2, kStageLight, &GroundBackground::background);
    // A column has a single target, so a list that refers to two kinds of things is added once for
    // each.
    to.column(btl_bgm_bos_tbl, kGroup, &BattleMusic::group);
    to.column(btl_bgm_bos_tbl, kMusic, &BattleMusic::music);
}

void add_enemy_references(Collector& to) {
    using namespace GDAT;
    to.column(monster_dat_tbl2, kMonsterLook, &MonsterKind::appearance);
    to.columns(btlEmyHeniIdxTbl, kMutation);
    to.column(btlEmyBSkillMotion, kAnimation);
    to.column(tougijyou_senyou_monster, kMonster);
    to.column(mon_no_tbl, kMonster);
    for (const auto& changes : {y_mon_idx_tbl, uni_mon_idx_tbl}) {
        to.column(changes, kMonster, &MonsterChange::from);
        to.column(changes, kMonster, &MonsterChange::to);
    }
    constexpr int kChestEnemy = 999;
    // Cells with 999 are skipped although no -1 is involved: the fourth argument replaces the
    // default, so a -1 in this column would be reported.
    to.column(mon_irregular_icon_tbl, kMonster, &EnemyIcon::enemy, kChestEnemy);
    to.column(mon_irregular_icon_tbl, kPattern, &EnemyIcon::icon);
    for (const auto& groups : {not_center_area_btl_no_tbl, non_zenmetu_btl_tbl,
                               revivalSkillUseEmyGroup, damageCutEmyGroup, magicDamageHalfGroup}) {
        to.column(groups, kGroup);
    }
    // The group and the two speeches are separate columns, so one bad row can give up to three
    // lines.
    to.column(fast_msg_tbl, kGroup, &BattleSpeech::group);
    to.column(fast_msg_tbl, kSpeech, &BattleSpeech::speech1);
    to.column(fast_msg_tbl, kSpeech, &BattleSpeech::speech2);
    to.column(msg_tbl_idx_tbl, kSpeech, &EnemySpeech::speech);
}

void add_party_references(Collector& to) {
    using namespace GDAT;
    to.column(jinkei_menu_narabi_tbl, kFormation);
    to.columns(ring_zoku_tbl, kElementFamily);
    // These lists hold positions in the saved data, not rows of a table, so only their range can
    // be checked here.
    for (const auto& places : {soubi_idx_tbl, soubi_idx_tbl2, soubi_idx_tbl3, soubi_param_tbl,
                               soubi_param_tbl2, soubi_param_tbl3, stat_idx, add_stat_idx,
                               add_stat2_idx, add_passive_idx, zoku_lv_idx, sp_skill_lv_idx}) {
        to.column(places, kSavedShort);
    }
    to.column(skl_start_tbl, kSkill);
    to.columns(SYSDAT::HenChrIdxChgTbl, kSavedShort);
    to.column(arena_bugu_add_tbl, kItem, &ItemLevel::item);
    to.column(tougijyou_lv_cap, kSavedByte, &ArenaCap::cleared_flag);
    to.column(ArenaWinNumHensuTbl, kSavedByte);
}

void add_item_references(Collector& to) {
    using namespace GDAT;
    to.column(item_icon_idx_tbl, kPattern, &ItemIconRange::icon);
    to.column(item_tokubetu_icon_tbl, kItem, &ItemIcon::item);
    to.column(item_tokubetu_icon_tbl, kPattern, &ItemIcon::icon);
    to.column(wep_chg_ptn_tbl, kPattern);
    to.column(wep_narabi_tbl, kItem);
    to.column(item_guild_shop_tbl, kItem, &ElementGood::item);
    to.column(item_tiketto_shop_tbl, kItem, &ElementGood::item);
    to.column(item_seed_shop_tbl, kItem, &SeedGood::item);
    to.column(kakin_item_para, kItem, &PremiumGood::item);
    to.column(kakin_item_para, kSavedShort, &PremiumGood::bought_variable);
    to.column(shop_buy_flg_tbl, kSavedByte);
    to.column(map_shop_lv_tbl, kMap, &MapShop::map);
    to.column(btlPassData, kItem, &PassLevel::item);
    to.column(btlPassData, kItem, &PassLevel::premium_item);
    for (const auto& shared :
         {missionShareSaveReward, btlPassShareSaveReward, pbtlPassShareSaveReward}) {
        to.column(shared, kSystemByte, &SharedReward::byte);
    }
    to.column(rlt_panelTbl, kPanel);
    to.column(tansakuItemTbl, kItem);
    to.column(SYSDAT::tbox_data, kMap, &TreasureBox::map);
    // `content` has two meanings: below `box_content::money` it is an item number, from there on
    // it is a special kind of content. The special values must be skipped, or they would be looked
    // up as items.
    to.column(SYSDAT::tbox_data, kItem, [](const TreasureBox& box) {
        return box.content >= box_content::money ? -1 : box.content;
    });
    // In a box with monsters `count` is the number of a monster group. In other boxes it isn't a
    // reference and is skipped.
    to.column(SYSDAT::tbox_data, kGroup, [](const TreasureBox& box) {
        return box.content == box_content::monsters ? box.count : -1;
    });
    to.column(SYSDAT::tboxHensuChgTbl, kSavedShort, &BoxFlags::variable);
    to.column(SYSDAT::himitu_tbl, kSystemByte, &Boost::level_byte);
    to.column(SYSDAT::himitu_tbl, kSystemByte, &Boost::max_level_byte);
}

void add_screen_references(Collector& to) {
    using namespace GDAT;
    to.column(zokuIconTbl, kPattern);
    to.column(compMagicZokuIconTbl, kPattern, &ElementSetIcon::icon);
    to.columns(skillZokuIconTbl, kPattern);
    to.column(emyZokuIconTbl, kPattern);
    // Of the digits only the pattern of `digit0` is checked, followed by the two signs.
    to.column(num_size_tbl2, kPattern, &NumberFont::digit0);
    to.column(num_size_tbl2, kPattern, &NumberFont::plus);
    to.column(num_size_tbl2, kPattern, &NumberFont::minus);
    to.column(gage_ptn, kPattern, &GaugePatterns::frame);
    to.column(gage_ptn, kPattern, &GaugePatterns::fill);
    to.column(menu_item_tbl, kPattern, &MenuButton::pattern);
    to.column(menu_item_tbl, kSoftKey, &MenuButton::label);
    to.column(help_img_tbl, kHelpPicture, &HelpImages::first);
    to.column(help_img_tbl, kHelpPicture, &HelpImages::second);
    to.column(jyouhouHensuuTbl, kSavedShort, &PlayRecord::variable);
    to.column(storyHensuChkTbl, kSavedShort, &StoryCheck::variable);
    to.column(sys_sav_tbl, kSystemByte);
    to.column(startOptionTbl, kOption);
    // Every negative value means no option here. They are all turned into -1 because the collector
    // drops only that one value.
    to.column(opt_dat_idx, kOption, [](int row) { return row < 0 ? -1 : row; });
    using namespace SYSDAT;
    // With two namespaces opened in this function, a name declared in both would be ambiguous;
    // writing the namespace in front settles it.
    for (const auto& sprites :
         {menu_num, menu_num_red, menu_num_blue, menu_sign, btl_number_tbl, btl_tdamage_number_tbl,
          menu_status_mj, face_icon_tbl, tab_face_icon, item_icon, menu_item_use_tab,
          skill_cockpit_icon, quest_icon_tbl, zukan_zoku_icon, SYSDAT::item_rarity,
          kakin_top_icon}) {
        to.column(sprites, kPattern);
    }
    to.columns(sub_menu_icon, kPattern);
    to.column(key_img_tbl, kPadPicture);
}

void add_world_references(Collector& to) {
    using namespace SYSDAT;
    to.column(map_bgm_tbl, kMusic);
    to.column(map_bgm_chg_tbl, kMusic, &MusicChange::music);
    to.column(world_point_table, kPattern, &WorldPointData::ListIcon);
    to.column(map_escape_tbl, kMap, &WarpDestination::map);
    // Negative rows are folded into -1 and skipped, as for the option list above.
    to.column(mini_map_draw_narabi_tbl, kDestination, [](int row) { return row < 0 ? -1 : row; });
    to.column(map_button_icon_tbl, kPattern);
    to.column(mini_map_sisetu_icon_tbl, kPattern);
    to.column(mokutekiChkIconTbl, kPattern);
    to.column(mokutekiChkHensuuTbl2, kSavedShort, &ShrineMark::variable);
    to.column(hensu_min_max_chk_tbl, kSavedShort, &VariableRange::variable);
}

void add_quest_references(Collector& to) {
    using namespace QDAT;
    to.column(siorData, kPattern, &Hint::face);
    // `item_or_gold` is an item number only when the kind is 2; other rewards would be looked up
    // as items by mistake.
    to.column(sub_quest_item_tbl, kItem, [](const QuestReward& reward) {
        return reward.kind == 2 ? reward.item_or_gold : -1;
    });
    to.column(sub_quest_mon_cnt, kSavedByte, &QuestCount::state);
    to.column(sub_quest_mon_cnt, kItem, &QuestCount::target);
    to.column(warp_quest_tbl, kDestination, &WarpQuestData::DestNum);
}

}  // namespace

// A new group of references takes effect only once its function is called here.
std::vector<ReferenceColumn> references() {
    Collector to;
    add_battle_references(to);
    add_enemy_references(to);
    add_party_references(to);
    add_item_references(to);
    add_screen_references(to);
    add_world_references(to);
    add_quest_references(to);
    // A member of a local object isn't moved by a plain return, so without `std::move` all columns
    // would be copied.
    return std::move(to.all);
}

// Gives one line per bad cell, ordered by column and then by cell. A number that is wrong in
// several rows is reported for each of them, and no bad cells give an empty result.
std::vector<std::string> find_invalid_references(const std::vector<ReferenceColumn>& references) {
    std::vector<std::string> found;
    for (const ReferenceColumn& column : references) {
        for (const auto& [row, number] : column.cells) {
            if (column.target.exists(number)) continue;
            // `table` is a string_view and must become a std::string before the other parts can be
            // appended.
            found.push_back(std::string(column.table) + " " + std::to_string(row) + ": refers to " +
                            column.target.name + " " + std::to_string(number) +
                            ", which doesn't exist");
        }
    }
    return found;
}

}  // namespace seirinki
