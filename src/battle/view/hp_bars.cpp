#include "battle/view/hp_bars.h"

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
#include "battle/view/intent_icons.h"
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
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kDefaultWidth = 75;

/// Whether a command is being chosen for a party member.
bool is_choosing_command(const GameLib& app) {
    const int actor = acting_battler(app);
    return app.btl_pha == battle_phase::command && IsBtlPlayer(app, actor) &&
           !(app.btl_chr_flg[actor] & battler_flag::skill_prepared);
}

/// Whether the player needs to see all information about the enemies: while choosing a command, and
/// while choosing one of them as a target.
bool needs_enemy_info(const GameLib& app) {
    return app.btl_pha == battle_phase::change_row || is_choosing_command(app) ||
           (app.btl_pha == battle_phase::choose_enemy_target && app.tap_key_select);
}

void draw_gauge(GameLib& app, int idx, int hp, int x, int y, int width) {
    stat_gauge_draw_sub(app, hp, app.btl_chr_hp_max[idx], x, y,
                        {.width = width, .frame_width = kDefaultWidth});
}

void draw_element_icon(GameLib& app, int element, int x, int y, int size) {
    draw_ptn_sub(app, GDAT::emyZokuIconTbl[element], static_cast<float>(x), static_cast<float>(y),
                 size, size);
}

/// Whether a battler has left its place to attack. Its bar is hidden until it is back.
bool has_left_position(const GameLib& app, int idx) {
    constexpr float kMinDistance = 0.4f;
    const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    const auto home = feet_position(app, idx, PositionKind::home);
    return model && home && std::abs(model->world_position().x - home->x) > kMinDistance;
}

/// Whether a battler is falling down. Its bar is no longer shown.
bool is_falling(const GameLib& app, int idx) {
    const rt::Animator* animator = model_animator(app, BtlChrObjIdxGet(app, idx));
    return animator && animator->state().name == "Death";
}

/// Whether an enemy currently has a bar.
bool has_bar(const GameLib& app, int idx) {
    if (idx < 0 || app.btl_chr_alpha[idx] <= 0 || !IsEmyStatusDraw(app, idx)) return false;
    if (has_left_position(app, idx) || is_falling(app, idx)) return false;
    // A fallen enemy keeps its bar until it starts to fade.
    constexpr float kOpaque = 1;
    const bool is_about_to_fade =
        app.btl_chr_flg[idx] & battler_flag::fading_out && app.btl_chr_alpha_now[idx] == kOpaque;
    return app.btl_chr_hp[idx] > 0 || is_about_to_fade;
}

constexpr int kPadding = 4, kBarHeight = 11,
              kRowHeight = 29;  ///< sizes of the parts of a plate, in pixels
constexpr int kElementWidth = 25, kPlanWidth = 57, kIconWidth = 38, kIconsPerRow = 3;
constexpr int kFeetGap = 4;

/// The plate that shows all information about an enemy: its HP bar, and below it the enemy's
/// element, plan and up to three icons, with a second row for more icons. If the enemy has neither
/// a plan nor icons, there is only the bar.
struct Plate {
    int x = 0, y = 0, width = 0, height = 0;
    /// Width of the row with element, plan and icons, or 0 if there is no such row.
    int icon_row_width = 0;
};

int overlap_area(const Plate& a, const Plate& b) {
    const int width = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
    const int height = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
    return std::max(width, 0) * std::max(height, 0);
}

int centre_x(const GameLib& app, int idx) {
    return app.btl_chr_down_x[idx] + app.btl_chr_pos_ofs_x[idx];
}

bool has_visible_plan(const GameLib& app, int idx) {
    return needs_enemy_info(app) && enemy_intent(app, idx);
}

/// Stores on an enemy's model where its plate is: the offset from the enemy's feet to the middle of
/// the plate's top edge, in pixels.
class PlateOffset : public rt::Component {
  public:
    int x = 0, y = kFeetGap;
};

/// Returns the offset of an enemy's plate, or null if the enemy has no model.
PlateOffset* get_or_add_plate_offset(const GameLib& app, int idx) {
    rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx));
    if (!model) return nullptr;
    PlateOffset* offset = model->get<PlateOffset>();
    return offset ? offset : &model->add<PlateOffset>();
}

/// Returns an enemy's plate in the size that it needs. Its position is calculated later.
Plate sized_plate(const GameLib& app, int idx) {
    const int icons = icon_count(app, idx),
              plan_width = has_visible_plan(app, idx) ? kPlanWidth : 0;
    int icon_row_width = 0, rows = 0;
    if (plan_width || icons) {
        icon_row_width = kElementWidth + plan_width + std::min(icons, kIconsPerRow) * kIconWidth;
        rows = icons > kIconsPerRow ? 2 : 1;
    }
    return {.width = std::max(icon_row_width, EmyHpBarWidthGet(app, idx)) + 2 * kPadding,
            .height = kBarHeight + rows * kRowHeight + 2 * kPadding,
            .icon_row_width = icon_row_width};
}

