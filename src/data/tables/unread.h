#pragma once

#include "data/engine/actors.h"
#include "data/engine/menus.h"
#include "data/engine/world.h"
#include "data/table.h"
#include "data/tables/auto_battle.h"
#include "data/tables/battle_cast.h"
#include "data/tables/battle_effects.h"
#include "data/tables/battle_stage.h"
#include "data/tables/enemy_looks.h"
#include "data/tables/menus.h"
#include "data/tables/monster_book.h"
#include "data/tables/movement.h"
#include "data/texts/quests.h"

/// Design data that no rule of the game reads. It is kept so that the whole design stays together;
/// whoever finds a use for a table moves it to its family.
namespace seirinki::GDAT {

// Skills
extern const List<int> fukugouSklZokuTbl;  ///< by compound skill from 102: bits of its elements
extern const List<int> hitogataKyoukaUpTbl;

// Enemies
extern const List<int> golemHpReigaiBtlNoTbl;   ///< battles; 999 ends the list
extern const List<int> reraysSkillUseEmyGroup;  ///< monster groups; -1 ends the list
extern const List<int> boss_tex_chg_monster;
extern const List<int> chgTexTbl;
extern const List<int> mon_zukan_atama_tbl2;  ///< the monster book's headings
extern const List<int> emyAreaValueX;
extern const List<int> game_lv_def_late;  ///< by difficulty, in percent
extern const List<int> game_lv_spd_late;

// Characters and equipment
extern const List<int> soubi_icon_tbl;
extern const Table<int> stat_hen_idx;  ///< saved elements, by character
extern const List<int> wep_hensu_tbl;  ///< saved elements of one character's three styles
extern const List<int> hatake_grp_tbl;
extern const Table<int> soubi_seichou_tbl;
extern const Table<int> tinpin_up_stat_tbl;
extern const List<int> helm_def_upper_idx;

// Battle
extern const List<int> layerKoteiBtlTbl;
extern const Table<int> btlCutinEfePosX;
extern const Table<int> btlCutinEfeID;
extern const Table<int> resonionMoveEfeID;

// Maps
extern const Table<int> make_flg_tbl;
extern const List<int> mapTypeTable;

// Screens
extern const Table<int> vol_tbl;  ///< volume steps
extern const List<int> rainbow_col_tbl;
extern const List<int> hex_ptn_col_tbl;
extern const List<int> menu_lock_chk_tbl;
extern const List<int> softButtonPosTbl;
extern const List<int> bup10PosData;
extern const List<int> draw_data_tbl;
extern const List<int> logo_cnt_tim;
extern const Table<int> b_key_tbl;
extern const List<int> rlt_panel_pos_tbl;
extern const List<std::string_view> tansaku_item_kouka_tbl;

// Shops and lots
extern const List<int> gatya_price_tbl;
extern const List<int> gatya_10_price_tbl;
extern const Table<int> gatya_category_tbl;
extern const Table<int> gatya_non_weapon_item_list;
extern const List<int> gatya_start_effect;
extern const List<int> kouka_hoshou_tbl;
extern const List<int> slot_hoshou_tbl;
extern const List<int> slot_rnd_tbl;
extern const List<int> slot_param_mode_rnd_tbl_amr;
extern const List<int> slot_type_tbl_amr;
extern const List<int> rank_slot_price_tbl;
extern const List<int> shop_zakka_idx_tbl;  ///< by item; none has one

// Quests
extern const Table<int> sub_quest_hensu_tbl;  ///< by sub-quest: {kind, element, value} triples
extern const Table<int> sub_quest_item_cnt;

// Words
extern const List<std::string_view> ask_str2;
extern const List<std::string_view> item_tab_str;
extern const List<std::string_view> soubi_tab_str;
extern const List<std::string_view> soubi_tab_str2;
extern const List<std::string_view> slot_str;
extern const List<std::string_view> skillAreaStr;  ///< by range code
extern const List<std::string_view> startOptionHeader;
extern const List<std::string_view> gatya_menu_str;
extern const List<std::string_view> gatya_top_str;
extern const List<std::string_view> shopPointInMessageTable;

// Monster book
extern const List<Place2> zukan_mon_cam_tbl;  ///< where the camera stands

// Skill lists
/// A status bit and the counter of the turns that it lasts.
struct StatusBit {
    int bit;
    int counter;
};
extern const List<StatusBit> chk_stup_list;
extern const List<StatusBit> chk_stdown_list;
extern const List<int> stat_Ijou_skill_flg_list;
extern const Table<int> sklKoteiUpTbl;
extern const List<int> hitogataLvKyoukaTbl;
extern const List<int> monster_shoukan_chk_list;

// Ailments
extern const List<int> stat_chk_tbl_idx;      ///< ailment of effect codes 11-19
extern const List<int> sta_dowm_tim_flg_tbl;  ///< counter of its turns

// Equipment slots
extern const List<int> soubi_type_tbl;  ///< by slot: row of `item_type_tbl`
extern const List<int> item_type_tbl;   ///< item category that fits
extern const List<int> item_grp_tbl;

// Crafting
extern const List<int> gatya_offset_X_10;
extern const List<int> gatya_offset_Y_10;
extern const List<int> gatya_offset_X_11;
extern const List<int> gatya_offset_Y_11;
extern const List<std::string_view> gatya_efe_names;

// Movement
extern const Table<int> chr_ver_chk_tbl;  ///< by two blocked corners: edge that snaps, 127 none
extern const List<DotOffset> jmp_chk_hosei_tbl;
extern const Table<int> ply_act_ach_tbl;  ///< by jump length - 4: dots down in each frame
extern const Table<int> map_flo_max_tbl;
extern const Table<int> fall_area_tbl;
extern const Table<int> fall_worp_tbl;

// Battle cast
extern const Table<ItemWeight> takara_tbl;
extern const List<int> takara_wep_max;
extern const List<int> takara_wep_idx_tbl;
extern const List<int> non_kara_percent;  ///< chance that a box holds its prizes
extern const List<int> btl_pha_tbl;

// Battle stage
extern const Table<float> btlAmbientLightTbl;
extern const List<int> btbgLightType;  ///< 1 the model has a spot light, 2 a sun of its own
extern const Table<AreaStage> btlLightUseScrollStopTbl;  ///< by map
extern const List<int> btbgLightTypeException;
extern const List<float> btl_chr_angle_data;
extern const List<std::string_view> sortLayerNameTbl;

// Auto battle
extern const List<int> heel_skill_tbl;
extern const List<int> heel_skill_other_chk_tbl;
extern const List<int> heel_skill_tbl2;
extern const List<SupportChoice> stat_skill_tbl;  ///< the same on enemies

// Battle commands
extern const List<int> btl_com_tbl;                 ///< by released key bit - 15
extern const Table<std::int64_t> b_key_on_chk_tbl;  ///< row 0: key bit by command

// Menus
extern const Table<int> help_ptn_tbl;        ///< by picture part: cell 0 its pattern
extern const Table<int> get_res_mode_tbl;    ///< steps of loading resources anew
extern const List<int> logo_pha_chg;         ///< phases after the logo
extern const List<Place2> titleLogoPosData;  ///< narrow screens, others

// Arena
struct ArenaRank {
    int level;
    int gold;
};
extern const List<ArenaRank> tougijyou_info_tbl;

// Battle effects
extern const Table<int> norAtkDamageTiming;  ///< frames left when each hit lands
extern const List<Place2> renkeiHoseiPos;    ///< x and z of each follow-up attacker
extern const List<int> liteParticleTbl;      ///< effects kept ready
extern const List<int> gatya_efe_wait_tbl;
extern const List<std::string_view> matNameTbl;
extern const List<int> itbl;  ///< texture slot of each
extern const List<int> multiMaterialChkObjTbl;
extern const Table<int> multiMaterialChkTexTbl;
extern const Table<std::string_view> multiMaterialTbl;

// Numbers
struct NumberGlyphs {
    int digit0;
    int plus;
    int minus;
};
extern const List<NumberGlyphs> num_col_chg_tbl;
extern const List<NumberGlyphs> num_col_chg_tbl_L;

// Enemy looks
extern const List<Place3> efePointLightPosTbl;
extern const List<Place3> efePointLightPosEmyTbl;

// Battle items
extern const List<int> item_heal_hmp_add_tbl;

// Map files
extern const Table<int> map_png_chg_tbl;      ///< {place + 4 x map, other map}, ends with -1
extern const Table<int> writeMapScrlStopTbl;  ///< {map, scroll stop} drawn beyond the window

// Interface
extern const List<std::string_view> layerNameTbl;  ///< drawing layers of battlers, back to front

// Battle
extern const List<std::string_view> tougijyou_jyouken_list;  ///< rules by rank; there are none

// Names
/// From `threshold` of a saved short on, a character's profile is this row. Tried in order until
/// one isn't reached.
struct ProfileChange {
    int variable;
    int threshold;
    int profile;
};
extern const Table<ProfileChange> parsonalJyoukenTbl;
/// A character's next title begins once the saved short has reached `threshold`.
struct TitleStep {
    int variable;
    int threshold;
};
extern const Table<TitleStep> shougouNameJyoukenTbl;

}  // namespace seirinki::GDAT

