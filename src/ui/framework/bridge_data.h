#pragma once

#include <string_view>
#include <vector>

#include "state/shared_data.h"

namespace seirinki {
struct GameLib;
}

// What screens ask the engine about money, party and the game's state, and the texts that go with
// it.

namespace seirinki::XdGUI::Bridge {

bool IsBattleEnd(const GameLib& app);  ///< nobody calls it yet
bool IsJapan(const GameLib& app);      ///< nobody calls it yet
/// The back key reads "次　へ".
void SetBackButtonMojiNext(GameLib& app, bool next);

/// What a screen asks of the engine, which looks every frame.
GCOM GuiCommand(const GameLib& app);  ///< nobody calls it yet
void SetGuiCommand(GameLib& app, GCOM command, const std::vector<int>& param = {});

enum class Wallet { gold, premium, guild };
int Money(const GameLib& app, Wallet wallet = Wallet::gold);
void MoneyAdd(GameLib& app, int money, Wallet wallet = Wallet::gold);  ///< nobody calls it yet

/// How the count dialog asks: to buy, sell, exchange or convert.
std::string_view GetGuideText(int index);

// Nobody calls these yet; each says what it is for.

/// A help chart is open; the back key then leads to its next page.
bool ChartDraw(const GameLib& app);

}  // namespace seirinki::XdGUI::Bridge
