#include "battle/view/target_panel.h"

#include <algorithm>
#include <cmath>

#include "battle/actions/living.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/target_selection.h"
#include "battle/flow/targets.h"
#include "battle/keys.h"
#include "battle/view/battler_icons.h"
#include "battle/view/looked_at.h"
#include "data/tables/battle_cast.h"
#include "data/tables/battle_commands.h"
#include "party/roster.h"
#include "render/pattern_tables.h"
#include "render/patterns.h"
#include "render/sprites.h"
#include "render/windows.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kEmptyCell = 462;

struct PlanFrame {
    int x, y, width, height;
};

/// The grid of one side: the positions of its cells, and their key codes.
struct Plan {
    bool enemies;
    int first, width, columns, first_key;
    int left, top;  ///< position of the first cell, at the top of the front row
    int row_step, column_step;
    int icon;  ///< size of the icons
    PlanFrame frame;

    int x(int place) const { return left + place / width * row_step; }
    int y(int place) const { return top + place % width * column_step; }
};

/// The grid of the enemies' areas. It is small and near the top of the screen, where no battler
/// stands.
constexpr Plan kPlanOfEnemies{.enemies = true,
                              .first = kPartyAreas,
                              .width = kEnemyColumns,
                              .columns = kEnemyColumns,
                              .first_key = battle_key::enemy_area,
                              .left = 1069,
                              .top = 130,
                              .row_step = -54,
                              .column_step = 54,
                              .icon = 48,
                              .frame = {948, 114, 182, 188}};

Plan plan_of_party(int columns) {
    constexpr int kBottom = 499;  // the party's panels are below
    constexpr int kStep = 56;     // small, so that the grid covers none of the party
    const int top = kBottom - kStep * columns;
    return {.enemies = false,
            .first = 0,
            .width = kPartyColumns,
            .columns = columns,
            .first_key = battle_key::party_area,
            .left = 970,
            .top = top,
            .row_step = 52,
            .column_step = kStep,
            .icon = 48,
            .frame = {957, top - 18, 173, kStep * columns + 30}};
}

/// Returns the grid for choosing a target. It is on the right of the screen, or on the left if the
/// player has chosen that in the options.
Plan plan_of(const GameLib& app) {
    constexpr int kScreen = 1136;
    const bool on_the_left = get(app, place::option_commands_left);
    Plan plan = app.btl_pha == battle_phase::choose_enemy ? kPlanOfEnemies
                                                          : plan_of_party(party_columns(app));
    const int margin = app.sys->screen_ofx;
    const int shift = on_the_left ? kScreen - plan.frame.width - 2 * plan.frame.x - margin : margin;
    plan.left += shift;
    plan.frame.x += shift;
    return plan;
}

void draw_frame(GameLib& app, const Plan& plan) {
    const PlanFrame& frame = plan.frame;
    window_draw(app, frame.x, frame.y, frame.width, frame.height, kWindowPanel);
}

/// Draws an icon at the size of the grid's cells. The icons are made for larger cells.
void draw_panel_icon(GameLib& app, const Plan& plan, int pattern, int x, int y, int light) {
    constexpr int kDrawn = 68;
    const auto zoom = static_cast<float>(100 * plan.icon / kDrawn);
    draw_ptn_sub2(app, pattern, static_cast<float>(x), static_cast<float>(y),
                  {.zoom = Vec2(zoom), .light = light});
}

/// Returns the battler in a cell of the party, or -1 for none. Fallen companions no longer occupy
/// their cells.
int member_in(const GameLib& app, int place) {
    const int idx = BtlAreaChrGet(app, place);
    const bool there = idx >= 0 && (IsBtlPlayer(app, idx) || app.btl_chr_hp[idx] > 0);
    return there ? idx : -1;
}

/// Returns the image of a free cell. It is a glowing one if a companion can be called there.
int empty_cell(const GameLib& app) {
    constexpr int kInvites = 463;
    const bool room = BtlLivingCountGet(app, Living::summoned) < 2;
    return IsBtlShoukanAction(app) && room ? kInvites : kEmptyCell;
}

