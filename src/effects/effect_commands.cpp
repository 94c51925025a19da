#include "effects/effect_commands.h"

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

EffectSettings& settings_of(rt::Object& part) {
    rt::Object* root = &part;
    while (root->parent()) root = root->parent();
    auto* effect = root->get<EffectPlayer>();
    return *(effect ? effect : &root->add<EffectPlayer>())->settings;
}

/// Adds a cue, which is an action at a certain time of the effect. Its line starts with `WORD AT
/// [SECONDS]`. SECONDS is the duration; the default is `default_seconds`.
Cue& add_cue(rt::Object& part, Words words, float default_seconds = 0) {
    return settings_of(part).cues.emplace_back(
        Cue{number_at(words, 1), std::max(number_or(words, 2, default_seconds), 0.0f)});
}

/// Like `add_cue`, but for camera movement and flicker, which make some players feel ill. These
/// cues are skipped if `are_effects_reduced` is true.
Cue& add_motion_cue(rt::Object& part, Words words, float default_seconds = 0) {
    Cue& cue = add_cue(part, words, default_seconds);
    cue.causes_motion = true;
    return cue;
}

// Commands for the clock, the camera, the colours of the screen, light and sound.

/// `stop AT [SECONDS]`: stops time.
void read_stop(rt::Object& part, Words words) {
    constexpr float kDefaultSeconds = 0.08f;
    const float seconds = number_or(words, 2, kDefaultSeconds);
    settings_of(part).cues.push_back(
        {.start_seconds = number_at(words, 1),
         .on_start = [=](EffectPlayer& effect) { effect.set_clock_speed(0, seconds); }});
}

/// `slow AT SECONDS [SPEED]`: slows time down.
void read_slow(rt::Object& part, Words words) {
    constexpr float kDefaultSpeed = 0.3f, kMinSpeed = 0.01f;
    const float seconds = number_at(words, 2),
                speed = std::max(number_or(words, 3, kDefaultSpeed), kMinSpeed);
    settings_of(part).cues.push_back(
        {.start_seconds = number_at(words, 1),
         .on_start = [=](EffectPlayer& effect) { effect.set_clock_speed(speed, seconds); }});
}

/// `shake AT [SECONDS]`: shakes the picture.
void read_shake(rt::Object& part, Words words) {
    constexpr float kDefaultSeconds = 0.3f;
    Cue& cue = add_motion_cue(part, words, kDefaultSeconds);
    cue.on_start = [](EffectPlayer& effect) { effect.app->sys->cam_shake_flg = true; };
    cue.on_end = [](EffectPlayer& effect) {
        effect.app->sys->cam_shake_flg = false;
        effect.app->sys->cam_shake_time = 0;
    };
}

/// `jolt AT`: moves the camera closer for a moment.
void read_jolt(rt::Object& part, Words words) {
    add_motion_cue(part, words).on_start = [](EffectPlayer& effect) { HitCameraReq(*effect.app); };
}

/// `negative AT [FRAMES]`: inverts the colours.
void read_negative(rt::Object& part, Words words) {
    constexpr float kDefaultFrames = 2, kMinFrames = 1, kMaxFrames = 6;
    const auto frames =
        static_cast<int>(std::clamp(number_or(words, 2, kDefaultFrames), kMinFrames, kMaxFrames));
    add_motion_cue(part, words).on_start = [=](EffectPlayer& effect) {
        invert_colours(*effect.app, frames);
    };
}

/// Limits how far the camera zooms in, so that large fighters fit between the captions and the
/// panels, and so that all targets stay in view if there are several.
float limited_zoom(const GameLib& app, int battler, bool is_actor, float zoom) {
    constexpr float kMaxHeight = 400;  // pixels
    constexpr float kMinZoom = 1.1f, kMaxZoomForSeveral = 1.25f;
    const auto targets = app.btl_tag_set_tbl | std::views::take(app.tag_set_idx_max);
    const bool has_several_targets =
        std::ranges::any_of(targets, [&](int target) { return target != targets.front(); });
    if (!is_actor && has_several_targets) zoom = std::min(zoom, kMaxZoomForSeveral);
    const float height = battler < 0 ? 0 : app.btl_chr_height[battler];
    return height > 0 ? std::min(zoom, std::max(kMaxHeight / height, kMinZoom)) : zoom;
}

