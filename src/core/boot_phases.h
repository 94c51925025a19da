#pragma once

namespace seirinki {
struct GameLib;

// Phases from the first frame to the title.

/// Ends the running game and restarts from the first phase, to read the newer records that another
/// computer has stored in the shared folder.
void start_anew(GameLib& app);

/// Called when the title menu opens; only the first call has an effect. Many touchscreens are never
/// touched: if the player opens the menu with a mouse or a key, the party walks by clicks and not
/// with the on-screen pad.
void suit_hand(GameLib& app);

int boot(GameLib& app);        ///< reads or creates the system record
int logo(GameLib& app);        ///< shows the developers' notice for two seconds
int logo_hold(GameLib& app);   ///< white screen until the title is ready; a tap shortens it
int version(GameLib& app);     ///< prepares the version texts
int black_hold(GameLib& app);  ///< 17 black frames, then the title
int black_holding(GameLib& app);

}  // namespace seirinki
