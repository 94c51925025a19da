#pragma once

// What a battle brings.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// Items that fell in battle, up to 500.
struct FoundItems {
    Array<int16_t, 500> getItem{};
    Array<int, 500> getItemCount{};
    Array<int16_t, 500> getItemEmyLv{}, getItemRareLv{}, getItemKillChrIdx{}, getWepSetIdx{};
    Array<int16_t, 500> getAmrSetIdx{};
    Array<ObjectRef, 500> getItemEfeObj{};
    Array<bool, 500> isGetItemEfeLoad{};
    Array<int, 500, 2> getItemEfeArea{};
};

/// Rewards, totals of the open shop, and later battle rules.
struct Rewards {
    int map_png_idx = 0;
    Array<int16_t, 6> HenPlayer_back{}, HenTairetu_back{};
    Array<int, 500> getItem_pack{}, getItem_pack_num{};
    Array<int16_t, 500> getItem_pack_idx{};
    int16_t getItem_pack_cnt = 0;
    int skl_use_err_code = 0, skl_use_err_code_keep = 0;
    int8_t get_item_category_cnt = 0;
    Array<int, 6> get_item_category_tbl{};
    int sakuse_change_idx = 0;
    bool sakusen_all_change = false;
    ObjectRef casutomEfeObj{};
    Array<bool, 6> menuChrHealFlg{};
    int chrEquipIdx = 0;
    Array<int16_t, 15> btl_turn_dam_up{};
    Array<int64_t, 15> BtlDamDownValue{};
    Array<int, 15> BtlNextDamUpValue{};
    Array<bool, 15> BtlNextDamUpFlg{};
    Array<int, 15> BtlOverHealDamUpValue{}, BtlSoubiOverHealDamUpValue{};
    int8_t back_fade_flg = 0;
    int himituIdx = 0, himituOpenNum = 0, shopID = 0, shopLV = 0, shopBuyItemLv = 0;
    int shopBuyItemMax = 0, shopBuyItemHensu = 0;
    bool setShopSellCheckList = false;
    std::vector<int> saveShopSellCheckList;
    int ShopWepTotalSellGold = 0, ShopArmTotalSellGold = 0, ShopItemTotalGold = 0;
    int ShopAceTotalGold = 0, ShopEveTotalGold = 0;
    bool setShopBuyCountList = false;
    std::vector<int> saveShopBuyCountList;
    int ShopWepTotalBuyGold = 0, ShopArmTotalBuyGold = 0, customSoubiLv = 0;
    bool ForwardSoubiFlg = false;
    bool mp_rereize_flg = false;
    Array<bool, 15> NextStatDeleteFlg{}, OtherDeathFlg{};
    bool turnOneUseSkillFlg = false;
    bool skipCoolTimeChk = false;
    Array<bool, 15, 5> btl_ijou_huyo_chk{};
    Array<int, 15> BtlWaitDownSkillUseCount{}, BtlHpLinkIdx{};
    bool natk_skill_tuigeki_flg = false;
    Array<bool, 15> BtlNotDeathFlg{};
    bool hinsiHpFlg = false, HpTurnDamFlg = false;
    int menuUseSklChrID = 0;
    Array<int, 15> HpTurnDamNum{};
    bool IsBtlUseJinkei = false, isSoftKeyRetMojiNext = false;
};

/// The result screen, the battle camera and the staff roll.
struct BattleResults {
    bool btl_kakuri_end_flg = false;
    int btl_kakuri_end_time = 0, BtlCamDatIdx = 0, BtlCamDatIdxKeep = 0;
    Array<int, 6, 2> BtlResultLvUpEfePos{};
    int mayoseBtlIdx = 0, item_total_compoint = 0, wep_total_compoint = 0, arm_total_compoint = 0;
    int ace_total_compoint = 0;
    int ChangeEquipMode = 0, StaffRollTblIdx = 0;
    bool StaffRollTimeSetFlg = false;
    int SelSkillItemNum = 0;
    Array<int, 2> BtlMessageColor{};
    Array<bool, 2> BtlMessageDisp{};
    Array<std::string, 2> BtlMessage{};
    int SelectSkillNum = 0;
    bool SemiAutoFlg = false, IsBackMenuWakuHide = false;
    int TboxAnswer = 0;
};

}  // namespace seirinki