/// `camera AT SECONDS CLOSER [actor|X Y Z]`: zooms in on the target, the actor or a position.
void read_camera(rt::Object& part, Words words) {
    const float zoom = number_at(words, 3);
    const bool has_position = words.size() > 6;
    if (has_position) {
        const Vec3 position(number_at(words, 4), number_at(words, 5), number_at(words, 6));
        add_motion_cue(part, words).on_update = [=](EffectPlayer& effect, float) {
            zoom_camera(*effect.app, position, zoom);
        };
        return;
    }
    const bool is_actor = words.size() > 4 && words[4] == "actor";
    add_motion_cue(part, words).on_update = [=](EffectPlayer& effect, float) {
        const int battler = is_actor ? effect.actor : effect.target;
        const auto centre = battler_centre(*effect.app, battler);
        zoom_camera(*effect.app, centre.value_or(effect.object().world_position()),
                    limited_zoom(*effect.app, battler, is_actor, zoom));
    };
}

/// `tilt AT SECONDS DEGREES`: tilts the view.
void read_tilt(rt::Object& part, Words words) {
    const float degrees = number_at(words, 3);
    add_motion_cue(part, words).on_update = [=](EffectPlayer& effect, float) {
        tilt_camera(*effect.app, degrees);
    };
}

/// `light AT SECONDS COLOUR [STRENGTH]`: adds a light that flares up, flickers and fades out.
void read_light(rt::Object& part, Words words) {
    constexpr float kDefaultStrength = 0.35f;
    const std::string name = "lamp " + std::to_string(settings_of(part).cues.size());
    part.scene()
        .create(name, &part)
        .add<EffectLight>(rt::colour_at(words, 3), number_or(words, 4, kDefaultStrength));
    Cue& cue = add_cue(part, words);
    // Effects are cloned before they are shown, so each clone has to look up its own lamp.
    const auto find_lamp = [=](EffectPlayer& effect) {
        rt::Object* found = effect.object().find(name);
        return found ? found->get<EffectLight>() : nullptr;
    };
    cue.on_start = [=](EffectPlayer& effect) { find_lamp(effect)->switch_on(effect); };
    cue.on_update = [=](EffectPlayer& effect, float progress) {
        const float flare = std::min(progress * 8, 1.0f), fade = 1 - progress * progress;
        const float flicker = 0.9f + 0.1f * std::sin(effect.time() * 47);
        find_lamp(effect)->set_brightness(flare * fade * flicker);
    };
    // The lamp no longer exists if the whole effect is being removed.
    cue.on_end = [=](EffectPlayer& effect) {
        if (EffectLight* found_lamp = find_lamp(effect)) found_lamp->switch_off();
    };
}

/// `sound NUMBER [AT [TIMES EVERY]]`: plays a sound TIMES times, every EVERY seconds.
void read_sound(rt::Object& part, Words words) {
    constexpr int kEffectSoundOffset = 17;  // added to the numbers of effect sounds
    constexpr float kMaxRepeats = 50, kDefaultInterval = 0.1f;
    const int sound_id = kEffectSoundOffset + static_cast<int>(number_at(words, 1));
    const float start = number_or(words, 2, 0), interval = number_or(words, 4, kDefaultInterval);
    const int repeat_count =
        static_cast<int>(std::clamp(number_or(words, 3, 1), 1.0f, kMaxRepeats));
    for (int i = 0; i < repeat_count; ++i) {
        const float at = start + static_cast<float>(i) * interval;
        settings_of(part).cues.push_back(
            {.start_seconds = at, .on_start = [=](EffectPlayer& effect) {
                 snd_req_sub(*effect.app, sound_id, kChannelEffect);
             }});
    }
}

// Commands for the whole effect.

/// `stands centre|feet`: sets at which part of the target's body the effect is shown.
void read_stands(rt::Object& part, Words words) {
    const std::string& anchor = word_at(words, 1);
    if (anchor != "centre" && anchor != "feet") {
        throw std::runtime_error("an effect's position must be centre or feet, not \"" + anchor +
                                 '"');
    }
    settings_of(part).anchor = anchor == "feet" ? EffectAnchor::feet : EffectAnchor::centre;
}

// Commands for parts of the effect.

/// `flies AT SECONDS [back|party] [ARC]`: moves the part along the path of a `Flight`.
void read_flies(rt::Object& part, Words words) {
    Flight& flight = part.add<Flight>();
    flight.start_seconds = number_at(words, 1);
    flight.duration = std::max(number_at(words, 2), 0.01f);
    const std::string route = words.size() > 3 ? words[3] : "";
    if (route == "back") flight.route = Flight::Route::to_actor;
    if (route == "party") flight.route = Flight::Route::to_party;
    const bool has_route = flight.route != Flight::Route::from_actor;
    flight.arc = number_or(words, has_route ? 4 : 3, 0);  // ARC follows the route, if there is one
}

