#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/settings.h"

namespace seirinki {
struct GameLib;
class Device;

// What the game wants from the device around it. A desktop has no shop, no agreement pages and no
// news: plain windows of the game stand in for them. Every request is answered, and without
// `device_init`, as in tests of rules, nothing happens.

/// Requests to the shop, in `kakin_req_flg`.
namespace shop_request {
inline constexpr int none = 0, buy = 6, look_after = 7, sent = 8;
}

void device_init(GameLib& app, GameSettings settings, std::unique_ptr<Device> device);

/// Asks for more star stones: the bag of the day.
void KakinPointBuyReq(GameLib& app);

/// Whether such a window is open; the cancel key closes it.
bool device_window_open(const GameLib& app);

/// Shows pages of text, one after the other.
void show_pages(GameLib& app, std::vector<std::vector<std::string>> pages);
/// The terms of use, and their version.
void eulaView(GameLib& app);
std::string eulaVer();
/// Whether the player has still to agree to them before playing.
bool eulaCheck(const GameLib& app);

/// Opens the user's mail program with a letter to the makers.
void otoiawase_req(GameLib& app);
/// Opens the game's page, and the page for reviews, in the browser.
void jump_web_page2(GameLib& app);
/// Whether the settings say where to send questions, and where reviews are written.
bool has_support_mail(const GameLib& app);
bool has_store_page(const GameLib& app);
void open_store_page(GameLib& app);
/// Puts a text, with the link that is set for it, where the player can paste it from.
void share_text(GameLib& app, const std::string& text);

/// Whether pictures may be saved among the user's own. There is nobody to ask on a desktop, so a
/// request is answered at once, in `requestedActionFlag`; the settings are those of a folder.
bool HasPermission(const GameLib& app);     ///< nobody calls it yet
void RequestPermission(GameLib& app);       ///< nobody calls it yet
void OpenApplicationSetting(GameLib& app);  ///< nobody calls it yet

void vibrate(GameLib& app);
/// Whether the pad's A lies on the right, where others have B.
bool has_a_on_the_right(const GameLib& app);
/// What stands on the pad's button that others call so. Where that is a square, an X would be taken
/// for the cross, which confirms.
std::string_view mark_on_pad(const GameLib& app, std::string_view letter);

}  // namespace seirinki
