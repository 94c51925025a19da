// The command "%c(WORD=1,2,WORD=3)", for all functions that have no command letter of their own.

#include <algorithm>
#include <array>
#include <cmath>

#include "data/engine/scripts.h"
#include "data/tables/items.h"
#include "effects/fogs.h"
#include "effects/map_look.h"
#include "effects/screen_effects.h"
#include "features/board.h"
#include "field/actors/message_words.h"
#include "field/map/spots.h"
#include "party/counters.h"
#include "party/equip.h"
#include "party/formations.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/second_round.h"
#include "party/skills.h"
#include "party/stats.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "render/layers.h"
#include "runtime/scene.h"
#include "script/choices.h"
#include "script/marks.h"
#include "script/message.h"
#include "script/message_words.h"
#include "script/party_changes.h"
#include "script/scene_tint.h"
#include "script/story_picture.h"
#include "script/text_commands.h"
#include "script/text_walk.h"
#include "script/variables.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// The numbers after a word. Missing numbers are 0.
struct Numbers {
    std::array<int, 8> all{};
    std::size_t count = 0;
    std::string_view text;  ///< as they are written

    int operator[](std::size_t i) const { return i < all.size() ? all[i] : 0; }
    void add(int number) {
        if (count < all.size()) all[count++] = number;
    }
};

// Words that change the picture.

template <class Fog>
Fog* fog_of(GameLib& app) {
    rt::Object* camera = layer_camera(app, 1);
    return camera ? camera->get<Fog>() : nullptr;
}

void wave_fog_on(GameLib& app, const Numbers& n) { begin_wave_fog(app, n[0], n[1], n[2], n[3]); }
void wave_fog_off(GameLib& app, const Numbers&) { end_wave_fog(app); }
void white_fog_on(GameLib& app, const Numbers& n) { set_white_fog(app, n[1] ? n[1] : 100, n[0]); }
void white_fog_off(GameLib& app, const Numbers& n) { set_white_fog(app, 0, n[0]); }
void fade_effect(GameLib& app, const Numbers& n) {
    FadeShader* fade = fog_of<FadeShader>(app);
    if (fade) n[0] ? fade->FadeIn(n[1]) : fade->FadeOut(n[1]);
}
template <ScreenEffect Effect>
void image_effect(GameLib& app, const Numbers& n) {
    ImageEffect::Request(app, Effect, n[0], n[1], n[2]);
}

void tint(GameLib& app, const Numbers& n) {
    if (n[0] == 0) read_air(app);
    set_scene_tint(app, {n.all.data(), std::min(n.count, n.all.size())});
}

// Words that affect the message.

/// Marks a page as the question of a shop or an arena. Its text appears all at once.
void feature_message(GameLib& app, std::int8_t& mode, int value) {
    if (mode != value && value) hide_passes(app, 2);
    mode = static_cast<std::int8_t>(value);
    if (value) app.scr_msg_put_cnt = app.scr_msg_cnt_max;
}

void hold_view(GameLib& app, const Numbers& n) {
    if (get(app, place::view_held) == n[0]) return;
    const bool held = get(app, place::view_held);
    set(app, place::view_held, !held);
    if (held) {
        app.sys->scrViewX = app.sys->scrViewY = 9999;
        return;
    }
    app.view_x = app.view_object_x = app.scr_x;
    app.view_y = app.view_object_y = app.scr_y;
}

// Words that affect the party.

void learn_skill(GameLib& app, const Numbers& n) {
    const bool one = n[0] >= 0 && n[0] < 6;
    for (int c = one ? n[0] : 0; c < (one ? n[0] + 1 : 6); ++c) {
        SetCharaSkill(app, c, n[1], true);
        all_stat_add(app, c);
    }
}

/// Changes a character's equipment. Numbers: the character, the kind (1 = weapon, 2 = armour, 3 =
/// accessory) and the number within that kind. 9999 takes off the current piece.
void wear(GameLib& app, const Numbers& n) {
    if (n[0] >= 6 || n[1] < 1 || n[1] > 3) return;
    if (n[2] == kTakeOff)
        item_soubi_sub(app, n[1] - 1, kTakeOff, n[0]);
    else
        wear_new(app, n[1] - 1, GDAT::item_base_tbl[n[1]] + n[2], n[0]);
}

void rest_at_inn(GameLib& app, const Numbers&) { heal_party(app); }

/// Heals the party member whom the player has chosen. Does nothing if the player has gone back
/// without choosing one.
void heal_chosen(GameLib& app, const Numbers&) {
    const int chosen = get(app, place::choice_answer);
    if (hen_narabi_idx_get(app, chosen) >= 0) heal_member(app, chosen);
}

