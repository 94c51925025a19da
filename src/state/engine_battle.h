#pragma once

// What a battle needs beyond the game's own records.

#include <vector>

#include "state/types.h"

namespace seirinki {

struct GameLib;

/// What a battle asks of those who show it. Without a picture it is fought all the same.
struct BattleStage {
    using Step = void (*)(GameLib& app);
    using Enemy = void (*)(GameLib& app, int idx, int area);
    using Animation = void (*)(GameLib& app, int who, int animation);

    /// Loads the background and pictures; false while that goes on.
    bool (*load_scene)(GameLib& app) = [](GameLib&) { return true; };
    /// Loads an enemy's model and places it on its area.
    Enemy load_enemy = [](GameLib&, int, int) {};
    /// Everybody is there: camera, lights, and the party steps in.
    Step open = [](GameLib&) {};
    /// Draws a frame.
    Step draw = [](GameLib&) {};
    /// Takes models and pictures of this battle away.
    Step close = [](GameLib&) {};
    /// Plays an animation of a battler of the party, or of an enemy by its number.
    Animation animate_party = [](GameLib&, int, int) {};
    Animation animate_enemy = [](GameLib&, int, int) {};
    /// Ends a lasting animation of the party.
    Animation stop_party = [](GameLib&, int, int) {};
    /// Fades a battler to an opacity in percent.
    void (*fade)(GameLib& app, int idx, int opacity, int frames) = [](GameLib&, int, int, int) {};
};

/// Copies for previews of the order, and what the party has learned.
struct BattleWork {
    /// Loads the battle model of the party member at a place of the line-up, or refreshes it when
    /// it is `loaded` already. Battles put it here when they are set up.
    void (*BtlPlyObjLoad)(GameLib& app, int position, bool loaded) = [](GameLib&, int, bool) {};

    BattleStage stage;
    /// Gives the party's commands in place of the player: once a frame until the battle phase moves
    /// on. For tests and demonstrations.
    void (*BtlPlyCommandCtrl)(GameLib& app) = nullptr;

    Array<bool, 15> isChk{};
    Array<int, 6> get_skill_cnt{}, get_skill_max{}, get_jinkei_cnt{}, get_jinkei_max{};
    Array<std::vector<int>, 6> get_skill_list{}, get_jinkei_list{};
    Array<std::vector<bool>, 6> get_skill_lvup{};
};

}  // namespace seirinki
