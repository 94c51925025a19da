#include "battle/view/run_up.h"

#include <algorithm>
#include <string_view>

#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_properties.h"
#include "battle/positions.h"
#include "battle/view/enemy_sizes.h"
#include "battle/view/model_tweens.h"
#include "data/tables/battle_effects.h"
#include "effects/battle_effects.h"
#include "effects/effect_book.h"
#include "effects/requests.h"
#include "effects/skill_visuals.h"
#include "party/roster.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Whether a battler attacks without leaving its place, because it shoots.
bool attacks_from_afar(const GameLib& app, BattlerIndex battler) {
    if (battler >= app.btl_ply_max) return has_ranged_attack(app, battler);
    const int character = GetCharaID(app, battler);
    constexpr int kNoRunEffect = -1;  // only for characters who shoot
    return character >= 0 && GDAT::mov_efe_no[character] == kNoRunEffect;
}

constexpr int kSwingFrames = 6, kStayFrames = 14;
constexpr float kDepthOffset = 0.1f, kOffsetBesidePartner = 1.5f;  ///< from the target's feet
constexpr int kLargeWidth = 140;  ///< in pixels; only beasts and giants are wider

/// Returns the depth (z) of a battler's feet. The position of a battler isn't sufficient, because
/// the feet of large battlers are closer to the camera.
float feet_depth(const GameLib& app, int idx) {
    const rt::Object* feet = ObjBoneTransGet(app, BtlChrObjIdxGet(app, idx), "shadow");
    return feet ? feet->world_position().z : tag_pos_vec_get(app, idx).z;
}

/// Depths (z) at which the party's places start and end.
constexpr float kMinDepth = 5, kMaxDepth = 17.5f;

bool is_giant(const GameLib& app, int enemy) {
    constexpr int kGiantHeight = 200;
    const int image = app.btl_chr_img_no[enemy];
    return image < enemy_sizes.size() && enemy_sizes[image].height > kGiantHeight;
}

/// Returns how far a giant moves forward for its attack. It already stands so far forward that it
/// moves only slightly towards the target's depth.
float giant_step(float target_depth) {
    constexpr float kMiddleDepth = 10, kDepthFraction = 0.3f, kMaxStep = 2.5f;
    return std::clamp((target_depth - kMiddleDepth) * kDepthFraction, 0.0f, kMaxStep);
}

/// Returns the depth behind which the caption would cover the head of a wide enemy.
float min_depth_of_wide_enemy(const GameLib& app, int enemy) {
    constexpr float kAvailableHeight = 140;  // in pixels, at `kMinDepth`
    constexpr float kPixelsPerUnit = 21;
    const float height = static_cast<float>(app.btl_chr_height[enemy]);
    return kMinDepth + std::max(height - kAvailableHeight, 0.0f) / kPixelsPerUnit;
}

/// Returns the depth (z) to which an attacker moves for its attack. Usually, this is the depth of
/// the target.
float attack_depth(const GameLib& app, int attacker, int target, float depth_offset) {
    if (attacker < app.btl_ply_max)
        return std::min(feet_depth(app, target) + depth_offset, kMaxDepth);
    const float target_depth = tag_pos_vec_get(app, target).z;
    const bool is_wide = app.btl_chr_width[attacker] > kLargeWidth;
    if (!is_wide) return target_depth + depth_offset;
    if (is_giant(app, attacker)) return tag_pos_vec_get(app, attacker).z + giant_step(target_depth);
    // Further forward than `kMaxDepth`, the party's windows would cover the enemy's feet.
    return std::clamp(target_depth + depth_offset, min_depth_of_wide_enemy(app, attacker),
                      kMaxDepth);
}

constexpr int kPersonWidth = 60, kPersonHeight = 120;  ///< in pixels

/// Returns how many pixels an attacker stays away from its target, in addition to the distance that
/// party members keep. Enemies stop earlier and lunge, wide and tall ones furthest, so that their
/// target stays visible.
int lunge_distance(const GameLib& app, int attacker) {
    constexpr int kLunge = 36, kMinWideLunge = 80, kUsualWideHeight = 110;
    if (attacker < app.btl_ply_max) return 0;
    const int width = app.btl_chr_width[attacker], height = app.btl_chr_height[attacker];
    const int lunge = width > kLargeWidth ? std::max(kMinWideLunge, height - kUsualWideHeight)
                                          : kLunge + std::max(height - kPersonHeight, 0);
    // The wider a body is than that of a person, the further its front is from its centre.
    const int extra_width = width - kPersonWidth;
    return std::max(extra_width + lunge, 0);
}

