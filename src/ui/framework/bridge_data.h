#pragma once

#include <string_view>
#include <vector>

#include "state/shared_data.h"

namespace seirinki {
struct GameLib;
}

// Functions with which screens read money, texts and the state of the game from the engine, and
// send requests to the engine.

namespace seirinki::XdGUI::Bridge {

bool IsBattleEnd(const GameLib& app);  ///< not called yet
bool IsJapan(const GameLib& app);      ///< not called yet
/// Labels the back key "次　へ" ("next") or, if `next` is false, with its usual text.
void SetBackButtonMojiNext(GameLib& app, bool next);

/// The request of a screen to the engine. The engine checks for a request in every frame.
GCOM GuiCommand(const GameLib& app);  ///< not called yet
void SetGuiCommand(GameLib& app, GCOM command, const std::vector<int>& param = {});

enum class Currency { gold, premium, guild };
int Money(const GameLib& app, Currency currency = Currency::gold);
void MoneyAdd(GameLib& app, int money, Currency currency = Currency::gold);  ///< not called yet

/// The purposes for which the quantity dialog asks "how many".
enum class QuantityPurpose { buy, sell, exchange, turn_into_points };
/// Returns the question of the quantity dialog.
std::string_view GetGuideText(QuantityPurpose purpose);

// Not called yet.

/// Whether a help chart is open. In a chart, the back key does the same as a tap: it turns to the
/// next page.
bool ChartDraw(const GameLib& app);

}  // namespace seirinki::XdGUI::Bridge
