#include "battle/commands/item_skill_lists.h"

#include <utility>

#include "battle/actions/command_memory.h"
#include "battle/actions/item_action.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/commands/menu.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/order_preview.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "data/tables/items.h"
#include "input/keys.h"
#include "party/items.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge_dialogs.h"

namespace seirinki {
namespace {

/// Closes a list without choosing anything.
void close_list(GameLib& app) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    BtlActOrderTblSet(app);
    BtlActTblCopy(app);
    app.btl_chr_flg[acting_battler(app)] &= ~battler_flag::skill_prepared;
    app.selectSkillIdx = 0;
    go_back(app);
}

/// Whether the player has to confirm the target. Always true if `option_choose_targets` is on.
/// Otherwise, there must be more than one possible target. In addition, the item must either affect
/// only one or a few battlers or have been chosen with keys.
bool needs_confirmation(const GameLib& app, int range) {
    if (get(app, saved::option_choose_targets) != 0) return true;
    if (!is_aimed_range(range) && !(app.joyTrg & kSelect)) return false;
    if (app.btl_pha == battle_phase::choose_enemy_target) {
        return BtlLivingCountGet(app, BattlerGroup::enemies) > 1;
    }
    return BtlPlayerMaxGet(app) > 1;
}

void start_skill_targeting(GameLib& app, int skill) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    BtlSkillCursorSave(app, acting_battler(app), skill);
    BtlSkillUseInit(app, skill);
}

/// Whether a skill would forfeit the rewards from the earlier battles of a chain (a series of
/// battles). They are paid out together at the end, so a party that escapes loses them.
bool forfeits_chain_rewards(const GameLib& app, int skill) {
    return chain_battle_index(app) > 0 && IsSkillFlgSame(skill, SkillCode::escape);
}

}  // namespace

void btl_use_item(GameLib& app, int item) {
    constexpr int kAttackEffect = 36;
    if (get_have_item_num(app, item) < 1 || !IsBtlItemUseOK(app, item)) {
        app.skl_use_err_code_keep = app.skl_use_err_code;
        return;
    }
    const bool is_attack = GDAT::item_dat_tbl[item].effect == kAttackEffect;
    const int range = BtlGetItemTarget(app, acting_battler(app), item);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    enter_phase(app,
                is_attack ? battle_phase::choose_enemy_target : battle_phase::choose_party_target);
    app.btl_com_dat = command::item;
    // The battle uses the item under the list's cursor, so make the chosen item the only one in the
    // list.
    app.itemIdx = 0;
    app.have_item_list[0] = static_cast<std::int16_t>(item);
    app.btlTagRange = -1;
    if (is_attack) app.area_check = 0;
    set(app, saved::battle_item, item);
    BtlFastTargetSet(app, is_attack ? BattleSide::enemies : BattleSide::party, range);
    if (needs_confirmation(app, range)) app.tap_key_select = true;
    if (app.tap_key_select) BtlActChgItemTempSet(app, item);
}

void btl_use_skill(GameLib& app, int skill) {
    if (!IsBtlSelectSkillUse(app, skill)) {
        app.skl_use_err_code_keep = app.skl_use_err_code;
        return;
    }
    if (!forfeits_chain_rewards(app, skill)) return start_skill_targeting(app, skill);
    app.genFlg = 0;
    app.selectSkillIdx = skill;
    enter_phase(app, battle_phase::confirm_escape);
}

void use_escape_skill(GameLib& app) {
    go_back(app);
    start_skill_targeting(app, app.selectSkillIdx);
}

void BtlSelectItemAndSkillCtrl(GameLib& app) {
    if (XdGUI::Bridge::IsDialogRunning(app)) return;
    if (is_back_pressed(app)) return close_list(app);
    const int chosen = std::exchange(app.SelSkillItemNum, -1);
    if (chosen < 0) return;
    app.btl_pha == battle_phase::item_list ? btl_use_item(app, chosen) : btl_use_skill(app, chosen);
}

int remembered_choice(const GameLib& app) {
    const int actor = acting_battler(app);
    if (app.SemiAutoFlg) return last_command_of(app, actor).choice;
    if (!get(app, saved::option_remember_command)) return -1;
    if (app.btl_pha == battle_phase::item_list) return get(app, saved::battle_item);
    return last_chosen_skill(app, actor, app.selBtl == menu_command::break_skill);
}

}  // namespace seirinki
