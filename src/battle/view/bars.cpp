#include "battle/view/bars.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/positions.h"
#include "battle/view/battler_icons.h"
#include "battle/view/damage_numbers.h"
#include "battle/view/intents.h"
#include "battle/view/target_panel.h"
#include "data/engine/battle.h"
#include "data/tables/elements.h"
#include "effects/battle_view.h"
#include "effects/fighters.h"
#include "render/models.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/windows.h"
#include "runtime/animator.h"
#include "runtime/scene.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kUsualWidth = 75;

/// Whether a command is being chosen for a party member.
bool party_chooses(const GameLib& app) {
    const int actor = acting_battler(app);
    return app.btl_pha == battle_phase::command && IsBtlPlayer(app, actor) &&
           !(app.btl_chr_flg[actor] & mark::prepared);
}

/// Whether the player needs to see all information about the enemies: while choosing a command, and
/// while choosing one of them as a target.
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

/// Whether a battler has left its place to attack. Its bar is hidden until it is back.
bool is_away(const GameLib& app, int idx) {
    constexpr float kStep = 0.4f;
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    const auto home = feet_of(app, idx, Feet::at_home);
    return model && home && std::abs(model->world_position().x - home->x) > kStep;
}

/// Whether a battler is falling down. Its bar is no longer shown.
bool goes_down(const GameLib& app, int idx) {
    const rt::Animator* animator = model_animator(app, BtlChrObjIdxGet(app, idx));
    return animator && animator->state().name == "Death";
}

/// Whether an enemy currently has a bar.
bool has_bar(const GameLib& app, int idx) {
    if (idx < 0 || app.btl_chr_alpha[idx] <= 0 || !IsEmyStatusDraw(app, idx)) return false;
    if (is_away(app, idx) || goes_down(app, idx)) return false;
    const bool falls = app.btl_chr_flg[idx] & mark::falls && app.btl_chr_alpha_now[idx] == 1;
    return app.btl_chr_hp[idx] > 0 || falls;
}

constexpr int kRim = 4, kBarHigh = 11, kRowHigh = 29;  ///< sizes of the parts of a plate, in pixels
constexpr int kElementWide = 25, kPlanWide = 57, kIconWide = 38, kInRow = 3;
constexpr int kBelowFeet = 4;

/// The plate that shows all information about an enemy: its HP bar, and below it the enemy's
/// element, plan and up to three icons, with a second row for more icons. If the enemy has neither
/// a plan nor icons, there is only the bar.
struct Plate {
    int x = 0, y = 0, width = 0, height = 0;
    int row = 0;  ///< width of the row with element, plan and icons; 0 if there is no such row
};

int shared(const Plate& a, const Plate& b) {
    const int wide = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
    const int high = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
    return std::max(wide, 0) * std::max(high, 0);
}

int column_of(const GameLib& app, int idx) {
    return app.btl_chr_down_x[idx] + app.btl_chr_pos_ofs_x[idx];
}

bool shows_plan(const GameLib& app, int idx) { return party_looks(app) && intent_of(app, idx); }

/// Stores on an enemy's model where its plate is: the offset from the enemy's feet to the middle of
/// the plate's top edge, in pixels.
class Hook : public rt::Component {
  public:
    int right = 0, down = kBelowFeet;
};

Hook* hook_of(const GameLib& app, int idx) {
    rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    if (!model) return nullptr;
    Hook* hook = model->get<Hook>();
    return hook ? hook : &model->add<Hook>();
}

/// Returns an enemy's plate in the size that it needs. Its position is calculated later.
Plate unhung_plate(const GameLib& app, int idx) {
    const int icons = drawn_icons(app, idx), plan = shows_plan(app, idx) ? kPlanWide : 0;
    const int row = plan || icons ? kElementWide + plan + std::min(icons, kInRow) * kIconWide : 0;
    const int rows = icons > kInRow ? 2 : row > 0;
    return {.width = std::max(row, EmyHpBarWidthGet(app, idx)) + 2 * kRim,
            .height = kBarHigh + rows * kRowHigh + 2 * kRim,
            .row = row};
}

