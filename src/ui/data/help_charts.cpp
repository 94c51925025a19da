#include "ui/data/help_charts.h"

#include "data/texts/help.h"
#include "party/names.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI::Info::Chart {
namespace {

using MSTR::chart_pages;

std::string chart_sheet(int chart, int page) {
    return "set1_" + std::to_string(chart_pages[chart][page].image);
}

/// Returns the chart that shows the remaining pages of a long chart later in the game, or -1 if
/// there is none.
int continuation_of(int chart) {
    if (chart == CHART_BTL_START) return CHART_AUTO_BTL;
    return chart == CHART_BREAK ? CHART_BREAK_MORE : -1;
}

void mark_as_read(GameLib& app, int chart) {
    set(app, saved::tutorials_seen[chart], 1);
    // Outside battles, the player has also read the pages of the continuation.
    const int continuation = continuation_of(chart);
    if (!app.battle_flg && continuation != -1) set(app, saved::tutorials_seen[continuation], 1);
}

/// Makes the game ignore the tap that closes a chart, so that it doesn't press anything below it.
void ignore_closing_tap(GameLib& app) {
    constexpr int kIgnoredFrames = 4;
    app.joyTrg = app.joyOldOffTrg = 0;
    app.joy_wait = kIgnoredFrames;
}

}  // namespace

bool IsChartDraw(const GameLib& app, int chart, int charaID) {
    if (chart < 0 || chart >= chart_pages.size() || get(app, saved::tutorials_seen[chart])) {
        return false;
    }
    // No chart interrupts the first two battles of the story. Each of the following battles
    // explains at most one feature.
    const int battles = get(app, saved::battles_won);
    switch (chart) {
        case CHART_BTL_START:
        case CHART_BREAK:
            return !app.battle_flg || battles > 1;
        case CHART_BTMG:
            return !app.battle_flg || battles > 2;
        case CHART_JYUUSHOUKA:
            return app.isBtlTurnIjouRankUp;
        case CHART_MAP_WARP:
            return !get(app, saved::warp_locked);
        case CHART_AUTO_BTL:
            return charaID != -1 && battles > 5;
        case CHART_BREAK_MORE:
            return get(app, saved::break_skill_count) > 0;
        case CHART_TAIKI:
            return charaID != -1 && app.battle_flg && battles > 14;
        case CHART_KOUCHOKU:
            return app.battle_flg && battles > 9;
        case CHART_HENI:
            return app.emy_heni_flg;
        case CHART_KANI_SELECT:
            return battles > 3 && app.tap_key_select && !get(app, saved::option_choose_targets);
        default:
            return true;
    }
}

bool ChartDrawChk(GameLib& app, int Layer, int chart, int charaID) {
    if (!IsChartDraw(app, chart, charaID)) return false;
    if (!Bridge::DialogBeginTypeChart(app, Layer, chart)) return false;
    app.ChartDrawFlg = true;
    return true;
}

SpritePtr GetChartImage(GameLib& app, int chart, int page) {
    if (IsChartTextLineEnd(chart, page)) return nullptr;
    const std::string sheet = chart_sheet(chart, page);
    UiPattern::LoadTexture(app, sheet);
    return UiPattern::GetSprite(app, sheet, 0);
}

std::vector<std::string> GetChartText(const GameLib& app, int chart, int page) {
    if (IsChartTextLineEnd(chart, page)) return {};
    std::vector<std::string> lines;
    for (const FixedText line : chart_pages[chart][page].str) {
        lines.push_back(get_pname_chg(app, line));
    }
    return lines;
}

bool IsChartTextLineEnd(int chart, int page) {
    return chart < 0 || chart >= chart_pages.size() || page >= chart_pages[chart].size();
}

bool IsChartEnd(const GameLib& app, int chart, int page) {
    const bool has_continuation = continuation_of(chart) != -1;
    const bool continues_later = app.battle_flg && has_continuation;
    return IsChartTextLineEnd(chart, page) || (continues_later && page > 0);
}

void SetChartEnd(GameLib& app, int chart) {
    if (IsChartTextLineEnd(chart, 0)) return;
    mark_as_read(app, chart);
    ignore_closing_tap(app);
    app.isBtlChartDraw = false;
    if (app.battle_flg) app.has_shown_tutorial = true;  // no other chart is shown in this battle
    for (int page = 0; page < chart_pages[chart].size(); ++page) {
        UiPattern::ReleaseTexture(app, chart_sheet(chart, page));
    }
}

}  // namespace seirinki::XdGUI::Info::Chart
