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
    int keep_btl_get_exp = 0;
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
    bool BtlSoubiOverHealDamUpUse = false, btl_ply03_death_flg = false;
    int btl_ply03_death_turn_cnt = 0;
    Array<bool, 6> btl_ply_chg_flg{};
    bool btl_ply03_rev_flg = false;
    int ActMovMax = 0;
    int8_t back_fade_flg = 0;
    int himituIdx = 0, himituOpenNum = 0, shopID = 0, shopLV = 0, shopBuyItemLv = 0;
    int shopBuyItemMax = 0, shopBuyItemHensu = 0;
    bool setShopSellCheckList = false;
    std::vector<int> saveShopSellCheckList;
    int ShopWepTotalSellGold = 0, ShopArmTotalSellGold = 0, ShopItemTotalGold = 0;
    int ShopAceTotalGold = 0, ShopEveTotalGold = 0;
    bool setShopBuyCountList = false;
    std::vector<int> saveShopBuyCountList;
    int ShopWepTotalBuyGold = 0, ShopArmTotalBuyGold = 0, customSoubiLv = 0, kesso_repeat_item = 0;
    Array<bool, 15> BtlBousouIgnoreFlg{};
    bool IsBtlBousouChk = false, RanHandouZeroFlg = false, ForwardSoubiFlg = false;
    bool mp_rereize_flg = false;
    Array<bool, 15> NextStatDeleteFlg{}, OtherDeathFlg{};
    int Atk_Hit_Up_Num = 0;
    bool BtlHitogataTaiseIgnore = false;
    int BtlStatUpDeleteCount = 0;
    bool BtlRanBsklUseFlg = false, turnOneUseSkillFlg = false, specialSkillHitFlg = false;
    bool skipCoolTimeChk = false, BtlTagBreakHitogataQuickFlg = false;
    Array<bool, 15, 5> btl_ijou_huyo_chk{};
    bool BtlWaitDownSkillUseFlg = false;
    Array<int, 15> BtlWaitDownSkillUseCount{}, BtlHpLinkIdx{};
    Array<bool, 15, 5> BtlIjyouNotTaiseiFlg{};
    int BtlTurnIjouRankUpCount = 0;
    bool isBtlTurnIjouRankUp = false, natk_skill_tuigeki_flg = false;
    int BtlSkillHealWait = 0, BtlOverKillHealWait = 0;
    bool BtlLinkReraysFlg = false, BtlInitKoukaDamFlg = false;
    Array<int, 15> BtlKurayamiMissCnt{}, BtlMultiAttackTargetCnt{};
    Array<bool, 15> BtlDrainEfeDrawflg{}, BtlNotDeathFlg{};
    bool SupportEscapeFlg = false, hinsiHpFlg = false, HpTurnDamFlg = false;
    bool BtlJinkeiUseTurnFlg = false;
    int btl_renkei_target = 0, menuUseSklChrID = 0, btlRareDropUpNum = 0;
    Array<int, 15> HpTurnDamNum{};
    Array<int, 2> btl_union_target{};
    Vec3 efePointLightPos{};
    bool IsBtlUseJinkei = false, isSoftKeyRetMojiNext = false;
};

/// The result screen, the battle camera and the staff roll.
struct BattleResults {
    int AirShipWorpFlg = 0;
    bool btl_kakuri_chk = false, btl_kakuri_end_flg = false;
    int btl_kakuri_end_time = 0, BtlCamDatIdx = 0, BtlCamDatIdxKeep = 0;
    Array<int, 6, 2> BtlResultLvUpEfePos{};
    int mayoseBtlIdx = 0, item_total_compoint = 0, wep_total_compoint = 0, arm_total_compoint = 0;
    int ace_total_compoint = 0;
    bool IsBtlNotMahiKouka = false;
    int ChangeEquipMode = 0, StaffRollTblIdx = 0;
    bool StaffRollTimeSetFlg = false, IsBtlSkillPosChange = false;
    int SelSkillItemNum = 0, BtlComSel = 0, BtlComCur = 0;
    Array<int, 2> BtlMessageColor{};
    Array<bool, 2> BtlMessageDisp{};
    Array<std::string, 2> BtlMessage{};
    Array<int, 2> ComboNumData{};
    Array<int64_t, 2> TDamageNumData{};
    int SelectSkillNum = 0;
    bool SemiAutoFlg = false, IsBackMenuWakuHide = false;
    int TurnActChrIdx = 0, SyousaiSel = 0, TboxAnswer = 0;
    bool isBtlCommandMove = false;
};

}  // namespace seirinki
