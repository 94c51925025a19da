#pragma once

namespace seirinki {
struct GameLib;
}

namespace seirinki::balance {

/// Commands for whoever of the party has a turn, as `gameSystem::BtlPlyCommandCtrl` gives them.
using Way = void (*)(GameLib& app);

/// Strikes whoever stands first, whatever happens.
void only_strikes(GameLib& app);
/// Chooses as オート does.
void fights_by_itself(GameLib& app);
/// Reckons what each blow and skill would do now, heals in time, and braces against a great blow
/// that has been announced.
void thinks(GameLib& app);

}  // namespace seirinki::balance
