#include "effects/effect_words.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <stdexcept>
#include <string>

#include "battle/positions.h"
#include "battle/view/animations.h"
#include "effects/battle_effects.h"
#include "effects/battle_view.h"
#include "effects/effect_parts.h"
#include "effects/fighters.h"
#include "effects/shown_effect.h"
#include "platform/sound.h"
#include "runtime/effect.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

using rt::number_at;
using rt::number_or;
using rt::word_at;
using rt::Words;

EffectPlan& plan_of(rt::Object& part) {
    rt::Object* root = &part;
    while (root->parent()) root = root->parent();
    auto* effect = root->get<ShownEffect>();
    return *(effect ? effect : &root->add<ShownEffect>())->plan;
}

/// Adds a cue, which is an action at a certain time of the effect. Its line starts with `WORD AT
/// [SECONDS]`. SECONDS is the duration; the default is `usually`.
Cue& add_cue(rt::Object& part, Words words, float usually = 0) {
    return plan_of(part).cues.emplace_back(
        Cue{number_at(words, 1), std::max(number_or(words, 2, usually), 0.0f)});
}

/// Like `add_cue`, but for camera movement and flicker, which make some players feel ill. These
/// cues are skipped if `effects_are_light` is true.
Cue& add_restless_cue(rt::Object& part, Words words, float usually = 0) {
    Cue& cue = add_cue(part, words, usually);
    cue.restless = true;
    return cue;
}

// Commands for the clock, the camera, the colours of the screen, light and sound.

void stop(rt::Object& part, Words words) {
    constexpr float kUsually = 0.08f;
    const float seconds = number_or(words, 2, kUsually);
    plan_of(part).cues.push_back({.at = number_at(words, 1), .begins = [=](ShownEffect& effect) {
                                      effect.bend_time(0, seconds);
                                  }});
}

void slow(rt::Object& part, Words words) {
    const float seconds = number_at(words, 2), speed = std::max(number_or(words, 3, 0.3f), 0.01f);
    plan_of(part).cues.push_back({.at = number_at(words, 1), .begins = [=](ShownEffect& effect) {
                                      effect.bend_time(speed, seconds);
                                  }});
}

void shake(rt::Object& part, Words words) {
    Cue& cue = add_restless_cue(part, words, 0.3f);
    cue.begins = [](ShownEffect& effect) { effect.app->sys->cam_shake_flg = true; };
    cue.ends = [](ShownEffect& effect) {
        effect.app->sys->cam_shake_flg = false;
        effect.app->sys->cam_shake_time = 0;
    };
}

void read_jolt(rt::Object& part, Words words) {
    add_restless_cue(part, words).begins = [](ShownEffect& effect) { HitCameraReq(*effect.app); };
}

void negative(rt::Object& part, Words words) {
    const auto frames = static_cast<int>(std::clamp(number_or(words, 2, 2), 1.0f, 6.0f));
    add_restless_cue(part, words).begins = [=](ShownEffect& effect) {
        flash_negative(*effect.app, frames);
    };
}

/// Limits how far the camera zooms in, so that large fighters fit between the captions and the
/// panels, and so that all targets stay in view if there are several.
float close_enough(const GameLib& app, int battler, bool actor, float closer) {
    constexpr float kRoom = 400, kLeast = 1.1f, kForSeveral = 1.25f;  // `kRoom` is in pixels
    const auto aimed = app.btl_tag_set_tbl | std::views::take(app.tag_set_idx_max);
    const bool several = std::ranges::any_of(aimed, [&](int one) { return one != aimed.front(); });
    if (!actor && several) closer = std::min(closer, kForSeveral);
    const float height = battler < 0 ? 0 : app.btl_chr_height[battler];
    return height > 0 ? std::min(closer, std::max(kRoom / height, kLeast)) : closer;
}

