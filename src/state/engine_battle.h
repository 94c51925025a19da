#pragma once

// What a battle needs beyond the game's own records.

#include <cstdint>
#include <vector>

#include "state/types.h"

namespace seirinki {

struct GameLib;

/// What a battle asks of those who show it. Without a picture it is fought all the same.
struct BattleStage {
    using Step = void (*)(GameLib& app);
    using Battler = void (*)(GameLib& app, int idx);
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
    /// Motions and changes that still wait are forgotten.
    Step settle = [](GameLib&) {};
    /// Everybody who has moved is on their place again.
    Step put_back = [](GameLib&) {};
    /// Everybody stands as in a battle that fights itself, or no longer.
    void (*pose_for_auto)(GameLib& app, bool on) = [](GameLib&, bool) {};

    /// Shows a battler at an opacity from 0 to 1, or fades it to one in percent.
    void (*show)(GameLib& app, int idx, float opacity) = [](GameLib&, int, float) {};
    void (*fade)(GameLib& app, int idx, int opacity, int frames) = [](GameLib&, int, int, int) {};
    /// Turns a battler to where it looks now (`btl_chr_vector`).
    Battler face = [](GameLib&, int) {};
    void (*move)(GameLib& app, int idx, const Vec3& to, int frames) = [](GameLib&, int, const Vec3&,
                                                                         int) {};
    void (*resize)(GameLib& app, int idx, const Vec3& scale, int frames,
                   int wait) = [](GameLib&, int, const Vec3&, int, int) {};
    /// An attacker runs to its target, strikes after `hit` frames, and returns; `beside` leaves
    /// room for a partner.
    void (*run_up)(GameLib& app, int attacker, int target, int hit,
                   bool beside) = [](GameLib&, int, int, int, bool) {};
    /// Whoever ran up stays, and strikes once more after `hit` frames; `around` moves on to this
    /// target.
    void (*swing)(GameLib& app, int attacker, int target, int hit,
                  bool around) = [](GameLib&, int, int, int, bool) {};

    /// An enemy's look has changed, or only its colours.
    Battler show_anew = [](GameLib&, int) {};
    Battler recolour = [](GameLib&, int) {};
    /// A new enemy comes from where another one stands, or from outside (-1); or out of the ground.
    void (*arrive)(GameLib& app, int idx, int from, int frames) = [](GameLib&, int, int, int) {};
    void (*rise)(GameLib& app, int idx, int wait) = [](GameLib&, int, int) {};
    /// A companion, `height` dots high, comes out of nowhere and goes there again.
    void (*companion_comes)(GameLib& app, int idx, int kind, int height) = [](GameLib&, int, int,
                                                                              int) {};
    Battler companion_goes = [](GameLib&, int) {};

    /// The sign for a hit without an amount, by its kind.
    void (*show_mark)(GameLib& app, int idx, int kind) = [](GameLib&, int, int) {};
    /// Adds to the damage that is shown for the whole turn; `count_damage` lets numbers go on.
    void (*add_damage)(GameLib& app, std::int64_t amount) = [](GameLib&, std::int64_t) {};
    Step count_damage = [](GameLib&) {};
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