/// Starts the growth timer of a plant. Numbers: the timer and its duration in minutes; 0 stops it.
void grow(GameLib& app, const Numbers& n) {
    if (n[0] < 0 || n[0] >= place::plant_timer_on.count) return;
    set(app, place::plant_timer_on[n[0]], n[1] > 0);
    set(app, place::plant_growing_minutes[n[0]], n[1]);
    set_ueki_time(app, n[0]);
    MapChrUpdateChkFlgON(app);
}

/// Shows secret passages for the next 200 cells that the party walks, as some items do.
void see_passages(GameLib& app, const Numbers&) {
    constexpr int kCells = 200;
    set(app, place::pop_up_kind, 0);
    set(app, place::passage_steps, kCells * app.sys->cel_move_cnt);
}

void star_stones(GameLib& app, const Numbers& n) { kakin_dat_add(app, n[0], true); }

template <int Area>
void draw_lots(GameLib& app, const Numbers& n) {
    flg_hen_rnd_set(app, Area, n[0], n[1], n[2]);
    if (n[3]) MapChrUpdateChkFlgON(app);
}

void store_place(GameLib& app, const Numbers&) {
    const auto leader = static_cast<std::size_t>(app.plyIdx);
    if (leader >= app.gchr_x.size()) return;
    set(app, place::stored_x, app.gchr_x[leader]);
    set(app, place::stored_y, app.gchr_y[leader]);
    set(app, place::stored_facing, app.gchr_muki[leader]);
}

/// Limits the time for an answer to a number of frames. If the scene asks again because the player
/// was too late, the limit is longer each time, so that no player gets stuck.
void hurry(GameLib& app, const Numbers& n) {
    if (app.kaiwa_sel_flg) return;
    const auto misses = std::ranges::count(app.late_answers, app.scr_msg_idx);
    app.kaiwa_sel_flg = 1 + kFramesToNotice;
    app.kaiwa_time_add = 1;
    app.kaiwa_time = kTimeUp - n[0] * static_cast<int>(1 + 2 * misses);
}

/// Chooses the shop that `@feature shop` opens. Numbers: the kind of trade (`Trade` in
/// features/shop.h), the shop's number, the kind of shop and its variant.
void choose_shop(GameLib& app, const Numbers& n) {
    set(app, place::shop_request, n[0]);
    app.shopID = n[1];
    set(app, place::shop_kind, n[2]);
    set(app, place::shop_variant, n[3]);
}

void remember(GameLib& app, const Numbers& n) {
    set(app, scene_mark(app, n[0]), 1);
    MapChrUpdateChkFlgON(app);
}

/// Sets a mark only if the party is speaking to this character.
void remember_talker(GameLib& app, const Numbers& n) {
    if (get(app, place::event_target) == n[1]) remember(app, n);
}

void forget_mark(GameLib& app, const Numbers& n) {
    set(app, scene_mark(app, n[0]), 0);
    MapChrUpdateChkFlgON(app);
}

void visit_point(GameLib& app, const Numbers& n) {
    if (n[0] >= 1) set(app, place::open_warp_points[n[0] - 1], 1);
}

struct Keyword {
    std::string_view word;
    void (*run)(GameLib& app, const Numbers& numbers);
};

