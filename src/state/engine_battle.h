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
    using Animation = void (*)(GameLib& app, int battler, int animation);

    /// Loads the background and images. Call it again until it returns true, which means that
    /// everything is loaded.
    bool (*load_scene)(GameLib& app) = [](GameLib&) { return true; };
    /// Loads an enemy's model and puts it in its position.
    Enemy load_enemy = [](GameLib&, int, int) {};
    /// Sets up the camera and the lights and lets the party enter. Called once all battlers are
    /// loaded.
    Step start_scene = [](GameLib&) {};
    /// Advances all movements and animations by one frame, and draws the battle.
    Step draw_frame = [](GameLib&) {};
    /// Unloads the models and images of this battle.
    Step unload_scene = [](GameLib&) {};
    /// Plays an animation of a party member or of an enemy, by the animation's number.
    Animation animate_party = [](GameLib&, int, int) {};
    Animation animate_enemy = [](GameLib&, int, int) {};
    /// Stops a continuous animation of a party member.
    Animation stop_party_animation = [](GameLib&, int, int) {};
    /// Cancels all animations and changes that haven't ended yet.
    Step cancel_animations = [](GameLib&) {};
    /// Moves all battlers back to their original positions.
    Step reset_positions = [](GameLib&) {};
    /// Switches the auto-battle pose on or off for all battlers.
    void (*set_auto_pose)(GameLib& app, bool on) = [](GameLib&, bool) {};

    /// `set_opacity` sets a battler's opacity, from 0 to 1. `fade_opacity` changes it gradually to
    /// an opacity in percent.
    void (*set_opacity)(GameLib& app, int idx, float opacity) = [](GameLib&, int, float) {};
    void (*fade_opacity)(GameLib& app, int idx, int opacity, int frames) = [](GameLib&, int, int,
                                                                              int) {};
    /// Turns a battler's model to its current direction (`btl_chr_vector`).
    Battler update_direction = [](GameLib&, int) {};
    void (*move_battler)(GameLib& app, int idx, const Vec3& to,
                         int frames) = [](GameLib&, int, const Vec3&, int) {};
    void (*scale_battler)(GameLib& app, int idx, const Vec3& scale, int frames,
                          int wait) = [](GameLib&, int, const Vec3&, int, int) {};
    /// Makes an attacker run to its target, hit it after `hit_frame` frames, and return.
    /// `has_partner` leaves room for a partner.
    void (*run_and_hit)(GameLib& app, int attacker, int target, int hit_frame,
                        bool has_partner) = [](GameLib&, int, int, int, bool) {};
    /// Makes an attacker that is already at its target stay there and hit again after `hit_frame`
    /// frames. With `moves_to_target`, it first moves on to the given target.
    void (*hit_again)(GameLib& app, int attacker, int target, int hit_frame,
                      bool moves_to_target) = [](GameLib&, int, int, int, bool) {};

    /// `refresh_model` updates the model of an enemy whose appearance has changed.
    /// `refresh_colours` updates only its colours.
    Battler refresh_model = [](GameLib&, int) {};
    Battler refresh_colours = [](GameLib&, int) {};
    /// `bring_in_enemy` moves a new enemy into the battle, starting at battler `from`, or outside
    /// the screen if that is -1. `raise_from_ground` makes it grow out of the ground.
    void (*bring_in_enemy)(GameLib& app, int idx, int from, int frames) = [](GameLib&, int, int,
                                                                             int) {};
    void (*raise_from_ground)(GameLib& app, int idx, int wait) = [](GameLib&, int, int) {};
    /// `show_companion` makes a companion appear that is `height` pixels high. `hide_companion`
    /// makes it disappear.
    void (*show_companion)(GameLib& app, int idx, int kind, int height) = [](GameLib&, int, int,
                                                                             int) {};
    Battler hide_companion = [](GameLib&, int) {};

    /// Shows the symbol for a hit without a damage number. `kind` selects the symbol.
    void (*show_hit_symbol)(GameLib& app, int idx, int kind) = [](GameLib&, int, int) {};
    /// `add_total_damage` adds to the total damage shown for the turn. `update_damage_numbers`
    /// animates the damage numbers by one frame.
    void (*add_total_damage)(GameLib& app, std::int64_t amount) = [](GameLib&, std::int64_t) {};
    Step update_damage_numbers = [](GameLib&) {};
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
