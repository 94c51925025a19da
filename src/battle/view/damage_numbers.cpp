#include "battle/view/damage_numbers.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <iterator>
#include <string_view>

#include "battle/actions/damage_requests.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/view/hp_bars.h"
#include "data/tables/ailments.h"
#include "data/tables/battle_effects.h"
#include "data/tables/numbers.h"
#include "effects/battle_effects.h"
#include "effects/battle_view.h"
#include "effects/requests.h"
#include "render/colours.h"
#include "render/numbers.h"
#include "render/patterns.h"
#include "render/text.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

using namespace request_column;

constexpr int kDigitPattern = 314, kDigitWidth = 27;
constexpr float kNumberHeight = 14;  ///< height at which numbers start, above `number_position`

/// Rows of `btl_ptn_col_tbl`.
enum Tint {
    kDefaultTint = 0,
    kCriticalTint = 1,
    kHealingTint = 2,
    kEpGainTint = 3,
    kGaugeTint = 4,
    kEpLossTint = 5
};

bool is_ep_loss(int kind) { return kind == damage_kind::ep || kind == damage_kind::ep_loss; }

int loss_tint(int kind) {
    if (kind == damage_kind::gauge) return kGaugeTint;
    if (kind == damage_kind::critical || kind == damage_kind::non_lethal_critical)
        return kCriticalTint;
    return is_ep_loss(kind) ? kEpLossTint : kDefaultTint;
}

int gain_tint(int kind) {
    if (kind == damage_kind::gauge || kind == damage_kind::gauge_gain) return kGaugeTint;
    return kind == damage_kind::ep || kind == damage_kind::ep_gain ? kEpGainTint : kHealingTint;
}

bool is_number_hidden(int kind) {
    using namespace damage_kind;
    constexpr int kHiddenKinds[] = {hidden_hp, hidden_gauge, hidden_ep, quiet_gauge,
                                    unguarded_gauge};
    return std::ranges::count(kHiddenKinds, kind) > 0;
}

/// Returns how much of a request's display time has passed, from 0 to 1.
float display_progress(const GameLib& app, std::size_t entry) {
    const auto& row = app.req_dam_tbl[entry];
    const int duration_frames = std::clamp<int>(row[total_frames], 1, kDamageFrames);
    return std::clamp(
        1 - static_cast<float>(row[remaining_frames]) / static_cast<float>(duration_frames), 0.0f,
        1.0f);
}

/// Draws a digit with an additional dark outline, because its own outline isn't sufficient in front
/// of a white dress.
void draw_digit(GameLib& app, int digit, float x, float y, int tint, int size = 100) {
    // Violet replaces dark purple, which is hard to read with the dark outline.
    constexpr int kOutlineColour = 0x101430, kViolet = 0xd884ff;
    constexpr float kOutlineWidth = 2.5f;
    const auto draw = [&](const Vec2& offset, int colour) {
        draw_ptn_sub_rgb(app, kDigitPattern + digit, x + offset.x, y + offset.y, size, size, 0,
                         colour, 100);
    };
    for (const float side : {-kOutlineWidth, kOutlineWidth}) {
        draw({side, 0}, kOutlineColour);
        draw({0, side}, kOutlineColour);
    }
    draw({0, 0}, tint == kEpLossTint ? kViolet : GDAT::btl_ptn_col_tbl[tint]);
}

/// Returns x of the last digit of a number that is centred on `centre`. The digit starts one digit
/// width before the end of the number.
float last_digit_x(float centre, int digits, float digit_width = kDigitWidth) {
    return centre + digit_width * static_cast<float>(digits - 2) / 2;
}

/// Moves the centre of a number of this width so that the whole number is on the screen.
float centre_on_screen(const GameLib& app, float centre, float width) {
    const auto screen_width = static_cast<float>(app.sys->screen_width - 2 * app.sys->screen_ofx);
    return std::clamp(centre, width / 2, screen_width - width / 2);
}

void BtlDamageNumDrawF(GameLib& app, std::int64_t number, float centre, float y, int tint) {
    float x = last_digit_x(centre, kazu_keta_get(number));
    std::int64_t remaining = number;
    do {
        draw_digit(app, static_cast<int>(remaining % 10), x, y, tint);
        x -= kDigitWidth;
        remaining /= 10;
    } while (remaining > 0);
}

