#include "battle/view/battler_icons.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/counters.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/formations.h"
#include "data/tables/ailments.h"
#include "render/numbers.h"
#include "render/patterns.h"
#include "render/status_icons.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kPage = 6, kPageFrames = 180;

struct Icon {
    enum Kind { plain, raised, lowered, resistance, ailment } kind;
    int pattern;
    int number = 0;  ///< steps of a stat change, or turns that an ailment lasts
};

/// A state. Its icon is shown if any of these bits is set.
struct StateIcon {
    int flags1, flags2, flags3, pattern;
};
constexpr StateIcon kStates[]{
    {mark::blocks_energy | mark::blocks_damage, mark2::blows_do_1 | mark2::energy_does_1,
     static_cast<int>(0x80D00045), 498},
    {0, 0, mark3::absorbs_fire, 572},
    {0, 0, mark3::absorbs_water, 573},
    {0, 0, mark3::absorbs_wind, 574},
    {mark::reflects_energy | mark::reflects_blow, mark2::mirror | mark2::blow_mirror, 0, 545},
    {0, mark2::damage_heals, 0, 495},
    {0, mark2::damage_gives_ep, 0, 496},
    {mark::no_ailments, 0, 0, 547},
    {mark::revival_ready, 0, mark3::revival_armed, 505},
    {mark::covers_all, 0, 0, 548},
    {mark::counters, 0, 0, 499},
    {0, 0, mark3::heals_by_turn, 543},
    {mark::thorns, 0, 0, 551},
    {mark::reckless, 0, 0, 492},
    {0, 0, mark3::cautious, 492},
    {0, 0, mark3::next_damage_up, 492},
    {mark::hurt_at_turn, 0, 0, 494},
};

bool is_blunt_by_nature(const GameLib& app, int idx) {
    return IsBtlEnemy(app, idx) &&
           app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::flags] & enemy_trait::no_blows;
}

void add_changes(const GameLib& app, int idx, std::vector<Icon>& icons) {
    constexpr int kDrawn = 4;  // all stats but MDEF, which has no icon
    const int stat = app.btl_chr_stat[idx];
    for (int i = 0; i < kDrawn; ++i) {
        const bool up = stat & GDAT::stat_up_flg_list[i];
        if (!up && !(stat & GDAT::stat_down_flg_list[i])) continue;
        icons.push_back({up ? Icon::raised : Icon::lowered, GDAT::stat_moji_icon_list[i],
                         GetBtlStatUpdownRank(app, idx, GDAT::stat_get_tbl[i])});
    }
}

void add_ailments(const GameLib& app, int idx, std::vector<Icon>& icons) {
    const int stat = app.btl_chr_stat[idx];
    for (int i = 0; i < GDAT::stat_darw_list.size(); ++i) {
        const bool resists = app.btl_chr_flg3[idx] & GDAT::stat_taisei_darw_list[i];
        if (resists && !(stat & GDAT::stat_darw_list[i])) {
            icons.push_back({Icon::resistance, GDAT::stat_darw_ticon_tbl[i]});
        }
    }
    for (int i = 0; i < GDAT::stat_darw_list.size(); ++i) {
        if (!(stat & GDAT::stat_darw_list[i])) continue;
        const int turns = GetBtlRemainingStatusCounter(app, idx, GDAT::sta_ijyou_tim_flg_tbl[i]);
        icons.push_back({Icon::ailment, GDAT::stat_darw_icon_tbl[i], turns});
    }
    constexpr int kSheet = 262;
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!kind.icon || !(stat & kind.bits())) continue;
        const int turns = GetBtlRemainingStatusCounter(app, idx, kind.counter);
        icons.push_back({Icon::ailment, kSheet + kind.icon, turns});
    }
}

void add_states(const GameLib& app, int idx, std::vector<Icon>& icons) {
    for (const StateIcon& state : kStates) {
        const bool holds = app.btl_chr_flg[idx] & state.flags1 ||
                           app.btl_chr_flg2[idx] & state.flags2 ||
                           app.btl_chr_flg3[idx] & state.flags3;
        if (holds || (&state == kStates && is_blunt_by_nature(app, idx))) {
            icons.push_back({Icon::plain, state.pattern});
        }
    }
}

