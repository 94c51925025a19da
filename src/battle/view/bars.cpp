#include "battle/view/bars.h"

#include <algorithm>
#include <cmath>

#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/positions.h"
#include "battle/view/battler_icons.h"
#include "battle/view/damage_numbers.h"
#include "battle/view/intents.h"
#include "data/engine/battle.h"
#include "data/tables/elements.h"
#include "effects/battle_view.h"
#include "effects/fighters.h"
#include "render/models.h"
#include "render/patterns.h"
#include "render/windows.h"
#include "runtime/animator.h"
#include "runtime/scene.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kUsualWidth = 75;

/// A member of the party thinks about its command.
bool party_chooses(const GameLib& app) {
    const int actor = acting_battler(app);
    return app.btl_pha == battle_phase::command && IsBtlPlayer(app, actor) &&
           !(app.btl_chr_flg[actor] & mark::prepared);
}

/// It looks at the enemies: while it chooses, and while it aims at them.
bool party_looks(const GameLib& app) {
    return app.btl_pha == battle_phase::line_up || party_chooses(app) ||
           (app.btl_pha == battle_phase::choose_enemy && app.tap_key_select);
}

void draw_gauge(GameLib& app, int idx, int hp, int x, int y, int width) {
    stat_gauge_draw_sub(app, hp, app.btl_chr_hp_max[idx], x, y, 0, kUsualWidth, width, 100, 100);
}

void draw_element(GameLib& app, int element, int x, int y, int size) {
    draw_ptn_sub(app, GDAT::emyZokuIconTbl[element], static_cast<float>(x), static_cast<float>(y),
                 size, size, 0);
}

struct Rect {
    int x, y, width, height;
};

int shared(const Rect& a, const Rect& b) {
    const int wide = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
    const int high = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
    return std::max(wide, 0) * std::max(high, 0);
}

int seen_height(const GameLib& app, int idx) {
    return static_cast<int>(static_cast<float>(app.btl_chr_height[idx]) * closeness(app));
}

int column_of(const GameLib& app, int idx) {
    return app.btl_chr_down_x[idx] + app.btl_chr_pos_ofs_x[idx];
}

/// How much of a bar would lie on the bodies of other enemies.
int on_others(const GameLib& app, int idx, const Rect& bar) {
    int sum = 0;
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        if (other == idx || app.btl_chr_alpha[other] <= 0 || app.btl_chr_hp[other] <= 0) continue;
        const int width = app.btl_chr_width[other], height = seen_height(app, other);
        sum += shared(bar, {column_of(app, other) - width / 2, app.btl_chr_down_y[other] - height,
                            width, height});
    }
    return sum;
}

/// Somebody who has gone to strike leaves its bar behind.
bool is_away(const GameLib& app, int idx) {
    constexpr float kStep = 0.4f;
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    const auto home = feet_of(app, idx, Feet::at_home);
    return model && home && std::abs(model->world_position().x - home->x) > kStep;
}

/// Whoever goes down has no use for a bar any more.
bool goes_down(const GameLib& app, int idx) {
    const rt::Animator* animator = model_animator(app, BtlChrObjIdxGet(app, idx));
    return animator && animator->state().name == "Death";
}

constexpr int kElement = 26;  ///< dots between an element and its bar

/// What an enemy plans stands between its bar and its icons, or at the bar's end where a body or
/// captions have that place. How far it lifts the icons.
int draw_plan(GameLib& app, int idx, const BarPlace& bar) {
    constexpr int kUnderCaptions = 132, kHigh = 28;
    const int width = EmyHpBarWidthGet(app, idx);
    if (!bar.below && bar.y >= kUnderCaptions)
        return draw_intent(app, idx, bar.x + width / 2 - 28, bar.y - 32) ? kHigh : 0;
    draw_intent(app, idx, bar.x + width + 4, bar.y - 10);
    return 0;
}