Vec3 attack_position(const GameLib& app, int attacker, int target, float depth_offset) {
    constexpr float kMinDistance = 1.6f, kPixelsPerUnit = 60;
    const Vec3 home = tag_pos_vec_get(app, attacker),
               target_position = tag_pos_vec_get(app, target);

    // The attacker of a wide target moves up to the target's body, past its tail and paws.
    const int target_width = app.btl_chr_width[target];
    const int target_extent =
        std::min(target_width, kPersonWidth) + std::max(target_width - kPersonWidth, 0) / 2;
    const float distance =
        kMinDistance +
        static_cast<float>(target_extent + lunge_distance(app, attacker)) / kPixelsPerUnit / 2;
    const float direction = home.x > target_position.x ? 1 : -1;
    float x = target_position.x + direction * distance;
    // An enemy that is already close takes at most one step back before its run.
    constexpr float kStepBack = 1.2f;
    if (attacker >= app.btl_ply_max)
        x = direction < 0 ? std::max(x, home.x - kStepBack) : std::min(x, home.x + kStepBack);
    return {x, home.y, attack_depth(app, attacker, target, depth_offset)};
}

void show_effect(GameLib& app, std::string_view effect, int target, int wait) {
    EffectLibrary* library = effect_library(app);
    if (!library) return;
    effect_request_sub(app, {.effect_id = library->id_of(effect),
                             .battler = target,
                             .wait = std::max(wait, 0),
                             .in_background = true});
}

}  // namespace

void run_and_hit(GameLib& app, int attacker, int target, int hit_frame, bool has_partner) {
    constexpr int kMinRunFrames = 4, kMaxRunFrames = 18, kReturnFrames = 14;
    constexpr bool kStaysInPlace = false;
    if (attacker == target || !IsBtlEffectDrawOk(app)) return;
    const bool is_skill = app.btlAction == action::skill;
    if (is_skill && !IsBtlSkillMultiAttackType(app.selectSkillIdx)) {
        show_swing(app, attacker, target, hit_frame, kStaysInPlace);
    }
    if (attacks_from_afar(app, attacker)) return;
    if (!model_object(app, BtlChrObjIdxGet(app, attacker))) return;
    const int run_frames = std::clamp(hit_frame - kSwingFrames, kMinRunFrames, kMaxRunFrames);
    const int wait = std::max(hit_frame - kSwingFrames - run_frames,
                              0);  // until then, it charges up in its place
    const Vec3 position =
        attack_position(app, attacker, target, has_partner ? kOffsetBesidePartner : kDepthOffset);
    BtlObjPositionChgReq(app, attacker, position, run_frames, wait, Ease::out);
    BtlObjPositionChgReq(app, attacker, tag_pos_vec_get(app, attacker), kReturnFrames,
                         hit_frame + kStayFrames, Ease::out);
    if (is_skill) show_effect(app, "rush", target, wait);
}

void show_swing(GameLib& app, int attacker, int target, int hit_frame, bool moves_to_target) {
    constexpr int kDashFrames = 4;
    show_effect(app, "swing", target,
                hit_frame - frames_to_hit(app, effect_library(app)->id_of("swing")));
    if (attacks_from_afar(app, attacker)) return;
    const bool is_return_pending = delay_last_move(app, attacker, hit_frame + kStayFrames);
    if (is_return_pending && moves_to_target) {
        BtlObjPositionChgReq(app, attacker, attack_position(app, attacker, target, kDepthOffset),
                             kDashFrames, hit_frame - kDashFrames - 1, Ease::out);
    }
}

void delay_attacker_returns(GameLib& app) {
    using namespace request_column;
    constexpr int kExtraFrames = 10;
    for (int i = 0; i < app.dam_req_idx_max; ++i) {
        const auto& row = app.req_dam_tbl[i];
        const bool is_pending_hit = is_request_pending(app, i) && app.req_dam_tbl_num[i] < 0;
        if (is_pending_hit && row[actor] >= 0)
            delay_last_move(app, row[actor], row[wait] + kExtraFrames);
    }
}

}  // namespace seirinki