/// Draws the face of an enemy or a companion in the same style as the icons of the turn order.
void draw_face(GameLib& app, const Plan& plan, int idx, int x, int y, int light) {
    constexpr int kFrame = 295;
    const auto face = pattern_lists(app).table("foes_ptn")[enemy_face(app, idx)];
    if (face.empty()) return;
    const float zoom = static_cast<float>(100 * plan.icon) / get_ptn_width(app, kFrame);
    const SpriteLook look{.zoom = Vec2(zoom), .light = light};
    const auto in = [&](int size) {
        return (static_cast<float>(plan.icon) - static_cast<float>(size) * zoom / 100) / 2;
    };
    const auto left = static_cast<float>(x), top = static_cast<float>(y);
    draw_ptn_sub2(app, kFrame, left + in(get_ptn_width(app, kFrame)),
                  top + in(get_ptn_height(app, kFrame)), look);
    SprReqSub(app, kEnemyFaces, left + in(face[2]), top + in(face[3]),
              {face[0], face[1], face[2], face[3]}, look);
}

void draw_member(GameLib& app, const Plan& plan, int place) {
    const int idx = member_in(app, place), x = plan.x(place), y = plan.y(place);
    if (idx < 0) return draw_panel_icon(app, plan, empty_cell(app), x, y, 100);
    const int light = BtlChrSelectGetRGB(app, idx);
    if (is_summoned(app, idx)) return draw_face(app, plan, idx, x, y, light);
    draw_panel_icon(app, plan, GDAT::tagCharaIconTbl[GetCharaID(app, idx)], x, y, light);
}

/// Draws the enemy in a cell. The image of a large enemy covers several cells, and is drawn only
/// from the enemy's own (first) cell.
void draw_enemy(GameLib& app, const Plan& plan, int place) {
    const int area = plan.first + place, idx = BtlEmyAreaIdxGet(app, area);
    const int x = plan.x(place), y = plan.y(place);
    if (idx < app.btl_ply_max) return draw_panel_icon(app, plan, kEmptyCell, x, y, 100);
    if (app.btl_chr_area[idx] != area || app.btl_chr_hp[idx] < 1) return;
    const int size = app.btl_chr_size[idx], far = plan.left + 2 * plan.row_step;
    const int icon = GDAT::mon_target_icon_tbl[size >= 0 && size < 8 ? size : 0];
    const int light = IsBtlEmySkillKoukaOk(app, idx) ? 100 : 25;
    switch (size) {
        case enemy_size::block:
        case enemy_size::deep:
            return draw_panel_icon(app, plan, icon, x + plan.row_step, y, light);
        case enemy_size::whole:
            return draw_panel_icon(app, plan, icon, far, plan.top, light);
        case enemy_size::column:
            return draw_panel_icon(app, plan, icon, far, y, light);
        default:
            return draw_face(app, plan, idx, x, y, light);
    }
}

void mark_range(GameLib& app, const Plan& plan) {
    app.selAreaPtnID.fill(-1);
    const int at = app.area_check - plan.first;
    if (aims_at_nobody(app) || at < 0 || at >= plan.width * kAreaRows) return;
    const auto covered = SkillTargetAreaWhetherSet(app.btlTagRange, at, !plan.enemies);
    for (std::size_t i = 0; i < covered.size(); ++i) {
        if (covered[i]) app.selAreaPtnID[i] = 1;
    }
    app.selAreaPtnID[at] = 0;
}

void draw_range(GameLib& app, const Plan& plan) {
    const auto seconds = static_cast<float>(app.sysTim) / 60;
    const float wave = std::abs(std::fmod(seconds, 1.0f) * 2 - 1);
    for (int place = 0; place < plan.width * kAreaRows; ++place) {
        const int mark = app.selAreaPtnID[place];
        if (mark < 0 || place % plan.width >= plan.columns) continue;
        const int alpha = mark == 0 ? 40 + static_cast<int>(40 * wave) : 100;
        window_draw(app, plan.x(place), plan.y(place), plan.icon, plan.icon,
                    kWindowLit | kWindowThin, {.alpha = alpha});
    }
}

/// Whether a cell can be tapped. A greyed-out member can't be the target of the command. Its cell
/// can be tapped only if a command that is aimed at this cell also reaches other battlers.
bool takes_tap(GameLib& app, int idx) {
    return idx < 0 || BtlChrSelectGetRGB(app, idx) == 100 || IsKyouseiKeyOn(app, idx);
}

