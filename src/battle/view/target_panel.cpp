#include "battle/view/target_panel.h"

#include <algorithm>
#include <cmath>

#include "battle/actions/living_battlers.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/targets.h"
#include "battle/keys.h"
#include "battle/view/battler_icons.h"
#include "battle/view/inspected_enemy.h"
#include "data/tables/battle_cast.h"
#include "data/tables/battle_commands.h"
#include "party/roster.h"
#include "render/pattern_tables.h"
#include "render/patterns.h"
#include "render/sprites.h"
#include "render/windows.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kEmptyCellIcon = 462;

struct GridFrame {
    int x, y, width, height;
};

/// The grid of one side: the positions of its cells, and their key codes. The battlefield is seen
/// from the side, so its columns are arranged from top to bottom.
struct TargetGrid {
    bool is_enemy_side;
    int first_area;
    int column_count;        ///< areas per row
    int shown_column_count;  ///< the other columns are unused
    int first_key;
    int left, top;  ///< position of the first cell, at the top of the front row
    int x_step_per_row, y_step_per_column;
    int icon_size;
    GridFrame frame;

    int x(int cell) const { return left + cell / column_count * x_step_per_row; }
    int y(int cell) const { return top + cell % column_count * y_step_per_column; }
    bool is_shown(int cell) const { return cell % column_count < shown_column_count; }
};

/// The grid of the enemies' areas. It is small and near the top of the screen, where no battler
/// stands.
constexpr TargetGrid kEnemyGrid{.is_enemy_side = true,
                                .first_area = kFirstEnemyArea,
                                .column_count = kEnemyColumns,
                                .shown_column_count = kEnemyColumns,
                                .first_key = battle_key::first_enemy_area,
                                .left = 1069,
                                .top = 130,
                                .x_step_per_row = -54,
                                .y_step_per_column = 54,
                                .icon_size = 48,
                                .frame = {948, 114, 182, 188}};

TargetGrid party_grid(int shown_column_count) {
    constexpr int kBottom = 499;  // the party's panels are below
    constexpr int kStep = 56;     // small, so that the grid covers none of the party
    const int top = kBottom - kStep * shown_column_count;
    return {.is_enemy_side = false,
            .first_area = 0,
            .column_count = kPartyColumns,
            .shown_column_count = shown_column_count,
            .first_key = battle_key::first_party_area,
            .left = 970,
            .top = top,
            .x_step_per_row = 52,
            .y_step_per_column = kStep,
            .icon_size = 48,
            .frame = {957, top - 18, 173, kStep * shown_column_count + 30}};
}

/// Returns the grid for choosing a target. It is on the right of the screen, or on the left if the
/// player has chosen that in the options.
TargetGrid target_grid(const GameLib& app) {
    const bool is_on_left = get(app, saved::option_commands_left);
    TargetGrid grid = app.btl_pha == battle_phase::choose_enemy_target
                          ? kEnemyGrid
                          : party_grid(party_column_count(app));
    const int margin = app.sys->screen_ofx;
    const int shift =
        is_on_left ? kCanvasWidth - grid.frame.width - 2 * grid.frame.x - margin : margin;
    grid.left += shift;
    grid.frame.x += shift;
    return grid;
}

void draw_grid_frame(GameLib& app, const TargetGrid& grid) {
    const GridFrame& frame = grid.frame;
    window_draw(app, frame.x, frame.y, frame.width, frame.height, kWindowPanel);
}

/// Draws an icon at the size of the grid's cells. The icons are made for larger cells.
void draw_panel_icon(GameLib& app, const TargetGrid& grid, int pattern, int x, int y,
                     int brightness) {
    constexpr int kIconSize = 68;
    const auto zoom = static_cast<float>(100 * grid.icon_size / kIconSize);
    draw_ptn_sub2(app, pattern, static_cast<float>(x), static_cast<float>(y),
                  {.zoom = Vec2(zoom), .brightness = brightness});
}

