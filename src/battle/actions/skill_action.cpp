#include "battle/actions/skill_action.h"

#include <algorithm>
#include <array>
#include <string>

#include "battle/actions/companions.h"
#include "battle/actions/enemy_summons.h"
#include "battle/actions/evasion.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/multi_hit.h"
#include "battle/actions/skill_costs.h"
#include "battle/actions/skill_effects.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_effectiveness.h"
#include "battle/flow/targets.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/battle_areas.h"
#include "data/tables/enemy_looks.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "effects/skill_visuals.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/names.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"

namespace seirinki {
namespace {

std::string skill_name(const GameLib& app, int skill) {
    return get_pname_chg(app, GetSkillName(skill));
}

/// Shows the name of the skill, either after a label such as "スキル：" or in a sentence with the
/// user's name.
void announce_skill(GameLib& app) {
    constexpr int kNameFrames = 60, kSentenceFrames = 90, kShortFrames = 30;
    const int skill = app.selectSkillIdx, actor = acting_battler(app);
    const std::string name = skill_name(app, skill);
    const SkillCode announcement = skill_row(skill).effect2;
    const bool is_energy = app.btl_com_dat == command::energy_skill;
    std::string text;
    int frames = kNameFrames;
    if (announcement == SkillCode::action_announcement) {
        text = BtlChrNameGet(app, actor) + "は" + name;
        frames = kSentenceFrames;
    } else if (announcement == SkillCode::speech_announcement) {
        text = BtlChrNameGet(app, actor) + "「" + name + "」";
        frames = kSentenceFrames;
    } else if (IsBreakSkill(skill)) {
        text = "ＳＰスキル：" + name;
    } else {
        text = (is_energy ? "エナジ技：" : "スキル：") + name;
    }
    app.btl_moji_flg |= message_flag::skill;
    BtlMessageReq(app, text, {}, IsBtlEffectDrawOk(app) ? frames : kShortFrames);
    if (is_energy) app.btl_skl_msg_flg = true;  // shows the message in the colour of energy skills
}

/// The values of `skl_hatudou_motion_type`.
enum class CastMotion : int { none, magic, attack };

/// Returns the casting animation of a skill. Skills that aren't in the table use the one for magic.
CastMotion cast_motion(int skill) {
    const auto& motions = GDAT::skl_hatudou_motion_type;
    return skill < motions.size() ? CastMotion{motions[skill]} : CastMotion::magic;
}

void play_cast_animation(GameLib& app, int actor) {
    const CastMotion motion = cast_motion(app.selectSkillIdx);
    const auto& stage = app.sys->stage;
    if (IsBtlChr(app, actor)) {
        const bool skips_effects = !IsBtlEffectDrawOk(app) && !app.isOuenMode;
        if (skips_effects || motion == CastMotion::magic)
            return stage.animate_party(app, actor, party_motion::magic);
        if (motion == CastMotion::attack) stage.animate_party(app, actor, party_motion::attack);
        return;
    }
    const int enemy_index = actor - app.btl_ply_max;
    if (motion == CastMotion::magic) stage.animate_enemy(app, enemy_index, enemy_motion::magic);
    if (motion == CastMotion::attack) {
        stage.animate_enemy(app, enemy_index, GDAT::btlEmyBSkillMotion[app.btl_chr_img_no[actor]]);
    }
}

void show_cast_effect(GameLib& app, int actor) {
    constexpr int kLightFrames = 20;
    if (!IsBtlEffectDrawOk(app)) {
        app.btlCountTime = 0;
        return;
    }
    if (IsNonEffectSkill(app.selectSkillIdx)) return;
    darken_stage(app, app.selectSkillIdx);
    app.skl_effect_on = true;
    app.ambient_light_chg_tim = kLightFrames;
    BtlEffectRequestInit(app, actor);
    request_effect_on(app, actor, {.effect_id = BtlSkillHatudouEffectNoGet(app)});
}

/// Shows which party members an enemy's skill is going to hit.
void highlight_targeted_members(GameLib& app, int actor) {
    constexpr int kReachedEffect = 441, kAimedAtEffect = 442;
    constexpr float kPositionScale = 100;
    const int skill = app.selectSkillIdx;
    if (!IsBtlEnemy(app, actor) || IsSupportTypeSkill(skill) || !IsBtlEffectDrawOk(app)) return;
    constexpr bool kPartySide = true;
    const auto targeted_areas = SkillTargetAreaWhetherSet(GetSkillTargetType(app, skill, actor),
                                                          app.area_check, kPartySide);
    for (int area = 0; area < kPartyAreas; ++area) {
        if (!targeted_areas[area] || BtlAreaChrGet(app, area) < 0) continue;
        const Vec3 position = GetBtlchrPosData(app, area) * kPositionScale;
        effect_request_sub(app,
                           {.effect_id = area == app.area_check ? kAimedAtEffect : kReachedEffect,
                            .x = static_cast<int>(position.x),
                            .y = static_cast<int>(position.y),
                            .z = static_cast<int>(position.z),
                            .battler = BtlAreaChrGet(app, area)});
    }
}

/// Replaces certain enemy skills with another one that targets the user, if no other enemy is left.
void replace_solo_skill(GameLib& app, int actor) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    if (skill.effect2 != SkillCode::self_target_fallback ||
        BtlLivingCountGet(app, BattlerGroup::enemies) != 1)
        return;
    app.selectSkillIdx = skill.param3;
    app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(app.btl_chr_area[actor]);
}

/// Handles the first frame of the action: shows the skill's name and starts the casting animation.
void begin_skill(GameLib& app) {
    // These numbers are swapped in `menu_command`. This has no effect, because the code that reads
    // the kept command treats all skills alike.
    enum { break_skill = 1, energy_skill = 2 };
    if (app.BtlSkillActionDataSetFlg) return;
    app.BtlSkillActionDataSetFlg = true;
    const int actor = acting_battler(app);
    app.btlAction = action::skill;
    app.selectSkillIdx = app.btl_chr_skill[actor];
    replace_solo_skill(app, actor);
    app.selBtl = app.selectSkillIdx < kFirstBreakSkill ? energy_skill : break_skill;
    app.btl_com_dat = BtlSkillModeGet(app.selectSkillIdx);
    app.main_koudou_data[kept_command::current_row][kept_command::command] =
        static_cast<std::int16_t>(app.selBtl);
    play_cast_animation(app, actor);
    app.area_check = app.btl_chr_skill_tag[actor];
    highlight_targeted_members(app, actor);
    show_cast_effect(app, actor);
    announce_skill(app);
}

/// Counts the frames of the casting animation. Returns false until it has ended. The battle doesn't
/// wait for the animation of some skills.
bool advance_cast(GameLib& app) {
    const bool shows_effects = IsBtlEffectDrawOk(app);
    if (!IsHatudouEffectWait(app, app.selectSkillIdx)) {
        if (shows_effects) app.btlCountTime = 0;  // else, `show_cast_effect` has already done it
        return true;
    }
    const int step = std::max(1, battle_speed(app)) * (shows_effects ? 1 : 2);
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - step));
    return app.btlCountTime == 0;
}