/// Returns how far down (y) plates may reach: to the party's panels, or to the icons above the
/// panels if any member has some.
int max_plate_bottom(const GameLib& app) {
    constexpr int kPanelTop = 513, kPanelIconTop = 486;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (state_count(app, idx) > 0) return app.sys->screen_ofy + kPanelIconTop;
    }
    return app.sys->screen_ofy + kPanelTop;
}

Plate placed_plate(const GameLib& app, int idx, Plate plate, int x_offset, int y_offset) {
    // The edges of the command buttons, which no plate may cover.
    const auto [buttons_right, buttons_bottom] =
        get(app, saved::option_commands_left) ? std::pair{188, 450} : std::pair{152, 400};
    plate.x = centre_x(app, idx) + x_offset - plate.width / 2;
    plate.y = app.btl_chr_down_y[idx] + y_offset;
    if (plate.x + plate.width > party_panels_left(app))
        plate.y = std::min(plate.y, max_plate_bottom(app) - plate.height);
    if (plate.y < buttons_bottom) plate.x = std::max(plate.x, buttons_right);
    return plate;
}

/// Returns how much a plate would cover of enemies' figures and of other plates. Faces and plates
/// have more weight.
int overlap_cost(const GameLib& app, const Plate& plate, const std::vector<Plate>& plates) {
    constexpr int kMaxFigureWidth = 100, kMaxFaceHeight = 80;
    constexpr int kPlateWeight = 4, kFaceWeight = 2;
    int sum = 0;
    for (const Plate& other_plate : plates) sum += kPlateWeight * overlap_area(plate, other_plate);
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] < 1) continue;
        const int width = std::min<int>(app.btl_chr_width[idx], kMaxFigureWidth);
        const int height = app.btl_chr_height[idx];
        Plate figure{centre_x(app, idx) - width / 2, app.btl_chr_down_y[idx] - height, width,
                     height};
        sum += overlap_area(plate, figure);
        figure.height = std::min(height * 2 / 3, kMaxFaceHeight);  // only the face
        sum += kFaceWeight * overlap_area(plate, figure);
    }
    return sum;
}

/// Returns how far a plate is moved away from the feet of its enemy. It is moved as little as
/// possible, so that it covers no face and none of the plates that already have their positions.
std::pair<int, int> choose_plate_offset(const GameLib& app, int idx,
                                        const std::vector<Plate>& plates) {
    constexpr int kStepSize = 8, kMaxSteps = 5, kDistanceCost = 12;
    const Plate plate = sized_plate(app, idx);
    std::pair offset{0, kFeetGap};
    int min_cost = std::numeric_limits<int>::max();
    const int max_steps_up = std::max<int>(app.btl_chr_height[idx] / 2 / kStepSize, kMaxSteps);
    for (int steps_up = 0; steps_up <= max_steps_up; ++steps_up) {
        for (int steps_right = -kMaxSteps; steps_right <= kMaxSteps; ++steps_right) {
            const int distance_cost =
                kDistanceCost * kStepSize * (steps_up + std::abs(steps_right));
            if (distance_cost >= min_cost) continue;
            const int x = steps_right * kStepSize, y = kFeetGap - steps_up * kStepSize;
            const Plate candidate = placed_plate(app, idx, plate, x, y);
            const int cost = distance_cost + overlap_cost(app, candidate, plates);
            if (cost >= min_cost) continue;
            min_cost = cost;
            offset = {x, candidate.y - app.btl_chr_down_y[idx]};
        }
    }
    return offset;
}

Plate plate_of(const GameLib& app, int idx) {
    const PlateOffset* offset = get_or_add_plate_offset(app, idx);
    return placed_plate(app, idx, sized_plate(app, idx), offset ? offset->x : 0,
                        offset ? offset->y : kFeetGap);
}

/// Calculates the positions of all plates. While a battler acts, they stay where they are.
void update_plate_offsets(const GameLib& app) {
    if (!needs_enemy_info(app) || camera_zoom(app) != 1) return;
    std::vector<Plate> plates;
    for (const int area : SYSDAT::btlEmyStatusDrawAreaOrder) {
        const int idx = BtlAreaChrGet(app, area);
        PlateOffset* offset = has_bar(app, idx) ? get_or_add_plate_offset(app, idx) : nullptr;
        if (!offset) continue;
        const auto [x, y] = choose_plate_offset(app, idx, plates);
        offset->x = x;
        offset->y = y;
        plates.push_back(plate_of(app, idx));
    }
}

/// Draws the border and the background of a plate. Each consists of three rectangles that overlap
/// so that the corners look rounded.
void draw_plate_background(GameLib& app, int x, int y, int width, int height) {
    constexpr int kFillColour = 0x141a3c, kBorderColour = 0x8fa0dc, kOpaque = 255;
    constexpr std::pair<int, int> kCornerInsets[]{{3, 0}, {1, 1}, {0, 3}};
    for (const auto& [inset, colour] : {std::pair{0, kBorderColour}, std::pair{1, kFillColour}}) {
        for (const auto& [right, down] : kCornerInsets) {
            fillRect_halfRGB(app, x + inset + right, y + inset + down, width - 2 * (inset + right),
                             height - 2 * (inset + down), colour, kOpaque);
        }
    }
}

