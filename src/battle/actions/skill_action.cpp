#include "battle/actions/skill_action.h"

#include <algorithm>
#include <array>
#include <string>

#include "battle/actions/changes.h"
#include "battle/actions/companions.h"
#include "battle/actions/enemy_calls.h"
#include "battle/actions/evasion.h"
#include "battle/actions/living.h"
#include "battle/actions/multi_hit.h"
#include "battle/actions/skill_costs.h"
#include "battle/actions/skill_effects.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_effects.h"
#include "battle/flow/targets.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/battle_areas.h"
#include "data/tables/enemy_looks.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "effects/skill_looks.h"
#include "party/names.h"
#include "party/skills.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/message_marks.h"

namespace seirinki {
namespace {

std::string skill_name(const GameLib& app, int skill) {
    return get_pname_chg(app, GetSkillName(skill));
}

/// Shows the name of the skill, either after a label such as "スキル：" or in a sentence with the
/// user's name.
void announce(GameLib& app) {
    constexpr int kName = 60, kSentence = 90, kShort = 30;
    const int skill = app.selectSkillIdx, actor = acting_battler(app);
    const std::string name = skill_name(app, skill);
    const SkillCode manner = skill_row(skill).effect2;
    const bool energy = app.btl_com_dat == command::energy_skill;
    std::string text;
    if (manner == SkillCode::told_as_deed) {
        text = BtlChrNameGet(app, actor, false) + "は" + name;
    } else if (manner == SkillCode::told_as_words) {
        text = BtlChrNameGet(app, actor, false) + "「" + name + "」";
    } else {
        text = IsBreakSkill(skill) ? "ＳＰスキル：" : energy ? "エナジ技：" : "スキル：";
        text += name;
    }
    const bool sentence = manner == SkillCode::told_as_deed || manner == SkillCode::told_as_words;
    const int time = IsBtlEffectDrawOk(app) ? (sentence ? kSentence : kName) : kShort;
    app.btl_moji_flg |= message_mark::skill;
    BtlMessageReq(app, text, {}, time);
    if (energy) app.btl_skl_msg_flg = true;
}

/// Returns the casting animation of a skill. Skills that aren't in the table use the one for magic.
int cast_motion(int skill) {
    const auto& motions = GDAT::skl_hatudou_motion_type;
    return skill < motions.size() ? motions[skill] : 1;
}

void play_cast(GameLib& app, int actor) {
    enum { none, magic, attack };
    constexpr int kMagic = 10, kAttack = 9, kEnemyMagic = 4;
    const int motion = cast_motion(app.selectSkillIdx);
    const auto& stage = app.sys->stage;
    if (IsBtlChr(app, actor)) {
        const bool quick = !IsBtlEffectDrawOk(app) && !app.isOuenMode;
        if (quick || motion == magic) return stage.animate_party(app, actor, kMagic);
        if (motion == attack) stage.animate_party(app, actor, kAttack);
        return;
    }
    const int number = actor - app.btl_ply_max;
    if (motion == magic) stage.animate_enemy(app, number, kEnemyMagic);
    if (motion == attack) {
        stage.animate_enemy(app, number, GDAT::btlEmyBSkillMotion[app.btl_chr_img_no[actor]]);
    }
}

void show_cast(GameLib& app, int actor) {
    constexpr int kLightFrames = 20;
    if (!IsBtlEffectDrawOk(app)) {
        app.btlCountTime = 0;
        return;
    }
    if (IsNonEffectSkill(app.selectSkillIdx)) return;
    darken_for(app, app.selectSkillIdx);
    app.skl_effect_on = true;
    app.ambient_light_chg_tim = kLightFrames;
    BtlEffectRequestInit(app, actor);
    request_effect_on(app, actor, {.number = BtlSkillHatudouEffectNoGet(app)});
}

/// Shows which party members an enemy's skill is going to hit.
void warn_party(GameLib& app, int actor) {
    constexpr int kReached = 441, kAimedAt = 442, kHundredths = 100;
    const int skill = app.selectSkillIdx;
    if (!IsBtlEnemy(app, actor) || IsSupportTypeSkill(skill) || !IsBtlEffectDrawOk(app)) return;
    const auto reached =
        SkillTargetAreaWhetherSet(GetSkillTargetType(app, skill, actor), app.area_check, true);
    for (int area = 0; area < kPartyAreas; ++area) {
        if (!reached[area] || BtlAreaChrGet(app, area) < 0) continue;
        const Vec3 at = GetBtlchrPosData(app, area) * static_cast<float>(kHundredths);
        effect_request_sub(app, {.number = area == app.area_check ? kAimedAt : kReached,
                                 .x = static_cast<int>(at.x),
                                 .y = static_cast<int>(at.y),
                                 .z = static_cast<int>(at.z),
                                 .battler = BtlAreaChrGet(app, area)});
    }
}

/// Replaces certain enemy skills with another one that targets the user, if no other enemy is left.
void substitute(GameLib& app, int actor) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    if (skill.effect2 != SkillCode::turns_on_self || BtlLivingCountGet(app, Living::enemies) != 1)
        return;
    app.selectSkillIdx = skill.param3;
    app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(app.btl_chr_area[actor]);
}

/// Handles the first frame of the action: shows the skill's name and starts the casting animation.
void begin(GameLib& app) {
    enum { break_skill = 1, energy_skill = 2 };
    const int actor = acting_battler(app);
    if (app.BtlSkillActionDataSetFlg) return;
    app.BtlSkillActionDataSetFlg = true;
    app.btlAction = action::skill;
    app.selectSkillIdx = app.btl_chr_skill[actor];
    substitute(app, actor);
    app.selBtl = app.selectSkillIdx < kFirstBreakSkill ? energy_skill : break_skill;
    app.btl_com_dat = BtlSkillModeGet(app.selectSkillIdx);
    app.main_koudou_data[0][1] = static_cast<std::int16_t>(app.selBtl);
    play_cast(app, actor);
    app.area_check = app.btl_chr_skill_tag[actor];
    warn_party(app, actor);
    show_cast(app, actor);
    announce(app);
}

/// Counts the frames of the casting animation. Returns false until it has ended.
bool cast_is_over(GameLib& app) {
    const bool drawn = IsBtlEffectDrawOk(app);
    if (!IsHatudouEffectWait(app, app.selectSkillIdx)) {
        if (drawn) app.btlCountTime = 0;
        return true;
    }
    const int step = std::max(1, speed_step(app)) * (drawn ? 1 : 2);
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - step));
    return app.btlCountTime == 0;
}