/// Draws a number whose digits bounce one after the other.
void BtlDamageNumDrawAnimetion(GameLib& app, std::size_t entry, int digits, float centre, float y,
                               int tint) {
    constexpr float kHopFrames = 30;
    float x = last_digit_x(centre, digits);
    int remaining_digits = digits;
    for (const auto& [digit, hop, delay] : app.btl_dam_moji[entry]) {
        const bool has_started = hop != -1;
        if (has_started && digit >= 0 && remaining_digits > 0) {
            --remaining_digits;
            const float up = BezieDamageMoveGet(static_cast<float>(hop) / kHopFrames);
            draw_digit(app, digit, x, y - up, tint);
        }
        x -= kDigitWidth;
    }
}

/// Returns the position from which a battler's numbers start, which is low enough to leave the
/// battler's face visible.
Vec2 number_position(const GameLib& app, int idx) {
    // A party member's numbers start at the member's feet, where they cover neither the member's
    // face nor the attacker's.
    constexpr float kMaxY = 476, kMemberHeight = 8, kMemberOffset = 32;
    constexpr float kAboveFeet = 0.12f;  // as a fraction of an enemy's height
    constexpr int kDigitHeight = 24;
    const gameSystem& sys = *app.sys;
    float x = static_cast<float>(app.btl_chr_down_x[idx] - sys.screen_ofx);
    float y = static_cast<float>(app.btl_chr_down_y[idx] - sys.screen_ofy);
    if (IsBtlEnemy(app, idx)) {
        x += app.btl_chr_dam_ofx[idx];
        y += static_cast<float>(app.btl_chr_dam_ofy[idx]) -
             kAboveFeet * camera_zoom(app) * static_cast<float>(app.btl_chr_dam_posY[idx]);
        y = std::min(y, static_cast<float>(plate_top(app, idx) - sys.screen_ofy - kDigitHeight));
    } else {
        x -= kMemberOffset;
        y -= kMemberHeight;
    }
    return {x, std::min(y, kMaxY)};
}

/// The total damage of several consecutive hits on one target, which is shown as one number.
struct DamageSum {
    std::int64_t damage = 0;
    int hits = 0;
    /// Whether another of these hits is also shown. In that case, only the last one displays the
    /// total.
    bool is_continued = false;
};

bool is_hp_loss(const GameLib& app, std::size_t entry) {
    const int kind = app.req_dam_tbl[entry][request_column::kind];
    return app.req_dam_tbl_num[entry] < 0 && !is_number_hidden(kind) && !is_ep_loss(kind) &&
           kind != damage_kind::gauge;
}

DamageSum sum_hits(const GameLib& app, std::size_t entry) {
    const auto& last = app.req_dam_tbl[entry];
    DamageSum sum;
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.dam_req_idx_max); ++i) {
        const auto& row = app.req_dam_tbl[i];
        const bool is_waiting = is_request_pending(app, static_cast<int>(i));
        if (row[target] != last[target] || is_waiting || !is_hp_loss(app, i)) continue;
        sum.damage -= app.req_dam_tbl_num[i];  // the amount of a loss is negative
        ++sum.hits;
        const bool is_visible = row[remaining_frames] >= 0;
        // A later hit has been shown for fewer frames.
        const bool is_later_hit = row[elapsed_frames] == last[elapsed_frames]
                                      ? i > entry
                                      : row[elapsed_frames] < last[elapsed_frames];
        if (is_visible && is_later_hit) sum.is_continued = true;
    }
    return sum;
}

/// Draws the total of several hits. The number grows briefly with every hit, and is larger the more
/// hits there were.
void draw_total(GameLib& app, std::size_t entry, const DamageSum& sum, const Vec2& from, int tint) {
    constexpr float kGrowth = 40, kFrames = 8, kMaxSize = 140, kSizePerHit = 6;
    const auto frames_shown = static_cast<float>(app.req_dam_tbl[entry][elapsed_frames]);
    const float size = std::min(kMaxSize, 100 + kSizePerHit * static_cast<float>(sum.hits)) +
                       kGrowth * std::max(0.0f, 1 - frames_shown / kFrames);
    const float width = kDigitWidth * size / 100;
    const int digits = kazu_keta_get(sum.damage);
    const float centre = centre_on_screen(app, from.x, static_cast<float>(digits) * width);
    float x = last_digit_x(centre, digits, width);
    for (std::int64_t remaining = sum.damage; remaining > 0; remaining /= 10, x -= width) {
        draw_digit(app, static_cast<int>(remaining % 10), x, from.y - kNumberHeight, tint,
                   static_cast<int>(size));
    }
}

