#include "effects/skill_visuals.h"

#include <algorithm>

#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "effects/battle_view.h"
#include "effects/fighters.h"
#include "effects/requests.h"
#include "effects/shown_effect.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMinDamageFrames = 24,
              kHitIntervalFrames = 10;  // used if no effects are shown

bool is_skipped(const GameLib& app, const SkillVisual& effect) {
    return effect.is_optional && graphics_quality(app) == GraphicsQuality::low;
}

/// Whether an attacker has to move to the target for this skill. False for magic, support skills
/// and items.
bool is_close_combat(int index) {
    return index < kFirstItemIndex && !IsSkillTypeMagic(index) && !IsSupportTypeSkill(index);
}

EffectRequest make_request(const Vec3& position, int effect_id, int wait) {
    const Vec3 at = position * 100.0f;
    return {.effect_id = effect_id,
            .x = static_cast<int>(at.x),
            .y = static_cast<int>(at.y),
            .z = static_cast<int>(at.z),
            .wait = wait};
}

/// Shows a single effect for all targets, in the middle between them.
int show_shared_effect(GameLib& app, const SkillVisual& effect, std::span<const int> targets,
                       int wait) {
    const EffectAnchor anchor = effect_library(app)->settings(effect.effect_id).anchor;
    Vec3 sum(0);
    float count = 0;
    for (const int target : targets) {
        const auto position =
            anchor == EffectAnchor::feet ? feet_position(app, target) : battler_centre(app, target);
        if (!position) continue;
        sum += *position;
        ++count;
    }
    if (count == 0) return -1;
    return effect_request_sub(app, make_request(sum / count, effect.effect_id, wait + effect.wait));
}

/// Shows an effect on each target. Returns the index of the first target's request.
int show_effect_on_targets(GameLib& app, const SkillVisual& effect, std::span<const int> targets,
                           int wait) {
    int first_request = -1;
    for (const int target : targets) {
        EffectRequest request = make_request(feet_position(app, target).value_or(Vec3(0)),
                                             effect.effect_id, wait + effect.wait);
        request.wait += app.btl_req_wait_time[target];
        request.battler = target;
        request.is_primary = target == targets.front();
        const int request_index = effect_request_sub(app, request);
        if (request.is_primary) first_request = request_index;
    }
    return first_request;
}

/// Shows an effect on the targets. Returns the index of its request, or -1 for the effects of
/// individual hits, which `show_skill_hit` shows.
int show_skill_effect(GameLib& app, const SkillVisual& effect, std::span<const int> targets,
                      int wait) {
    switch (effect.placement) {
        case SkillVisual::Placement::side:
            return show_shared_effect(app, effect, targets, wait);
        case SkillVisual::Placement::each_target:
            return show_effect_on_targets(app, effect, targets, wait);
        default:
            return -1;
    }
}

/// Returns the frame in which the last effect of a skill hits.
int last_hit_frame(const GameLib& app, const SkillVisuals& visuals) {
    int last = 0;
    for (const SkillVisual& effect : visuals.effects) {
        last = std::max(last, effect.wait + frames_to_hit(app, effect.effect_id));
    }
    return last;
}

/// Returns how many frames the effects have to wait until an attacker in close combat has reached
/// the target. Returns 0 for all other skills and items.
int approach_frames(const GameLib& app, int index) {
    if (!is_close_combat(index)) return 0;
    return std::max(kMinDamageFrames - last_hit_frame(app, effect_library(app)->visuals(index)), 0);
}

/// Shows an item in the user's hand and then flying to the targets, until the item's own effects
/// start.
void show_throw(GameLib& app, std::span<const int> targets) {
    const bool is_harmful = IsBtlEnemy(app, targets.front());
    const int effect_id = effect_library(app)->id_of(is_harmful ? "thrown-bomb" : "thrown-bottle");
    const int middle_target = targets[targets.size() / 2];
    const auto position = battler_centre(app, middle_target);
    EffectRequest request = make_request(position.value_or(Vec3(0)), effect_id, 0);
    request.in_background = true;
    effect_request_sub(app, request);
}

}  // namespace

bool fills_stage(const GameLib& app, int index) {
    EffectLibrary* library = effect_library(app);
    const bool is_support = index < kFirstItemIndex && IsSupportTypeSkill(index);
    return library && !is_support &&
           std::ranges::any_of(library->visuals(index).effects, [&](const auto& visual) {
               return library->settings(visual.effect_id).covers_all;
           });
}

void darken_stage(GameLib& app, int index) {
    constexpr float kDefaultDarkness = 0.3f;
    set_stage_darkness(app, fills_stage(app, index) ? 1 : kDefaultDarkness);
}

int start_skill_effects(GameLib& app, int index, std::span<const int> targets, int wait) {
    EffectLibrary* library = effect_library(app);
    if (!library || targets.empty()) return -1;
    if (index >= kFirstItemIndex && wait > 0) show_throw(app, targets);
    wait += approach_frames(app, index);
    int first_request = -1, request_with_hit = -1;
    bool shows_each_hit = false;  // later, by `show_skill_hit`
    for (const SkillVisual& effect : library->visuals(index).effects) {
        if (is_skipped(app, effect)) continue;
        shows_each_hit = shows_each_hit || effect.placement == SkillVisual::Placement::each_hit;
        const int request = show_skill_effect(app, effect, targets, wait);
        if (request == -1) continue;
        if (first_request == -1) first_request = request;
        const bool contains_hit = library->settings(effect.effect_id).hit_seconds > 0;
        if (request_with_hit == -1 && contains_hit) request_with_hit = request;
    }
    // The battle waits for the returned request.
    if (request_with_hit != -1) return request_with_hit;
    return shows_each_hit ? -1 : first_request;
}

void show_skill_hit(GameLib& app, int index, int target, int hit_frame, bool is_last) {
    EffectLibrary* library = effect_library(app);
    if (!library) return;
    for (const SkillVisual& effect : library->visuals(index).effects) {
        const bool should_show = effect.placement == SkillVisual::Placement::each_hit ||
                                 (is_last && effect.placement == SkillVisual::Placement::last_hit);
        if (!should_show || is_skipped(app, effect)) continue;
        EffectRequest request =
            make_request(feet_position(app, target).value_or(Vec3(0)), effect.effect_id,
                         std::max(hit_frame - frames_to_hit(app, effect.effect_id), 0));
        request.battler = target;
        effect_request_sub(app, request);
    }
    if (!is_close_combat(index)) return;
    const bool has_several_targets = app.tag_set_idx_max_kp > 1;
    app.sys->stage.hit_again(app, acting_battler(app), target, hit_frame,
                             has_several_targets || IsBtlRandomSkill(index));
}

int frames_to_hit(const GameLib& app, int effect) {
    constexpr float kFramesInSecond = 60;
    EffectLibrary* library = effect_library(app);
    return library ? static_cast<int>(library->settings(effect).hit_seconds * kFramesInSecond) : 0;
}

int frames_to_damage(const GameLib& app, int index, int hit) {
    EffectLibrary* library = effect_library(app);
    if (!library) return kMinDamageFrames + hit * kHitIntervalFrames;
    const SkillVisuals& visuals = library->visuals(index);
    return std::max(last_hit_frame(app, visuals), kMinDamageFrames) +
           hit * visuals.hit_interval_frames;
}

}  // namespace seirinki
