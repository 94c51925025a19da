#pragma once

#include <string>
#include <vector>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// Help charts: a few pages that explain a feature when the player first meets it. Each chart is
/// shown once per playthrough.
namespace seirinki::XdGUI::Info::Chart {

enum EChart : int {
    CHART_MENU_TOP,
    CHART_TUBO,
    CHART_HSHOUKAN,
    CHART_RARE_BUGU,
    CHART_MAGIRU,
    CHART_HYOUKAISITU,
    CHART_JYUUSHOUKA,
    CHART_MISSION,
    CHART_BTL_PASS,
    CHART_MBONUS,
    CHART_MAP_WARP,
    CHART_ROULETTE,
    CHART_AYASIYA,
    CHART_AUTO_BTL,
    CHART_HELP,
    CHART_BREAK,
    CHART_BTL_START,
    CHART_TAIKI,
    CHART_BTMG,
    CHART_KOUCHOKU,
    CHART_HOSIBAN,
    CHART_HENI,
    CHART_KANI_SELECT,
    CHART_MAKAIZOU,
    CHART_MGOUSEI,
    CHART_25,  ///< which character can wear which gear
    CHART_IMAKAIZOU,
    CHART_27,  ///< the monster book
    CHART_28,  ///< gear marked as a favourite
    CHART_HYOUSEI,
    CHART_BREAK_MORE,  ///< the pages of CHART_BREAK that are left out during a battle
};

/// Whether a chart should be shown now: the player hasn't read it yet, and the feature that it
/// explains is available. `charaID` is the character who acts in a battle, or -1.
bool IsChartDraw(const GameLib& app, int chart, int charaID = -1);
/// Shows a chart over a layer if it is due. Returns whether the chart was shown.
bool ChartDrawChk(GameLib& app, int Layer, int chart, int charaID = -1);

SpritePtr GetChartImage(GameLib& app, int chart, int page);
/// Returns the three lines of a page, with the names of the party filled in.
std::vector<std::string> GetChartText(const GameLib& app, int chart, int page);
/// Whether `page` is past the last page of the chart.
bool IsChartTextLineEnd(int chart, int page);
/// Whether the chart ends before `page`. During a battle, a long chart shows only its first page;
/// the other pages are shown later as a separate chart, when they are useful.
bool IsChartEnd(const GameLib& app, int chart, int page);
/// Marks a chart as read and releases its images.
void SetChartEnd(GameLib& app, int chart);

}  // namespace seirinki::XdGUI::Info::Chart
