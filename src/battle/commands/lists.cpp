#include "battle/commands/lists.h"

#include <utility>

#include "battle/actions/command_memory.h"
#include "battle/actions/item_action.h"
#include "battle/actions/living.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/commands/menu.h"
#include "battle/commands/way.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/messages.h"
#include "battle/flow/order_preview.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/timeline.h"
#include "data/tables/items.h"
#include "input/keys.h"
#include "party/items.h"
#include "platform/sound.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki {
namespace {

/// Closes a list without choosing anything.
void leave_list(GameLib& app) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    BtlActOrderTblSet(app);
    BtlActTblCopy(app);
    app.btl_chr_flg[acting_battler(app)] &= ~mark::prepared;
    app.selectSkillIdx = 0;
    go_back(app);
}

/// Whether the player has to confirm the target. Always true if `option_choose_targets` is on.
/// Otherwise, there must be more than one possible target. In addition, the item must either affect
/// only one or a few battlers or have been chosen with keys.
bool needs_confirmation(const GameLib& app, int target) {
    if (get(app, place::option_choose_targets) != 0) return true;
    const bool for_a_few = target == 0 || (target >= 7 && target <= 21);
    if (!for_a_few && !(app.joyTrg & kSelect)) return false;
    if (app.btl_pha == battle_phase::choose_enemy) {
        return BtlLivingCountGet(app, Living::enemies) > 1;
    }
    return BtlPlayerMaxGet(app) > 1;
}

void aim_skill(GameLib& app, int skill) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    BtlSkillCursorSave(app, acting_battler(app), skill);
    BtlSkillUseInit(app, skill);
}

/// Whether a skill would forfeit the rewards from the earlier battles of a chain (a series of
/// battles). They are paid out together at the end, so a party that escapes loses them.
bool loses_winnings(const GameLib& app, int skill) {
    return chain_column(app) > 0 && IsSkillFlgSame(skill, SkillCode::escapes);
}

}  // namespace

void btl_use_item(GameLib& app, int item) {
    constexpr int kAttack = 36;
    if (get_have_item_num(app, item) < 1 || !IsBtlItemUseOK(app, item)) {
        app.skl_use_err_code_keep = app.skl_use_err_code;
        return;
    }
    const bool attacks = GDAT::item_dat_tbl[item].effect == kAttack;
    const int target = BtlGetItemTarget(app, acting_battler(app), item);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    go_on_to(app, attacks ? battle_phase::choose_enemy : battle_phase::choose_of_party);
    app.btl_com_dat = command::item;
    // The battle uses the item under the list's cursor, so make the chosen item the only one in the
    // list.
    app.itemIdx = 0;
    app.have_item_list[0] = static_cast<std::int16_t>(item);
    app.btlTagRange = -1;
    if (attacks) app.area_check = 0;
    set(app, place::battle_item, item);
    BtlFastTargetSet(app, attacks, target);
    if (needs_confirmation(app, target)) app.tap_key_select = true;
    if (app.tap_key_select) BtlActChgItemTempSet(app, item);
}

void btl_use_skill(GameLib& app, int skill) {
    if (!IsBtlSelectSkillUse(app, skill)) {
        app.skl_use_err_code_keep = app.skl_use_err_code;
        return;
    }
    if (!loses_winnings(app, skill)) return aim_skill(app, skill);
    app.genFlg = 0;
    app.selectSkillIdx = skill;
    go_on_to(app, battle_phase::escape_question);
}

void use_skill_that_flees(GameLib& app) {
    go_back(app);
    aim_skill(app, app.selectSkillIdx);
}

void BtlSelectItemAndSkillCtrl(GameLib& app) {
    if (XdGUI::Bridge::IsDialogRunning(app)) return;
    if (asks_back(app)) return leave_list(app);
    const int chosen = std::exchange(app.SelSkillItemNum, -1);
    if (chosen < 0) return;
    app.btl_pha == battle_phase::item_list ? btl_use_item(app, chosen) : btl_use_skill(app, chosen);
}

int remembered_choice(const GameLib& app) {
    const int actor = acting_battler(app);
    if (app.SemiAutoFlg) return last_command_of(app, actor).choice;
    if (!get(app, place::option_remember_command)) return -1;
    if (app.btl_pha == battle_phase::item_list) return get(app, place::battle_item);
    return remembered_skill(app, actor, app.selBtl == choice::break_skill);
}

}  // namespace seirinki
