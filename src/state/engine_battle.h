#pragma once

// State of a battle that the engine keeps beside `GameLib`, and the functions that show it.

#include <cstdint>
#include <vector>

#include "state/types.h"

namespace seirinki {

struct GameLib;

/// The functions through which the rules of a battle show it on the screen. The defaults do
/// nothing, so that a battle also runs without graphics.
struct BattleStage {
    using Step = void (*)(GameLib& app);
    using Battler = void (*)(GameLib& app, int idx);
    using Enemy = void (*)(GameLib& app, int idx, int area);
    using Animation = void (*)(GameLib& app, int who, int animation);

    /// Loads the background and pictures. Returns false until everything is loaded.
    bool (*load_scene)(GameLib& app) = [](GameLib&) { return true; };
    /// Loads an enemy's model and places it on its area.
    Enemy load_enemy = [](GameLib&, int, int) {};
    /// Sets up camera and lights and lets the party step in, once all battlers are loaded.
    Step open = [](GameLib&) {};
    /// Draws a frame.
    Step draw = [](GameLib&) {};
    /// Unloads the models and pictures of this battle.
    Step close = [](GameLib&) {};
    /// Plays an animation of a battler of the party, or of an enemy by its number.
    Animation animate_party = [](GameLib&, int, int) {};
    Animation animate_enemy = [](GameLib&, int, int) {};
    /// Ends a lasting animation of a party member.
    Animation stop_party = [](GameLib&, int, int) {};
    /// Drops all animations and changes that haven't ended yet.
    Step settle = [](GameLib&) {};
    /// Puts all battlers that have moved back in their places.
    Step put_back = [](GameLib&) {};
    /// Switches the pose for automatic battles on or off, for all battlers.
    void (*pose_for_auto)(GameLib& app, bool on) = [](GameLib&, bool) {};

    /// `show` draws a battler at an opacity from 0 to 1, `fade` changes it gradually to an opacity
    /// in percent.
    void (*show)(GameLib& app, int idx, float opacity) = [](GameLib&, int, float) {};
    void (*fade)(GameLib& app, int idx, int opacity, int frames) = [](GameLib&, int, int, int) {};
    /// Turns a battler to where it looks now (`btl_chr_vector`).
    Battler face = [](GameLib&, int) {};
    void (*move)(GameLib& app, int idx, const Vec3& to, int frames) = [](GameLib&, int, const Vec3&,
                                                                         int) {};
    void (*resize)(GameLib& app, int idx, const Vec3& scale, int frames,
                   int wait) = [](GameLib&, int, const Vec3&, int, int) {};
    /// Makes an attacker run to its target, strike after `hit` frames, and return. `beside` leaves
    /// room for a partner.
    void (*run_up)(GameLib& app, int attacker, int target, int hit,
                   bool beside) = [](GameLib&, int, int, int, bool) {};
    /// Makes an attacker that has run up stay there and strike once more after `hit` frames. With
    /// `around`, it first moves on to this target.
    void (*swing)(GameLib& app, int attacker, int target, int hit,
                  bool around) = [](GameLib&, int, int, int, bool) {};

    /// Updates the model of an enemy whose look has changed; `recolour` updates only its colours.
    Battler show_anew = [](GameLib&, int) {};
    Battler recolour = [](GameLib&, int) {};
    /// `arrive` moves a new enemy in from the place of battler `from`, or from outside for -1;
    /// `rise` lets it grow out of the ground.
    void (*arrive)(GameLib& app, int idx, int from, int frames) = [](GameLib&, int, int, int) {};
    void (*rise)(GameLib& app, int idx, int wait) = [](GameLib&, int, int) {};
    /// Lets a companion, `height` dots high, appear; `companion_goes` lets it disappear again.
    void (*companion_comes)(GameLib& app, int idx, int kind, int height) = [](GameLib&, int, int,
                                                                              int) {};
    Battler companion_goes = [](GameLib&, int) {};

    /// Shows the sign for a hit that has no number, by its kind.
    void (*show_mark)(GameLib& app, int idx, int kind) = [](GameLib&, int, int) {};
    /// Adds to the total damage shown for the turn. `count_damage` animates the damage numbers by
    /// one frame.
    void (*add_damage)(GameLib& app, std::int64_t amount) = [](GameLib&, std::int64_t) {};
    Step count_damage = [](GameLib&) {};
};

/// Hooks into a battle, marks for the display of the turn order, and the skills and formations that
/// the party has learned.
struct BattleWork {
    /// Loads the battle model of the party member at a place of the line-up, or refreshes it when
    /// it is `loaded` already. The battle view sets this function.
    void (*BtlPlyObjLoad)(GameLib& app, int position, bool loaded) = [](GameLib&, int, bool) {};

    BattleStage stage;
    /// If set, gives the party's commands in place of the player. Called once a frame until the
    /// battle phase moves on. For tests and demonstrations.
    void (*BtlPlyCommandCtrl)(GameLib& app) = nullptr;

    Array<bool, 15> isChk{};
    Array<int, 6> get_skill_cnt{}, get_skill_max{}, get_jinkei_cnt{}, get_jinkei_max{};
    Array<std::vector<int>, 6> get_skill_list{}, get_jinkei_list{};
    Array<std::vector<bool>, 6> get_skill_lvup{};
};

}  // namespace seirinki