/// Returns the battler in a cell of the party, or -1 for none. Fallen companions no longer occupy
/// their cells.
int member_in_cell(const GameLib& app, int cell) {
    const int idx = BtlAreaChrGet(app, cell);
    const bool is_occupied = idx >= 0 && (IsBtlPlayer(app, idx) || app.btl_chr_hp[idx] > 0);
    return is_occupied ? idx : -1;
}

/// Returns the image of a free cell. It is a glowing one if a companion can be called there.
int empty_cell_icon(const GameLib& app) {
    constexpr int kCallableCellIcon = 463;
    return IsBtlShoukanAction(app) && has_room_for_companion(app) ? kCallableCellIcon
                                                                  : kEmptyCellIcon;
}

/// Draws the face of an enemy or a companion in the same style as the icons of the turn order.
void draw_face(GameLib& app, const TargetGrid& grid, int idx, int x, int y, int brightness) {
    constexpr int kFramePattern = 295;
    const auto face = pattern_lists(app).table("foes_ptn")[enemy_face_pattern(app, idx)];
    if (face.empty()) return;
    const float zoom = static_cast<float>(100 * grid.icon_size) / get_ptn_width(app, kFramePattern);
    const SpriteStyle style{.zoom = Vec2(zoom), .brightness = brightness};
    const auto inset = [&](int size) {
        return (static_cast<float>(grid.icon_size) - static_cast<float>(size) * zoom / 100) / 2;
    };
    const auto left = static_cast<float>(x), top = static_cast<float>(y);
    draw_ptn_sub2(app, kFramePattern, left + inset(get_ptn_width(app, kFramePattern)),
                  top + inset(get_ptn_height(app, kFramePattern)), style);
    const int face_x = face[0], face_y = face[1], face_width = face[2], face_height = face[3];
    SprReqSub(app, kEnemyFaceTexture, left + inset(face_width), top + inset(face_height),
              {face_x, face_y, face_width, face_height}, style);
}

void draw_member(GameLib& app, const TargetGrid& grid, int cell) {
    const int idx = member_in_cell(app, cell), x = grid.x(cell), y = grid.y(cell);
    if (idx < 0) return draw_panel_icon(app, grid, empty_cell_icon(app), x, y, kNormalBrightness);
    const int brightness = BtlChrSelectGetRGB(app, idx);
    if (is_summoned(app, idx)) return draw_face(app, grid, idx, x, y, brightness);
    draw_panel_icon(app, grid, GDAT::tagCharaIconTbl[GetCharaID(app, idx)], x, y, brightness);
}

/// Draws the enemy in a cell. The image of a large enemy covers several cells, and is drawn only
/// from the enemy's own (first) cell.
void draw_enemy(GameLib& app, const TargetGrid& grid, int cell) {
    const int area = grid.first_area + cell, idx = BtlEmyAreaIdxGet(app, area);
    const int x = grid.x(cell), y = grid.y(cell);
    if (idx < app.btl_ply_max)
        return draw_panel_icon(app, grid, kEmptyCellIcon, x, y, kNormalBrightness);
    if (app.btl_chr_area[idx] != area || app.btl_chr_hp[idx] < 1) return;
    const int size = app.btl_chr_size[idx], large_enemy_x = grid.left + 2 * grid.x_step_per_row;
    const bool has_own_icon = size >= 0 && size < GDAT::mon_target_icon_tbl.size();
    const int icon = GDAT::mon_target_icon_tbl[has_own_icon ? size : int{enemy_size::single}];
    const int brightness =
        IsBtlEmySkillKoukaOk(app, idx) ? kNormalBrightness : kGreyedOutBrightness;
    switch (size) {
        case enemy_size::block:
        case enemy_size::pair_in_column:
            return draw_panel_icon(app, grid, icon, x + grid.x_step_per_row, y, brightness);
        case enemy_size::all_areas:
            return draw_panel_icon(app, grid, icon, large_enemy_x, grid.top, brightness);
        case enemy_size::column:
            return draw_panel_icon(app, grid, icon, large_enemy_x, y, brightness);
        default:
            return draw_face(app, grid, idx, x, y, brightness);
    }
}