/// Returns how far down (y) plates may reach: to the party's panels, or to the icons above the
/// panels if any member has some.
int lowest(const GameLib& app) {
    constexpr int kPanels = 513, kSuffered = 486;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (count_icons(app, idx) > 0) return app.sys->screen_ofy + kSuffered;
    }
    return app.sys->screen_ofy + kPanels;
}

Plate hung(const GameLib& app, int idx, Plate plate, int right, int down) {
    const auto [buttons_right, buttons_bottom] =
        get(app, place::option_commands_left) ? std::pair{188, 450} : std::pair{152, 400};
    plate.x = column_of(app, idx) + right - plate.width / 2;
    plate.y = app.btl_chr_down_y[idx] + down;
    if (plate.x + plate.width > panels_left(app))
        plate.y = std::min(plate.y, lowest(app) - plate.height);
    if (plate.y < buttons_bottom) plate.x = std::max(plate.x, buttons_right);
    return plate;
}

/// Returns how much a plate would cover of enemies' figures and of other plates. Faces and plates
/// have more weight.
int covered(const GameLib& app, const Plate& plate, const std::vector<Plate>& others) {
    constexpr int kWidest = 100, kHighest = 80;
    int sum = 0;
    for (const Plate& other : others) sum += 4 * shared(plate, other);
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) continue;
        const int width = std::min<int>(app.btl_chr_width[idx], kWidest);
        const int height = app.btl_chr_height[idx];
        Plate figure{column_of(app, idx) - width / 2, app.btl_chr_down_y[idx] - height, width,
                     height};
        sum += shared(plate, figure);
        figure.height = std::min(height * 2 / 3, kHighest);
        sum += 2 * shared(plate, figure);
    }
    return sum;
}

/// Calculates the positions of all plates. A plate hangs below its enemy's feet. If enemies stand
/// close together, it is moved a little, so that it covers no face and no other plate. While a
/// battler acts, plates stay where they are.
void hang_plates(const GameLib& app) {
    constexpr int kStep = 8, kFarthest = 5, kWay = 12;
    if (!party_looks(app) || closeness(app) != 1) return;
    std::vector<Plate> plates;
    for (const int area : SYSDAT::btlEmyStatusDrawAreaOrder) {
        const int idx = BtlAreaChrGet(app, area);
        Hook* hook = has_bar(app, idx) ? hook_of(app, idx) : nullptr;
        if (!hook) continue;
        const Plate plate = unhung_plate(app, idx);
        int least = std::numeric_limits<int>::max();
        const int highest = std::max<int>(app.btl_chr_height[idx] / 2 / kStep, kFarthest);
        for (int up = 0; up <= highest; ++up) {
            for (int right = -kFarthest; right <= kFarthest; ++right) {
                const int way = kWay * kStep * (up + std::abs(right));
                if (way >= least) continue;
                const int x = right * kStep, y = kBelowFeet - up * kStep;
                const Plate there = hung(app, idx, plate, x, y);
                const int price = way + covered(app, there, plates);
                if (price >= least) continue;
                least = price;
                hook->right = x;
                hook->down = there.y - app.btl_chr_down_y[idx];
            }
        }
        plates.push_back(hung(app, idx, plate, hook->right, hook->down));
    }
}

void draw_ground(GameLib& app, int x, int y, int width, int height) {
    constexpr int kNight = 0x141a3c, kLine = 0x8fa0dc, kOpaque = 255;
    constexpr std::pair<int, int> kRound[]{{3, 0}, {1, 1}, {0, 3}};
    for (const auto& [in, colour] : {std::pair{0, kLine}, std::pair{1, kNight}}) {
        for (const auto& [right, down] : kRound) {
            fillRect_halfRGB(app, x + in + right, y + in + down, width - 2 * (in + right),
                             height - 2 * (in + down), colour, kOpaque, 0);
        }
    }
}