std::vector<Icon> icons_of(const GameLib& app, int idx) {
    std::vector<Icon> icons;
    add_changes(app, idx, icons);
    add_ailments(app, idx, icons);
    add_states(app, idx, icons);
    return icons;
}

/// Whether an icon is currently shown. If a party member has six or more, the first five and the
/// others are shown alternately, the others for twice as long.
bool has_its_turn(const GameLib& app, int idx, int count, int number) {
    constexpr int kRow = 5;
    if (IsBtlEnemy(app, idx) || count <= kRow) return true;
    const bool first = app.sysTim % (3 * kPageFrames) < kPageFrames;
    return first == (number < kRow);
}

void draw_icon(GameLib& app, const Icon& icon, float x, float y) {
    constexpr int kFrame = 575, kResists = 522;
    // Patterns for raised and lowered stats, each by one step and by several.
    constexpr int kArrows[2][2] = {{281, 582}, {282, 583}};
    const auto draw = [&](int pattern, float right, float down, int size) {
        draw_ptn_sub(app, pattern, x + right, y + down, size, size);
    };
    if (icon.kind == Icon::raised || icon.kind == Icon::lowered) {
        draw(kFrame, 0, 0, 60);
        draw(icon.pattern, 2, 2, 60);
        draw(kArrows[icon.kind == Icon::lowered][icon.number > 1], 5, 13, 50);
        return;
    }
    draw(icon.pattern, 0, 0, 60);
    if (icon.kind == Icon::resistance) draw(kResists, 0, 0, 60);
    if (icon.kind == Icon::ailment) {
        draw_kazu_img_sub(app, icon.number, 1, static_cast<int>(x) + 26, static_cast<int>(y) + 12,
                          {.size = kCounter});
    }
}

}  // namespace

int enemy_face(const GameLib& app, int idx) {
    constexpr int kFirstKind = 375, kLooks = 10;
    const int kind = BtlActQueEmyIconGet(app, idx) - kFirstKind;
    return kind * kLooks + app.btl_chr_col_no[idx];
}

int GetBtlStatUpdownRank(const GameLib& app, int idx, int stat) {
    constexpr int kStep = 15;
    const auto change = [&] {
        switch (stat) {
            case 2:
                return app.btl_chr_add_str[idx];
            case 3:
                return app.btl_chr_add_def[idx];
            case 4:
                return app.btl_chr_add_mnd[idx];
            case 5:
                return app.btl_chr_add_mdef[idx];
            default:
                return app.btl_chr_add_agl[idx];
        }
    };
    return std::abs(change()) / kStep;
}

Vec2 GetStatusIconPos(const GameLib& app, int idx, int x, int y, int count, int number) {
    constexpr int kWidth = 38, kHeight = 28, kPartyRow = 5, kRow = 3;
    if (!IsBtlEnemy(app, idx)) return {x + number % kPartyRow * kWidth, y};
    const int rest = count % kRow;
    const int half = rest < count - number ? kRow * kWidth / 2 : rest * kWidth / 2;
    return {x + number % kRow * kWidth - half, y - number / kRow * kHeight};
}

int count_icons(const GameLib& app, int idx) {
    const int stat = app.btl_chr_stat[idx];
    const auto own = std::ranges::count_if(
        kAilmentKinds, [&](const AilmentKind& kind) { return kind.icon && stat & kind.bits(); });
    return static_cast<int>(own) + st_icon_draw_num_get(app, stat, StatusIcons::changes, idx) +
           st_icon_draw_num_get(app, stat, StatusIcons::ailments, idx) +
           st_icon_draw_num_get(app, stat, StatusIcons::states, idx);
}

int drawn_icons(const GameLib& app, int idx) { return static_cast<int>(icons_of(app, idx).size()); }

void BtlChangeStatusDraw(GameLib& app, int idx, int x, int y) {
    const std::vector<Icon> icons = icons_of(app, idx);
    const int count = static_cast<int>(icons.size());
    if (count == 0) return;
    const int pages = (count + kPage - 1) / kPage;
    const int first = app.sysTim / kPageFrames % pages * kPage;
    int number = 0;
    for (const Icon& icon : icons) {
        const int i = number++;
        if (i < first || i >= first + kPage || !has_its_turn(app, idx, count, i)) continue;
        const Vec2 at = GetStatusIconPos(app, idx, x, y, count, i - first);
        draw_icon(app, icon, at.x, at.y);
    }
}

}  // namespace seirinki
