#include "menu/battle_items.h"

#include <algorithm>
#include <utility>

#include "data/tables/items.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

constexpr int kChooseMember = 6, kChooseEnemy = 7;  ///< phases of a battle
constexpr int kItemCommand = 3;

/// Cancelling leads back to this phase. Of too many, the oldest is forgotten.
void remember_phase(GameLib& app) {
    auto& phases = app.ret_btl_pha;
    if (app.ret_btl_pha_idx == static_cast<int>(phases.size())) {
        std::shift_left(phases.begin(), phases.end(), 1);
        --app.ret_btl_pha_idx;
    }
    phases[static_cast<std::size_t>(app.ret_btl_pha_idx++)] = app.btl_pha;
}

int party_size(const GameLib& app) {
    return app.battle_flg ? app.btl_ply_max - app.btl_ply_kara_num : app.player_max;
}

/// Whether the player has to confirm the target. In the simple mode that needs a choice: an item
/// for a few, or one picked with keys, and more than one to pick from.
bool needs_confirmation(const GameLib& app, int target, const BattleItemRules& battle) {
    if (get(app, place::option_choose_targets) != 0) return true;
    const bool for_a_few = target == 0 || (target >= 7 && target <= 21);
    if (!for_a_few && !(app.joyTrg & kSelect)) return false;
    return (app.btl_pha == kChooseEnemy ? battle.living_enemies(app) : party_size(app)) > 1;
}

}  // namespace

void btl_use_item(GameLib& app, int item, const BattleItemRules& battle) {
    constexpr int kAttack = 36;
    if (!battle.IsBtlItemUseOK(app, item)) {
        app.skl_use_err_code_keep = app.skl_use_err_code;
        return;
    }
    const bool attacks = GDAT::item_dat_tbl[item].effect == kAttack;
    const int target = battle.BtlGetItemTarget(app, app.btl_act_que_tbl[0], item);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    remember_phase(app);
    app.btl_pha = attacks ? kChooseEnemy : kChooseMember;
    app.btl_com_dat = kItemCommand;
    // The battle looks for the item under the cursor of the list.
    app.itemIdx = app.itemIdxKeep = 0;
    app.have_item_list[0] = static_cast<std::int16_t>(item);
    app.itemIdxStaKeep = app.itemIdxSta;
    app.btlTagRange = -1;
    if (attacks) app.area_check = 0;
    battle.BtlFastTargetSet(app, attacks, target);
    battle.TargetAreaEfectRset(app, attacks);
    if (needs_confirmation(app, target, battle)) app.tap_key_select = true;
    if (app.tap_key_select) battle.BtlActChgItemTempSet(app, item);
    app.not_flip_cnt = 1;
}

void menu_item_ctrl(GameLib& app, const BattleItemRules& battle) {
    if (!app.battle_flg || app.SelSkillItemNum == -1) return;
    Wk& wk = app.sys->wk;
    wk.menu_soft_key_draw = wk.menu_soft_key_button = false;
    btl_use_item(app, std::exchange(app.SelSkillItemNum, -1), battle);
    for (const int layer : {2, 1}) XdGUI::Bridge::XdGUISleep(app, layer);
    XdGUI::Bridge::SendCommand(app, XdGUI::ECommand::BtlHeaderActive, XdGUI::EPrefab::Btl00_BASE,
                               1);
}

}  // namespace seirinki
