#pragma once

#include <array>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;
}

/// Data and actions of the main menu and of the screens beside it.
namespace seirinki::XdGUI::Bridge::Menu {

/// Returns the first element of each party member. Nobody calls it yet.
std::vector<int> GetListPartyZoku(const GameLib& app);

/// Entries of the main menu that can have a mark for news.
enum class Entry : int { missions = 2, roulette = 3, quests = 5 };
/// Whether an entry has news: a mission's reward to collect, something free in the shop of star
/// stones, or a finished request to report.
bool IsNewNotice(const GameLib& app, Entry entry);
/// Returns the tab of missions to open first: the first one with an unfinished mission, else the
/// last.
int MissionNoneEndTab(const GameLib& app);

/// Returns where the story goes on, and what to do there.
std::array<std::string, 2> GetNowQuestText(const GameLib& app);
/// Returns what a party member says about the next goal. `Bridge::Sprite::GetCharWordSprite`
/// returns the face of that member.
std::string GetCharWordText(const GameLib& app);

/// Returns the tab of the battle's item list that an item belongs to.
int GetItemUseType(int item);

/// Whether the background of a menu is still fading in. A press on back is then already meant for
/// the menu, which closes as soon as it is there. The pages of the title ignore that press, but it
/// doesn't quit the game either.
bool comes(const GameLib& app);
/// Closes all screens of the main menu, of the title, or of a page that lies over the field, and
/// fades out the background behind them. Elsewhere it does nothing: the engine handles the back key
/// there.
void leave(GameLib& app);
/// Fades out the background that the engine has drawn behind the menu. Without one it just closes
/// the menu.
void ClearFlg(GameLib& app);  ///< nobody calls it yet
void SetBackFadeOut(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Returns the characters in party order, or in battle order for `isBtl`.
std::vector<int> GetListPartyMember(const GameLib& app, bool isBtl = false);

}  // namespace seirinki::XdGUI::Bridge::Menu
