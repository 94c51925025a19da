#pragma once

namespace seirinki {
struct GameLib;

// Phases from the first frame to the title.

/// Somebody has played on elsewhere: leaves what runs and reads what is newer.
void start_anew(GameLib& app);

/// As the title's menu opens. Many a screen could be touched and never is: whoever begins the first
/// game with a mouse or keys walks by clicks there, too.
void suit_hand(GameLib& app);

int boot(GameLib& app);        ///< reads or makes the system record
int logo(GameLib& app);        ///< shows the makers' notice for two seconds
int logo_hold(GameLib& app);   ///< white until the screens are ready; a tap shortens it
int version(GameLib& app);     ///< takes the version texts
int black_hold(GameLib& app);  ///< 17 black frames, then the title
int black_holding(GameLib& app);

}  // namespace seirinki
