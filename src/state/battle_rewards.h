#pragma once

// The rewards of a battle.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// The items that the party has just received, up to 500: dropped in a battle, or listed by
/// `set_obtained_items`, for example as the reward of a quest.
struct FoundItems {
    Array<int16_t, 500> getItem{};
    Array<int, 500> getItemCount{};
    Array<int16_t, 500> getItemEmyLv{}, getItemRareLv{}, getItemKillChrIdx{}, getWepSetIdx{};
    Array<int16_t, 500> getAmrSetIdx{};
    Array<bool, 500> isGetItemEfeLoad{};
    Array<int, 500, 2> getItemEfeArea{};
};

/// Various values that are stored together: the items won in a battle, the open shop, and effects
/// on battlers that last longer than a turn.
struct Rewards {
    Array<int16_t, 6> HenPlayer_back{}, HenTairetu_back{};
    Array<int, 500> getItem_pack{}, getItem_pack_num{};
    Array<int16_t, 500> getItem_pack_idx{};
    int16_t getItem_pack_cnt = 0;
    int skl_use_err_code = 0, skl_use_err_code_keep = 0;
    Array<bool, 6> menuChrHealFlg{};
    Array<int16_t, 15> btl_turn_dam_up{};
    Array<int64_t, 15> BtlDamDownValue{};
    Array<int, 15> BtlNextDamUpValue{};
    Array<bool, 15> BtlNextDamUpFlg{};
    Array<int, 15> BtlOverHealDamUpValue{}, BtlSoubiOverHealDamUpValue{};
    int himituOpenNum = 0, shopID = 0, shopLV = 0;
    std::vector<int> saveShopBuyCountList;
    Array<bool, 15> NextStatDeleteFlg{}, OtherDeathFlg{};
    Array<bool, 15, 5> btl_ijou_huyo_chk{};
    Array<int, 15> BtlWaitDownSkillUseCount{}, BtlHpLinkIdx{};
    Array<bool, 15> BtlNotDeathFlg{};
    bool hinsiHpFlg = false, HpTurnDamFlg = false;
    Array<int, 15> HpTurnDamNum{};
    bool IsBtlUseJinkei = false;
};

/// The result screen and the messages of the battle.
struct BattleResults {
    bool btl_kakuri_end_flg = false;
    int btl_kakuri_end_time = 0;
    Array<int, 6, 2> BtlResultLvUpEfePos{};
    int SelSkillItemNum = 0;
    Array<int, 2> BtlMessageColor{};
    Array<bool, 2> BtlMessageDisp{};
    Array<std::string, 2> BtlMessage{};
    bool SemiAutoFlg = false, IsBackMenuWakuHide = false;
    int ResultSkillWinMove = 0, ResultDropWinMove = 0;
};

}  // namespace seirinki
