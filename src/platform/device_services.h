#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/settings.h"

namespace seirinki {
struct GameLib;
class Device;

// Requests from the game to the device. A desktop has no shop, no agreement pages and no news, so
// plain windows of the game are used instead. Every request gets a response. Without `device_init`,
// for example in tests of the game's rules, requests do nothing.

/// Requests to the shop: the values of `kakin_req_flg`.
namespace shop_request {
inline constexpr int none = 0, buy = 6, show_balance = 7, sent = 8;
}

void device_init(GameLib& app, GameSettings settings, std::unique_ptr<Device> device);

/// Requests more star stones. The shop then offers the free daily bag.
void KakinPointBuyReq(GameLib& app);

/// Whether the window with pages of text is open (`show_pages`). The cancel key closes it.
bool is_device_window_open(const GameLib& app);

/// Shows pages of text, one after the other.
void show_pages(GameLib& app, std::vector<std::vector<std::string>> pages);
/// Shows the terms of use. `eulaVer` returns their version.
void eulaView(GameLib& app);
std::string eulaVer();
/// Whether the player still has to accept the terms of use before playing.
bool eulaCheck(const GameLib& app);

/// Opens a new email to the developers in the user's mail program.
void otoiawase_req(GameLib& app);
/// Opens the game's web page in the browser.
void jump_web_page2(GameLib& app);
/// Whether the settings contain a support address, and a page for reviews, which `open_store_page`
/// opens in the browser.
bool has_support_mail(const GameLib& app);
bool has_store_page(const GameLib& app);
void open_store_page(GameLib& app);
/// Copies a text, followed by the link from the settings, to the clipboard, and notifies the
/// player.
void share_text(GameLib& app, const std::string& text);

/// Whether the game may save pictures in the user's picture folder. A desktop doesn't ask the user
/// for permission, so `RequestPermission` stores the result in `requestedActionFlag` immediately.
/// `OpenApplicationSetting` shows which folder needs the permission.
bool HasPermission(const GameLib& app);     ///< not called yet
void RequestPermission(GameLib& app);       ///< not called yet
void OpenApplicationSetting(GameLib& app);  ///< not called yet

void vibrate(GameLib& app);
/// Whether the gamepad has A on the right, where others have B.
bool has_a_on_right(const GameLib& app);
/// Returns the symbol on the gamepad button that is usually called `letter`: □ for X and △ for Y on
/// gamepads that have these symbols. Players of such a gamepad would take an X for the cross, which
/// is the confirm button.
std::string_view gamepad_button_label(const GameLib& app, std::string_view letter);

}  // namespace seirinki
