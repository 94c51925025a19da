#include "battle/view/bars.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <utility>
#include <vector>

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
    stat_gauge_draw_sub(app, hp, app.btl_chr_hp_max[idx], x, y,
                        {.width = width, .frame_width = kUsualWidth});
}

void draw_element(GameLib& app, int element, int x, int y, int size) {
    draw_ptn_sub(app, GDAT::emyZokuIconTbl[element], static_cast<float>(x), static_cast<float>(y),
                 size, size);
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

constexpr int kThick = 16;           ///< what a bar takes from top to bottom
constexpr int kUnderCaptions = 132;  ///< there icons over a bar are still seen
constexpr int kOverBadges = 486;     ///< below stand what members suffer, and their panels
constexpr int kLowestBar = 462;      ///< with its element over the badges

/// What of bars and plans has a place in this frame.
class Signs {
  public:
    /// The first of these places that covers least of what is there already.
    Rect take(std::initializer_list<Rect> places) {
        const auto covered = [&](const Rect& place) {
            int sum = 0;
            for (const Rect& one : taken_) sum += shared(one, place);
            return sum;
        };
        return taken_.emplace_back(*std::ranges::min_element(places, {}, covered));
    }

  private:
    std::vector<Rect> taken_;
};

/// Where a bar would stand by itself, over its enemy's head or below the feet.
BarPlace place_alone(const GameLib& app, int idx) {
    constexpr int kAboveHead = 14, kHigher = 14, kColumns = 3;
    constexpr int kHighest = 190, kTall = 190, kBelowFeet = 26, kOverHair = 16;
    constexpr int kBesideCommands = 182;  // whose buttons would cover it
    const bool column = app.btl_chr_size[idx] == enemy_size::column;
    const bool at_side = column && (app.btl_chr_area[idx] - kPartyAreas) % kColumns == 0;
    const int top = app.btl_chr_down_y[idx] - seen_height(app, idx) - kAboveHead;
    const int beside_head = std::clamp(top - (at_side ? kHigher : 0), kUnderCaptions, kLowestBar);
    const int below_feet = std::min(app.btl_chr_down_y[idx] + kBelowFeet, kLowestBar);
    const int width = EmyHpBarWidthGet(app, idx);
    int x = std::max(column_of(app, idx) - width / 2, kBesideCommands);
    const auto covers = [&](int left, int y) {
        return on_others(app, idx, {left - kElement, y - kThick / 2, width + kElement, kThick});
    };
    // Captions would cover the bar of a tall one, and on somebody else's body it would be theirs.
    const bool tall =
        top < kUnderCaptions - kOverHair || (top < kHighest && app.btl_chr_height[idx] > kTall);
    const bool below = tall || covers(x, beside_head) > covers(x, below_feet);
    const int y = below ? below_feet : beside_head;
    for (const int aside : {x - width / 2, x + width / 2, x - width, x + width}) {
        if (below && aside >= kBesideCommands && covers(aside, y) < covers(x, y)) x = aside;
    }
    return {x, y, below};
}

/// In a crowd one bar stands below another, or above it where the party's panels are near.
BarPlace place_in_crowd(const GameLib& app, int idx, Signs& signs) {
    constexpr int kNearPanels = 420, kStep = kThick + 4;
    BarPlace bar = place_alone(app, idx);
    const int step = bar.y < kNearPanels ? kStep : -kStep;
    const auto moved = [&](int down) {
        return Rect{bar.x - kElement, bar.y - kThick / 2 + down,
                    EmyHpBarWidthGet(app, idx) + kElement, kThick};
    };
    bar.y = signs.take({moved(0), moved(step), moved(2 * step), moved(-step), moved(-2 * step)}).y +
            kThick / 2;
    return bar;
}

/// The cells in which enemies stand, a bit for each.
int cells_taken(const GameLib& app) {
    int cells = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const int cell = app.btl_chr_area[idx] - kPartyAreas;
        if (app.btl_chr_hp[idx] > 0 && cell >= 0) cells |= 1 << cell;
    }
    return cells;
}

/// Where an enemy's bar is, from its feet; with its model it comes and goes.
class SettledBar : public rt::Component {
  public:
    int right = 0, down = 0;
    bool below = false;
    int cells = 0;  ///< those that were taken when it settled; 0 while everybody moves
};

SettledBar* settled_bar(const GameLib& app, int idx) {
    rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    if (!model) return nullptr;
    SettledBar* bar = model->get<SettledBar>();
    return bar ? bar : &model->add<SettledBar>();
}

/// Bars keep their places beside their enemies, whatever moves, until somebody has come or gone and
/// the party looks at everybody anew.
void settle_bars(const GameLib& app) {
    const int cells = cells_taken(app);
    const bool at_rest = party_looks(app) && closeness(app) == 1;
    std::vector<std::pair<int, SettledBar*>> bars;
    for (const int area : SYSDAT::btlEmyStatusDrawAreaOrder) {
        const int idx = BtlAreaChrGet(app, area);
        if (idx < app.btl_ply_max || app.btl_chr_hp[idx] < 1) continue;
        if (SettledBar* bar = settled_bar(app, idx)) bars.emplace_back(idx, bar);
    }
    const bool settled = std::ranges::all_of(bars, [&](const auto& one) {
        return at_rest ? one.second->cells == cells : one.second->cells != 0;
    });
    if (settled) return;
    Signs signs;
    for (const auto& [idx, bar] : bars) {
        const auto [x, y, below] = place_in_crowd(app, idx, signs);
        bar->right = x - app.btl_chr_down_x[idx];
        bar->down = y - app.btl_chr_down_y[idx];
        bar->below = below;
        bar->cells = at_rest ? cells : 0;
    }
}