/// `camera AT SECONDS CLOSER [actor|X Y Z]`: zooms in on the target, the actor or a position.
void camera(rt::Object& part, Words words) {
    const float closer = number_at(words, 3);
    if (words.size() > 6) {
        const Vec3 place(number_at(words, 4), number_at(words, 5), number_at(words, 6));
        add_restless_cue(part, words).goes_on = [=](ShownEffect& effect, float) {
            lean(*effect.app, place, closer);
        };
        return;
    }
    const bool actor = words.size() > 4 && words[4] == "actor";
    add_restless_cue(part, words).goes_on = [=](ShownEffect& effect, float) {
        const int battler = actor ? effect.actor : effect.target;
        const auto there = middle_of(*effect.app, battler);
        lean(*effect.app, there.value_or(effect.object().world_position()),
             close_enough(*effect.app, battler, actor, closer));
    };
}

/// `tilt AT SECONDS DEGREES`: tilts the view.
void read_tilt(rt::Object& part, Words words) {
    const float degrees = number_at(words, 3);
    add_restless_cue(part, words).goes_on = [=](ShownEffect& effect, float) {
        tilt(*effect.app, degrees);
    };
}

/// `light AT SECONDS COLOUR [STRENGTH]`: adds a light that flares up, flickers and fades out.
void light(rt::Object& part, Words words) {
    constexpr float kUsually = 0.35f;
    const std::string name = "lamp " + std::to_string(plan_of(part).cues.size());
    part.scene()
        .create(name, &part)
        .add<Lamp>(rt::colour_at(words, 3), number_or(words, 4, kUsually));
    Cue& cue = add_cue(part, words);
    // Effects are cloned before they are shown, so each clone has to look up its own lamp.
    const auto lamp = [=](ShownEffect& effect) {
        rt::Object* found = effect.object().find(name);
        return found ? found->get<Lamp>() : nullptr;
    };
    cue.begins = [=](ShownEffect& effect) { lamp(effect)->place(effect); };
    cue.goes_on = [=](ShownEffect& effect, float share) {
        const float flares = std::min(share * 8, 1.0f), fades = 1 - share * share;
        const float flickers = 0.9f + 0.1f * std::sin(effect.time() * 47);
        lamp(effect)->shine(flares * fades * flickers);
    };
    // The lamp no longer exists if the whole effect is being removed.
    cue.ends = [=](ShownEffect& effect) {
        if (Lamp* one = lamp(effect)) one->put_out();
    };
}

/// `sound NUMBER [AT [TIMES EVERY]]`: plays a sound TIMES times, every EVERY seconds.
void make_sound(rt::Object& part, Words words) {
    constexpr int kFirstSound = 17;  // added to the numbers of effect sounds
    const int number = kFirstSound + static_cast<int>(number_at(words, 1));
    const int times = static_cast<int>(std::clamp(number_or(words, 3, 1), 1.0f, 50.0f));
    for (int i = 0; i < times; ++i) {
        const float at = number_or(words, 2, 0) + static_cast<float>(i) * number_or(words, 4, 0.1f);
        plan_of(part).cues.push_back({.at = at, .begins = [=](ShownEffect& effect) {
                                          snd_req_sub(*effect.app, number, kChannelEffect);
                                      }});
    }
}

// Commands for the whole effect.

void stands(rt::Object& part, Words words) {
    const std::string& where = word_at(words, 1);
    if (where != "centre" && where != "feet") {
        throw std::runtime_error("an effect's position must be centre or feet, not \"" + where +
                                 '"');
    }
    plan_of(part).stand = where == "feet" ? Stand::feet : Stand::centre;
}

// Commands for parts of the effect.

/// `flies AT SECONDS [back|party] [ARC]`: moves the part along the path of a `Flight`.
void flies(rt::Object& part, Words words) {
    Flight& flight = part.add<Flight>();
    flight.at = number_at(words, 1);
    flight.lasts = std::max(number_at(words, 2), 0.01f);
    const std::string way = words.size() > 3 ? words[3] : "";
    if (way == "back") flight.way = Flight::Way::back;
    if (way == "party") flight.way = Flight::Way::to_party;
    flight.arc = number_or(words, flight.way == Flight::Way::there ? 3 : 4, 0);
}