/// Draws the tip on a plate's top edge that points to its enemy.
void draw_plate_tip(GameLib& app, int idx, int left, int top, int width) {
    constexpr int kPattern = 490, kWidth = 14, kHeight = 7, kCorner = 6;
    const int x = std::clamp(centre_x(app, idx) - kWidth / 2, left + kCorner,
                             left + width - kWidth - kCorner);
    draw_ptn_sub(app, kPattern, static_cast<float>(x), static_cast<float>(top - kHeight), 100, 100,
                 0);
}

void draw_plate_gauge(GameLib& app, int idx, const Plate& plate) {
    constexpr int kGaugeBorder = 1;  // is drawn outside the position of the gauge
    constexpr int kGaugeMargin = 4;
    const bool is_hp_hidden = app.btl_chr_flg2[idx] & battler_flag2::doomed ||
                              app.btl_chr_flg[idx] & battler_flag::chest_opened;
    draw_gauge(app, idx, is_hp_hidden ? 0 : app.btl_chr_hp_write[idx],
               plate.x + kPadding + kGaugeBorder, plate.y + kPadding + kGaugeBorder,
               plate.width - 2 * kPadding - kGaugeMargin);
}

/// Draws an enemy's element, plan and icons below its HP bar.
void draw_plate_icons(GameLib& app, int idx, const Plate& plate) {
    constexpr int kElementSize = 80, kElementMargin = 2;
    const int icons = icon_count(app, idx);
    const bool has_two_rows = icons > kIconsPerRow;
    const int top = plate.y + kPadding + kBarHeight;
    const int icon_y = has_two_rows ? top + kRowHeight : top;  // the first row is at the bottom
    const int element_y = has_two_rows ? icon_y - kRowHeight / 2 : icon_y;  // centred beside both
    const int row_left = plate.x + (plate.width - plate.icon_row_width) / 2;
    const int icons_width = std::min(icons, kIconsPerRow) * kIconWidth;
    const int icons_centre = row_left + plate.icon_row_width - icons_width / 2;

    draw_element_icon(app, app.btl_emy_zoku[idx - app.btl_ply_max], row_left,
                      element_y + kElementMargin, kElementSize);
    if (has_visible_plan(app, idx)) draw_intent(app, idx, row_left + kElementWidth, element_y);
    BtlChangeStatusDraw(app, idx, icons_centre, icon_y);
}

void BtlEmyStatusDraw(GameLib& app, int idx) {
    const Plate plate = plate_of(app, idx);
    draw_plate_background(app, plate.x, plate.y, plate.width, plate.height);
    draw_plate_tip(app, idx, plate.x, plate.y, plate.width);
    draw_plate_gauge(app, idx, plate);
    if (plate.icon_row_width) draw_plate_icons(app, idx, plate);
}

/// Draws the bar of a called companion above its head. Companions are so small that the bar would
/// otherwise cover their faces.
void BtlShoukanStatusDraw(GameLib& app, int idx) {
    constexpr int kWidth = 56, kGap = 24, kIconHeight = 28;
    constexpr int kElementSize = 50, kElementWidthBesideBar = 28, kElementRise = 12;
    const int element_left = centre_x(app, idx) - (kElementWidthBesideBar + kWidth) / 2;
    const int bar_left = element_left + kElementWidthBesideBar;
    const int y = app.btl_chr_down_y[idx] - app.sys->screen_ofy - app.btl_chr_height[idx] - kGap;
    draw_element_icon(app, app.btl_ply_zoku[idx], element_left, y - kElementRise, kElementSize);
    draw_gauge(app, idx, app.btl_chr_hp_write[idx], bar_left, y, kWidth);
    BtlChangeStatusDraw(app, idx, bar_left, y - kIconHeight);
}

}  // namespace

int plate_top(const GameLib& app, int idx) { return plate_of(app, idx).y; }

bool IsEmyStatusDraw(const GameLib& app, int idx) {
    return needs_enemy_info(app) || app.dam_bar_write_flg[idx];
}

int EmyHpBarWidthGet(const GameLib& app, int idx) {
    const int size = app.btl_chr_size[idx];
    if (size == enemy_size::all_areas || size == enemy_size::column) return 166;
    return size == enemy_size::block ? 100 : kDefaultWidth;
}

void BtlScreenStatusDraw(GameLib& app) {
    update_plate_offsets(app);
    for (const int area : SYSDAT::btlEmyStatusDrawAreaOrder) {
        const int idx = BtlAreaChrGet(app, area);
        if (has_bar(app, idx)) BtlEmyStatusDraw(app, idx);
    }
    const bool show_all = is_choosing_command(app) ||
                          (app.btl_pha == battle_phase::choose_party_target && app.tap_key_select);
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0 && (show_all || app.dam_bar_write_flg[idx])) {
            BtlShoukanStatusDraw(app, idx);
        }
    }
}

}  // namespace seirinki