void fail_skill(GameLib& app, std::string_view text, int frames) {
    BtlSkillHatudouMissEnd(app);
    BtlMessageReq2(app, text, frames);
}

/// Whether this battler isn't a valid target of the skill. Reviving skills don't affect companions,
/// and other skills don't affect dead battlers.
bool is_invalid_target(const GameLib& app, int idx) {
    const int skill = app.selectSkillIdx;
    return can_target_defeated(skill) ? is_summoned(app, idx) : app.btl_chr_hp[idx] < 1;
}

int first_target(const GameLib& app) {
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx != -1 && !is_invalid_target(app, idx)) return idx;
    }
    return -1;
}

/// Ends the action if the skill fails because of the user's condition or, for an enemy, because of
/// the party's equipment. Returns whether it fails.
bool fail_if_prevented(GameLib& app, int actor) {
    constexpr int kMessageFrames = 90;
    if (IsSkillHatudouMiss(app, actor)) {
        fail_skill(app, message::cannot_be_used_now, kMessageFrames);
        return true;
    }
    if (!IsBtlEnemy(app, actor)) return false;
    const int failure_chance =
        soubi_kouka_chk(app, kAllMembers, GearEffect::enemy_skill_failure_chance);
    if (srnd(app) % 100 >= failure_chance) return false;
    fail_skill(app, message::skill_failed, kMessageFrames);
    return true;
}

