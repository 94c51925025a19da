#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::balance {

/// Gives a command to the party member who has the turn, as `gameSystem::BtlPlyCommandCtrl` does.
using Way = void (*)(GameLib& app);

/// Always strikes the first enemy in line.
void only_strikes(GameLib& app);
/// Chooses as the game's automatic battle (オート) does.
void fights_by_itself(GameLib& app);
/// Estimates what each blow and skill would do now, heals in time, and defends against a great blow
/// that has been announced.
void thinks(GameLib& app);

}  // namespace seirinki::balance
