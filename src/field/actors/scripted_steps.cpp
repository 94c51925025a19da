#include <algorithm>
#include <cstdlib>

#include "data/engine/actors.h"
#include "effects/screen_effects.h"
#include "field/actors/animation.h"
#include "field/actors/character_flags.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/floating.h"
#include "field/actors/motions.h"
#include "field/actors/move_slots.h"
#include "field/actors/props.h"
#include "field/actors/steps.h"
#include "field/actors/terrain.h"
#include "field/map/map_music.h"
#include "field/map/map_names.h"
#include "field/map/views.h"
#include "platform/sound.h"
#include "render/event_patterns.h"
#include "script/sounds.h"
#include "script/transitions.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kKeepFacing = 127, kSlowTurnFlag = 0x10, kNoFacing = -1;
/// Bits of `MoveStep::flg2_clr` that aren't character flags, but the direction of a turn.
constexpr int kTurnForwards = 0x40000, kTurnBackwards = 0x80000;
/// Added to the duration of a fade for which the path doesn't wait.
constexpr int kBackgroundFadeOffset = 100;

template <class T>
void assign(T& field, int value) {
    field = static_cast<T>(value);
}

bool is_at_target(const MoveStep& step, PixelPosition at) {
    return at == PixelPosition{step.pos_x, step.pos_y};
}

/// Shows the balloon of a step. This takes no time.
void show_balloon(GameLib& app, int num, const StepBalloon& balloon) {
    constexpr int kAppearFrames = 12;
    assign(app.gchr_fuk[num], balloon.kind);
    assign(app.gchr_fuk_mode[num], std::max(0, balloon.frames));
    assign(app.gchr_fuk_move_cnt[num], kAppearFrames);
}

/// The first step of a path starts slowly, and the last one ends slowly.
MoveEase ease_of(const MoveSlot& slot) {
    const int count = static_cast<int>(slot.steps.size());
    if (count == 1) return kEaseInOut;
    if (slot.pos_idx == 1) return kEaseIn;
    return slot.pos_idx == count ? kEaseOut : kLinear;
}

void start_move(GameLib& app, const MoveSlot& slot, int num, const MoveStep& step) {
    const int distance =
        std::max(std::abs(step.pos_x - app.gchr_x[num]), std::abs(step.pos_y - app.gchr_y[num]));
    app.gchr_start_x[num] = app.gchr_x[num];
    app.gchr_start_y[num] = app.gchr_y[num];
    app.gchr_curve_count[num] = 0;
    app.gchr_curve_time[num] = std::max(1, distance / std::max(1, step.spd));
    app.gchr_curve_mode[num] = ease_of(slot);
    assign(app.gchr_object_x[num], step.pos_x);
    assign(app.gchr_object_y[num], step.pos_y);
    assign(app.gchr_spd[num], step.spd);
    if (!has_arrived(app, num)) app.sys->msg_bust_clr_flg = 1;  // removes the portraits
}

void animate_size_and_colour(GameLib& app, int num, const MoveStep& step) {
    if (step.scale_time) {
        const auto time = static_cast<float>(step.scale_time);
        app.gchr_scaleW_cnt[num] = app.gchr_scaleH_cnt[num] = step.scale_time;
        app.gchr_scaleW_add[num] = (step.scaleW - app.gchr_scaleW[num]) / time;
        app.gchr_scaleH_add[num] = (step.scaleH - app.gchr_scaleH[num]) / time;
        app.gchr_scale_wait_cnt[num] = 0;
    }
    if (step.color_time) {
        const auto fraction = 1.F / static_cast<float>(step.color_time);
        app.gchr_color_cnt[num] = step.color_time;
        app.gchr_color_add[num] = (step.color - app.gchr_color[num]) * fraction;
        app.gchr_color_wait_cnt[num] = 0;
    }
}

/// Makes the view jump to a character that has just been moved. For the player, the displayed name
/// of the place and the music follow.
void jump_view_to(GameLib& app, MoveSlot& slot, int num) {
    const bool is_followed = get(app, saved::view_characters[0]) == num;
    if (is_followed || get(app, saved::split_view)) gctrl_char_view_change(app, num);
    if (num != app.plyIdx) return;
    map_name_idx2_reset(app);
    app.sys->scrViewX = app.sys->scrViewY = kUnsetView;
    // The following steps continue on the level of the new position.
    const int level = GetCharHeight(app, num, app.gchr_x[num], app.gchr_y[num]);
    for (auto next = slot.steps.begin() + slot.pos_idx; next != slot.steps.end(); ++next)
        next->height = level;
    app.map_bgm_req_flg = true;
}