/// Draws the tip on a plate's top edge that points to its enemy.
void draw_point(GameLib& app, int idx, int left, int top, int width) {
    constexpr int kPoint = 490, kWidth = 14, kHeight = 7, kCorner = 6;
    const int x = std::clamp(column_of(app, idx) - kWidth / 2, left + kCorner,
                             left + width - kWidth - kCorner);
    draw_ptn_sub(app, kPoint, static_cast<float>(x), static_cast<float>(top - kHeight), 100, 100,
                 0);
}

Plate plate_of(const GameLib& app, int idx) {
    const Hook* hook = hook_of(app, idx);
    return hung(app, idx, unhung_plate(app, idx), hook ? hook->right : 0,
                hook ? hook->down : kBelowFeet);
}

void BtlEmyStatusDraw(GameLib& app, int idx) {
    const Plate plate = plate_of(app, idx);
    const int icons = drawn_icons(app, idx), in_row = std::min(icons, kInRow);
    const int bar = plate.y + kRim, row = bar + kBarHigh + (icons > kInRow ? kRowHigh : 0);
    const int first = plate.x + (plate.width - plate.row) / 2;
    const int second = first + plate.row - in_row * kIconWide;     // left edge of the state icons
    const int middle = icons > kInRow ? row - kRowHigh / 2 : row;  // centred beside two icon rows
    draw_ground(app, plate.x, plate.y, plate.width, plate.height);
    draw_point(app, idx, plate.x, plate.y, plate.width);
    const bool gone = app.btl_chr_flg2[idx] & mark2::doomed || app.btl_chr_flg[idx] & mark::opened;
    draw_gauge(app, idx, gone ? 0 : app.btl_chr_hp_write[idx], plate.x + kRim + 1, bar + 1,
               plate.width - 2 * kRim - 4);
    if (!plate.row) return;
    draw_element(app, app.btl_emy_zoku[idx - app.btl_ply_max], first, middle + 2, 80);
    if (shows_plan(app, idx)) draw_intent(app, idx, first + kElementWide, middle);
    BtlChangeStatusDraw(app, idx, second + in_row * kIconWide / 2, row);
}

/// Draws the bar of a called companion above its head. Companions are so small that the bar would
/// otherwise cover their faces.
void BtlShoukanStatusDraw(GameLib& app, int idx) {
    constexpr int kWidth = 56, kAbove = 24, kIconHigh = 28;
    const int x = app.btl_chr_down_x[idx] + app.btl_chr_pos_ofs_x[idx];
    const int y = app.btl_chr_down_y[idx] - app.sys->screen_ofy - app.btl_chr_height[idx] - kAbove;
    draw_element(app, app.btl_ply_zoku[idx], x - 42, y - 12, 50);
    draw_gauge(app, idx, app.btl_chr_hp_write[idx], x - 14, y, kWidth);
    BtlChangeStatusDraw(app, idx, x - 14, y - kIconHigh);
}

}  // namespace

int bar_top(const GameLib& app, int idx) { return plate_of(app, idx).y; }

bool IsEmyStatusDraw(const GameLib& app, int idx) {
    return party_looks(app) || app.dam_bar_write_flg[idx];
}

int EmyHpBarWidthGet(const GameLib& app, int idx) {
    const int size = app.btl_chr_size[idx];
    if (size == enemy_size::whole || size == enemy_size::column) return 166;
    return size == enemy_size::block ? 100 : kUsualWidth;
}

void BtlScreenStatusDraw(GameLib& app) {
    hang_plates(app);
    for (const int area : SYSDAT::btlEmyStatusDrawAreaOrder) {
        const int idx = BtlAreaChrGet(app, area);
        if (has_bar(app, idx)) BtlEmyStatusDraw(app, idx);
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
