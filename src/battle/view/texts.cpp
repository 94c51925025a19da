#include "battle/view/texts.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "battle/actions/skill_rows.h"
#include "battle/commands/menu.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/flow/warnings.h"
#include "battle/view/enemy_words.h"
#include "battle/view/looked_at.h"
#include "data/engine/scripts.h"
#include "data/texts/battle.h"
#include "party/names.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/message_marks.h"

namespace seirinki {
namespace {

constexpr int kWhite = 0xffffff;

void show_line(GameLib& app, int line, std::string_view text, int colour) {
    app.BtlMessage[line] = text;
    app.BtlMessageColor[line] = colour;
    app.BtlMessageDisp[line] = true;
}

void BtlMessageDraw(GameLib& app) {
    const int usual = SYSDAT::col_tbl[9], skill = SYSDAT::col_tbl[14];
    const std::string mark = app.kaiwa_flg ? " ▼" : "";  // one may read on
    if (app.btl_msg_log_time) {
        show_line(app, 0, app.btl_msg_log_tbl + mark, app.btl_skl_msg_flg ? skill : usual);
    }
    if (app.btl_msg_log_time2) show_line(app, app.BtlMessageDisp[0], app.btl_msg_log_tbl2, usual);
}

/// While the party thinks about its command one can read on.
void repeat_told(GameLib& app) {
    if (app.btl_pha != battle_phase::command || !IsBtlCommandDraw(app) || app.btl_auto_flg) return;
    const int line = standing_line(app);
    if (line < 0) return;
    show_line(app, 0, get_pname_chg(app, GDAT::btl_msg_tbl[line]), SYSDAT::col_tbl[9]);
}

struct RangeName {
    int range;
    std::string_view name;
};
constexpr RangeName kRanges[]{
    {3, "前列"},
    {5, "後列"},
    {7, "横列"},
    {11, "縦列"},
    {18, "上下左右の隣接マス"},
    {20, "２ｘ１マス"},
    {21, "２ｘ２マス"},
    {22, "同一縦列"},
    {23, "全体"},
    {26, "□マス"},
    {27, "×マス"},
    {28, "横２列"},
};

/// Whoever stands where the cursor is.
std::string name_of_target(const GameLib& app) {
    if (app.btl_pha != battle_phase::choose_of_party) return BtlEmyNameGetArea(app, app.area_check);
    const int idx = BtlAreaChrGet(app, app.area_check);
    return idx < 0 ? std::string() : BtlChrNameGet(app, idx, false);
}

/// Whom a range covers: a name, or "敵全体" and the like.
std::string BtlSkillTargetNameDraw(GameLib& app, int range) {
    const int actor = acting_battler(app);
    if (app.btl_pha == battle_phase::command && !(app.btl_chr_flg[actor] & mark::prepared) &&
        app.com_set_selUse != -1) {
        return BtlEmyNameGetArea(app, app.com_set_area_check);
    }
    range = BtlAttackRangeChangeCheck(app, actor, range);
    if (range == range_code::one) return name_of_target(app);
    const std::string side = app.btl_pha == battle_phase::choose_enemy ? "敵" : "味方";
    const auto found = std::ranges::find(kRanges, range, &RangeName::range);
    return found == std::end(kRanges) ? side : side + std::string(found->name);
}

int range_of_command(GameLib& app) {
    const int actor = acting_battler(app);
    switch (app.btl_com_dat) {
        case command::energy_skill:
        case command::body_skill:
            return GetSkillTargetType(app, app.selectSkillIdx, actor);
        case command::item:
            return BtlGetItemTarget(app, actor, app.have_item_list[app.itemIdx]);
        default:
            return range_code::one;
    }
}

/// The one enemy who is named, or -1.
int enemy_aimed_at(const GameLib& app, int range) {
    if (app.btl_pha != battle_phase::choose_enemy || range != range_code::one) return -1;
    const int idx = BtlEmyAreaIdxGet(app, app.area_check);
    return IsBtlEnemy(app, idx) && app.btl_chr_hp[idx] > 0 ? idx : -1;
}

/// A name, and what the signs of that enemy mean.
void tell_about(GameLib& app, int enemy, std::string_view name) {
    show_line(app, 0, name, kWhite);
    if (enemy < 0) return;
    if (const std::string words = words_about(app, enemy); !words.empty())
        show_line(app, 1, words, kWhite);
}

/// Whether a target is being chosen by a command that aims at somebody in particular.
bool names_target(const GameLib& app) {
    constexpr int kNoNames = message_mark::bad_aim | message_mark::refusal;
    if (app.btl_pha != battle_phase::choose_of_party && app.btl_pha != battle_phase::choose_enemy)
        return false;
    return !(app.btl_moji_flg & kNoNames) && !IsBtlShoukanAction(app);
}

}  // namespace

void BtlMojiDraw(GameLib& app) {
    app.BtlMessageDisp.fill(false);
    if (app.result_start_flg) return;
    if (const int enemy = looked_at(app); enemy >= 0 && !(app.btl_moji_flg & message_mark::refusal))
        return tell_about(app, enemy, BtlChrNameGet(app, enemy, false));
    BtlMessageDraw(app);
    if (!app.BtlMessageDisp[0]) repeat_told(app);
    constexpr int kOnItself[] = {1, 2, 17};
    if (!names_target(app)) return;
    const int range = range_of_command(app);
    if (std::ranges::count(kOnItself, range)) return;
    const std::string name = BtlSkillTargetNameDraw(app, range);
    if (!name.empty()) tell_about(app, enemy_aimed_at(app, range), name);
}

}  // namespace seirinki
