// The command "%c(WORD=1,2,WORD=3)", for all functions that have no command letter of their own.

#include <algorithm>
#include <array>
#include <cmath>

#include "activities/quest_board.h"
#include "data/engine/scripts.h"
#include "data/tables/items.h"
#include "effects/bloom.h"
#include "effects/fogs.h"
#include "effects/screen_effects.h"
#include "field/actors/character_commands.h"
#include "field/map/map_effects.h"
#include "party/equip.h"
#include "party/formations.h"
#include "party/gold_and_statistics.h"
#include "party/names.h"
#include "party/new_game_plus.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "render/layers.h"
#include "runtime/scene.h"
#include "script/choices.h"
#include "script/message.h"
#include "script/message_keywords.h"
#include "script/party_changes.h"
#include "script/portraits.h"
#include "script/scene_flags.h"
#include "script/scene_tint.h"
#include "script/story_picture.h"
#include "script/text_commands.h"
#include "script/text_pass.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// The numbers after a word. Missing numbers are 0.
struct KeywordArguments {
    std::array<int, 8> values{};
    std::size_t count = 0;
    std::string_view text;  ///< as they are written

    int operator[](std::size_t i) const { return i < values.size() ? values[i] : 0; }
    void add(int number) {
        if (count < values.size()) values[count++] = number;
    }
};

// Words that change the picture.

template <class Effect>
Effect* camera_effect(GameLib& app) {
    rt::Object* camera = layer_camera(app, 1);
    return camera ? camera->get<Effect>() : nullptr;
}

void wave_fog_on(GameLib& app, const KeywordArguments& n) {
    const int colour = n[0], blend = n[1], speed = n[2], width = n[3];
    start_wave_fog(app, colour, blend, speed, width);
}
void wave_fog_off(GameLib& app, const KeywordArguments&) { end_wave_fog(app); }
void white_fog_on(GameLib& app, const KeywordArguments& n) {
    const int frames = n[0], percent = n[1] ? n[1] : 100;
    set_white_fog(app, percent, frames);
}
void white_fog_off(GameLib& app, const KeywordArguments& n) {
    const int frames = n[0];
    set_white_fog(app, 0, frames);
}
void fade_effect(GameLib& app, const KeywordArguments& n) {
    const bool fades_in = n[0] != 0;
    const int frames = n[1];
    FadeShader* fade = camera_effect<FadeShader>(app);
    if (fade) fades_in ? fade->FadeIn(frames) : fade->FadeOut(frames);
}
template <ScreenEffect Effect>
void image_effect(GameLib& app, const KeywordArguments& n) {
    const int mode = n[0], target = n[1], frames = n[2];
    ImageEffect::Request(app, Effect, mode, target, frames);
}

void change_tint(GameLib& app, const KeywordArguments& n) {
    if (n[0] == 0) reload_tints_and_weather(app);
    set_scene_tint(app, {n.values.data(), std::min(n.count, n.values.size())});
}

// Words that affect the message.

/// Marks a page as the question of a shop or an arena, or as another page if `value` is 0. The text
/// of a question appears all at once.
void set_facility_question(GameLib& app, std::int8_t& mode, int value) {
    constexpr int kHiddenFrames = 2;
    const bool has_changed = mode != value;
    mode = static_cast<std::int8_t>(value);
    if (value == 0) return;
    if (has_changed) suppress_rendering(app, kHiddenFrames);
    app.scr_msg_put_cnt = app.scr_msg_cnt_max;
}

/// Locks the view at its current position (1), or lets it follow the party again (0).
void set_view_locked(GameLib& app, const KeywordArguments& n) {
    if (get(app, saved::script_controls_view) == n[0]) return;
    const bool was_locked = get(app, saved::script_controls_view);
    set(app, saved::script_controls_view, !was_locked);
    if (was_locked) {
        app.sys->scrViewX = app.sys->scrViewY = kUnsetView;
        return;
    }
    app.view_x = app.view_object_x = app.scr_x;
    app.view_y = app.view_object_y = app.scr_y;
}

// Words that affect the party.

