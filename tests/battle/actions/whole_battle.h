/*
 * Plays battles without a player or a display by driving the phases of each turn directly. A turn
 * starts with begin_turn, which clears what the last one left; run_turn then calls the function of
 * the current phase until the battle leaves the phases it knows, and end_turn passes the turn to
 * the next battler. Derived fixtures replace choose_action to decide what the battlers do. Callers
 * should stop when is_undecided returns false, before they call end_turn.
 */
#pragma once

#include <numeric>

#include "battle/actions/after_skills.h"
#include "battle/actions/drain.h"
#include "battle/actions/fight.h"
#include "battle/actions/item_action.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_action.h"
#include "battle/actions/turn_effects.h"
#include "battle/flow/timeline.h"
#include "common/random.h"
#include "data/tables/skills.h"

namespace seirinki {

/// Battles that run by themselves: each battler attacks or uses any skill of the game, on a random
/// target.
struct SimulatedBattle : BattleTest {
    bool executes_skill = false;  ///< whether the battler carries out a skill in this turn; false
                                  ///< while it prepares one

    int random_below(int below) { return srnd(app) % below; }

    // The slot `end` itself isn't included.
    int total_hp(int first, int end) const {
        return std::accumulate(app.btl_chr_hp.begin() + first, app.btl_chr_hp.begin() + end, 0);
    }
    bool is_undecided() const {
        return total_hp(0, enemy) > 0 && total_hp(enemy, app.btl_chr_max) > 0;
    }

    int random_area() {
        // Slots with a negative area are drawn again, so at least one battler must have a place or
        // the loop won't end.
        for (;;) {
            const int idx = random_below(app.btl_chr_max);
            if (app.btl_chr_area[idx] >= 0) return app.btl_chr_area[idx];
        }
    }

    void begin_turn() {
        app.other_flg = 0;
        app.btl_moji_flg = app.btlStatusChkPha = app.btlCountTime = 0;
        app.unableActFlg = app.IsBtlNotMahiKouka = app.IsBtlBousouChk = false;
        app.two_active_flg = app.two_active_flg_renzoku = app.doubleMagicFlg = false;
        app.skill_act_flg = app.isSkillActionMiss = app.oneChkKoukaFlg = false;
        app.atk_kaihi_flg = app.isBtlDamageReq = app.atk_critical_flg = false;
        app.atk_kaihi_cnt = app.norAtkCount = app.steal_msg_idx = 0;
        app.btl_kouka_mukou = app.btl_kaihi_flg = app.btl_bkaihi_flg = {};
        app.btl_chr_drain_damage = {};
        app.dam_keep_tbl = {};
        app.over_kill_num = {};
        ++app.btl_chr_turn[acting_battler(app)];
        // Each turn enters through the status check, which decides whether the battler gets to
        // act.
        app.btl_pha = battle_phase::status_check;
    }

    /// Chooses the action of the battler whose turn it is.
    virtual void choose_action() { choose_random_action(); }

    void choose_random_action() {
        const int actor = acting_battler(app);
        // One action in three is a normal attack, the others are skills.
        if (random_below(3) == 0) return BtlNormalAttackDataSet(app, actor, random_area());
        int skill = 0;
        do {
            skill = random_below(GDAT::skill_data_tbl.size());
        } while (skill_row(skill).type == skill_type::passive);
        // Refills the EP before each skill, so that a lack of them doesn't rule any skill out.
        app.btl_chr_sp[actor] = app.btl_chr_sp_write[actor] = 999;
        app.btl_chr_skill[actor] = static_cast<std::int16_t>(skill);
        app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(random_area());
        app.btl_chr_flg[actor] |= battler_flag::skill_prepared;
        // The skill is carried out in this same turn, without a turn of preparation.
        executes_skill = true;
    }

    void run_action() {
        switch (app.btlAction) {
            case action::skill:
                return BtlActionSkill(app);
            case action::drain:
                return BtlActionDrain(app);
            case action::item:
                return BtlActionItem(app);
            // Anything that isn't a skill, a drain or an item is run as a normal attack.
            default:
                return BtlActionNorAttack(app);
        }
    }

    /// Runs a turn from its start to its end. Returns false if it doesn't end within 200 frames.
    bool run_turn() {
        begin_turn();
        for (int frame = 0; frame < 200; ++frame) {
            // Read again in each frame, as the phases may change who is acting.
            const int actor = acting_battler(app);
            switch (app.btl_pha) {
                case battle_phase::status_check:
                    BtlStatusChk(app);
                    break;
                case battle_phase::command:
                    // A skill prepared in an earlier turn is carried out now, and no new action is
                    // chosen.
                    executes_skill = app.btl_chr_flg[actor] & battler_flag::skill_prepared;
                    if (!executes_skill) choose_action();
                    // Choosing an action can already move the battle to another phase. The skill
                    // data are set only if it didn't.
                    if (app.btl_pha == battle_phase::command) BtlSkillActionDataSet(app);
                    break;
                case battle_phase::action:
                    app.btl_moji_flg = app.btlCountTime = 0;
                    run_action();
                    break;
                case battle_phase::after_effects:
                    BtlPhaActEndSkillKoukaChk(app, 0);
                    BtlDamageCommit(app);
                    break;
                // Any other phase means that the turn is over.
                default:
                    return true;
            }
        }
        return false;
    }

    void end_turn() {
        const int actor = acting_battler(app);
        // A skill that was only prepared in this turn keeps its flag, which is how the battler's
        // next turn knows to carry it out.
        if (executes_skill) app.btl_chr_flg[actor] &= ~battler_flag::skill_prepared;
        // Fallen battlers get no new waiting time.
        if (app.btl_chr_hp[actor] > 0) BtlActEndTimeSet(app, actor);
        app.act_chr_flg = false;
        BtlActQueCtrl(app);
    }
};

}  // namespace seirinki
