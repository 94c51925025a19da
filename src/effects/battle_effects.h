#pragma once

#include <optional>

#include "state/types.h"

namespace seirinki {
struct GameLib;
struct EffectRequest;

// Functions that battles use to show effects.

/// Whether the options currently allow battle effects. Automatic battles have a separate option.
bool IsBtlEffectDrawOk(const GameLib& app);
/// Whether the options disable the camera movement and flicker of effects.
bool are_effects_reduced(const GameLib& app);
/// Whether the effect that the battle is waiting for (`battle_efe_idx`) has hit its target. Also
/// true once all effects that the battle waits for are over.
bool IsBtlEffectDrawEnd(const GameLib& app);
/// Whether any effect is still active. Effects that are only fading out don't count.
bool are_effects_active(const GameLib& app);
/// Plays the pain animation of a battler or, if `battler` is -1, of all battlers who are about to
/// take damage.
void play_pain_animation(GameLib& app, int battler);
/// Whether an effect that has hit a battler is still active on that battler.
bool is_under_effect(const GameLib& app, int battler);
/// Whether the attack had no effect on a battler, because it missed or was fully blocked.
bool was_missed(const GameLib& app, int battler);

/// Sets the acting battler for the effects that are requested afterwards.
void BtlEffectRequestInit(GameLib& app, int act_idx);

/// Returns the effect number for an enemy's normal attack, for example a cut for a sword or a smash
/// for a large fist. Returns `default_effect` if the enemy has no effect of its own.
int normal_attack_effect(const GameLib& app, int attacker, int default_effect);
/// Whether an enemy's normal attack is a ranged one, such as a shot, for which the enemy doesn't
/// move to the target.
bool has_ranged_attack(const GameLib& app, int attacker);

/// Value for the parameter `mode` of the functions below: use the current position of a party
/// member's model instead of its default position. It has no effect on enemies.
inline constexpr int kCurrentPosition = 2;
/// Stores a battler's position, in hundredths of a scene unit, in `efe_pos`. If the battler has no
/// position, `efe_pos` doesn't change.
void efe_pos_set(GameLib& app, int idx, int mode = 0);
/// Requests an effect on a battler. The position in `request` is relative to the battler's feet; it
/// is ignored for effects that belong at the centre of the body. Returns the index of the request,
/// or -1 if there are too many requests.
int request_effect_on(GameLib& app, int idx, const EffectRequest& request, int mode = 0);
/// Returns a battler's position in scene units, or nothing for an enemy that has no place on the
/// battlefield, such as a defeated enemy.
std::optional<Vec3> battler_position(const GameLib& app, int idx);
/// Like `battler_position`, but shifted sideways by `ofsX` hundredths of a unit. Returns the origin
/// if the battler has no position.
Vec3 tag_pos_vec_get(const GameLib& app, int idx, int ofsX = 0);

/// Delays the effects on the targets of this action, so that they start one after the other at
/// intervals of ten frames.
void BtlEffectWaitSet(GameLib& app);
/// Removes the delays that `BtlEffectWaitSet` has set.
void BtlEffectWaitClear(GameLib& app);

/// Shows that battler `idx` reflects an attack. The effect starts after `wait` frames.
void BtlReflectEffect(GameLib& app, int idx, int wait);
inline constexpr int kReflectionFrames = 20;  ///< frames until a reflected attack arrives

bool IsNonEffectSkill(int sklID);
int BtlSkillHatudouEffectNoGet(const GameLib& app);  ///< the effect shown before the current skill
int BtlDropItemEffectNoGet(int item_no, int rare);   ///< effect of a dropped item; `rare`: 0 to 2

/// Sets the position of the light for the next effect, relative to the effect. `type` is a row in
/// the tables of light positions, such as `kSideCentreLight`, or -1 for no change. There is one
/// table for each side; `area` is the target's area and selects the table.
void efe_point_light_set(GameLib& app, int type, int area);
Vec3 GetEfePointLightPos(const GameLib& app);
/// As a coordinate of the light: use the coordinate of the effect.
constexpr float kSameAsEffect = 99;
constexpr int kSideCentreLight = 3;  ///< value for `type`: the middle of a whole side

/// Immediately removes all effects of the battle, including those that haven't started.
void remove_battle_effects(GameLib& app);
/// Pauses and hides the battle's effects, or continues them.
void pause_battle_effects(GameLib& app, bool paused);

/// Sets the battle's camera for `draw3d_camera` to a row of `btl_cam_dat`.
void BtlCameraSet(GameLib& app, int type);

}  // namespace seirinki