/// Makes a character learn a skill, or all characters if there is no such character.
void learn_skill(GameLib& app, const KeywordArguments& n) {
    const int learner = n[0], skill = n[1];
    const bool is_for_all = learner < 0 || learner >= kCharacters;
    for (int character = 0; character < kCharacters; ++character) {
        if (!is_for_all && character != learner) continue;
        constexpr bool kLearned = true;
        SetCharaSkill(app, character, skill, kLearned);
        all_stat_add(app, character);
    }
}

/// Changes a character's equipment. Numbers: the character, the kind (1 = weapon, 2 = armour, 3 =
/// accessory) and the number within that kind. 9999 takes off the current piece.
void equip_item(GameLib& app, const KeywordArguments& n) {
    const int character = n[0], kind = n[1], number = n[2], slot = kind - 1;
    const bool is_gear = kind >= 1 && kind <= 3;
    if (character >= kCharacters || !is_gear) return;
    if (number == kUnequip)
        item_soubi_sub(app, slot, kUnequip, character);
    else
        equip_new_item(app, slot, GDAT::item_base_tbl[kind] + number, character);
}

void rest_at_inn(GameLib& app, const KeywordArguments&) { heal_party(app); }

/// Heals the party member whom the player has chosen. Does nothing if the player has gone back
/// without choosing one.
void heal_chosen_member(GameLib& app, const KeywordArguments&) {
    const int chosen = get(app, saved::choice_answer);
    if (hen_narabi_idx_get(app, chosen) >= 0) heal_member(app, chosen);
}

/// Starts the growth timer of a plant. Numbers: the timer and its duration in minutes; 0 stops it.
void start_plant_timer(GameLib& app, const KeywordArguments& n) {
    const int timer = n[0], minutes = n[1];
    if (timer < 0 || timer >= saved::plant_timer_on.count) return;
    set(app, saved::plant_timer_on[timer], minutes > 0);
    set(app, saved::plant_growing_minutes[timer], minutes);
    set_ueki_time(app, timer);
    MapChrUpdateChkFlgON(app);
}

/// Shows secret passages for the next 200 cells that the party walks, as some items do.
void reveal_passages(GameLib& app, const KeywordArguments&) {
    constexpr int kDistanceInCells = 200;
    set(app, saved::pop_up_kind, 0);
    set(app, saved::passage_steps, kDistanceInCells * app.sys->cel_move_cnt);
}

void add_star_stones(GameLib& app, const KeywordArguments& n) {
    kakin_dat_add(app, n[0], kStoreNow);
}

enum RandomTarget { kRandomFlag, kRandomVariable };

template <RandomTarget Target>
void store_random_value(GameLib& app, const KeywordArguments& n) {
    const int element = n[0], range = n[1], excluded = n[2];
    const bool updates_characters = n[3] != 0;
    flg_hen_rnd_set(app, Target, element, range, excluded);
    if (updates_characters) MapChrUpdateChkFlgON(app);
}

void store_party_position(GameLib& app, const KeywordArguments&) {
    const auto leader = static_cast<std::size_t>(app.plyIdx);
    if (leader >= app.gchr_x.size()) return;
    set(app, saved::stored_x, app.gchr_x[leader]);
    set(app, saved::stored_y, app.gchr_y[leader]);
    set(app, saved::stored_facing, app.gchr_muki[leader]);
}

/// Limits the time for an answer to a number of frames. If the scene asks again because the player
/// was too late, the limit is longer each time, so that no player gets stuck.
void limit_answer_time(GameLib& app, const KeywordArguments& n) {
    if (app.kaiwa_sel_flg) return;
    const auto timeouts = std::ranges::count(app.timed_out_choices, app.scr_msg_idx);
    const int frames = n[0] * static_cast<int>(1 + 2 * timeouts);
    app.kaiwa_sel_flg = 1;
    app.answer_delay_frames = kAnswerDelayFrames;
    app.kaiwa_time_add = 1;
    app.kaiwa_time = kChoiceTimeoutFrame - frames;
}

/// Chooses the shop that `@feature shop` opens. Numbers: the kind of trade (`Trade` in
/// activities/shop.h), the shop's number, the kind of shop and its variant.
void choose_shop(GameLib& app, const KeywordArguments& n) {
    set(app, saved::shop_request, n[0]);
    app.shopID = n[1];
    set(app, saved::shop_kind, n[2]);
    set(app, saved::shop_variant, n[3]);
}

void set_scene_flag(GameLib& app, const KeywordArguments& n) {
    set(app, scene_flag(app, n[0]), 1);
    MapChrUpdateChkFlgON(app);
}

