#pragma once

namespace seirinki {
struct GameLib;

// Phases from the first frame to the title.

/// Drops the running game and starts from the first phase again, to read the newer records that
/// another computer has stored in the shared folder.
void start_anew(GameLib& app);

/// Called as the title's menu opens; acts only the first time. Many touchscreens are never touched:
/// a player who opens the menu with a mouse or a key will walk by clicks, not with the pad on the
/// screen.
void suit_hand(GameLib& app);

int boot(GameLib& app);        ///< reads or makes the system record
int logo(GameLib& app);        ///< shows the makers' notice for two seconds
int logo_hold(GameLib& app);   ///< white until the screens are ready; a tap shortens it
int version(GameLib& app);     ///< prepares the version texts
int black_hold(GameLib& app);  ///< 17 black frames, then the title
int black_holding(GameLib& app);

}  // namespace seirinki