/// Moves a character to the step's position at once.
void teleport(GameLib& app, MoveSlot& slot, int num, const MoveStep& step) {
    const bool leaves_map = step.pos_x == 0;  // for example, because it joins the party
    // Two kinds of characters don't fade: one that joins the party, because it disappears behind
    // the leader, and scenery, which moves in endless loops.
    if (!leaves_map && slot.lop_flg == kNoLoop)
        ImageEffect::FadeOver(app, num, step.pos_x, step.pos_y);
    const PixelPosition from = position_of(app, num);
    set_character_position(app, num, step.pos_x, step.pos_y);
    app.gchr_ofy_tim[num] = app.gchr_ofs_x[num] = app.gchr_ofs_y[num] = 0;
    app.gchr_ofy[num] = app.gchr_kubifuri_cnt[num] = 0;
    constexpr int kWithView = 1;
    if (step.jmp == kWithView) {
        jump_view_to(app, slot, num);
    } else {
        glide_to_character(app, num, from);
    }
    if (num == app.plyIdx) update_area_music(app);
    if (leaves_map) clearEffectMoveChar(app, num);
}

/// Returns the direction in which a character turns around on the spot: 1 = counter-clockwise,
/// -1 = clockwise. It turns away from walls, or else towards a character beside it.
int free_turn_direction(GameLib& app, int num, int facing) {
    constexpr int kMaxCells = 3;
    const bool is_horizontal = facing == facing::right || facing == facing::left;
    // Check the cells in this direction and in the opposite one.
    const Direction side = direction_of(is_horizontal ? facing::down : facing::right);
    const int turn_away = facing == facing::right || facing == facing::up ? 1 : -1;
    const PixelPosition from = position_of(app, num),
                        cell = {from.x / kCellSize, from.y / kCellSize};
    const auto has_wall = [&](int cells) {
        const PixelPosition at = cell + cells * side;
        return spc_land_hit_chk(app, at.x, at.y) != 0;
    };
    const auto has_character = [&](int cells) {
        const PixelPosition at = from + cells * kCellSize * side;
        return chr_hit_chk2(app, num, at.x, at.y) != -1;
    };
    for (int cells = 1; cells <= kMaxCells; ++cells) {
        if (has_wall(cells)) return turn_away;
        if (has_wall(-cells)) return -turn_away;
        if (has_character(cells)) return -turn_away;
        if (has_character(-cells)) return turn_away;
    }
    return 1;
}

/// Whether a turn from a straight facing is an about-turn. Opposite facings differ by 2. So do two
/// pairs of a straight and a diagonal facing, which are almost opposite.
bool is_about_turn(int from, int to) { return !is_diagonal(from) && std::abs(from - to) == 2; }

/// Turns a character around on the spot, step by step, if the story requests that. Returns false if
/// the character should turn at once.
bool start_about_turn(GameLib& app, int num, const MoveStep& step) {
    const int talk_facing = app.gchr_talk_flg[num];
    const int current_facing = talk_facing != kNoFacing ? talk_facing : app.gchr_muki[num];
    const bool on_the_spot = !step.jmp && is_at_target(step, position_of(app, num));
    const bool is_turning = app.gchr_object_muki[num] != kNoFacing;
    if (!on_the_spot || is_turning || !is_about_turn(current_facing, step.muki) ||
        !get(app, saved::turns_round_sideways))
        return false;
    assign(app.gchr_object_muki[num], step.muki);
    assign(app.gchr_object_muki_wait[num], get(app, saved::about_turn_frames));
    assign(app.gchr_object_muki_add[num], free_turn_direction(app, num, current_facing));
    assign(app.gchr_object_muki_cnt[num], 0);
    return true;
}

/// Returns the direction in which a step turns a character slowly: 1 = forwards, -1 = backwards, 0
/// = the shorter direction.
int slow_turn_direction(const MoveStep& step) {
    if (step.flg2_clr & kTurnForwards) return 1;
    return step.flg2_clr & kTurnBackwards ? -1 : 0;
}

