#pragma once

// State of a battle that is stored in the engine object, outside `GameLib`, and the functions that
// show the battle.

#include <cstdint>
#include <vector>

#include "state/types.h"

namespace seirinki {

struct GameLib;

/// The functions that the battle rules call to show the battle on the screen. By default they do
/// nothing, so that a battle can also run without graphics.
struct BattleStage {
    using Step = void (*)(GameLib& app);
    using Battler = void (*)(GameLib& app, int idx);
    using Enemy = void (*)(GameLib& app, int idx, int area);
    using Animation = void (*)(GameLib& app, int who, int animation);

    /// Loads the background and images. Call it again until it returns true, which means that
    /// everything is loaded.
    bool (*load_scene)(GameLib& app) = [](GameLib&) { return true; };
    /// Loads an enemy's model and puts it in its position.
    Enemy load_enemy = [](GameLib&, int, int) {};
    /// Sets up the camera and the lights and lets the party enter. Called once all battlers are
    /// loaded.
    Step open = [](GameLib&) {};
    /// Draws a frame.
    Step draw = [](GameLib&) {};
    /// Unloads the models and images of this battle.
    Step close = [](GameLib&) {};
    /// Plays an animation of a party member or of an enemy, by the animation's number.
    Animation animate_party = [](GameLib&, int, int) {};
    Animation animate_enemy = [](GameLib&, int, int) {};
    /// Stops a continuous animation of a party member.
    Animation stop_party = [](GameLib&, int, int) {};
    /// Cancels all animations and changes that haven't ended yet.
    Step settle = [](GameLib&) {};
    /// Moves all battlers back to their original positions.
    Step put_back = [](GameLib&) {};
    /// Switches the auto-battle pose on or off for all battlers.
    void (*pose_for_auto)(GameLib& app, bool on) = [](GameLib&, bool) {};

    /// `show` sets a battler's opacity, from 0 to 1. `fade` changes it gradually to an opacity in
    /// percent.
    void (*show)(GameLib& app, int idx, float opacity) = [](GameLib&, int, float) {};
    void (*fade)(GameLib& app, int idx, int opacity, int frames) = [](GameLib&, int, int, int) {};
    /// Turns a battler's model to its current direction (`btl_chr_vector`).
    Battler face = [](GameLib&, int) {};
    void (*move)(GameLib& app, int idx, const Vec3& to, int frames) = [](GameLib&, int, const Vec3&,
                                                                         int) {};
    void (*resize)(GameLib& app, int idx, const Vec3& scale, int frames,
                   int wait) = [](GameLib&, int, const Vec3&, int, int) {};
    /// Makes an attacker run to its target, hit it after `hit` frames, and return. `beside` leaves
    /// room for a partner.
    void (*run_up)(GameLib& app, int attacker, int target, int hit,
                   bool beside) = [](GameLib&, int, int, int, bool) {};
    /// Makes an attacker that is already at its target stay there and hit again after `hit` frames.
    /// With `around`, it first moves on to the given target.
    void (*swing)(GameLib& app, int attacker, int target, int hit,
                  bool around) = [](GameLib&, int, int, int, bool) {};

    /// `show_anew` updates the model of an enemy whose appearance has changed. `recolour` updates
    /// only its colours.
    Battler show_anew = [](GameLib&, int) {};
    Battler recolour = [](GameLib&, int) {};
    /// `arrive` moves a new enemy into the battle, starting at battler `from`, or outside the
    /// screen if that is -1. `rise` makes it grow out of the ground.
    void (*arrive)(GameLib& app, int idx, int from, int frames) = [](GameLib&, int, int, int) {};
    void (*rise)(GameLib& app, int idx, int wait) = [](GameLib&, int, int) {};
    /// `companion_comes` makes a companion appear that is `height` pixels high. `companion_goes`
    /// makes it disappear.
    void (*companion_comes)(GameLib& app, int idx, int kind, int height) = [](GameLib&, int, int,
                                                                              int) {};
    Battler companion_goes = [](GameLib&, int) {};

    /// Shows the symbol for a hit without a damage number. `kind` selects the symbol.
    void (*show_mark)(GameLib& app, int idx, int kind) = [](GameLib&, int, int) {};
    /// `add_damage` adds to the total damage shown for the turn. `count_damage` animates the damage
    /// numbers by one frame.
    void (*add_damage)(GameLib& app, std::int64_t amount) = [](GameLib&, std::int64_t) {};
    Step count_damage = [](GameLib&) {};
};

/// Callbacks for a battle, flags for the display of the turn order, and the skills and formations
/// that the party has just learned.
struct BattleWork {
    /// Loads the battle model of the party member at this position in the line-up, or refreshes it
    /// if it is already `loaded`. The battle view sets this function.
    void (*BtlPlyObjLoad)(GameLib& app, int position, bool loaded) = [](GameLib&, int, bool) {};

    BattleStage stage;
    /// If set, this function gives the party's commands instead of the player. It is called once
    /// per frame until the battle phase changes. For tests and demonstrations.
    void (*BtlPlyCommandCtrl)(GameLib& app) = nullptr;

    Array<bool, 15> isChk{};
    Array<int, 6> get_skill_cnt{}, get_skill_max{}, get_jinkei_cnt{}, get_jinkei_max{};
    Array<std::vector<int>, 6> get_skill_list{}, get_jinkei_list{};
    Array<std::vector<bool>, 6> get_skill_lvup{};
};

}  // namespace seirinki