void update_target_range(GameLib& app, const TargetGrid& grid) {
    app.selAreaPtnID.fill(area_coverage::none);
    const int cursor_cell = app.area_check - grid.first_area;
    if (!is_target_selected(app) || cursor_cell < 0 || cursor_cell >= grid.column_count * kAreaRows)
        return;
    const auto covered =
        SkillTargetAreaWhetherSet(app.btlTagRange, cursor_cell, !grid.is_enemy_side);
    for (std::size_t i = 0; i < covered.size(); ++i) {
        if (covered[i]) app.selAreaPtnID[i] = area_coverage::covered;
    }
    app.selAreaPtnID[cursor_cell] = area_coverage::cursor;
}

/// Returns a value that falls from 1 to 0 and rises again once per second, so that highlights
/// pulse.
float pulse_level(const GameLib& app) {
    const auto seconds = static_cast<float>(app.sysTim) / 60;
    return std::abs(std::fmod(seconds, 1.0f) * 2 - 1);
}

void draw_range(GameLib& app, const TargetGrid& grid) {
    constexpr int kMinCursorAlpha = 40, kCursorPulse = 40, kRangeAlpha = 100;
    for (int cell = 0; cell < grid.column_count * kAreaRows; ++cell) {
        const int coverage = app.selAreaPtnID[cell];
        if (coverage == area_coverage::none || !grid.is_shown(cell)) continue;
        const int alpha = coverage == area_coverage::cursor
                              ? kMinCursorAlpha + static_cast<int>(kCursorPulse * pulse_level(app))
                              : kRangeAlpha;
        window_draw(app, grid.x(cell), grid.y(cell), grid.icon_size, grid.icon_size,
                    kWindowLit | kWindowThin, {.alpha = alpha});
    }
}

/// Whether a cell can be tapped. A greyed-out member can't be the target of the command. Its cell
/// can be tapped only if a command that is aimed at this cell also reaches other battlers.
bool is_tappable(GameLib& app, int idx) {
    return idx < 0 || BtlChrSelectGetRGB(app, idx) == kNormalBrightness || IsKyouseiKeyOn(app, idx);
}

void make_cells_tappable(GameLib& app, const TargetGrid& grid) {
    constexpr int kLeftMargin = 4, kTopMargin = 1;  // cells are larger than the icons in them
    for (int cell = 0; cell < grid.column_count * kAreaRows; ++cell) {
        if (!grid.is_shown(cell)) continue;
        if (!grid.is_enemy_side && !is_tappable(app, member_in_cell(app, cell))) continue;
        sys_key_req(app, grid.first_key + cell, grid.x(cell) - kLeftMargin,
                    grid.y(cell) - kTopMargin, std::abs(grid.x_step_per_row),
                    grid.y_step_per_column);
    }
}

// The functions below let the player tap battlers where they stand. For each battler, a point on
// the screen and the battler's area are registered. A tap selects the area of the nearest point.

void make_enemies_tappable(GameLib& app, int left) {
    constexpr int kTop = 130, kRight = 580, kHeight = 390;
    int& point_count = app.btlEmyTapAreaDataMax;
    point_count = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_area[idx] < 0 || app.btl_chr_hp[idx] < 1) continue;
        app.btlEmyTapPosData[point_count] = {app.btl_chr_cen_x[idx], app.btl_chr_cen_y[idx]};
        app.btlEmyTapAreaData[point_count] = app.btl_chr_area[idx];
        ++point_count;
    }
    sys_key_req(app, battle_key::enemy_figures, left, kTop, kRight - left, kHeight);
}

