#pragma once

// State of the battle as a whole.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// Names of the party's battlers, and kinds and statistics of the enemies.
struct BattleSetUp {
    Array<std::string, 8> ply_name_tbl{};
    std::vector<std::vector<int>> monster_dat_tbl_stat;
    Array<int16_t, 9> btl_emy_lv{};
    Array<int, 21> monster_dat_tbl_uni{};
    Array<int16_t, 9> now_monster_group_tbl{};
    Array<int16_t, 9, 5> now_monster_group_keep_tbl{};
    bool emy_heni_flg = false;
};

/// The background of the battle, the position of its next effect, and the areas in which a tap
/// picks a battler.
struct BattleEffects {
    Array<int16_t, 81> image_ptn{};
    int16_t scr_btl_field = 0, keep_btl_field = 0;
    Array<Vec2, 24> btlChrTapPosData{};
    Array<int, 24> btlChrTapAreaData{};
    Array<Vec2, 18> btlEmyTapPosData{};
    Array<int, 18> btlEmyTapAreaData{};
    Array<int, 3> efe_pos{};
};

/// The phase of the battle, its total damage, and the series of battles that starts when the player
/// calls monsters at a statue.
struct BattlePhase {
    int btlPhaEndChk = 0;
    Array<int, 8> ret_btl_pha{};
    int btlAction = 0;
    int64_t all_damage_point = 0;
    int8_t mayose_btl_num = 0, mayose_btl_chk = 0, mayose_btl_chk_keep = 0;
    bool mayose_btl_flg = false, mayose_btl_retry_flg = false;
    Array<int64_t, 500> addBtlTotalDamageReq{};
    bool BtlSkillActionDataSetFlg = false;
};

/// Counters and lists for enemies, deaths, treasure and combos.
struct BattleCounters {
    int16_t btl_ply_kara_num = 0;
    Array<int16_t, 9> btl_emy_no{};
    Array<int16_t, 9, 9> takara_item_idx{}, takara_item_idx_kp{};
    Array<bool, 9, 3> takara_non_kara_flg_kp{};
    Array<int, 15, 5> kp_btl_chr_flg3{};
    uint8_t takara_get_set_idx = 0;
    bool ChartDrawFlg = false;
    int16_t speak_tbl_idx = 0, skl_combo_num = 0, skl_combo_draw_num = 0;
    int16_t skl_combo_draw_num_sub = 0, act_chr_idx = 0;
    int16_t dam_req_idx_max_kp = 0, tag_set_idx_max_kp = 0;
    Array<bool, 9> kibako_open_chr_flg{};
};

/// Enemy placement, level-ups and damage numbers.
struct BattleRounds {
    Array<int16_t, 9> mon_set_area_tbl{};
    Array<int16_t, 9, 5> kp_mon_set_area_tbl{};
    int8_t keep_act_chr_idx = 0;
    int16_t startBtlCountTime = 0;
    Array<int8_t, 500, 9, 3> btl_dam_moji{};
    Array<int8_t, 15> active_taiki{};
    Array<bool, 15> hajaUseFlg{};
    int16_t get_jinkei_cnt = 0;
    Array<int, 18> selAreaPtnID{};
    int8_t area_check = 0;
    int16_t emyThinkNo = 0;
    int8_t emyThinkChr = 0;
    Array<int8_t, 15> dam_draw_position{};
    int8_t get_exp_late = 0, get_gold_late = 0, get_exp_late2 = 0, get_gold_late2 = 0;
    int8_t keep_bgm_no = 0;
    Array<int16_t, 6> keep_chr_narabi{};
    Array<int8_t, 6> keep_chr_tairetu{};
    int8_t takara_num = 0;
    int doubleMagicIdx = 0;
    int16_t doubleMagicTargetIdx = 0;
};

/// What happened in this battle or this turn.
struct BattleEvents {
    bool normalBtlMode = false;
    bool battle_flg = false, btl_auto_flg = false, btl_auto_flg_keep = false;
    bool btl_drop_kakutei_flg = false;
    bool sensei_flg = false, fuiuchi_flg = false;
    Array<bool, 15> action_two_flg{}, chr_act_two_chk_flg{};
    Array<bool, 15> dam_bar_write_flg{};
    bool skill_act_flg = false, btl_act_end_kouka_chk = false;
};

/// The command that the player is choosing.
struct CommandChoice {
    int8_t btl_retry_flg = 0, btl_mayose_next_btl_flg = 0;
    int16_t btl_jinkei_type = 0;
    int btlStatusChkPha = 0;
    bool statMsgClearFlg = false;
    int btl_short_cut_num = 0, btl_short_cut_num_keep = 0;
};

}  // namespace seirinki
