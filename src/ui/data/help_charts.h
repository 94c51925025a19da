#pragma once

#include <string>
#include <vector>

#include "ui/framework/sprite_state.h"

namespace seirinki {
struct GameLib;
}

/// Help charts: a few pages that explain something when the player first meets it. Every game shows
/// each of them once.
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
    CHART_25,  ///< who can wear what
    CHART_IMAKAIZOU,
    CHART_27,  ///< the monster book
    CHART_28,  ///< gear that is marked
    CHART_HYOUSEI,
    CHART_BREAK_MORE,  ///< what CHART_BREAK leaves for later
};

/// Whether a chart is due: it wasn't read yet, and what it explains is there. `charaID` is who acts
/// in a battle, -1 nobody.
bool IsChartDraw(const GameLib& app, int chart, int charaID = -1);
/// Shows the chart over a layer when it is due.
bool ChartDrawChk(GameLib& app, int Layer, int chart, int charaID = -1);

SpritePtr GetChartImage(GameLib& app, int chart, int page);
/// The three lines of a page, with the party's names.
std::vector<std::string> GetChartText(const GameLib& app, int chart, int page);
/// Whether there is no such page any more.
bool IsChartTextLineEnd(int chart, int page);
/// Whether that is all for now: in a fight the first page of a long chart is enough, and the others
/// come when they are of use.
bool IsChartEnd(const GameLib& app, int chart, int page);
/// The player has read it to its end.
void SetChartEnd(GameLib& app, int chart);

}  // namespace seirinki::XdGUI::Info::Chart
