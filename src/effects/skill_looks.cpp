#include "effects/skill_looks.h"

#include <algorithm>

#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "effects/battle_view.h"
#include "effects/fighters.h"
#include "effects/requests.h"
#include "effects/shown_effect.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kBeforeDamage = 24, kBetweenHits = 10;  // frames; used if no effects are shown

bool is_left_out(const GameLib& app, const WorkEffect& effect) {
    return effect.fine && picture_quality(app) == PictureQuality::low;
}

EffectRequest request_at(const Vec3& place, int number, int wait) {
    const Vec3 at = place * 100.0f;
    return {.number = number,
            .x = static_cast<int>(at.x),
            .y = static_cast<int>(at.y),
            .z = static_cast<int>(at.z),
            .wait = wait};
}

/// Shows a single effect for all targets, in the middle between them.
int show_over(GameLib& app, const WorkEffect& effect, std::span<const int> targets, int wait) {
    const Stand stand = effect_book(app)->plan(effect.number).stand;
    Vec3 sum(0);
    float count = 0;
    for (const int target : targets) {
        const auto place = stand == Stand::feet ? feet_of(app, target) : middle_of(app, target);
        if (place) sum += *place, ++count;
    }
    if (count == 0) return -1;
    return effect_request_sub(app, request_at(sum / count, effect.number, wait + effect.wait));
}

/// Returns the frame in which the last effect of a skill hits.
int last_landing(const GameLib& app, const SkillLook& look) {
    int last = 0;
    for (const WorkEffect& effect : look.effects) {
        last = std::max(last, effect.wait + frames_to_hit(app, effect.number));
    }
    return last;
}

/// Returns how many frames the effects have to wait until an attacker in close combat has reached
/// the target. Returns 0 for magic, support skills and items.
int time_to_arrive(const GameLib& app, int index) {
    if (index >= kSkillWorks || IsSkillTypeMagic(index) || IsSupportTypeSkill(index)) return 0;
    return std::max(kBeforeDamage - last_landing(app, effect_book(app)->look(index)), 0);
}

/// Shows an item in the user's hand and then flying to the targets, until the item's own effects
/// start.
void show_throw(GameLib& app, std::span<const int> targets) {
    const bool harms = IsBtlEnemy(app, targets.front());
    const int thrown = effect_book(app)->number_of(harms ? "thrown-bomb" : "thrown-bottle");
    const auto place = middle_of(app, targets[targets.size() / 2]);
    EffectRequest request = request_at(place.value_or(Vec3(0)), thrown, 0);
    request.aside = true;
    effect_request_sub(app, request);
}

}  // namespace

bool fills_stage(const GameLib& app, int index) {
    EffectBook* book = effect_book(app);
    const bool helps = index < kSkillWorks && IsSupportTypeSkill(index);
    return book && !helps && std::ranges::any_of(book->look(index).effects, [&](const auto& one) {
               return book->plan(one.number).covers_all;
           });
}

void darken_for(GameLib& app, int index) {
    constexpr float kUsual = 0.3f;
    set_darkness(app, fills_stage(app, index) ? 1 : kUsual);
}

int show_skill(GameLib& app, int index, std::span<const int> targets, int wait) {
    EffectBook* book = effect_book(app);
    if (!book || targets.empty()) return -1;
    if (index >= kSkillWorks && wait > 0) show_throw(app, targets);
    wait += time_to_arrive(app, index);
    int first = -1;
    // Whether `first` is an effect that contains a hit. The battle waits for the first such effect.
    // Only if there is none, it waits for the first effect of any kind.
    bool hits = false;
    // Whether individual hits have effects. If so, the battle only waits for another effect if that
    // effect contains a hit.
    bool each = false;
    for (const WorkEffect& effect : book->look(index).effects) {
        if (is_left_out(app, effect)) continue;
        each = each || effect.on == WorkEffect::On::each_hit;
        int shown = -1;
        if (effect.on == WorkEffect::On::side) shown = show_over(app, effect, targets, wait);
        if (effect.on == WorkEffect::On::each_target) {
            for (const int target : targets) {
                EffectRequest request = request_at(feet_of(app, target).value_or(Vec3(0)),
                                                   effect.number, wait + effect.wait);
                request.wait += app.btl_req_wait_time[target];
                request.battler = target;
                request.primary = target == targets.front();
                const int entry = effect_request_sub(app, request);
                if (request.primary) shown = entry;
            }
        }
        if (shown == -1 || hits) continue;
        hits = book->plan(effect.number).hits > 0;
        if (hits || first == -1) first = shown;
    }
    return each && !hits ? -1 : first;
}

void show_hit(GameLib& app, int index, int target, int lands, bool last) {
    EffectBook* book = effect_book(app);
    if (!book) return;
    for (const WorkEffect& effect : book->look(index).effects) {
        const bool due = effect.on == WorkEffect::On::each_hit ||
                         (last && effect.on == WorkEffect::On::last_hit);
        if (!due || is_left_out(app, effect)) continue;
        EffectRequest request = request_at(feet_of(app, target).value_or(Vec3(0)), effect.number,
                                           std::max(lands - frames_to_hit(app, effect.number), 0));
        request.battler = target;
        effect_request_sub(app, request);
    }
    if (index >= kSkillWorks || IsSkillTypeMagic(index) || IsSupportTypeSkill(index)) return;
    const bool several = app.tag_set_idx_max_kp > 1;
    app.sys->stage.swing(app, acting_battler(app), target, lands,
                         several || IsBtlRandomSkill(index));
}

int frames_to_hit(const GameLib& app, int effect) {
    constexpr float kFramesInSecond = 60;
    EffectBook* book = effect_book(app);
    return book ? static_cast<int>(book->plan(effect).hits * kFramesInSecond) : 0;
}

int work_damage_wait(const GameLib& app, int index, int hit) {
    EffectBook* book = effect_book(app);
    if (!book) return kBeforeDamage + hit * kBetweenHits;
    const SkillLook& look = book->look(index);
    return std::max(last_landing(app, look), kBeforeDamage) + hit * look.between_hits;
}

}  // namespace seirinki