/// Turns a character to the facing of a step, or towards `look_target`. Without a facing, it looks
/// in the direction in which it moves.
void turn_for_step(GameLib& app, int num, const MoveStep& step, PixelPosition from) {
    const bool can_turn = !has_flags(app, num, character_flag::keeps_facing) ||
                          has_flags2(app, num, character_flag2::scripts_can_turn);
    if (!can_turn) return;
    if (step.muki == kKeepFacing) {
        // The facing of a block determines whether it can be pushed.
        const bool block = app.gchr_char_type[num] == character_type::push_block;
        if (block || is_at_target(step, from)) return;
        return turn_character(
            app, num, GetMoveMuki(app, num, from.x, from.y, step.pos_x, step.pos_y, kNoFacing));
    }
    constexpr int kFacingBits = 0xf;
    int facing = step.muki & kFacingBits;
    if (const int other = step.look_target; other >= 0)
        facing = GetMoveMuki(app, num, app.gchr_x[num], app.gchr_y[num], app.gchr_x[other],
                             app.gchr_y[other], app.gchr_muki[num]);
    const bool turns_slowly = step.muki & kSlowTurnFlag;
    if (turns_slowly) {
        if (SetMukiHokan(app, num, facing, step.muki_wait, slow_turn_direction(step))) return;
    } else if (start_about_turn(app, num, step)) {
        return;
    }
    turn_character(app, num, facing);
}

void change_flags(GameLib& app, int num, const MoveStep& step) {
    app.gchr_flg[num] = (app.gchr_flg[num] | step.flg_set) & ~step.flg_clr;
    const int cleared_flags2 = step.flg2_clr & ~(kTurnForwards | kTurnBackwards);
    app.gchr_flg2[num] = (app.gchr_flg2[num] | step.flg2_set) & ~cleared_flags2;
    if (step.flg2_set & static_cast<int>(character_flag2::floats)) StartGchrFloating(app, num);
    if (step.flg2_clr & static_cast<int>(character_flag2::floats))
        ChangePhaseGchrFloating(app, num, PhaseGchrFloating::End);
}

void hop_or_spin(GameLib& app, int num, const MoveStep& step) {
    const int talk_facing = app.gchr_talk_flg[num];
    if (step.pyon_cnt) {
        if (IsEnableGchrFloating(app, num))
            ChangePhaseGchrFloating(app, num, PhaseGchrFloating::Pause);
        const int speed = SYSDAT::pyon_spd_tbl[hop_kind(step.pyon_cnt)].speed;
        app.gchr_old_z[num] = step.pyon_cnt;
        app.gchr_make_z[num] = app.gchr_object_z[num] = speed;
        app.gchr_bef_z[num] = step.pyon_rot;
        app.gchr_pyon_wait[num] = app.gchr_pyon_wait_add[num] = step.pyon_wait;
        assign(app.gchr_rot_add_frame[num], std::max(1, step.pyon_rot_frame));
        app.gchr_rot_add_frame_add[num] = 0;
        app.gchr_muki_cnt[num] = 0;
        if (talk_facing != kNoFacing) assign(app.gchr_muki[num], talk_facing);
    } else if (step.pyon_rot) {
        constexpr int kEndSpin = 5;
        if (talk_facing != kNoFacing) assign(app.gchr_muki[num], talk_facing);
        assign(app.gchr_rot_add_cnt[num], step.pyon_rot_cnt);
        assign(app.gchr_rot_add[num], step.pyon_rot == kEndSpin ? 0 : step.pyon_rot);
        app.gchr_rot_muki[num] = app.gchr_muki[num];
        assign(app.gchr_rot_add_frame[num], step.pyon_rot_frame);
        assign(app.gchr_rot_add_frame_add[num], step.pyon_rot_frame);
    }
}

void start_looking_around(GameLib& app, int num, int rounds, int frames) {
    assign(app.gchr_furu_cnt[num], rounds);
    assign(app.gchr_furu_wait[num], frames * app.sys->m_FuruWaitCnt);
    app.gchr_furu_idx[num] = app.gchr_furu_wait_cnt[num] = 0;
    app.gchr_furu_muki[num] = app.gchr_muki[num];
    turn_character(app, num, GetFuruMuki(app, num, app.gchr_muki[num], 0));
}