void fail(GameLib& app, std::string_view text, int time) {
    BtlSkillHatudouMissEnd(app);
    BtlMessageReq2(app, text, time);
}

/// Whether this battler isn't a valid target of the skill. Reviving skills don't affect companions,
/// and other skills don't affect dead battlers.
bool is_no_target(const GameLib& app, int idx) {
    const int skill = app.selectSkillIdx;
    return reaches_fallen(skill) ? is_summoned(app, idx) : app.btl_chr_hp[idx] < 1;
}

int first_target(const GameLib& app) {
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx != -1 && !is_no_target(app, idx)) return idx;
    }
    return -1;
}

/// Whether the skill fails because of the user's condition or, for an enemy, because of the party's
/// equipment.
bool is_stopped(GameLib& app, int actor) {
    constexpr int kTold = 90;
    if (IsSkillHatudouMiss(app, actor)) {
        fail(app, say::cannot_be_used_now, kTold);
        return true;
    }
    if (!IsBtlEnemy(app, actor) ||
        srnd(app) % 100 >= soubi_kouka_chk(app, -1, WornEffect::enemy_skills_fail)) {
        return false;
    }
    fail(app, say::skill_failed, kTold);
    return true;
}

/// Determines the targets. Returns false if the skill can't be used or has no target.
bool aim(GameLib& app, int actor) {
    constexpr int kTold = 110;
    const int skill = app.selectSkillIdx;
    BtlTargetReset(app);
    BtlTargetSetRange(app, app.area_check, GetSkillTargetType(app, skill, actor));
    app.Attack_Target = first_target(app);
    if (IsBtlShoukanAction(app)) return true;
    if (!IsBtlSkillUseOK(app, actor, skill)) {
        BtlSkillHatudouMissEnd(app);
        BtlMessageReq(app, say::this_skill_failed(skill_name(app, skill)), {}, kTold);
        return false;
    }
    if (app.Attack_Target == -1) {
        fail(app, IsLockSkill(app, skill) ? say::no_target_in_range : say::no_target, kTold);
        return false;
    }
    BtlSkillMukoukaChk(app);
    return true;
}

/// Rolls whether the skill will be cast once more.
void draw_repeat(GameLib& app, int actor) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    app.isRandSkillAtari = false;
    if (skill.effect1 != SkillCode::may_repeat) return;
    const int more =
        skill.param3 == 100 ? soubi_kouka_chk(app, actor, WornEffect::repeats_more) : 0;
    app.isRandSkillAtari = srnd(app) % 100 < skill.param1 + more;
}