void register_cells(GameLib& app, const Plan& plan) {
    for (int place = 0; place < plan.width * kAreaRows; ++place) {
        if (place % plan.width >= plan.columns) continue;
        if (!plan.enemies && !takes_tap(app, member_in(app, place))) continue;
        sys_key_req(app, plan.first_key + place, plan.x(place) - 4, plan.y(place) - 1,
                    std::abs(plan.row_step), plan.column_step);
    }
}

// The functions below let the player tap battlers where they stand. For each battler, a point on
// the screen and the battler's area are registered. A tap selects the area of the nearest point.

void register_enemies(GameLib& app, int left) {
    constexpr int kRight = 580;
    int& points = app.btlEmyTapAreaDataMax = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_area[idx] < 0 || app.btl_chr_hp[idx] < 1) continue;
        app.btlEmyTapPosData[points] = {app.btl_chr_cen_x[idx], app.btl_chr_cen_y[idx]};
        app.btlEmyTapAreaData[points++] = app.btl_chr_area[idx];
    }
    sys_key_req(app, battle_key::enemy_figures, left, 130, kRight - left, 390);
}

void register_members(GameLib& app) {
    constexpr int kHigh = 104;
    int& points = app.btlChrTapAreaDataMax = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_area[idx] < 0) continue;
        app.btlChrTapPosData[points] =
            Vec2(app.btl_chr_cen_x[idx], app.btl_chr_cen_y[idx] - kHigh / 2);
        app.btlChrTapAreaData[points++] = app.btl_chr_area[idx];
    }
    sys_key_req(app, battle_key::party_figures, 590, 130, 366, 380);
}

struct Panels {
    int left, width, step;
};

Panels panels_of(const GameLib& app) {
    constexpr int kMiddle = 536, kLarge = 4;
    const int members = app.player_max, width = members > kLarge ? 163 : 244;
    const int step = width + (members > kLarge ? 6 : 10);
    return {kMiddle - (members * step - (step - width)) / 2, width, step};
}

/// Lets the player choose party members by tapping their panels.
void register_panels(GameLib& app) {
    constexpr int kTop = 516, kHigh = 112;
    const Panels panels = panels_of(app);
    for (int column = 0; column < app.player_max; ++column) {
        sys_key_req(app, battle_key::party_panels + column, panels.left + column * panels.step,
                    kTop, panels.width, kHigh);
    }
}

}  // namespace

int panels_left(const GameLib& app) { return panels_of(app).left; }

bool chooses_target(const GameLib& app) {
    return app.btl_pha == battle_phase::choose_enemy ||
           app.btl_pha == battle_phase::choose_of_party;
}

void mark_range(GameLib& app) { mark_range(app, plan_of(app)); }

void frame_targets(GameLib& app) {
    constexpr int kQuiet = 45;
    const auto seconds = static_cast<float>(app.sysTim) / 60;
    const int beats = 55 + static_cast<int>(45 * std::abs(std::fmod(seconds, 1.0f) * 2 - 1));
    const int alpha = chooses_target(app) ? beats : kQuiet;
    const int first = may_look_at_enemies(app) ? int{first_target(app)} : -1;
    const bool aims_at_enemies = app.btl_pha == battle_phase::choose_enemy;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        const bool enemy = idx >= app.btl_ply_max;
        const bool framed = chooses_target(app)
                                ? enemy == aims_at_enemies && IsBtlTargetSetChr(app, idx)
                                : idx == first;
        if (!framed || app.btl_chr_area[idx] < 0 || (enemy && app.btl_chr_hp[idx] < 1)) continue;
        const Box figure = figure_of(app, idx);
        window_draw(app, figure.x, figure.y, figure.width, figure.height, kWindowLit | kWindowThin,
                    {.alpha = alpha});
    }
}

void draw_target_panel(GameLib& app) {
    constexpr int kLeft = 60;
    if (!chooses_target(app)) return;
    const Plan plan = plan_of(app);
    draw_frame(app, plan);
    for (int place = 0; place < plan.width * kAreaRows; ++place) {
        if (place % plan.width >= plan.columns) continue;
        plan.enemies ? draw_enemy(app, plan, place) : draw_member(app, plan, place);
    }
    mark_range(app, plan);
    draw_range(app, plan);
    register_cells(app, plan);
    if (plan.enemies) return register_enemies(app, kLeft);
    register_members(app);
    register_panels(app);
}

void register_enemies_to_look_at(GameLib& app) {
    constexpr int kBesideButtons = 190;
    register_enemies(app, kBesideButtons);
}

}  // namespace seirinki