/// Bar, element, plan and icons of an enemy.
void BtlEmyStatusDraw(GameLib& app, int idx) {
    const BarPlace bar = bar_place(app, idx);
    const auto [x, y, below] = bar;
    const int width = EmyHpBarWidthGet(app, idx);
    const bool gone = app.btl_chr_flg2[idx] & mark2::doomed || app.btl_chr_flg[idx] & mark::opened;
    draw_gauge(app, idx, gone ? 0 : app.btl_chr_hp_write[idx], x, y, width);
    draw_element(app, app.btl_emy_zoku[idx - app.btl_ply_max], x - kElement, y - 8, 100);
    const int lifted = party_looks(app) ? draw_plan(app, idx, bar) : 0;
    if (!below && shows_word(app, idx)) return;  // which has the icons' place
    BtlChangeStatusDraw(app, idx, x + width / 2, y - 32 - lifted);
}

void BtlShoukanStatusDraw(GameLib& app, int idx) {
    constexpr int kLowest = 499, kWidth = 56;
    const int x = app.btl_chr_down_x[idx] + app.btl_chr_pos_ofs_x[idx];
    const int y = std::min(app.btl_chr_down_y[idx] - app.sys->screen_ofy - 10, kLowest);
    draw_element(app, app.btl_ply_zoku[idx], x - 42, y - 12, 50);
    draw_gauge(app, idx, app.btl_chr_hp_write[idx], x - 14, y, kWidth);
    BtlChangeStatusDraw(app, idx, x - 14, y + 6);
}

}  // namespace

BarPlace bar_place(const GameLib& app, int idx) {
    constexpr int kLowest = 506, kAboveHead = 14, kHigher = 14, kColumns = 3;
    constexpr int kHighest = 190, kTall = 190, kBelowFeet = 26, kAbovePanels = 486;
    constexpr int kBesideCommands = 182;  // whose buttons would cover it
    constexpr int kThick = 16;
    const bool column = app.btl_chr_size[idx] == enemy_size::column;
    const bool at_side = column && (app.btl_chr_area[idx] - kPartyAreas) % kColumns == 0;
    const int top = app.btl_chr_down_y[idx] - seen_height(app, idx) - kAboveHead;
    const int beside_head = std::min(top - (at_side ? kHigher : 0), kLowest);
    const int below_feet = std::min(app.btl_chr_down_y[idx] + kBelowFeet, kAbovePanels);
    const int width = EmyHpBarWidthGet(app, idx);
    int x = std::max(column_of(app, idx) - width / 2, kBesideCommands);
    const auto covers = [&](int left, int y) {
        return on_others(app, idx, {left - kElement, y - kThick / 2, width + kElement, kThick});
    };
    // Captions would cover the bar of a tall one, and on somebody else's body it would be theirs.
    const bool tall = top < kHighest && app.btl_chr_height[idx] > kTall;
    const bool below = tall || covers(x, beside_head) > covers(x, below_feet);
    const int y = below ? below_feet : beside_head;
    for (const int aside : {x - width / 2, x + width / 2, x - width, x + width}) {
        if (below && aside >= kBesideCommands && covers(aside, y) < covers(x, y)) x = aside;
    }
    return {x, y, below};
}

bool IsEmyStatusDraw(const GameLib& app, int idx) {
    return party_looks(app) || app.dam_bar_write_flg[idx];
}

int EmyHpBarWidthGet(const GameLib& app, int idx) {
    const int size = app.btl_chr_size[idx];
    if (size == enemy_size::whole || size == enemy_size::column) return 166;
    return size == enemy_size::block ? 100 : kUsualWidth;
}

void BtlScreenStatusDraw(GameLib& app) {
    for (const int area : SYSDAT::btlEmyStatusDrawAreaOrder) {
        const int idx = BtlAreaChrGet(app, area);
        if (idx < 0 || app.btl_chr_alpha[idx] <= 0 || !IsEmyStatusDraw(app, idx)) continue;
        if (is_away(app, idx) || goes_down(app, idx)) continue;
        const bool falls = app.btl_chr_flg[idx] & mark::falls && app.btl_chr_alpha_now[idx] == 1;
        if (app.btl_chr_hp[idx] > 0 || falls) BtlEmyStatusDraw(app, idx);
    }
    const bool all =
        party_chooses(app) || (app.btl_pha == battle_phase::choose_of_party && app.tap_key_select);
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0 && (all || app.dam_bar_write_flg[idx])) {
            BtlShoukanStatusDraw(app, idx);
        }
    }
}

}  // namespace seirinki