/// Determines the targets. Returns false if the skill can't be used or has no target.
bool select_targets(GameLib& app, int actor) {
    constexpr int kMessageFrames = 110;
    const int skill = app.selectSkillIdx;
    BtlTargetReset(app);
    BtlTargetSetRange(app, app.area_check, GetSkillTargetType(app, skill, actor));
    app.Attack_Target = first_target(app);
    if (IsBtlShoukanAction(app)) return true;
    if (!IsBtlSkillUseOK(app, actor, skill)) {
        BtlSkillHatudouMissEnd(app);
        BtlMessageReq(app, message::this_skill_failed(skill_name(app, skill)), {}, kMessageFrames);
        return false;
    }
    if (app.Attack_Target == -1) {
        fail_skill(app, IsLockSkill(app, skill) ? message::no_target_in_range : message::no_target,
                   kMessageFrames);
        return false;
    }
    BtlSkillMukoukaChk(app);
    return true;
}

/// Rolls whether the skill will be cast once more.
void roll_repeat(GameLib& app, int actor) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    app.isRandSkillAtari = false;
    if (skill.effect1 != SkillCode::repeat_chance) return;
    constexpr int kAddsGearBonus = 100;
    int chance = skill.param1;
    if (skill.param3 == kAddsGearBonus)
        chance += soubi_kouka_chk(app, actor, GearEffect::skill_repeat_chance);
    app.isRandSkillAtari = srnd(app) % 100 < chance;
}

/// Shows the skill's effects on its targets, one after another.
void show_skill_effects(GameLib& app) {
    if (!IsBtlEffectDrawOk(app) || IsNonEffectSkill(app.selectSkillIdx)) return;
    BtlEffectWaitSet(app);
    const std::vector<int> targets = unique_targets(app);
    const int skill = app.selectSkillIdx, actor = acting_battler(app);
    app.battle_efe_idx = static_cast<std::int16_t>(start_skill_effects(app, skill, targets));
    if (targets.empty() || IsSkillTypeMagic(skill) || IsSupportTypeSkill(skill)) return;
    constexpr int kFirstHit = 0;
    constexpr bool kAlone = false, kWithPartner = true, kMovesToTarget = true;
    const int hit_frame = frames_to_damage(app, skill, kFirstHit);
    app.sys->stage.run_and_hit(app, actor, targets.front(), hit_frame, kAlone);
    if (!IsBtlSkillMultiAttackType(skill)) {  // skills with several hits show each hit separately
        for (const int target : std::span(targets).subspan(1)) {
            const int frame = hit_frame + app.btl_req_wait_time[target];
            app.sys->stage.hit_again(app, actor, target, frame, kMovesToTarget);
        }
    }
    const bool is_joint_attack = skill_row(skill).type == skill_type::combined;
    const int partner = app.btl_renkei_target;
    if (is_joint_attack && is_battler(partner))
        app.sys->stage.run_and_hit(app, partner, targets.front(), hit_frame, kWithPartner);
}

/// Applies the skill to an entry of the target list, unless the same battler has already been hit.
/// Returns whether it was applied.
bool apply_skill_to(GameLib& app, int target_index) {
    const int idx = app.btl_tag_set_tbl[target_index];
    if (idx == -1 || app.btlSkillKoukaChk[idx]) return false;
    app.Attack_Target = idx;
    BtlSkillKoukaSet(app, idx);
    app.btlSkillKoukaChk[idx] = true;
    return true;
}

/// Returns whether the skill was applied to any battler.
bool apply_skill_to_all(GameLib& app) {
    bool any = false;
    if (IsTargetCheckFromBehind(app)) {
        for (int i = app.tag_set_idx_max - 1; i >= 0; --i) any |= apply_skill_to(app, i);
    } else {
        // An effect may add targets, so check the size of the list in every iteration.
        for (int i = 0; i < app.tag_set_idx_max; ++i) any |= apply_skill_to(app, i);
    }
    return any;
}

}  // namespace

