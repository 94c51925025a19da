/*
 * Draws three tutorial hints that share one box on the screen. A frame counter in GameLib tracks
 * how long a hint has been due, the counter becomes an opacity in percent, and the wording follows
 * the input device and settings. The counters advance while drawing, so calling once per frame
 * sets the pace.
 */
#include "field/actors/walking_tutorial.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "field/actors/character_table.h"
#include "field/actors/shoes.h"
#include "input/devices.h"
#include "input/gamepad.h"
#include "menu/walk_mode.h"
#include "messages/field.h"
#include "party/names.h"
#include "party/party.h"
#include "party/roster.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kHintFrames = 300, kHintFadeFrames = 30, kLastHintQuest = 5;

bool uses_gamepad(const GameLib& app) {
    return app.sys->devices && app.sys->devices->uses_gamepad();
}

std::string walking_hint(const GameLib& app) {
    if (get(app, saved::is_using_buttons) && uses_gamepad(app))
        return message::walk_with_stick(is_confirm_on_right(app) ? "右" : "下");
    if (get(app, saved::is_using_buttons)) return message::walk_with_keys;
    if (uses_pad(app)) return message::walk_with_ring;
    return message::walk_by_press;
}

std::string leader_hint(const GameLib& app, const std::string& name) {
    if (!get(app, saved::is_using_buttons)) return message::leads_now(name);
    if (!uses_gamepad(app)) return message::leads_now_keys(name, "Ｂ");
    return message::leads_now_keys(name, is_confirm_on_right(app) ? "下のボタン" : "右のボタン");
}

std::string_view running_hint(const GameLib& app) {
    if (!get(app, saved::is_using_buttons)) return message::run_by_press;
    return uses_gamepad(app) ? message::run_with_pad : message::run_with_keys;
}

/// Returns the opacity of a hint in percent. It fades in and, at the end of its time, out.
int hint_opacity(int frame) {
    // The smallest value decides: frame 15 gives 15 and so 50 percent, frame 100 gives the full
    // 30, and frame 285 has 15 frames left and is back at 50. The frame has to lie between 0 and
    // 300, or the result is negative.
    return 100 * std::min({frame, kHintFrames - frame, kHintFadeFrames}) / kHintFadeFrames;
}

void draw_hint(GameLib& app, std::string_view text, int percent) {
    constexpr int kNight = 0x101830, kPale = 0xfff1c4;
    constexpr int kTop = 548, kHeight = 40, kWidth = 520, kFontSize = 20;
    fillRect_halfRGB(app, kCentreX - kWidth / 2, kTop, kWidth, kHeight, kNight,
                     170 * percent / 100);
    const int font = setFont(app, kFontSize);
    setColor(app, kPale, 255 * percent / 100);
    drawString_sub(app, text, kCentreX, kTop + 9, kCentred);
    setFont(app, font);
}

}  // namespace

void draw_walking_hint(GameLib& app) {
    constexpr int kWaitFrames = 150;
    constexpr int kFirstQuest = 0, kInProgress = 1;
    const bool is_new_player = get(app, saved::steps_walked) == 0 &&
                               get(app, saved::quest_states[kFirstQuest]) == kInProgress;
    if (!is_new_player) return;
    // The count stops at 180, which keeps it within 16 bits and leaves the hint fully visible
    // until the first step. At 165, 15 fade frames give 50 percent.
    app.walk_hint_frames = static_cast<std::int16_t>(
        std::min(app.walk_hint_frames + 1, kWaitFrames + kHintFadeFrames));
    const int fade_frames = std::max(0, app.walk_hint_frames - kWaitFrames);
    if (fade_frames > 0) draw_hint(app, walking_hint(app), 100 * fade_frames / kHintFadeFrames);
}

void draw_leader_hint(GameLib& app) {
    std::int16_t& frames = app.new_leader_hint_frames;
    const int leader = get(app, saved::leader);
    const int quest = get_now_quest(app);
    const bool other_leads =
        leader > 0 && player_num_get(app) > 1 && quest >= 0 && quest <= kLastHintQuest;
    // Going from one leader above 0 to another doesn't restart the count; a condition has to fail
    // first, for instance because leader 0 is back. At 300 the count rests and nothing is drawn.
    frames = other_leads ? static_cast<std::int16_t>(std::min(frames + 1, kHintFrames)) : 0;
    if (frames == 0 || frames == kHintFrames) return;
    draw_hint(app, leader_hint(app, get_chr_name(app, leader)), hint_opacity(frames));
}

void draw_running_hint(GameLib& app) {
    const int quest = get_now_quest(app);
    if (!can_change_shoes(app) || quest < 0 || quest > kLastHintQuest) return;
    if (get(app, saved::dash_on)) app.run_hint_frames = kHintFrames;  // no hint is needed
    // The leader hint needs a leader above 0, so the two never share the box in one frame. The
    // count pauses meanwhile, and the hint resumes where it stopped.
    if (get(app, saved::leader) > 0 || app.run_hint_frames >= kHintFrames) return;
    ++app.run_hint_frames;
    draw_hint(app, running_hint(app), hint_opacity(app.run_hint_frames));
}

}  // namespace seirinki