void make_members_tappable(GameLib& app) {
    constexpr int kMemberHeight = 104;
    constexpr int kLeft = 590, kTop = 130, kWidth = 366, kHeight = 380;
    int& point_count = app.btlChrTapAreaDataMax;
    point_count = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_area[idx] < 0) continue;
        app.btlChrTapPosData[point_count] =
            Vec2(app.btl_chr_cen_x[idx], app.btl_chr_cen_y[idx] - kMemberHeight / 2);
        app.btlChrTapAreaData[point_count] = app.btl_chr_area[idx];
        ++point_count;
    }
    sys_key_req(app, battle_key::party_figures, kLeft, kTop, kWidth, kHeight);
}

struct PanelLayout {
    int left, width, step;
};

PanelLayout panel_layout(const GameLib& app) {
    constexpr int kMiddle = 536, kMaxWidePanels = 4;
    const int members = app.player_max;
    const bool is_wide = members <= kMaxWidePanels;
    const int width = is_wide ? 244 : 163, gap = is_wide ? 10 : 6;
    const int total_width = members * (width + gap) - gap;
    return {.left = kMiddle - total_width / 2, .width = width, .step = width + gap};
}

/// Lets the player choose party members by tapping their panels.
void make_panels_tappable(GameLib& app) {
    constexpr int kTop = 516, kHeight = 112;
    const PanelLayout panels = panel_layout(app);
    for (int column = 0; column < app.player_max; ++column) {
        sys_key_req(app, battle_key::first_party_panel + column, panels.left + column * panels.step,
                    kTop, panels.width, kHeight);
    }
}

}  // namespace

int party_panels_left(const GameLib& app) { return panel_layout(app).left; }

bool is_choosing_target(const GameLib& app) {
    return app.btl_pha == battle_phase::choose_enemy_target ||
           app.btl_pha == battle_phase::choose_party_target;
}

void update_target_range(GameLib& app) { update_target_range(app, target_grid(app)); }

void draw_target_frames(GameLib& app) {
    constexpr int kIdleAlpha = 45, kMinAlpha = 55, kAlphaPulse = 45;
    const int alpha = is_choosing_target(app)
                          ? kMinAlpha + static_cast<int>(kAlphaPulse * pulse_level(app))
                          : kIdleAlpha;
    const int marked_enemy = can_inspect_enemies(app) ? int{initial_enemy_target(app)} : -1;
    const bool aims_at_enemies = app.btl_pha == battle_phase::choose_enemy_target;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        const bool is_enemy = idx >= app.btl_ply_max;
        const bool is_target = is_enemy == aims_at_enemies && IsBtlTargetSetChr(app, idx);
        const bool has_frame = is_choosing_target(app) ? is_target : idx == marked_enemy;
        const bool is_present =
            app.btl_chr_area[idx] >= 0 && (!is_enemy || app.btl_chr_hp[idx] > 0);
        if (!has_frame || !is_present) continue;
        const Box figure = figure_bounds(app, idx);
        window_draw(app, figure.x, figure.y, figure.width, figure.height, kWindowLit | kWindowThin,
                    {.alpha = alpha});
    }
}

void draw_target_panel(GameLib& app) {
    constexpr int kLeft = 60;
    if (!is_choosing_target(app)) return;
    const TargetGrid grid = target_grid(app);
    draw_grid_frame(app, grid);
    for (int cell = 0; cell < grid.column_count * kAreaRows; ++cell) {
        if (cell % grid.column_count >= grid.shown_column_count) continue;
        grid.is_enemy_side ? draw_enemy(app, grid, cell) : draw_member(app, grid, cell);
    }
    update_target_range(app, grid);
    draw_range(app, grid);
    make_cells_tappable(app, grid);
    if (grid.is_enemy_side) return make_enemies_tappable(app, kLeft);
    make_members_tappable(app);
    make_panels_tappable(app);
}

void make_inspected_enemies_tappable(GameLib& app) {
    constexpr int kLeftBesideButtons = 190;
    make_enemies_tappable(app, kLeftBesideButtons);
}

}  // namespace seirinki