/// Starts the animations on the spot that a step requests.
void start_step_animations(GameLib& app, int num, const MoveStep& step) {
    if (step.muki_cnt) {
        assign(app.gchr_muki_cnt[num], step.muki_cnt);
        assign(app.gchr_muki_add[num], step.muki_cnt);
    }
    hop_or_spin(app, num, step);
    if (step.look_rounds) start_looking_around(app, num, step.look_rounds, step.look_frames);
    app.gchr_ofs_x[num] += static_cast<std::int8_t>(step.draw_ofx);
    app.gchr_ofs_y[num] += static_cast<std::int8_t>(step.draw_ofy);
    assign(app.gchr_ang[num], step.ang);
    if (step.ang_cnt) {
        constexpr int kBackwards = 3;
        // The last digit of `ang_cnt` is the number of rotations, the others are their speed.
        assign(app.gchr_ang_cnt[num], step.ang_cnt % 10);
        assign(app.gchr_ang_wait[num], step.ang_cnt / 10);
        assign(app.gchr_ang_idx[num],
               step.ang == kBackwards ? kRotatesBackwards : kRotatesForwards);
        app.gchr_ang_wait_cnt[num] = app.gchr_ang[num] = 0;
    }
    if (step.pru_cnt) {
        assign(app.gchr_add_pru_cnt[num], step.pru_cnt);
        assign(app.gchr_add_pru[num], kShiverOffset);
    }
    if (step.kubifuri_cnt > 0) nod(app, num, step.kubifuri_cnt);
    if (step.pos_z) {
        app.gchr_add_z[num] = step.pos_z;
        app.gchr_add_zspd[num] = step.zspd;
    }
    constexpr int kUnchanged = -1, kEndAnimation = 0;
    if (step.ptn_num == kUnchanged) return;
    if (step.ptn_num <= kEndAnimation)
        EvePtnCtrl::Free(app, num);
    else
        EvePtnCtrl::Request(app, num, step.ptn_num, step.ptn_spd);
}

/// Starts a fade. Returns false if the new value must be applied at once. This includes fades of a
/// single frame: otherwise a character that replaces another one would appear a frame after the
/// other one has disappeared.
bool start_fade(GameLib& app, int num, MoveFade& fade, int from, int to, int frames) {
    fade = {};
    if (frames <= 1) return false;
    const bool is_in_background = frames > kBackgroundFadeOffset;
    if (is_in_background) {
        set_flags2(app, num, character_flag2::fades_in_background);
        frames %= kBackgroundFadeOffset;
    }
    fade = {.obj = to * kFadeUnit,
            .now = from * kFadeUnit,
            .spd = (to - from) * kFadeUnit / std::max(1, frames)};
    return true;
}

void change_opacity(GameLib& app, MoveSlot& slot, int num, const MoveStep& step) {
    if (step.alpha != -1 &&
        !start_fade(app, num, slot.alpha, app.gchr_alpha[num], step.alpha, step.alpha_time))
        assign(app.gchr_alpha[num], step.alpha);
    if (step.blend_add == -1) return;
    slot.blend_add_base = step.blend_add;
    if (start_fade(app, num, slot.blend_add, app.gchr_blend_add_cnt[num], step.blend_add_cnt,
                   step.blend_add_time))
        return;
    assign(app.gchr_blend_add_cnt[num], step.blend_add_cnt);
    assign(app.gchr_blend_add_num[num], step.blend_add);
}

void begin_transition(GameLib& app, const StepTransition& transition) {
    constexpr int kNoTransitions = 2;
    const auto& [kind, time, spd, bg, key_wait] = transition;
    if (!kind || get(app, saved::scene_fast_forward) == kNoTransitions) return;
    efe_set(app, kind, time, spd, bg, key_wait);
}

/// Starts the effect `pefe_req`, or ends the one that an earlier step has started with the same
/// `pefe_id`.
void begin_or_end_effect(GameLib& app, const MoveStep& step) {
    constexpr int kNoEffect = -1, kEndEffect = 9999;
    const int effect = step.pefe_req, slot = step.pefe_id - 1;
    if (effect == kEndEffect) return end_scene_effect(app, slot);
    if (effect != kNoEffect)
        begin_scene_effect(app, effect, step.pefe_x, step.pefe_y, slot, step.pefe_chr);
}

