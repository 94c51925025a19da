#include "battle/view/caption.h"

#include <algorithm>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

#include "battle/actions/skill_properties.h"
#include "battle/commands/menu.h"
#include "battle/flow/battlers.h"
#include "battle/flow/dialogue.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "battle/view/enemy_description.h"
#include "battle/view/inspected_enemy.h"
#include "data/engine/scripts.h"
#include "data/texts/battle.h"
#include "messages/battle.h"
#include "party/names.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"

namespace seirinki {
namespace {

constexpr int kWhite = 0xffffff;
constexpr int kTextColour = 9, kSkillColour = 14;  ///< entries of `col_tbl`

void show_line(GameLib& app, int line, std::string_view text, int colour) {
    app.BtlMessage[line] = text;
    app.BtlMessageColor[line] = colour;
    app.BtlMessageDisp[line] = true;
}

void BtlMessageDraw(GameLib& app) {
    const int default_colour = SYSDAT::col_tbl[kTextColour],
              skill_colour = SYSDAT::col_tbl[kSkillColour];
    if (app.btl_msg_log_time)
        show_line(app, 0, app.btl_msg_log_tbl, app.btl_skl_msg_flg ? skill_colour : default_colour);
    if (app.btl_msg_log_time2) {
        const int free_line = app.BtlMessageDisp[0] ? 1 : 0;
        show_line(app, free_line, app.btl_msg_log_tbl2, default_colour);
    }
}

/// Returns the line of dialogue that is still displayed while the player chooses a command, or -1
/// for none.
int visible_dialogue_line(const GameLib& app) {
    return can_inspect_enemies(app) ? displayed_line(app) : -1;
}

struct RangeName {
    int range;
    std::string_view name;
};
constexpr RangeName kRangeNames[]{
    {range_code::front_row, "前列"},
    {range_code::back_row, "後列"},
    {range_code::column, "横列"},
    {range_code::row, "縦列"},
    {range_code::neighbours, "上下左右の隣接マス"},
    {range_code::pair_in_column, "２ｘ１マス"},
    {range_code::block, "２ｘ２マス"},
    {range_code::own_row, "同一縦列"},
    {range_code::side, "全体"},
    {range_code::ring, "□マス"},
    {range_code::diagonal_cross, "×マス"},
    {range_code::two_columns, "横２列"},
};

/// Returns the name of the battler under the cursor.
std::string target_name(const GameLib& app) {
    if (app.btl_pha != battle_phase::choose_party_target)
        return BtlEmyNameGetArea(app, app.area_check);
    const int idx = BtlAreaChrGet(app, app.area_check);
    return idx < 0 ? std::string() : BtlChrNameGet(app, idx);
}

/// Returns the targets of a range as text: a name, or a phrase such as "敵全体" (all enemies).
std::string BtlSkillTargetNameDraw(GameLib& app, int range) {
    const int actor = acting_battler(app);
    const bool is_choosing_command = app.btl_pha == battle_phase::command &&
                                     !(app.btl_chr_flg[actor] & battler_flag::skill_prepared);
    const bool has_remembered_target = app.com_set_selUse != -1;
    if (is_choosing_command && has_remembered_target) {
        return BtlEmyNameGetArea(app, app.com_set_area_check);
    }
    const int actual_range = BtlAttackRangeChangeCheck(app, actor, range);
    if (actual_range == range_code::single) return target_name(app);
    const std::string side = app.btl_pha == battle_phase::choose_enemy_target ? "敵" : "味方";
    const auto found = std::ranges::find(kRangeNames, actual_range, &RangeName::range);
    return found == std::end(kRangeNames) ? side : side + std::string(found->name);
}

int command_range(GameLib& app) {
    const int actor = acting_battler(app);
    switch (app.btl_com_dat) {
        case command::energy_skill:
        case command::physical_skill:
            return GetSkillTargetType(app, app.selectSkillIdx, actor);
        case command::item:
            return BtlGetItemTarget(app, actor, selected_item(app));
        default:
            return range_code::single;
    }
}

void show_caption(GameLib& app, std::string_view title, std::string_view text) {
    show_line(app, 0, title, kWhite);
    if (!text.empty()) show_line(app, 1, text, kWhite);
}

/// Returns what the player should know about a target, or an empty string.
std::string target_hint(const GameLib& app, int idx) {
    if (IsBtlEnemy(app, idx)) return enemy_description(app, idx);
    const bool is_unhurt = IsBtlPlayer(app, idx) && app.btl_chr_hp[idx] >= app.btl_chr_hp_max[idx];
    return is_unhurt && is_healing_command(app) ? std::string(message::is_not_hurt) : "";
}

/// Shows which battlers the command would reach, and what the player should know about them.
void show_targets(GameLib& app, int range) {
    constexpr std::size_t kMaxNames = 3;
    const std::string title = BtlSkillTargetNameDraw(app, range);
    if (title.empty()) return;
    std::vector<int> targets;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (IsBtlTargetSetChr(app, idx)) targets.push_back(idx);
    }
    if (targets.empty() || targets.size() > kMaxNames) return show_caption(app, title, {});
    const int first = targets.front();
    const std::string name = BtlChrNameGet(app, first);
    if (targets.size() == 1) {
        return show_caption(app, range == range_code::single ? title : name + "（" + title + "）",
                            target_hint(app, first));
    }
    std::string names = name;
    for (const int idx : targets | std::views::drop(1)) names += "・" + BtlChrNameGet(app, idx);
    show_caption(app, title, names);
}

/// Whether a target is being chosen for a command that is aimed at particular battlers.
bool shows_target(const GameLib& app) {
    constexpr int kBlockingMessages = message_flag::invalid_target | message_flag::command_refused;
    if (app.btl_pha != battle_phase::choose_party_target &&
        app.btl_pha != battle_phase::choose_enemy_target)
        return false;
    return !(app.btl_moji_flg & kBlockingMessages) && !IsBtlShoukanAction(app);
}

/// Shows the name of an enemy and what the player should know about it. If a line of dialogue is
/// still displayed, it takes the place of the name. The player can see which enemy is meant,
/// because a frame marks it.
void describe_enemy(GameLib& app, int enemy) {
    show_caption(app, BtlChrNameGet(app, enemy), enemy_description(app, enemy));
    const int line = visible_dialogue_line(app);
    if (line < 0 || tapped_enemy(app) >= 0) return;
    show_line(app, 0, get_pname_chg(app, GDAT::btl_msg_tbl[line]), SYSDAT::col_tbl[kTextColour]);
}

}  // namespace

bool is_message_visible(const GameLib& app) {
    return app.btl_msg_log_time || app.btl_msg_log_time2;
}

void BtlMojiDraw(GameLib& app) {
    app.BtlMessageDisp.fill(false);
    if (app.result_start_flg) return;
    const int enemy = described_enemy(app);
    const bool is_command_refused = app.btl_moji_flg & message_flag::command_refused;
    if (enemy >= 0 && !is_command_refused) return describe_enemy(app, enemy);
    BtlMessageDraw(app);
    if (!shows_target(app)) return;
    const int range = command_range(app);
    if (is_self_range(range)) return;
    if (!is_target_selected(app)) return show_caption(app, message::press_once_and_again, {});
    show_targets(app, range);
}

}  // namespace seirinki
