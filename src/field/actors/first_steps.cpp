/*
 * Shows beginners short hints about walking, the current leader and running, worded for the input
 * device in use. Each tell_ function counts its calls as frames in a counter of app and turns the
 * count into a percentage, which tell uses as opacity. The hints share one place on the screen, so
 * the running hint gives way to the leader hint.
 */
#include "field/actors/first_steps.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "field/actors/character_table.h"
#include "field/actors/shoes.h"
#include "input/devices.h"
#include "input/pad.h"
#include "menu/walk_mode.h"
#include "party/names.h"
#include "party/party.h"
#include "party/roster.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "say/field.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kTold = 300, kFades = 30, kFirstQuests = 5;

bool pad_in_hand(const GameLib& app) { return app.sys->devices && app.sys->devices->pad_in_hand(); }

std::string how_to_walk(const GameLib& app) {
    if (get(app, place::keys_in_use) && pad_in_hand(app))
        return say::walk_with_stick(confirm_lies_right(app) ? "右" : "下");
    if (get(app, place::keys_in_use)) return say::walk_with_keys;
    if (get(app, place::option_move_mode) >= kFirstPadMode) return say::walk_with_ring;
    return say::walk_by_press;
}

// Where confirm lies right, how_to_walk names the right button and this function the bottom one,
// and the other way round.
std::string who_leads(const GameLib& app, const std::string& name) {
    if (!get(app, place::keys_in_use)) return say::leads_now(name);
    if (!pad_in_hand(app)) return say::leads_now_keys(name, "Ｂ");
    return say::leads_now_keys(name, confirm_lies_right(app) ? "下のボタン" : "右のボタン");
}

std::string_view how_to_run(const GameLib& app) {
    if (!get(app, place::keys_in_use)) return say::run_by_press;
    return pad_in_hand(app) ? say::run_with_pad : say::run_with_keys;
}

void tell(GameLib& app, std::string_view text, int percent) {
    constexpr int kNight = 0x101830, kPale = 0xfff1c4;
    constexpr int kTop = 548, kHeight = 40, kWidth = 520, kSize = 20;
    fillRect_halfRGB(app, kMiddleX - kWidth / 2, kTop, kWidth, kHeight, kNight, 170 * percent / 100,
                     0);
    const int font = setFont(app, kSize);
    setColor(app, kPale, 255 * percent / 100);
    drawString_sub(app, text, kMiddleX, kTop + 9, kCentred);
    setFont(app, font);
}

}  // namespace

void tell_how_to_walk(GameLib& app) {
    constexpr int kPatience = 150;
    const bool new_here =
        get(app, place::steps_walked) == 0 && get(app, place::quest_states[0]) == 1;
    if (!new_here) return;
    // The cap holds the count at 180, where the hint stays fully visible. A count of 165 gives a
    // strength of 15, so 50 percent.
    app.stood_frames =
        static_cast<std::int16_t>(std::min(app.stood_frames + 1, kPatience + kFades));
    const int strength = std::max(0, app.stood_frames - kPatience);
    if (strength > 0) tell(app, how_to_walk(app), 100 * strength / kFades);
}

void tell_who_leads(GameLib& app) {
    std::int16_t& frames = app.another_leads_for;
    const int leader = get(app, place::leader);
    const int quest = get_now_quest(app);
    const bool another =
        leader > 0 && player_num_get(app) > 1 && quest >= 0 && quest <= kFirstQuests;
    // The count rests at 300, which keeps the hint silent until a condition fails and sets it back
    // to 0.
    frames = another ? static_cast<std::int16_t>(std::min(frames + 1, kTold)) : 0;
    if (frames == 0 || frames == kTold) return;
    // The smallest value shapes the fade: frame 15 gives 50 percent, frame 150 gives 100 and frame
    // 290 gives 33. Adding 0 turns the 16-bit count into an int, since std::min needs one type for
    // the whole list.
    tell(app, who_leads(app, get_chr_name(app, leader)),
         100 * std::min({frames + 0, kTold - frames, kFades}) / kFades);
}

void tell_how_to_run(GameLib& app) {
    const int quest = get_now_quest(app);
    if (!has_shoes(app) || quest < 0 || quest > kFirstQuests) return;
    // Running fills the count, so the hint stays away even when the party walks again. While
    // another character leads, the count only pauses.
    if (get(app, place::dash_on)) app.run_told_for = kTold;
    if (get(app, place::leader) > 0 || app.run_told_for >= kTold) return;
    const int frames = ++app.run_told_for;
    tell(app, how_to_run(app), 100 * std::min({frames, kTold - frames, kFades}) / kFades);
}

}  // namespace seirinki