/// Sets a mark only if the party is speaking to this character.
void set_scene_flag_if_target(GameLib& app, const KeywordArguments& n) {
    const int character = n[1];
    if (get(app, saved::event_target) == character) set_scene_flag(app, n);
}

void clear_scene_flag(GameLib& app, const KeywordArguments& n) {
    set(app, scene_flag(app, n[0]), 0);
    MapChrUpdateChkFlgON(app);
}

void open_warp_point(GameLib& app, const KeywordArguments& n) {
    const int place = n[0];  // from 1; 0 = none
    if (place >= 1) set(app, saved::open_warp_points[place - 1], 1);
}

void close_warp_point(GameLib& app, const KeywordArguments& n) {
    const int place = n[0];  // from 1
    set(app, saved::open_warp_points[place - 1], 0);
}

struct Keyword {
    std::string_view word;
    void (*run)(GameLib& app, const KeywordArguments& numbers);
};

void do_nothing(GameLib&, const KeywordArguments&) {}

constexpr Keyword kKeywords[] = {
    {"FOG_ON", wave_fog_on},
    {"FOG_OFF", wave_fog_off},
    {"WFOG_ON", white_fog_on},
    {"WFOG_OFF", white_fog_off},
    {"FadeEffect", fade_effect},
    {"TWIRL", image_effect<ScreenEffect::twirl>},
    {"VORTEX", image_effect<ScreenEffect::vortex>},
    {"VIGNETTE", image_effect<ScreenEffect::vignette>},
    {"HEAT", image_effect<ScreenEffect::heat>},
    {"TRAIL", image_effect<ScreenEffect::trail>},
    {"SEPIA", image_effect<ScreenEffect::sepia>},
    {"INVERT", image_effect<ScreenEffect::invert>},
    {"HALF", change_tint},
    {"PICTURE",
     [](GameLib& app, const KeywordArguments& n) { show_story_picture(app, n[0], n[1]); }},
    {"SIDE",  // side of the next speaker's portrait
     [](GameLib& app, const KeywordArguments& n) { app.sys->next_portrait_side = n[0]; }},
    {"FACE",
     [](GameLib& app, const KeywordArguments& n) {
         request_expression(app, {.eyes = n[0], .mouth = n[1], .overlay = n[2]});
     }},

    {"MWIN", [](GameLib& app, const KeywordArguments& n) { app.scr_msg_disp_up_flg = n[0]; }},
    {"MSG_UP", [](GameLib& app, const KeywordArguments&) { app.scr_msg_up_flg = 1; }},
    {"WIN_PUT",
     [](GameLib& app, const KeywordArguments& n) {
         app.scr_msg_win_put_flg = static_cast<std::int8_t>(n[0]);
     }},
    {"SH_MSG",  // the keeper's question depends on the kind and variant of the shop
     [](GameLib& app, const KeywordArguments& n) {
         set(app, saved::shop_kind, n[1]);
         set(app, saved::shop_variant, n[2]);
         app.has_greeted_customer = true;
         set_facility_question(app, app.scr_msg_shop_msg_flg, n[0]);
     }},
    {"ARENA_MSG",
     [](GameLib& app, const KeywordArguments& n) {
         set_facility_question(app, app.scr_msg_arena_msg_flg, n[0]);
     }},
    {"SEL_MSG", [](GameLib& app, const KeywordArguments&) { app.sys->flagDrawSelScrMsg = true; }},
    {"YDPLT",
     [](GameLib& app, const KeywordArguments& n) {
         app.yad_plate_flg = static_cast<std::int8_t>(n[0]);
     }},
    {"ENPLT",
     [](GameLib& app, const KeywordArguments& n) {
         app.enazi_plate_flg = static_cast<std::int8_t>(n[0]);
     }},
    {"VLOCK", set_view_locked},

    {"YAD", rest_at_inn},
    {"HEAL", heal_chosen_member},
    {"GROW", start_plant_timer},
    {"PASSAGES", reveal_passages},
    {"COF", [](GameLib& app, const KeywordArguments& n) { leave_party(app, n[0]); }},
    {"CON", [](GameLib& app, const KeywordArguments& n) { join_party(app, n[0]); }},
    {"CLRSAV",
     [](GameLib& app, const KeywordArguments& n) {
         const int clear_marks = n[0] ? 2 : 1;  // shown in the list of save slots
         heal_party(app);
         store_clear_data(app, clear_marks);
     }},
    {"TKSAV",  // stores the current state of the game, without healing the party
     [](GameLib& app, const KeywordArguments&) {
         store_clear_data(app, get(app, saved::clear_count));
     }},
    {"PSAV",
     [](GameLib& app, const KeywordArguments& n) { n[0] ? restore_party(app) : store_party(app); }},
    {"STUP",
     [](GameLib& app, const KeywordArguments& n) {
         AllCharaStatusAdd(app, static_cast<Stat>(n[0]), n[1]);
     }},
    {"SKLSET", learn_skill},
    {"EQU_SET", equip_item},
    {"JIN_SET", [](GameLib& app, const KeywordArguments& n) { SetJinkeiState(app, n[0]); }},
    {"JIN_GET", [](GameLib& app, const KeywordArguments& n) { SetJinkeiMaster(app, n[0]); }},
    {"JIN_INI", [](GameLib& app, const KeywordArguments&) { JinkeiDataInit(app); }},
    {"MET",  // adds a monster to the monster book without a fight
     [](GameLib& app, const KeywordArguments& n) { mon_zukan_set(app, n[0]); }},
    {"NAMES", [](GameLib& app,
                 const KeywordArguments&) { load_party_names(app); }},  // after a name was entered
    {"KP_ADD", add_star_stones},
    {"FRND", store_random_value<kRandomFlag>},
    {"HRND", store_random_value<kRandomVariable>},
    {"NEXT", [](GameLib& app, const KeywordArguments& n) { set(app, saved::next_section, n[0]); }},
    {"HURRY", limit_answer_time},
    {"BRIGHT", [](GameLib& app, const KeywordArguments&) { app.has_bright_choice = true; }},
    {"SHOP", choose_shop},
    {"BOARD", [](GameLib& app,
                 const KeywordArguments& n) { use_board(app, static_cast<BoardAction>(n[0])); }},
    {"MARK", set_scene_flag},
    {"UNMARK", clear_scene_flag},
    {"MARK_OF", set_scene_flag_if_target},
    {"MBIT", open_warp_point},
    {"MBITCLR", close_warp_point},
    {"ENC_RESET", [](GameLib& app, const KeywordArguments&) { app.encounter_init_flg = 1; }},
    {"ENC_LOK",
     [](GameLib& app, const KeywordArguments& n) { set(app, saved::encounter_lock, n[0]); }},
    {"TRE_LOK", [](GameLib& app, const KeywordArguments& n) { set(app, saved::box_lock, n[0]); }},
    {"ESCNUM",
     [](GameLib& app, const KeywordArguments& n) { set(app, saved::escape_point, n[0]); }},
    {"SAVPOS", store_party_position},
    // Only older scripts use these.
    {"BLOOM", do_nothing},
    {"WEP_RESET", do_nothing},
    {"DQ_RESET", do_nothing},
};
static_assert(are_message_keywords(kKeywords));

/// Runs a word. Words that aren't in the table affect characters on the map.
void run_keyword(GameLib& app, std::string_view word, const KeywordArguments& numbers) {
    const auto* keyword = std::ranges::find(kKeywords, word, &Keyword::word);
    if (keyword != std::end(kKeywords)) return keyword->run(app, numbers);
    run_character_command(app, word, numbers.text);
}

}  // namespace

void run_keywords(TextPass& pass, const CommandParameters& parameters) {
    std::string_view rest = parameters.list;
    while (!rest.empty()) {
        const std::size_t equals = std::min(rest.find('='), rest.size());
        const std::string_view word = rest.substr(0, equals);
        rest.remove_prefix(std::min(equals + 1, rest.size()));
        // The numbers end where the next word begins.
        const std::size_t next = rest.find('=');
        const std::size_t comma = next == rest.npos ? next : rest.rfind(',', next);
        KeywordArguments numbers{.text = rest.substr(0, comma)};
        for (const Argument& number : Arguments(numbers.text, ",")) numbers.add(number.number());
        run_keyword(pass.app, word, numbers);
        rest.remove_prefix(comma == rest.npos ? rest.size() : comma + 1);
    }
}

}  // namespace seirinki