/// Applies the effects of a step on the rest of the game.
void apply_step_effects(GameLib& app, const MoveStep& step) {
    constexpr int kNoSound = 99, kNoVibration = 99;
    begin_transition(app, step.transition);
    const auto [channel, sound] = step.snd_para;
    if (channel != kNoSound) scr_snd_req(app, channel, sound);
    begin_or_end_effect(app, step);
    constexpr int kNone = -1;
    const auto [flag, flag_value] = step.fset_para;
    const auto [variable, variable_value] = step.hset_para;
    if (flag != kNone) scr_flg_set(app, flag, flag_value);
    if (variable != kNone) scr_hensu_set(app, variable, variable_value);
    // These values may determine which characters are on the map.
    if (flag != kNone || variable != kNone) MapChrUpdateChkFlgON(app);
    if (step.vibration && step.vibration != kNoVibration) vib_time_set(app, step.vibration);
}

void begin_step(GameLib& app, MoveSlot& slot, int num, const MoveStep& step) {
    const PixelPosition from = position_of(app, num);
    start_move(app, slot, num, step);
    animate_size_and_colour(app, num, step);
    if (step.jmp) teleport(app, slot, num, step);
    gchr_hig_set(app, num, step.height);
    turn_for_step(app, num, step, from);
    slot.wait_time = std::max(step.wait, apply_props(app, num, step));
    change_flags(app, num, step);
    start_step_animations(app, num, step);
    change_opacity(app, slot, num, step);
    apply_step_effects(app, step);
}

}  // namespace

void update_path(GameLib& app, MoveSlot& slot, int num) {
    if (slot.wait_time >= 1) {
        --slot.wait_time;
        if (is_path_skipped(app, slot)) slot.wait_time = std::min(slot.wait_time, 1);
        return;
    }
    if (slot.pos_idx >= std::ssize(slot.steps)) {
        if (!slot.lop_flg) return move_chr_kill(app, num);
        slot.pos_idx = 0;
        return;
    }
    const auto current_step = [&] { return slot.steps[slot.pos_idx]; };
    while (const auto balloon = current_step().balloon) {
        show_balloon(app, num, *balloon);
        ++slot.pos_idx;
        if (slot.pos_idx >= std::ssize(slot.steps)) return;
    }
    const MoveStep step = current_step();
    ++slot.pos_idx;
    begin_step(app, slot, num, step);
}

void clearEffectMoveChar(GameLib& app, int num) {
    app.gchr_alpha[num] = 100;
    app.gchr_spd[num] = kWalkSpeed;
    for (auto* values : {&app.gchr_bef_z, &app.gchr_z, &app.gchr_object_z, &app.gchr_old_z,
                         &app.gchr_make_z, &app.gchr_scale_wait_cnt, &app.gchr_scaleW_cnt,
                         &app.gchr_scaleH_cnt, &app.gchr_color_cnt, &app.gchr_color_wait_cnt})
        (*values)[num] = 0;
    for (auto* values : {&app.gchr_rot_add_frame, &app.gchr_rot_add, &app.gchr_add_pru_cnt,
                         &app.gchr_ang_idx, &app.gchr_blend_add_cnt})
        (*values)[num] = 0;
    app.gchr_add_pru[num] = 0;
    app.gchr_talk_flg[num] = kNoFacing;
    app.gchr_scaleW_add[num] = app.gchr_scaleH_add[num] = 0;
    app.gchr_scaleW[num] = app.gchr_make_scaleW[num];
    app.gchr_scaleH[num] = app.gchr_make_scaleH[num];
    app.gchr_color[num] = {1, 1, 1, 1};
    app.gchr_color_add[num] = {};
    clear_flags(app, num,
                character_flag::hidden | character_flag::frozen | character_flag::blinking |
                    character_flag::shivers | character_flag::spins_forwards |
                    character_flag::spins_backwards | character_flag::no_shadow |
                    character_flag::jumps);
    clear_flags2(app, num,
                 character_flag2::fades_in_background | character_flag2::above_map |
                     character_flag2::mirrored);
    gchr_hig_set(app, num, 1);
    ResetGchrFloating(app, num);
}

}  // namespace seirinki