void draw_damage(GameLib& app, std::size_t entry, std::int64_t number, const Vec2& from, int tint) {
    constexpr int kMaxShortDigits = 3;  // numbers with at most this many digits bounce as a whole
    const int digits = kazu_keta_get(number);
    const Point2 offset = GDAT::multi_dam_pos[app.req_dam_tbl[entry][position]];
    // The wider several numbers are, the further they are apart.
    const float x = centre_on_screen(app, from.x + static_cast<float>(digits) * offset.x / 8,
                                     static_cast<float>(digits * kDigitWidth));
    const float y = from.y + offset.y / 3;  // so that faces stay visible
    if (digits > kMaxShortDigits && IsBtlEffectDrawOk(app)) {
        constexpr float kLowered = 5;  // leaves room for the digits to bounce
        BtlDamageNumDrawAnimetion(app, entry, digits, x, y + kLowered, tint);
    } else {
        const float hop_height = BezieDamageMoveGet(display_progress(app, entry));
        BtlDamageNumDrawF(app, number, x, y - kNumberHeight - hop_height, tint);
    }
}

bool is_stat_change(int kind) {
    return kind >= damage_kind::raised_stat_marker &&
           kind - damage_kind::lowered_stat_marker < stat_id::count;
}

/// Returns how many stat changes of the same battler were requested before this one.
int count_earlier_stat_changes(const GameLib& app, std::size_t entry) {
    int count = 0;
    for (std::size_t i = 0; i < entry; ++i) {
        const auto& row = app.req_dam_tbl[i];
        const bool is_same_battler = row[target] == app.req_dam_tbl[entry][target];
        if (is_same_battler && is_stat_change(row[kind]) && app.req_dam_tbl_num[i] == 0) ++count;
    }
    return count;
}

/// Returns the position of a battler's first stat change, relative to the battler's numbers. It is
/// beside the head, where stat changes cover no face.
Vec2 stat_change_offset(const GameLib& app, int idx) {
    constexpr int kMaxWidth = 140;  // leaves an enemy's face and number visible
    constexpr float kHeadXOffset = 62, kHeadYOffset = 32;
    if (!IsBtlEnemy(app, idx)) return {kHeadXOffset, -kHeadYOffset};
    return Vec2(std::min<int>(app.btl_chr_width[idx], kMaxWidth) / 2, 0);
}

/// Draws a stat change as a letter and an arrow, which move up if the stat is raised and down if it
/// is lowered. Several stat changes are shown in a row.
void draw_stat_change(GameLib& app, std::size_t entry, const Vec2& number_position) {
    const int idx = app.req_dam_tbl[entry][target];
    if (app.btl_chr_hp_write[idx] < 1) return;  // not shown for fallen battlers
    const Vec2 from = number_position + stat_change_offset(app, idx);
    constexpr int kUpArrow = 281, kDownArrow = 282, kSize = 84, kChangesPerRow = 5;
    constexpr float kRiseDistance = 10, kAboveNumber = 40, kLetterWidth = 36, kSpacing = 58;
    // There is a kind of marker for each stat and direction.
    const int marker = app.req_dam_tbl[entry][kind];
    const bool is_raised = marker < damage_kind::lowered_stat_marker;
    const int stat =
        marker - (is_raised ? damage_kind::raised_stat_marker : damage_kind::lowered_stat_marker);
    const float progress = display_progress(app, entry);
    const float x = from.x + kSpacing * static_cast<float>(count_earlier_stat_changes(app, entry) %
                                                           kChangesPerRow);
    const float y = from.y - kAboveNumber - kRiseDistance * (is_raised ? progress : 1 - progress);
    draw_ptn_sub(app, GDAT::btl_stat_updown_icon[stat], x, y, kSize, kSize);
    draw_ptn_sub(app, is_raised ? kUpArrow : kDownArrow, x + kLetterWidth, y, kSize, kSize);
}

constexpr std::string_view kMissText = "MISS";
constexpr float kMinTextY = 106;

/// Returns the height (y) at which words such as CRITICAL start, above an enemy's head.
float text_start_y(const GameLib& app, int idx) {
    constexpr float kAboveHead = 12;
    const float height = static_cast<float>(app.btl_chr_height[idx]) * camera_zoom(app);
    return static_cast<float>(app.btl_chr_down_y[idx]) - height - kAboveHead;
}