void BtlSkillUseDataSet(GameLib& app, int list_index, BattleArea area) {
    const int actor = acting_battler(app);
    const auto skill = static_cast<std::int16_t>(app.have_item_list[list_index]);
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = skill;
    app.btl_chr_flg[actor] |= battler_flag::skill_prepared;
    app.btl_chr_skill[actor] = skill;
    app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(area);
}

void queue_follow_up_skill(GameLib& app, int skill, BattleArea area) {
    app.doubleMagicFlg = true;
    app.doubleMagicIdx = skill;
    app.doubleMagicTargetIdx = static_cast<std::int16_t>(area);
    app.area_check = static_cast<std::int8_t>(area);
}

void BtlSkillActionDataSet(GameLib& app) {
    const int actor = acting_battler(app);
    begin_skill(app);
    if (!advance_cast(app)) return;
    app.btl_pha = battle_phase::action;
    if (fail_if_prevented(app, actor)) return;

    // Some bonuses depend on the HP, EP and gauge before the skill's cost is paid.
    app.btl_keep_hp = app.btl_chr_hp_write[actor];
    app.btl_keep_sp = app.btl_chr_sp_write[actor];
    app.btl_keep_bp = app.btl_chr_bp_write[actor];
    const bool is_follow_up = app.isJakutenTuigekiDamDown, is_repeated = app.repeat_flg;
    const bool is_free = app.bcombo_ply_flg2 || is_follow_up || is_repeated;
    if (IsBtlPlayer(app, actor) && !is_free) BtlMpBpShouhiSet(app, actor, app.selectSkillIdx);
    if (!app.isOuenMode) BtlSkillUseCountAdd(app);
    if (!select_targets(app, actor)) return;

    roll_repeat(app, actor);
    show_skill_effects(app);
    // Each of these functions does nothing unless the skill is of its kind.
    BtlMultiAttackSkillCtrl(app);
    BtlNakamaYobuCtrl(app);
    BtlUnionSklCtrl(app);
    BtlHitogataShoukan(app);
    if (!(enemy_traits(app, actor) & enemy_trait::no_skill_delay))
        app.other_flg |= action_flag::skill_wait;
    app.skill_act_flg = true;
}

void BtlActionSkill(GameLib& app) {
    const bool is_blocked_by_message =
        app.btl_moji_flg & (message_flag::blocks_action | message_flag::blocks_arrivals);
    if (is_blocked_by_message || !IsBtlEffectDrawEnd(app)) return;
    app.battle_efe_idx = -1;
    app.btlSkillKoukaChk = {};
    if (!apply_skill_to_all(app)) app.btl_pha = battle_phase::after_effects;
    const bool has_ended =
        app.btl_pha == battle_phase::after_effects || app.btlAction == action::drain;
    if (!has_ended) return;
    if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::damage_per_charge)) {
        app.oneChkKoukaFlg = true;
        ++app.skl_count[acting_battler(app)];
    } else if (IsSkillFlgSame(app.selectSkillIdx, SkillCode::escape)) {
        app.btl_pha = battle_phase::escape;
    }
}

bool IsSkillHatudouMiss(const GameLib& app, int idx) {
    constexpr int kPreventingAilments = ailment::seal | ailment::sleep | ailment::petrified;
    const int status = app.btl_chr_stat[idx];
    if ((status & ailment::paralysis) && !app.IsBtlNotMahiKouka) return true;
    if ((status & kPreventingAilments) || (app.btl_chr_flg3[idx] & battler_flag3::flinched))
        return true;
    const bool is_turned_away = app.btl_chr_vector[idx];
    return is_turned_away || IsBtlBerserkerMode(app, idx);
}

void BtlSkillHatudouMissEnd(GameLib& app) {
    app.attack_hit_flg = false;
    app.btl_pha = battle_phase::after_effects;
    app.skill_act_flg = app.isSkillActionMiss = true;
}

}  // namespace seirinki