/// What an enemy plans stands between its bar and its icons, below a bar that is below its feet, or
/// at the bar's end where captions have the place above. How far it lifts the icons.
int draw_plan(GameLib& app, int idx, const BarPlace& bar, Signs& signs) {
    constexpr int kWide = 56, kHigh = 28, kAbove = 32, kBelow = 9, kBeside = 10;
    constexpr int kFilled = kAbove - kThick / 2;
    if (!intent_of(app, idx)) return 0;
    const int width = EmyHpBarWidthGet(app, idx), middle = bar.x + (width - kWide) / 2;
    const Rect above{middle, bar.y - kAbove, kWide, kFilled};
    const Rect below{middle, bar.y + kBelow, kWide, kFilled};
    const Rect after{bar.x + width + 4, bar.y - kBeside, kWide, kFilled};
    const Rect before{bar.x - kElement - kWide, bar.y - kBeside, kWide, kFilled};
    const int highest = kUnderCaptions + (count_icons(app, idx) > 0 ? kHigh : 0);
    const Rect place = bar.below          ? bar.y + kBelow + kHigh > kOverBadges
                                                ? signs.take({after, before})
                                                : signs.take({below, after, before})
                                : bar.y >= highest ? signs.take({above, after, before})
                                          : signs.take({after, before});
    draw_intent(app, idx, place.x, place.y);
    return place.y == above.y ? kHigh : 0;
}

/// Bar, element, plan and icons of an enemy.
void BtlEmyStatusDraw(GameLib& app, int idx, const BarPlace& bar, Signs& signs) {
    const auto [x, y, below] = bar;
    const int width = EmyHpBarWidthGet(app, idx);
    const bool gone = app.btl_chr_flg2[idx] & mark2::doomed || app.btl_chr_flg[idx] & mark::opened;
    draw_gauge(app, idx, gone ? 0 : app.btl_chr_hp_write[idx], x, y, width);
    draw_element(app, app.btl_emy_zoku[idx - app.btl_ply_max], x - kElement, y - 8, 100);
    const int lifted = party_looks(app) ? draw_plan(app, idx, bar, signs) : 0;
    if (!below && shows_word(app, idx)) return;  // which has the icons' place
    BtlChangeStatusDraw(app, idx, x + width / 2, y - 32 - lifted);
}

/// Whether an enemy has a bar now.
bool has_bar(const GameLib& app, int idx) {
    if (idx < 0 || app.btl_chr_alpha[idx] <= 0 || !IsEmyStatusDraw(app, idx)) return false;
    if (is_away(app, idx) || goes_down(app, idx)) return false;
    const bool falls = app.btl_chr_flg[idx] & mark::falls && app.btl_chr_alpha_now[idx] == 1;
    return app.btl_chr_hp[idx] > 0 || falls;
}

void BtlShoukanStatusDraw(GameLib& app, int idx) {
    constexpr int kWidth = 56;
    const int x = app.btl_chr_down_x[idx] + app.btl_chr_pos_ofs_x[idx];
    const int y = std::min(app.btl_chr_down_y[idx] - app.sys->screen_ofy - 10, kLowestBar);
    draw_element(app, app.btl_ply_zoku[idx], x - 42, y - 12, 50);
    draw_gauge(app, idx, app.btl_chr_hp_write[idx], x - 14, y, kWidth);
    BtlChangeStatusDraw(app, idx, x - 14, y + 6);
}

}  // namespace

BarPlace bar_place(const GameLib& app, int idx) {
    const SettledBar* bar = settled_bar(app, idx);
    if (!bar || !bar->cells) return place_alone(app, idx);
    const float nearer = bar->below ? 1 : closeness(app);  // heads rise when the camera comes close
    const int down = static_cast<int>(static_cast<float>(bar->down) * nearer);
    return {app.btl_chr_down_x[idx] + bar->right,
            std::clamp(app.btl_chr_down_y[idx] + down, 0, kLowestBar), bar->below};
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
    settle_bars(app);
    Signs signs;
    std::vector<std::pair<int, BarPlace>> bars;
    for (const int area : SYSDAT::btlEmyStatusDrawAreaOrder) {
        const int idx = BtlAreaChrGet(app, area);
        if (!has_bar(app, idx)) continue;
        const BarPlace bar = bars.emplace_back(idx, bar_place(app, idx)).second;
        signs.take({{bar.x - kElement, bar.y - kThick / 2, EmyHpBarWidthGet(app, idx) + kElement,
                     kThick}});
    }
    for (const auto& [idx, bar] : bars) BtlEmyStatusDraw(app, idx, bar, signs);
    const bool all =
        party_chooses(app) || (app.btl_pha == battle_phase::choose_of_party && app.tap_key_select);
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0 && (all || app.dam_bar_write_flg[idx])) {
            BtlShoukanStatusDraw(app, idx);
        }
    }
}

}  // namespace seirinki