struct ResultText {
    std::string_view text;
    int colour;
};
ResultText result_text(int kind) {
    using namespace damage_kind;
    switch (kind) {
        case nothing:
            return {};
        case critical_marker:
        case follow_up_critical_marker:
            return {"CRITICAL", 0xffd166};
        case weakness_marker:
            return {"WEAK POINT", 0xff9a76};
        case overkill_marker:
            return {"OVERKILL", 0xff7d9d};
        case guarded:
            return {"GUARD", 0x9ad0ff};
        default:
            return {kMissText, 0xdfe6ff};
    }
}

/// Whether a number already shows that this action has hurt a battler.
bool has_damage_number(const GameLib& app, int battler) {
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.dam_req_idx_max); ++i) {
        const auto& row = app.req_dam_tbl[i];
        if (row[target] == battler && row[remaining_frames] >= 0 && is_hp_loss(app, i)) return true;
    }
    return false;
}

/// Whether another sign of this kind will still be shown for the same target. Of several signs that
/// are already being shown, only those after the entry `after` count.
bool is_repeated_later(const GameLib& app, int battler, int kind, std::size_t after) {
    for (std::size_t i = 0; i < static_cast<std::size_t>(app.dam_req_idx_max); ++i) {
        const auto& row = app.req_dam_tbl[i];
        const bool is_same_sign = row[target] == battler && row[request_column::kind] == kind &&
                                  app.req_dam_tbl_num[i] == 0;
        const bool is_over = row[remaining_frames] < 0;
        const bool has_started = row[elapsed_frames] > 0;
        if (i == after || !is_same_sign || is_over) continue;
        if (has_started ? i > after : row[wait] > 0) return true;
    }
    return false;
}

/// Returns the height (y) at which a word starts. MISS is drawn where a number would be, because it
/// would be hard to read in front of a pale giant's head.
float word_start_y(const GameLib& app, int idx, bool is_miss, float number_y) {
    constexpr float kMemberTextHeight = 68, kMissTextHeight = 24;
    if (is_miss) return number_y - kMissTextHeight;
    return IsBtlEnemy(app, idx) ? text_start_y(app, idx) : number_y - kMemberTextHeight;
}

/// Draws a word such as CRITICAL, which rises from the battler.
void draw_word(GameLib& app, std::size_t entry, int kind, const Vec2& from) {
    constexpr float kRise = 30;
    constexpr int kSize = 24, kMissSize = 36, kOutline = 0x1b2148;
    const int idx = app.req_dam_tbl[entry][target];
    const ResultText result = result_text(kind);
    const bool is_miss = result.text == kMissText;
    if (kind == damage_kind::overkill_marker && is_repeated_later(app, idx, kind, entry)) return;
    // The attack itself has hit. Only an additional effect, such as an ailment, has missed.
    if (is_miss && has_damage_number(app, idx)) return;
    const float y = word_start_y(app, idx, is_miss, from.y) - kRise * display_progress(app, entry);
    const int previous_font_size = app.sys->font_size;
    setFont(app, is_miss ? kMissSize : kSize);
    setColor(app, result.colour);
    app.huti_col = kOutline;
    drawString_sub(app, result.text, from.x, std::max(y, kMinTextY), kCentred | kOutlined);
    setFont(app, previous_font_size);
}

/// Draws a request without an amount.
void draw_result(GameLib& app, std::size_t entry, int kind, const Vec2& from) {
    if (kind == damage_kind::zero) return draw_damage(app, entry, 0, from, kDefaultTint);
    if (is_stat_change(kind)) return draw_stat_change(app, entry, from);
    draw_word(app, entry, kind, from);
}

/// Draws the loss of HP, EP or gauge. Several hits on the same target are drawn as one number.
void draw_loss(GameLib& app, std::size_t entry, std::int64_t number, const Vec2& from) {
    const int tint = loss_tint(app.req_dam_tbl[entry][kind]);
    if (is_hp_loss(app, entry)) {
        const DamageSum sum = sum_hits(app, entry);
        if (sum.is_continued) return;
        if (sum.hits > 1) return draw_total(app, entry, sum, from, tint);
    }
    draw_damage(app, entry, number, from, tint);
}