/// `follows actor|target BONE`: makes the part follow a bone of a fighter.
void read_follows(rt::Object& part, Words words) {
    BoneFollower& follower = part.add<BoneFollower>();
    follower.follows_actor = word_at(words, 1) == "actor";
    follower.bone = words.size() > 2 ? words[2] : "center";
}

/// `grips AT`: starts the target's pain animation at this time, before the hit.
void read_grips(rt::Object& part, Words words) {
    const float at = number_at(words, 1);
    settings_of(part).pain_seconds = at;
    settings_of(part).cues.push_back(
        {.start_seconds = at,
         .on_start = [](EffectPlayer& effect) { play_pain_animation(*effect.app, effect.target); },
         .per_target = true});
}

/// `actor|target plays AT MOTION`: plays a motion of a fighter.
void read_plays(rt::Object& part, Words words) {
    const bool is_actor = words[0] == "actor";
    settings_of(part).cues.push_back(
        {.start_seconds = number_at(words, 2),
         .on_start =
             [=, name = word_at(words, 3)](EffectPlayer& effect) {
                 const int battler = is_actor ? effect.actor : effect.target;
                 if (battler < 0) return;
                 play_motion(*effect.app, BtlChrObjIdxGet(*effect.app, battler), name);
             },
         .per_target = !is_actor});
}

/// Reads three numbers, starting at this word.
rt::Vec3 vector_at(Words words, std::size_t index) {
    return {number_at(words, index), number_at(words, index + 1), number_at(words, index + 2)};
}

/// Reads the destination of a fighter: `target|home|X Y Z`.
void read_destination(FighterMotion& motion, Words words) {
    const std::string& destination = word_at(words, 4);
    if (destination == "home") {
        motion.destination = FighterMotion::Destination::home;
    } else if (destination == "target") {
        motion.destination = FighterMotion::Destination::target;
    } else {
        motion.value = vector_at(words, 4);
    }
}

/// Moves, turns, resizes or tints a fighter: `actor|target goes AT SECONDS target|home|X Y Z`,
/// `turns AT SECONDS X Y Z`, `grows AT SECONDS N`, `tints AT SECONDS COLOUR`
void read_fighter(rt::Object& part, Words words) {
    const std::string& command = word_at(words, 1);
    if (command == "plays") return read_plays(part, words);
    FighterMotion motion;
    motion.moves_actor = words[0] == "actor";
    motion.start_seconds = number_at(words, 2);
    motion.duration = number_at(words, 3);
    if (command == "goes") {
        read_destination(motion, words);
    } else if (command == "turns") {
        motion.kind = FighterMotion::Kind::rotate;
        motion.value = vector_at(words, 4);
    } else if (command == "grows") {
        motion.kind = FighterMotion::Kind::scale;
        motion.value = rt::Vec3(number_at(words, 4));
    } else if (command == "tints") {
        const rt::Colour colour = rt::colour_at(words, 4);
        motion.kind = FighterMotion::Kind::tint;
        motion.value = {colour.r, colour.g, colour.b};
    } else {
        throw std::runtime_error(
            "expected goes, turns, grows, tints or plays after \"actor\" or \"target\", not \"" +
            command + '"');
    }
    part.add<FighterMotion>(motion);
}

}  // namespace

void add_effect_commands() {
    // The initialisation of a static variable runs only once.
    static const bool added = [] {
        using ReadCommand = void (*)(rt::Object&, Words);
        constexpr std::pair<const char*, ReadCommand> kCommands[]{
            {"stop", read_stop},
            {"slow", read_slow},
            {"shake", read_shake},
            {"jolt", read_jolt},
            {"negative", read_negative},
            {"camera", read_camera},
            {"tilt", read_tilt},
            {"light", read_light},
            {"sound", read_sound},
            {"stands", read_stands},
            {"hits",
             [](rt::Object& part, Words w) { settings_of(part).hit_seconds = number_at(w, 1); }},
            {"grips", read_grips},
            {"covers", [](rt::Object& part, Words) { settings_of(part).covers_all = true; }},
            {"flies", read_flies},
            {"follows", read_follows},
            {"grounded", [](rt::Object& part, Words) { part.add<OnGround>(); }},
            {"rich", [](rt::Object& part, Words) { part.add<HighQualityOnly>(); }},
            {"actor", read_fighter},
            {"target", read_fighter},
        };
        for (const auto& [word, read] : kCommands) rt::Effect::add_command(word, read);
        return true;
    }();
    static_cast<void>(added);
}

}  // namespace seirinki
