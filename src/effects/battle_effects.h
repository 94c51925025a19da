#pragma once

#include <optional>

#include "state/types.h"

namespace seirinki {
struct GameLib;
struct EffectRequest;

// Effects as battles use them.

/// Whether the options allow battle effects now; automatic battles have an option of their own.
bool IsBtlEffectDrawOk(const GameLib& app);
/// Whether the options ask for effects without anything that moves the picture or makes it flicker.
bool effects_are_light(const GameLib& app);
/// Whether the effect that the battle waits for, `battle_efe_idx`, has hit or is over.
bool IsBtlEffectDrawEnd(const GameLib& app);
/// Whether an effect still burns, flies or moves a fighter. Effects that only fade out don't count.
bool effects_are_busy(const GameLib& app);
/// Plays the motion of suffering for a battler or, with -1, for everybody who is about to be hurt.
void seize(GameLib& app, int battler);
/// Whether an effect that has struck a battler still burns, blows or shines on it.
bool is_under_effect(const GameLib& app, int battler);
/// Whether the attack has done nothing to a battler, because it missed or was fully blocked.
bool was_missed(const GameLib& app, int battler);

/// Makes `act_idx` the acting battler of the effects that are requested next.
void BtlEffectRequestInit(GameLib& app, int act_idx);

/// The number of the effect for an enemy's normal attack: a sword cuts, a large fist smashes.
/// `usual` for enemies without an effect of their own.
int seen_blow(const GameLib& app, int attacker, int usual);
/// Whether an enemy makes its normal attack from where it stands, such as a shot.
bool strikes_from_afar(const GameLib& app, int attacker);

/// A `mode`: the current place of the battler's model instead of its usual place.
inline constexpr int kWhereItIs = 2;
/// Writes a battler's place, in hundredths of a unit, to `efe_pos`. For a battler without a place
/// `efe_pos` doesn't change.
void efe_pos_set(GameLib& app, int idx, int mode = 0);
/// Requests an effect on a battler; the place in `request` is relative to the battler's place.
/// Returns the request's entry, or -1.
int request_effect_on(GameLib& app, int idx, const EffectRequest& request, int mode = 0);
/// A battler's place in scene units; none for an enemy without an area, such as a defeated one.
std::optional<Vec3> standing_place(const GameLib& app, int idx);
/// The same, moved by `ofsX` hundredths of a unit to the side; the origin for a battler without a
/// place.
Vec3 tag_pos_vec_get(const GameLib& app, int idx, int ofsX = 0);

/// Delays the effects on the targets of this action, so that they begin one after the other, ten
/// frames apart.
void BtlEffectWaitSet(GameLib& app);
/// Removes these delays.
void BtlEffectWaitClear(GameLib& app);

/// Shows the sign that `idx` reflects an attack, after `wait` frames.
void BtlReflectEffect(GameLib& app, int idx, int wait);
inline constexpr int kAfterMirror = 20;  ///< frames until a reflected attack arrives

bool IsNonEffectSkill(int sklID);
int BtlSkillHatudouEffectNoGet(const GameLib& app);  ///< shown before a skill
int BtlDropItemEffectNoGet(int item_no, int rare);   ///< `rare` from 0 to 2

/// Sets where the light of the next effect stands, relative to the effect. `type` is the formation
/// of the targets (-1 changes nothing), `area` any area on their side.
void efe_point_light_set(GameLib& app, int type, int area);
Vec3 GetEfePointLightPos(const GameLib& app);
constexpr float kOwnPlace = 99;  ///< as a coordinate of that place: the effect's own one counts
constexpr int kLitSide = 3;      ///< a `type`: the middle of a whole side

/// Removes all effects of the battle at once, both those that are shown and those that wait.
void remove_battle_effects(GameLib& app);
/// Pauses and hides the battle's effects, or lets them go on.
void pause_battle_effects(GameLib& app, bool paused);

/// Sets the battle's camera for `draw3d_camera` to a row of `btl_cam_dat`.
void BtlCameraSet(GameLib& app, int type);

}  // namespace seirinki
