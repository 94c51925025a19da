#pragma once

#include <array>
#include <string>
#include <vector>

namespace seirinki {
struct GameLib;
}

/// Data and actions of the main menu and of related screens.
namespace seirinki::XdGUI::Bridge::Menu {

/// Returns the first element of each party member. Not called yet.
std::vector<int> GetListPartyZoku(const GameLib& app);

/// Entries of the main menu that can have a marker for news.
enum class Entry : int { missions = 2, roulette = 3, quests = 5 };
/// Whether an entry has news: a mission reward to collect, a free offer in the star stone shop, or
/// a finished sub-quest to report.
bool IsNewNotice(const GameLib& app, Entry entry);
/// Returns the tab of missions to open first: the first one with a mission whose reward hasn't been
/// taken, else the last.
int MissionNoneEndTab(const GameLib& app);

/// Returns the next destination of the story, and what to do there.
std::array<std::string, 2> GetNowQuestText(const GameLib& app);
/// Returns the line that a party member says about the next goal.
/// `Bridge::Sprite::GetCharWordSprite` returns the face of that member.
std::string GetCharWordText(const GameLib& app);

/// Returns the tab of the battle's item list that an item belongs to.
int GetItemUseType(int item);

/// Whether the background of a menu is still fading in. If the player presses back during that
/// time, the menu closes as soon as it has appeared. Screens opened from the title don't close. The
/// press has no effect there, so it doesn't open the question about leaving the game either.
bool is_menu_fading_in(const GameLib& app);
/// Closes all screens of the main menu, of the title, or of a page over the field, and fades out
/// the background behind them. Does nothing elsewhere, because the engine handles the back key
/// there.
void close_menu_screens(GameLib& app);
/// Fades out the background that the engine has drawn behind the menu. If there is no background,
/// just closes the menu.
void ClearFlg(GameLib& app);  ///< not called yet
void SetBackFadeOut(GameLib& app);

// Not called yet.

/// Returns the characters in party order, or in battle order if `isBtl` is true.
std::vector<int> GetListPartyMember(const GameLib& app, bool isBtl = false);

}  // namespace seirinki::XdGUI::Bridge::Menu