/// `follows actor|target BONE`: makes the part follow a bone of a fighter.
void follows(rt::Object& part, Words words) {
    Follower& follower = part.add<Follower>();
    follower.actor = word_at(words, 1) == "actor";
    follower.bone = words.size() > 2 ? words[2] : "center";
}

/// `grips AT`: starts the target's pain animation at this time, before the hit.
void grips(rt::Object& part, Words words) {
    const float at = number_at(words, 1);
    plan_of(part).grips = at;
    plan_of(part).cues.push_back(
        {.at = at,
         .begins = [](ShownEffect& effect) { seize(*effect.app, effect.target); },
         .of_target = true});
}

/// `actor|target plays AT MOTION`: plays a motion of a fighter.
void plays(rt::Object& part, Words words) {
    const bool actor = words[0] == "actor";
    plan_of(part).cues.push_back({.at = number_at(words, 2),
                                  .begins =
                                      [=, name = word_at(words, 3)](ShownEffect& effect) {
                                          const int battler = actor ? effect.actor : effect.target;
                                          if (battler < 0) return;
                                          play_motion(*effect.app,
                                                      BtlChrObjIdxGet(*effect.app, battler), name);
                                      },
                                  .of_target = !actor});
}

/// Moves, turns, resizes or tints a fighter: `actor|target goes AT SECONDS target|home|X Y Z`,
/// `turns AT SECONDS X Y Z`, `grows AT SECONDS N`, `tints AT SECONDS COLOUR`
void fighter(rt::Object& part, Words words) {
    FighterMotion motion;
    motion.actor = words[0] == "actor";
    const std::string& kind = word_at(words, 1);
    if (kind == "plays") return plays(part, words);
    motion.at = number_at(words, 2);
    motion.lasts = number_at(words, 3);
    const std::string& first = word_at(words, 4);
    if (kind == "goes" && first == "home") {
        motion.where = FighterMotion::Where::home;
    } else if (kind == "goes" && first == "target") {
        motion.where = FighterMotion::Where::target;
    } else if (kind == "grows") {
        motion.kind = FighterMotion::Kind::grows;
        motion.by = rt::Vec3(number_at(words, 4));
    } else if (kind == "tints") {
        const rt::Colour colour = rt::colour_at(words, 4);
        motion.kind = FighterMotion::Kind::tints;
        motion.by = {colour.r, colour.g, colour.b};
    } else if (kind == "goes" || kind == "turns") {
        if (kind == "turns") motion.kind = FighterMotion::Kind::turns;
        motion.by = {number_at(words, 4), number_at(words, 5), number_at(words, 6)};
    } else {
        throw std::runtime_error(
            "expected goes, turns, grows, tints or plays after \"actor\" or \"target\", not \"" +
            kind + '"');
    }
    part.add<FighterMotion>(motion);
}

}  // namespace

void add_effect_words() {
    static const bool added = [] {
        using Read = void (*)(rt::Object&, Words);
        constexpr std::pair<const char*, Read> kWords[]{
            {"stop", stop},
            {"slow", slow},
            {"shake", shake},
            {"jolt", read_jolt},
            {"negative", negative},
            {"camera", camera},
            {"tilt", read_tilt},
            {"light", light},
            {"sound", make_sound},
            {"stands", stands},
            {"hits", [](rt::Object& part, Words w) { plan_of(part).hits = number_at(w, 1); }},
            {"grips", grips},
            {"covers", [](rt::Object& part, Words) { plan_of(part).covers_all = true; }},
            {"flies", flies},
            {"follows", follows},
            {"grounded", [](rt::Object& part, Words) { part.add<OnGround>(); }},
            {"rich", [](rt::Object& part, Words) { part.add<Rich>(); }},
            {"actor", fighter},
            {"target", fighter},
        };
        for (const auto& [word, read] : kWords) rt::Effect::add_line(word, read);
        return true;
    }();
    static_cast<void>(added);
}

}  // namespace seirinki
