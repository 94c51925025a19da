#include "field/actors/character_commands.h"

#include <algorithm>
#include <string>

#include "common/random.h"
#include "effects/auras.h"
#include "effects/requests.h"
#include "field/actors/balloons.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/drawing.h"
#include "field/actors/followers.h"
#include "field/actors/move_slots.h"
#include "field/actors/script_interface.h"
#include "field/actors/vehicles.h"
#include "field/map/clouds.h"
#include "field/map/encounters.h"
#include "field/map/ground.h"
#include "field/map/views.h"
#include "party/roster.h"
#include "party/stats.h"
#include "runtime/log.h"
#include "runtime/tween.h"
#include "script/message_keywords.h"
#include "script/text_arguments.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr float kEffectDepth = 1000;  ///< z position of effects on the map

/// The numbers that follow a command word. The first is often the number of the affected character.
struct Numbers {
    Arguments arguments;
    int operator[](int i) const { return i < arguments.size() ? arguments[i].number() : 0; }
    bool has_value(int i) const { return i < arguments.size(); }
};

bool is_character_in_use(const GameLib& app, int num) {
    return num >= 0 && num < kFieldCharacters && has_flags(app, num, character_flag::in_use);
}

// Command words that change the appearance of characters.

void start_scaling(float current, int percent, int frames, float& increment,
                   int& remaining_frames) {
    remaining_frames = std::max(frames, 1);
    increment =
        (static_cast<float>(percent) / 100 - current) / static_cast<float>(remaining_frames);
}
void animate_width(GameLib& app, int num, int percent, int frames) {
    start_scaling(app.gchr_scaleW[num], percent, frames, app.gchr_scaleW_add[num],
                  app.gchr_scaleW_cnt[num]);
}
void animate_height(GameLib& app, int num, int percent, int frames) {
    start_scaling(app.gchr_scaleH[num], percent, frames, app.gchr_scaleH_add[num],
                  app.gchr_scaleH_cnt[num]);
}

void animate_colour(GameLib& app, const Numbers& n) {
    const int character = n[0], red = n[1], green = n[2], blue = n[3];
    // The command has no number for the duration, so the green value is used for it, too.
    const int frames = std::max(green, 1);
    const Colour target(static_cast<float>(red) / 255, static_cast<float>(green) / 255,
                        static_cast<float>(blue) / 255, 1);
    app.gchr_color_cnt[character] = frames;
    app.gchr_color_add[character] =
        (target - app.gchr_color[character]) * (1 / static_cast<float>(frames));
}

/// Converts the duration of a balloon in a script to a value of `gchr_fuk_mode`.
int balloon_mode(int duration) {
    switch (duration) {
        case 254:
            return kUntilMessageEnds;
        case 253:
            return kUntilNextMessage;
        default:
            return duration;  // a number of frames
    }
}

/// Shows a balloon above a character.
void show_character_balloon(GameLib& app, const Numbers& n) {
    constexpr int kAppearFrames = 12;
    const int character = gchr_idx_chg(app, n[0]), balloon = n[1], duration = n[2];
    if (!is_character_in_use(app, character)) return;
    app.gchr_fuk[character] = static_cast<std::int8_t>(balloon);
    app.gchr_fuk_mode[character] = static_cast<std::int16_t>(balloon_mode(duration));
    app.gchr_fuk_move_cnt[character] = kAppearFrames;
}