/// Shows the skill's effects on its targets, one after another.
void show_effects(GameLib& app) {
    if (!IsBtlEffectDrawOk(app) || IsNonEffectSkill(app.selectSkillIdx)) return;
    BtlEffectWaitSet(app);
    const std::vector<int> targets = targets_of(app);
    const int skill = app.selectSkillIdx, actor = acting_battler(app);
    app.battle_efe_idx = static_cast<std::int16_t>(show_skill(app, skill, targets));
    if (targets.empty() || IsSkillTypeMagic(skill) || IsSupportTypeSkill(skill)) return;
    const int lands = work_damage_wait(app, skill, 0);
    app.sys->stage.run_up(app, actor, targets.front(), lands, false);
    if (!IsBtlSkillMultiAttackType(skill)) {  // skills with several hits show each hit separately
        for (const int target : std::span(targets).subspan(1)) {
            const int hit = lands + app.btl_req_wait_time[target];
            app.sys->stage.swing(app, actor, target, hit, true);
        }
    }
    const bool together = skill_row(skill).type == skill_type::combined;
    if (together && is_battler(app.btl_renkei_target)) {
        app.sys->stage.run_up(app, app.btl_renkei_target, targets.front(), lands, true);
    }
}

void apply_to(GameLib& app, int entry, int& count) {
    const int idx = app.btl_tag_set_tbl[entry];
    if (idx == -1 || app.btlSkillKoukaChk[idx]) return;
    app.Attack_Target = idx;
    BtlSkillKoukaSet(app, idx);
    app.btlSkillKoukaChk[idx] = true;
    ++count;
}

int apply_to_all(GameLib& app) {
    int count = 0;
    if (IsTargetCheckFromBehind(app)) {
        for (int i = app.tag_set_idx_max - 1; i >= 0; --i) apply_to(app, i, count);
    } else {
        // An effect may add targets, so check the size of the list in every iteration.
        for (int i = 0; i < app.tag_set_idx_max; ++i) apply_to(app, i, count);
    }
    return count;
}

}  // namespace

void BtlSkillUseDataSet(GameLib& app, int list_index, AreaNo area) {
    const int actor = acting_battler(app);
    const auto skill = static_cast<std::int16_t>(app.have_item_list[list_index]);
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = skill;
    app.btl_chr_flg[actor] |= mark::prepared;
    app.btl_chr_skill[actor] = skill;
    app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(area);
}

void BtlSkillActionDataSet(GameLib& app) {
    const int actor = acting_battler(app);
    begin(app);
    if (!cast_is_over(app)) return;
    app.btl_pha = battle_phase::action;
    if (is_stopped(app, actor)) return;

    app.btl_keep_hp = app.btl_chr_hp_write[actor];
    app.btl_keep_sp = app.btl_chr_sp_write[actor];
    app.btl_keep_bp = app.btl_chr_bp_write[actor];
    const bool free = app.bcombo_ply_flg2 || app.isJakutenTuigekiDamDown || app.repeat_flg;
    if (IsBtlPlayer(app, actor) && !free) BtlMpBpShouhiSet(app, actor, app.selectSkillIdx);
    if (!app.isOuenMode) BtlSkillUseCountAdd(app);
    if (!aim(app, actor)) return;

    draw_repeat(app, actor);
    show_effects(app);
    BtlMultiAttackSkillCtrl(app);
    BtlNakamaYobuCtrl(app);
    BtlUnionSklCtrl(app);
    BtlHitogataShoukan(app);
    const bool quiet =
        IsBtlEnemy(app, actor) && (app.monster_dat_tbl[actor - app.btl_ply_max][enemy_row::flags] &
                                   enemy_trait::quick_skills);
    if (!quiet) app.other_flg |= action_mark::skill_wait;
    app.skill_act_flg = true;
}

void BtlActionSkill(GameLib& app) {
    if ((app.btl_moji_flg & (message_mark::runs | message_mark::holds)) || !IsBtlEffectDrawEnd(app))
        return;
    app.battle_efe_idx = -1;
    app.btlSkillKoukaChk = {};
    if (apply_to_all(app) == 0) app.btl_pha = battle_phase::action_over;
    if (app.btl_pha != battle_phase::action_over && app.btlAction != action::drain) return;
    if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::charge_adds)) {
        app.oneChkKoukaFlg = true;
        ++app.skl_count[acting_battler(app)];
    } else if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::escapes)) {
        app.btl_pha = battle_phase::escape;
    }
}

bool IsSkillHatudouMiss(const GameLib& app, int idx) {
    constexpr int kHeld = ailment::seal | ailment::sleep | ailment::rock;
    const int stat = app.btl_chr_stat[idx];
    if ((stat & ailment::paralysis) && !app.IsBtlNotMahiKouka) return true;
    if ((stat & kHeld) || (app.btl_chr_flg3[idx] & mark3::flinched)) return true;
    return app.btl_chr_vector[idx] || IsBtlBerserkerMode(app, idx);
}

void BtlSkillHatudouMissEnd(GameLib& app) {
    app.attack_hit_flg = false;
    app.btl_pha = battle_phase::action_over;
    app.skill_act_flg = app.isSkillActionMiss = true;
}

}  // namespace seirinki
