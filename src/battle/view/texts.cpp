/*
 * Rebuilds the two-line caption of the battle screen on each call of `BtlMojiDraw`. All lines are
 * hidden first, then filled by priority: the description of an enemy excludes everything else, and
 * otherwise logged messages are written, followed by the targets of the command being aimed. The
 * text, colour and visibility of a line are passed on in `BtlMessage`, `BtlMessageColor` and
 * `BtlMessageDisp`, which `show_line` sets together. What is written later replaces what the same
 * line held before.
 */
#include "battle/view/texts.h"

#include <algorithm>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

#include "battle/actions/skill_rows.h"
#include "battle/commands/menu.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "battle/flow/warnings.h"
#include "battle/view/enemy_words.h"
#include "battle/view/looked_at.h"
#include "data/engine/scripts.h"
#include "data/texts/battle.h"
#include "party/names.h"
#include "say/battle.h"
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
    if (app.btl_msg_log_time)
        show_line(app, 0, app.btl_msg_log_tbl, app.btl_skl_msg_flg ? skill : usual);
    if (app.btl_msg_log_time2) show_line(app, app.BtlMessageDisp[0], app.btl_msg_log_tbl2, usual);
}

/// Returns the line of dialogue that is still displayed while the player chooses a command, or -1
/// for none.
int told_line(const GameLib& app) {
    return may_look_at_enemies(app) ? standing_line(app) : -1;
}

// Pairs a range code with the phrase that follows the side's name. Codes that are not listed are
// shown as the side alone.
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

/// Returns the name of the battler under the cursor.
std::string name_of_target(const GameLib& app) {
    if (app.btl_pha != battle_phase::choose_of_party) return BtlEmyNameGetArea(app, app.area_check);
    const int idx = BtlAreaChrGet(app, app.area_check);
    // For a cell without a battler the name is empty, which makes `tell_about_targets` leave the
    // caption as it is.
    return idx < 0 ? std::string() : BtlChrNameGet(app, idx, false);
}

/// Returns the targets of a range as text: a name, or a phrase such as "敵全体" (all enemies).
std::string BtlSkillTargetNameDraw(GameLib& app, int range) {
    const int actor = acting_battler(app);
    if (app.btl_pha == battle_phase::command && !(app.btl_chr_flg[actor] & mark::prepared) &&
        app.com_set_selUse != -1) {
        return BtlEmyNameGetArea(app, app.com_set_area_check);
    }
    // The code can be replaced by another for this actor, so this must happen before the phrase is
    // chosen.
    range = BtlAttackRangeChangeCheck(app, actor, range);
    if (range == range_code::one) return name_of_target(app);
    const std::string side = app.btl_pha == battle_phase::choose_enemy ? "敵" : "味方";
    const auto found = std::ranges::find(kRanges, range, &RangeName::range);
    // While an enemy is being chosen, code 23 gives "敵全体", and a code missing from the table gives
    // just "敵".
    return found == std::end(kRanges) ? side : side + std::string(found->name);
}

// Skills and items look up their own range. Any other command counts as aimed at one battler, so
// the caption names the one under the cursor.
int range_of_command(GameLib& app) {
    const int actor = acting_battler(app);
    switch (app.btl_com_dat) {
        case command::energy_skill:
        case command::body_skill:
            return GetSkillTargetType(app, app.selectSkillIdx, actor);
        case command::item:
            return BtlGetItemTarget(app, actor, chosen_item(app));
        default:
            return range_code::one;
    }
}

void tell(GameLib& app, std::string_view head, std::string_view words) {
    show_line(app, 0, head, kWhite);
    if (!words.empty()) show_line(app, 1, words, kWhite);
}

/// Shows which battlers the command would reach, and what the player should know about them.
void tell_about_targets(GameLib& app, int range) {
    constexpr std::size_t kFew = 3;
    const std::string head = BtlSkillTargetNameDraw(app, range);
    std::vector<int> reached;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (IsBtlTargetSetChr(app, idx)) reached.push_back(idx);
    }
    if (head.empty()) return;
    // Up to three battlers are listed by name. With four or more, or none, only the phrase for the
    // range is shown.
    if (reached.empty() || reached.size() > kFew) return tell(app, head, {});
    const int first = reached.front();
    const std::string name = BtlChrNameGet(app, first, false);
    if (reached.size() == 1) {
        // Healing a player whose HP are already full, such as 120 of 120, gets a hint on the
        // second line. The command itself isn't blocked here.
        const bool needless = IsBtlPlayer(app, first) && is_healing(app) &&
                              app.btl_chr_hp[first] >= app.btl_chr_hp_max[first];
        // With a range of one, the head is already the battler's name. Otherwise the name is put
        // before the range, as in "A（敵全体）".
        return tell(app, range == range_code::one ? head : name + "（" + head + "）",
                    IsBtlEnemy(app, first) ? words_about(app, first)
                    : needless             ? std::string(say::is_not_hurt)
                                           : std::string());
    }
    std::string names = name;
    // The first name is already in the text, so the loop skips it and puts a separator before each
    // further one: "A・B・C".
    for (const int idx : reached | std::views::drop(1)) names += "・" + BtlChrNameGet(app, idx, false);
    tell(app, head, names);
}

/// Whether a target is being chosen for a command that is aimed at particular battlers.
bool names_target(const GameLib& app) {
    constexpr int kNoNames = message_mark::bad_aim | message_mark::refusal;
    if (app.btl_pha != battle_phase::choose_of_party && app.btl_pha != battle_phase::choose_enemy)
        return false;
    // Either mark keeps target names from covering the message. Calling a companion is left out
    // too, as it is aimed at a free cell and has no battler to name.
    return !(app.btl_moji_flg & kNoNames) && !IsBtlShoukanAction(app);
}

}  // namespace

// Only the logged messages count, for as long as either of their times is nonzero. Descriptions of
// enemies and targets don't make this true.
bool says_something(const GameLib& app) { return app.btl_msg_log_time || app.btl_msg_log_time2; }

void BtlMojiDraw(GameLib& app) {
    // `show_line` only switches lines on, so without this, lines from the previous call would stay
    // visible.
    app.BtlMessageDisp.fill(false);
    if (app.result_start_flg) return;
    // A refusal outranks the description of an enemy, so with that mark set the messages below are
    // shown instead.
    if (const int enemy = told_about(app);
        enemy >= 0 && !(app.btl_moji_flg & message_mark::refusal)) {
        tell(app, BtlChrNameGet(app, enemy, false), words_about(app, enemy));
        // If a line of dialogue is still displayed, it takes the place of the enemy's name. The
        // player can see which enemy is meant, because a frame marks it.
        const int line = told_line(app);
        if (line >= 0 && looked_at(app) < 0)
            show_line(app, 0, get_pname_chg(app, GDAT::btl_msg_tbl[line]), SYSDAT::col_tbl[9]);
        return;
    }
    BtlMessageDraw(app);
    constexpr int kOnItself[] = {1, 2, 17};
    if (!names_target(app)) return;
    const int range = range_of_command(app);
    // For these ranges no targets are named, and the caption keeps whatever `BtlMessageDraw` has
    // written.
    if (std::ranges::count(kOnItself, range)) return;
    aims_at_nobody(app) ? tell(app, say::press_once_and_again, {}) : tell_about_targets(app, range);
}

}  // namespace seirinki
