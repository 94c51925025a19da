#pragma once

namespace seirinki {
struct GameLib;

// What a command would do if it were given now, by the battle's own sums and without luck. Nothing
// changes by asking.

inline constexpr int kUsualBlow = -1;  ///< a normal attack, in place of a skill

/// How much of the enemies' strength a member's attack would take away, aimed at an area, for the
/// time that it costs. Below 0 it would only feed them.
double reckoned_worth(const GameLib& app, int idx, int skill, int area);

/// The share of somebody's HP that an attack aimed at them would take, 1 for all of it.
double reckoned_share(const GameLib& app, int idx, int skill, int target);

/// An enemy that has drawn breath and strikes before a member has another turn, and the share of
/// its HP, in percent, that the member would lose.
struct GreatBlow {
    int enemy = -1, loss = 0;
};
GreatBlow awaited_blow(const GameLib& app, int idx);

}  // namespace seirinki