/// Plays an effect that starts and waits at one cell, then moves to another cell and disappears
/// there.
void play_moving_effect(GameLib& app, const Numbers& n) {
    constexpr float kFramesPerSecond = 60;
    const auto seconds = [&](int i) { return static_cast<float>(n[i]) / kFramesPerSecond; };
    const auto cell = [&](int i) {
        return Vec3(screen_position(app, n.arguments[i].pixels(), n.arguments[i + 1].pixels()),
                    kEffectDepth);
    };
    const int effect_number = n[0];
    const float start_delay = seconds(1), waiting_time = seconds(2), moving_time = seconds(7);
    const Vec3 from = cell(3), to = cell(5);
    rt::Object* effect =
        efe_particle_set_sub(app, effect_number, from, {.wait = start_delay, .is_2d = true});
    if (!effect || moving_time <= 0) return;
    const auto move_and_disappear = [effect, to, moving_time] {
        rt::tweens(*effect).move(to, moving_time, {}, [effect] { effect->destroy(); });
    };
    // A tween that changes nothing serves as the delay before the movement.
    const auto change_nothing = [](float) {};
    rt::tweens(*effect).run(start_delay + waiting_time, change_nothing, {}, move_and_disappear);
}

/// Ends a character's scripted path at its current position.
void end_path(GameLib& app, const Numbers& n) {
    const int character = n[0];
    if (!move_chr_chk(app, character)) return;
    if (app.move_aft_eve == character) app.move_aft_eve = -1;
    move_chr_kill(app, character);
    app.gchr_object_x[character] = app.gchr_x[character];
    app.gchr_object_y[character] = app.gchr_y[character];
    const bool is_hopping = app.gchr_old_z[character] != 0;
    if (!is_hopping) return;
    app.gchr_old_z[character] = app.gchr_z[character] = 0;
    app.gchr_object_z[character] = app.gchr_make_z[character];
}

// Command words that affect the map and the vehicles.

void set_crossing_drawn(GameLib& app, const Numbers& n) {
    const bool should_draw = n[0] != 0;
    if (should_draw != (get(app, saved::crossings_always_drawn) != 0))
        set(app, saved::crossings_always_drawn, should_draw && IsThereMLCData(app));
}

void use_up_lure(GameLib& app, const Numbers&) {
    const int statue = magic_statue_of(statue_encounter_area(app));
    if (statue >= 0) set(app, saved::used_up_lure_areas[statue], 1);
}

/// Puts the party on foot, and leaves its ship or airship at the party's position.
void disembark_party(GameLib& app, const Numbers&) {
    const Ride ride = current_ride(app);
    if (ride == Ride::none) return;
    if (ride == Ride::airship) app.air_ship_ofy = 0;
    if (ride == Ride::ship || ride == Ride::airship) {
        const Vehicle vehicle = ride == Ride::ship ? Vehicle::ship : Vehicle::airship;
        const auto [x, y] = position_of(app, app.plyIdx);
        world_flg_ride_map_set(app, vehicle, kParked);
        set_position_and_home(app, static_cast<int>(vehicle), x, y);
        world_ride_pos_set(app, vehicle, {x, y, app.gchr_muki[app.plyIdx]});
    }
    set(app, saved::vehicle_state, static_cast<int>(Ride::none));
    set_leader_appearance(app, get(app, saved::leader));
    MapChrUpdateChkFlgON(app);
}

// Command words that affect the party.

/// Gives the leader the appearance of another member, or its own appearance again.
void change_leader_appearance(GameLib& app, const Numbers& n) {
    constexpr int kScriptLeader = 99, kMemberCount = 8;
    const int member = n[0];
    const int default_member =
        get(app, member == kScriptLeader ? saved::script_party_leader : saved::leader);
    set_leader_appearance(app, member < kMemberCount ? member : default_member);
}

/// Restores a member's EP, and slightly raises the experience that the member still needs for the
/// next level.
void trade_experience_for_ep(GameLib& app, const Numbers& n) {
    constexpr int kDivisor = 10;  // at most a tenth of the experience for a whole level
    const int member = n[0];
    if (member < 0 || member >= kCharacters) return;
    set(app, saved::ep[member], chr_para_get(app, member, StatValue::max_ep));
    const int whole_level = GetNextExp(get(app, saved::level_index[member]));
    if (whole_level >= kDivisor)
        add(app, saved::experience_needed[member], srnd(app) % (whole_level / kDivisor) + 1);
}