namespace seirinki::SYSDAT {

// Keys
extern const List<std::int64_t> key_def_tbl;  ///< keys that pick the rows of a list
extern const List<int> b_up_col_par_tbl;

// Battle
extern const List<int> chrSelectAreaOfsX;
extern const List<int> chrSelectAreaOfsY;
extern const List<int> emySelectAreaOfs;
extern const List<int> efe_use_tbl;  ///< effects cleared away before the next battle

// Actors
extern const List<Spot> vect_spd_tbl;

// World
extern const List<int> escape_idx_tbl;  ///< by destination: number kept beside its row
extern const List<int> mapImageTbl;     ///< the three pictures of the world map

// Menus
extern const List<int> nonDrawOptionDat;     ///< without arrows left and right
extern const List<int> nonTitleChageOption;  ///< not to be changed from the title
extern const List<int> stat_up_list;
extern const List<int> stat_down_list;
extern const List<int> gatyaEfeTime;  ///< frames of its show
extern const List<Spot> layoutItemButtonKakinPointShop;
extern const List<Spot> layoutItemThanksDialog;
extern const List<int> strLabelColTbl;

// Scripts
extern const List<int> dmapIdlingChk;  ///< besides 1 to 38: people with pictures of standing idle

// Sprites
extern const List<int> chr_wep_start_no;  ///< by character: the first weapon of their kind

}  // namespace seirinki::SYSDAT

namespace seirinki::MSTR {

// Help
extern const List<std::string_view> help_head_setumei;  ///< two lines a page, all empty

}  // namespace seirinki::MSTR

namespace seirinki::QDAT {

// Quests
extern const List<int> day_quest_narabi_tbl;
extern const Table<QuestWarpLock> sub_quest_rura_seigen_tbl;  ///< by map - 1; none forbids it

}  // namespace seirinki::QDAT