void draw_request(GameLib& app, std::size_t entry) {
    constexpr int kGaugeUnit = 14;
    constexpr float kRise = 50;
    const auto& row = app.req_dam_tbl[entry];
    if (row[target] == -1 || row[remaining_frames] < 0 || row[elapsed_frames] == 0) return;
    const std::int64_t amount = app.req_dam_tbl_num[entry];
    const bool is_marker = amount == 0;
    const Vec2 from = number_position(app, row[target]);
    if (is_marker) return draw_result(app, entry, row[kind], from);
    if (is_number_hidden(row[kind])) return;
    const std::int64_t number =
        std::abs(amount) / (row[kind] == damage_kind::gauge ? kGaugeUnit : 1);
    if (amount < 0) return draw_loss(app, entry, number, from);
    BtlDamageNumDrawF(app, number, from.x, from.y - kRise * display_progress(app, entry),
                      gain_tint(row[kind]));
}

constexpr int kSmallOverkillEffect = 703;

bool has_detailed_effects(const GameLib& app) {
    constexpr int kAllEffects = 1;
    return graphics_quality(app) != GraphicsQuality::low &&
           get(app, saved::option_battle_effects) == kAllEffects;
}

/// Whether a sign for an overkill of this battler is still waiting to be shown.
bool is_overkill_pending(const GameLib& app, int battler) {
    const std::size_t end = app.req_dam_tbl.size();  // after all signs that have started
    return is_repeated_later(app, battler, damage_kind::overkill_marker, end);
}

}  // namespace

float BezieDamageMoveGet(float progress) {
    // A high hop in the first half, then a low one until 80 % of the time are over.
    const auto hop = [](float fraction) { return 4 * fraction * (1 - fraction); };
    if (progress <= 0.5f) return 40 * hop(progress * 2);
    return progress <= 0.8f ? 8 * hop((progress - 0.5f) / 0.3f) : 0;
}

void BtlDamageDraw(GameLib& app) {
    for (int i = 0; i < app.dam_req_idx_max; ++i) draw_request(app, static_cast<std::size_t>(i));
}

void show_result_effect(GameLib& app, int target, int kind) {
    using namespace damage_kind;
    constexpr int kEdgeArea = 26, kEdgeOffset = -90;
    struct ResultEffect {
        int kind, effect_id;
        int y_offset = 0;
        bool is_wide = false;  // has to move away from the edge of the screen
    };
    constexpr ResultEffect kEffects[] = {
        {.kind = critical_marker, .effect_id = 85, .is_wide = true},
        {.kind = follow_up_critical_marker, .effect_id = 85, .y_offset = 60, .is_wide = true},
        {.kind = overkill_marker, .effect_id = 86, .is_wide = true},
        {.kind = weakness_marker, .effect_id = 488, .y_offset = 100},
        {.kind = guarded, .effect_id = 998}};
    const auto* effect = std::ranges::find(kEffects, kind, &ResultEffect::kind);
    if (effect == std::end(kEffects)) return;
    if (kind == overkill_marker && is_overkill_pending(app, target)) return;
    const bool is_small = kind == overkill_marker && !has_detailed_effects(app);
    const bool is_at_edge = app.btl_chr_area[target] == kEdgeArea;
    efe_pos_set(app, target);
    const auto& [x, y, z] = app.efe_pos;
    effect_request_sub(app, {.effect_id = is_small ? kSmallOverkillEffect : effect->effect_id,
                             .x = x + (is_at_edge && effect->is_wide ? kEdgeOffset : 0),
                             .y = y + effect->y_offset,
                             .z = z,
                             .battler = target,
                             .in_background = true});
}

void update_digits(GameLib& app) {
    constexpr int kLastHopFrame = 27, kHopFrames = 30;
    const int step = battle_speed(app);
    for (std::size_t entry = 0; entry < static_cast<std::size_t>(app.dam_req_idx_max); ++entry) {
        const auto& row = app.req_dam_tbl[entry];
        const bool is_over = row[remaining_frames] < 0;
        const bool has_started = row[elapsed_frames] > 0;
        for (auto& [digit, hop, delay] : app.btl_dam_moji[entry]) {
            if (is_over) {
                digit = hop = -1;
                delay = 0;
            } else if (has_started && delay > 0) {
                delay = static_cast<std::int8_t>(std::max(delay - step, 0));
            } else if (has_started && hop != -1 && hop <= kLastHopFrame) {
                hop = static_cast<std::int8_t>(std::min(hop + step, kHopFrames));
            }
        }
    }
}

}  // namespace seirinki