void do_nothing(GameLib&, const Numbers&) {}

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
    {"HALF", tint},
    {"PICTURE", [](GameLib& app, const Numbers& n) { show_story_picture(app, n[0], n[1]); }},
    {"SIDE",  // side of the next speaker's portrait
     [](GameLib& app, const Numbers& n) { app.sys->asked_portrait_side = n[0]; }},
    {"FACE",
     [](GameLib& app, const Numbers& n) {
         // The next speaker's eyes and mouth, and an image that is drawn over the portrait, such as
         // snow on the hair.
         set(app, place::next_expression, 100 * n[0] + n[1] + 10'000 * n[2]);
     }},

    {"MWIN", [](GameLib& app, const Numbers& n) { app.scr_msg_disp_up_flg = n[0]; }},
    {"MSG_UP", [](GameLib& app, const Numbers&) { app.scr_msg_up_flg = 1; }},
    {"WIN_PUT", [](GameLib& app,
                   const Numbers& n) { app.scr_msg_win_put_flg = static_cast<std::int8_t>(n[0]); }},
    {"SH_MSG",  // the keeper's question depends on the kind and variant of the shop
     [](GameLib& app, const Numbers& n) {
         set(app, place::shop_kind, n[1]);
         set(app, place::shop_variant, n[2]);
         app.at_counter = true;
         feature_message(app, app.scr_msg_shop_msg_flg, n[0]);
     }},
    {"ARENA_MSG",
     [](GameLib& app, const Numbers& n) { feature_message(app, app.scr_msg_arena_msg_flg, n[0]); }},
    {"SEL_MSG", [](GameLib& app, const Numbers&) { app.sys->flagDrawSelScrMsg = true; }},
    {"YDPLT",
     [](GameLib& app, const Numbers& n) { app.yad_plate_flg = static_cast<std::int8_t>(n[0]); }},
    {"ENPLT",
     [](GameLib& app, const Numbers& n) { app.enazi_plate_flg = static_cast<std::int8_t>(n[0]); }},
    {"VLOCK", hold_view},

    {"YAD", rest_at_inn},
    {"HEAL", heal_chosen},
    {"GROW", grow},
    {"PASSAGES", see_passages},
    {"COF", [](GameLib& app, const Numbers& n) { leave_party(app, n[0]); }},
    {"CON", [](GameLib& app, const Numbers& n) { join_party(app, n[0]); }},
    {"CLRSAV",
     [](GameLib& app, const Numbers& n) {
         heal_party(app);
         keep_clear_data(app, n[0] ? 2 : 1);
     }},
    {"TKSAV",  // stores the current state of the game, without healing the party
     [](GameLib& app, const Numbers&) { keep_clear_data(app, get(app, place::clear_count)); }},
    {"PSAV", [](GameLib& app, const Numbers& n) { n[0] ? restore_party(app) : keep_party(app); }},
    {"STUP",
     [](GameLib& app, const Numbers& n) { AllCharaStatusAdd(app, static_cast<Stat>(n[0]), n[1]); }},
    {"SKLSET", learn_skill},
    {"EQU_SET", wear},
    {"JIN_SET", [](GameLib& app, const Numbers& n) { SetJinkeiState(app, n[0]); }},
    {"JIN_GET", [](GameLib& app, const Numbers& n) { SetJinkeiMaster(app, n[0]); }},
    {"JIN_INI", [](GameLib& app, const Numbers&) { JinkeiDataInit(app); }},
    {"MET",  // adds a monster to the monster book without a fight
     [](GameLib& app, const Numbers& n) { mon_zukan_set(app, n[0]); }},
    {"NAMES", [](GameLib& app, const Numbers&) { read_names(app); }},  // after a name was entered
    {"KP_ADD", star_stones},
    {"FRND", draw_lots<0>},
    {"HRND", draw_lots<1>},
    {"NEXT", [](GameLib& app, const Numbers& n) { set(app, place::next_section, n[0]); }},
    {"HURRY", hurry},
    {"BRIGHT", [](GameLib& app, const Numbers&) { app.choice_is_bright = true; }},
    {"SHOP", choose_shop},
    {"BOARD", [](GameLib& app, const Numbers& n) { read_board(app, static_cast<AtBoard>(n[0])); }},
    {"MARK", remember},
    {"UNMARK", forget_mark},
    {"MARK_OF", remember_talker},
    {"MBIT", visit_point},
    {"MBITCLR",
     [](GameLib& app, const Numbers& n) { set(app, place::open_warp_points[n[0] - 1], 0); }},
    {"ENC_RESET", [](GameLib& app, const Numbers&) { app.encounter_init_flg = 1; }},
    {"ENC_LOK", [](GameLib& app, const Numbers& n) { set(app, place::encounter_lock, n[0]); }},
    {"TRE_LOK", [](GameLib& app, const Numbers& n) { set(app, place::box_lock, n[0]); }},
    {"ESCNUM", [](GameLib& app, const Numbers& n) { set(app, place::escape_point, n[0]); }},
    {"SAVPOS", store_place},
    // Only older scripts use these.
    {"BLOOM", do_nothing},
    {"WEP_RESET", do_nothing},
    {"DQ_RESET", do_nothing},
};
static_assert(are_message_words(kKeywords));

/// Runs a word. Words that aren't in the table affect characters on the map.
void run_keyword(GameLib& app, std::string_view word, const Numbers& numbers) {
    const auto* known = std::ranges::find(kKeywords, word, &Keyword::word);
    if (known != std::end(kKeywords)) return known->run(app, numbers);
    message_word_about_people(app, word, numbers.text);
}

}  // namespace

void keyword_list(TextWalk& walk, const Written& written) {
    std::string_view rest = written.list;
    while (!rest.empty()) {
        const std::size_t equals = std::min(rest.find('='), rest.size());
        const std::string_view word = rest.substr(0, equals);
        rest.remove_prefix(std::min(equals + 1, rest.size()));
        // The numbers end where the next word begins.
        const std::size_t next = rest.find('=');
        const std::size_t comma = next == rest.npos ? next : rest.rfind(',', next);
        Numbers numbers{.text = rest.substr(0, comma)};
        for (const Argument& number : Arguments(numbers.text, ",")) numbers.add(number.number());
        run_keyword(walk.app, word, numbers);
        rest.remove_prefix(comma == rest.npos ? rest.size() : comma + 1);
    }
}

}  // namespace seirinki