struct CharacterCommand {
    std::string_view word;
    bool needs_character;  ///< the first number is a character
    void (*run)(GameLib& app, const Numbers& numbers);
};
// The comments describe the numbers of a command that the code doesn't name.
constexpr CharacterCommand kCharacterCommands[] = {
    // character, size in percent, frames
    {"SetScale", true,
     [](GameLib& app, const Numbers& n) {
         animate_width(app, n[0], n[1], n[2]);
         animate_height(app, n[0], n[1], n[2]);
     }},
    // character, width or height in percent, frames
    {"SetScaleW", true,
     [](GameLib& app, const Numbers& n) { animate_width(app, n[0], n[1], n[2]); }},
    {"SetScaleH", true,
     [](GameLib& app, const Numbers& n) { animate_height(app, n[0], n[1], n[2]); }},
    // width and height in percent
    {"SetScaleWH", true,
     [](GameLib& app, const Numbers& n) {
         const int character = n[0], width = n[1], height = n[2], frames = n[3], delay = n[4];
         animate_width(app, character, width, frames);
         animate_height(app, character, height, frames);
         app.gchr_scale_wait_cnt[character] = delay;
     }},
    {"SetColor", true, animate_colour},
    // character, image
    {"ICH", true,
     [](GameLib& app, const Numbers& n) {
         app.gchr_image_num[n[0]] = static_cast<std::int16_t>(n[1]);
     }},
    // character, another character whose animation it continues in step with
    {"PTRST", true,
     [](GameLib& app, const Numbers& n) {
         if (is_character_in_use(app, n[1])) app.gchr_ptn_cnt[n[0]] = app.gchr_ptn_cnt[n[1]];
     }},
    {"FUKI", false, show_character_balloon},
    {"MCKL", true, end_path},
    {"MYCS", true, [](GameLib& app, const Numbers& n) { set_ground_movement(app, n[0], true); }},
    {"MYCC", true, [](GameLib& app, const Numbers& n) { set_ground_movement(app, n[0], false); }},
    {"VCHAR", true, [](GameLib& app, const Numbers& n) { gctrl_char_view_change(app, n[0]); }},
    // effect, x and y on the screen
    {"PARTICLE", false,
     [](GameLib& app, const Numbers& n) {
         efe_particle_set_sub(app, n[0], Vec3(n[1], n[2], kEffectDepth), {.is_2d = true});
     }},
    {"M_PARTICLE", false, play_moving_effect},
    // The first number isn't used.
    {"EFFECT", false,
     [](GameLib& app, const Numbers& n) {
         const int character = n[1], percent = n[2], frames = n[3], colour = n[4];
         if (!is_character_in_use(app, character)) return;
         change_aura(
             app, character,
             {.opacity = static_cast<float>(percent) / 100, .frames = frames, .colour = colour});
     }},
    {"KOUSA", false, set_crossing_drawn},
    {"MAPOBJCLR", false, [](GameLib& app, const Numbers&) { map_top_obj_init(app); }},
    {"SPOT_USE", false, use_up_lure},
    {"B_OFF", false, disembark_party},
    {"CSET", false, change_leader_appearance},
    {"LSET", false, trade_experience_for_ep},
    {"PRSET", false, [](GameLib& app, const Numbers&) { hen_player_reset(app); }},
};
static_assert(are_message_keywords(kCharacterCommands));

}  // namespace

void run_character_command(GameLib& app, std::string_view word, std::string_view numbers) {
    const auto* command = std::ranges::find(kCharacterCommands, word, &CharacterCommand::word);
    if (command == std::end(kCharacterCommands))
        return rt::log_once("unknown command in a message: " + std::string(word));
    const Numbers n{Arguments(numbers, ",")};
    if (!command->needs_character || is_character_in_use(app, n[0])) command->run(app, n);
}

}  // namespace seirinki
