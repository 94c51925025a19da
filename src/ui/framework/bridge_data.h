#pragma once

#include <string_view>
#include <vector>

#include "state/shared_data.h"

namespace seirinki {
struct GameLib;
}

// Functions through which screens get money, texts and the state of the game from the engine, and
// send it requests.

namespace seirinki::XdGUI::Bridge {

bool IsBattleEnd(const GameLib& app);  ///< nobody calls it yet
bool IsJapan(const GameLib& app);      ///< nobody calls it yet
/// Makes the back key read "次　へ" ("next") or, with false, its usual text.
void SetBackButtonMojiNext(GameLib& app, bool next);

/// A screen's request to the engine, which checks for one in every frame.
GCOM GuiCommand(const GameLib& app);  ///< nobody calls it yet
void SetGuiCommand(GameLib& app, GCOM command, const std::vector<int>& param = {});

enum class Wallet { gold, premium, guild };
int Money(const GameLib& app, Wallet wallet = Wallet::gold);
void MoneyAdd(GameLib& app, int money, Wallet wallet = Wallet::gold);  ///< nobody calls it yet

/// The text of the dialog that asks for a number: how many to buy (0), sell (1), exchange (2) or
/// turn into points (3).
std::string_view GetGuideText(int index);

// Nobody calls these yet; each says what it is for.

/// Whether a help chart is open. The back key then leads to its next page.
bool ChartDraw(const GameLib& app);

}  // namespace seirinki::XdGUI::Bridge
