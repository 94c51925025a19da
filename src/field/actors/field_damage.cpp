/*
 * Turns a hit on the map into a short animation and keeps a row with the party's HP on the screen.
 * The two parts are independent: the animation runs on a countdown and a number stored in `app`,
 * while the row is built anew from the saved HP at each draw. `show_field_damage` starts the
 * countdown, `draw_health` draws from it and then lowers it, and `flinch_offset` only reads it.
 * The age of a hit is the full 60 frames minus what is left.
 */
#include "field/actors/field_damage.h"

#include <algorithm>
#include <cstdint>
#include <string>

#include "field/actors/character_table.h"
#include "field/actors/current_ride.h"
#include "field/actors/drawing.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/stats.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFieldDamageFrames = 60, kRiseFrames = 24, kFlinchFrames = 16;
constexpr int kRed = 0xff6a7a, kAmber = 0xf0b040, kGreen = 0x68d088, kPanelColour = 0x101830;
constexpr int kWhite = 0xffffff, kRose = 0xff9aa2, kDamageTint = 0xd8283c;

/// The HP of a party member, for the row at the bottom of the screen.
struct Health {
    int member, hp, max_hp;
    // The product is computed in 64 bits so that it can't overflow. `max_hp` must not be 0, which
    // `party_health` ensures.
    int scaled_to(int full) const { return static_cast<int>(std::int64_t{full} * hp / max_hp); }
};

int health_colour(const Health& health) {
    // The division rounds down, so 74 of 300 HP gives 24 and red, while 75 of 300 gives 25 and
    // amber.
    const int percent = health.scaled_to(100);
    if (percent < 25) return kRed;
    return percent < 50 ? kAmber : kGreen;
}

void draw_member_health(GameLib& app, const Health& health, int x, int y) {
    constexpr int kHealthBarWidth = 96, kHeight = 5, kNameSize = 14, kDigitSize = 18;
    // At least one pixel stays filled: 2 of 300 HP would give 96 * 2 / 300 = 0.
    const int full = std::max(1, health.scaled_to(kHealthBarWidth));
    const auto top = static_cast<float>(y);
    const int font = setFont(app, kNameSize);
    setColor(app, kWhite);
    drawString_sub(app, get_chr_name(app, health.member), static_cast<float>(x), top, kOutlined);
    setFont(app, kDigitSize);
    setColor(app, health_colour(health));
    drawStringRight_sub(app, std::to_string(health.hp), static_cast<float>(x + kHealthBarWidth),
                        top - 3, kOutlined);
    setFont(app, font);
    fillRect_halfRGB(app, x, y + 18, kHealthBarWidth, kHeight, kPanelColour, 255);
    fillRect_halfRGB(app, x, y + 18, full, kHeight, health_colour(health), 255);
}

/// The HP of all party members.
struct PartyHealth {
    std::array<Health, 6> members{};
    std::size_t count = 0;
    // Stays true for an empty party, so no row is drawn then.
    bool is_full = true;
};
PartyHealth party_health(const GameLib& app) {
    PartyHealth party;
    for (int i = 0; i < saved::line_up.count && party.count < party.members.size(); ++i) {
        const int member = GetCharaID(app, i);
        // Negative entries are skipped without leaving a gap, so `count` can be lower than `i`.
        if (member < 0) continue;
        const int max_hp = std::max(1, chr_para_get(app, member, StatValue::max_hp));
        const int hp = std::clamp(get(app, saved::hp[member]), 0, max_hp);
        party.members[party.count] = {member, hp, max_hp};
        ++party.count;
        if (hp < max_hp) party.is_full = false;
    }
    return party;
}

/// Draws the HP of the party, unless all members are unhurt.
void draw_health_row(GameLib& app) {
    constexpr int kWidth = 108, kHeight = 34, kBottomY = 600, kTopY = 6;
    const PartyHealth party = party_health(app);
    if (party.is_full) return;
    const int width = kWidth * static_cast<int>(party.count), left = kCentreX - width / 2;
    // The row with the HP of the party moves to the top of the screen if it would cover the leader.
    const Vec2 leader = screen_position(app, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]);
    const int top = leader.y + 2 * kCellSize > kBottomY ? kTopY : kBottomY;
    fillRect_halfRGB(app, left - 12, top, width + 12, kHeight, kPanelColour, 225);
    for (std::size_t i = 0; i < party.count; ++i)
        draw_member_health(app, party.members[i], left + kWidth * static_cast<int>(i), top + 5);
}

void draw_field_damage(GameLib& app) {
    constexpr int kFontSize = 24, kNumberOffset = 56, kMaxAlpha = 80, kFadeFrames = 30;
    const int elapsed = kFieldDamageFrames - app.damage_display_frames;
    // A party that keeps walking is hurt several times a second. The red stays on between the hits,
    // because flashes at that rate make some people ill.
    const int alpha =
        kMaxAlpha * std::min<int>(app.damage_display_frames, kFadeFrames) / kFadeFrames;
    // The alpha stays at 80 until 30 frames are left and then falls evenly, for example to 40 at
    // 15 frames. It fills the top byte, above the colour.
    fill_screen(app, static_cast<std::uint32_t>(alpha << 24 | kDamageTint));
    const Vec2 at = screen_position(app, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]);
    const int font = setFont(app, kFontSize);
    setColor(app, kRose);
    // The number climbs one pixel per frame for 24 frames, then stays there until the countdown
    // ends.
    drawString_sub(app, "-" + std::to_string(app.displayed_damage), at.x + kCellSize / 2,
                   at.y - kNumberOffset - static_cast<float>(std::min(elapsed, kRiseFrames)),
                   kCentred | kOutlined);
    setFont(app, font);
}

}  // namespace

// A new hit during the animation restarts it and replaces the number; losses aren't added up.
void show_field_damage(GameLib& app, int loss) {
    app.damage_display_frames = kFieldDamageFrames;
    app.displayed_damage = loss;
}

int flinch_offset(const GameLib& app, int character) {
    const int elapsed = kFieldDamageFrames - app.damage_display_frames;
    if (character != app.plyIdx || app.damage_display_frames == 0 || elapsed >= kFlinchFrames)
        return 0;
    // The side changes every two frames: -4 at 0 and 1 elapsed frames, 4 at 2 and 3, then -4
    // again.
    return elapsed / 2 % 2 ? 4 : -4;
}

void draw_health(GameLib& app) {
    if (!on_foot(app)) return;
    if (app.damage_display_frames > 0) {
        draw_field_damage(app);
        // Lowered after drawing, so the first draw after a hit sees 0 elapsed frames. The early
        // return above leaves the countdown as it is.
        --app.damage_display_frames;
    }
    draw_health_row(app);
}

}  // namespace seirinki
