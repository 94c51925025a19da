#pragma once

#include <array>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;
}

/// What the menu's top and its neighbours ask for.
namespace seirinki::XdGUI::Bridge::Menu {

/// Their elements. Nobody calls it yet.
std::vector<int> GetListPartyZoku(const GameLib& app);

/// Entries of the menu that can have news.
enum class Entry : int { missions = 2, roulette = 3, quests = 5 };
/// A reward, a play or a report waits there.
bool IsNewNotice(const GameLib& app, Entry entry);
/// The tab of missions to open first: one with something left to do.
int MissionNoneEndTab(const GameLib& app);

/// Where the story goes on, and what to do there.
std::array<std::string, 2> GetNowQuestText(const GameLib& app);
/// What a member of the party says about it; `Bridge::Sprite::GetCharWordSprite` is who.
std::string GetCharWordText(const GameLib& app);

/// The tab of the battle's item list where an item belongs.
int GetItemUseType(int item);

/// Its ground is still fading in: who presses back already means it, as soon as it is there. The
/// pages of the title don't wait for that press, but neither does it mean the whole game.
bool comes(const GameLib& app);
/// Ends all screens of the menu, of the title or of one that lies over the field, and lets the
/// ground behind them fade out. Elsewhere back is the engine's business.
void leave(GameLib& app);
/// Fades out what the engine has drawn behind the menu, or just closes it.
void ClearFlg(GameLib& app);  ///< nobody calls it yet
void SetBackFadeOut(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Characters in party order, or as they fight.
std::vector<int> GetListPartyMember(const GameLib& app, bool isBtl = false);

}  // namespace seirinki::XdGUI::Bridge::Menu
