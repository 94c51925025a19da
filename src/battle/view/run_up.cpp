#include "battle/view/run_up.h"

#include <algorithm>
#include <string_view>

#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_rows.h"
#include "battle/positions.h"
#include "battle/view/enemy_sizes.h"
#include "battle/view/object_changes.h"
#include "data/tables/battle_effects.h"
#include "effects/battle_effects.h"
#include "effects/effect_book.h"
#include "effects/requests.h"
#include "effects/skill_looks.h"
#include "party/roster.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Whether a battler attacks without leaving its place, because it shoots.
bool keeps_its_place(const GameLib& app, BattlerNo battler) {
    if (battler >= app.btl_ply_max) return strikes_from_afar(app, battler);
    const int character = GetCharaID(app, battler);
    return character >= 0 && GDAT::mov_efe_no[character] == -1;
}

constexpr int kBlow = 6, kStays = 14;
constexpr int kWide = 140;  ///< in pixels; only beasts and giants are wider

/// Returns the depth (z) of a battler's feet. The position of a battler isn't sufficient, because
/// the feet of large battlers are closer to the camera.
float depth_of(const GameLib& app, int idx) {
    const rt::Object* feet = ObjBoneTransGet(app, BtlChrObjIdxGet(app, idx), "shadow");
    return feet ? feet->world_position().z : tag_pos_vec_get(app, idx).z;
}

/// Returns the depth (z) to which an attacker moves for its attack. For wide enemies, the depth is
/// limited: further back, the caption would cover their heads, and further forward, the party's
/// windows would cover their feet. Giants already stand so far forward that they move only slightly
/// towards the target's depth.
float depth_before(const GameLib& app, int attacker, int target, float nearer) {
    constexpr int kGiant = 200;
    constexpr float kBack = 5, kFront = 17.5f;  // depths at which the party's places start and end
    const float home = tag_pos_vec_get(app, attacker).z;
    if (attacker < app.btl_ply_max) return std::min(depth_of(app, target) + nearer, kFront);
    const float there = tag_pos_vec_get(app, target).z;
    if (app.btl_chr_width[attacker] <= kWide) return there + nearer;
    const int image = app.btl_chr_img_no[attacker];
    if (image < enemy_sizes.size() && enemy_sizes[image].height > kGiant) {
        constexpr float kMiddle = 10, kPart = 0.3f, kForward = 2.5f;
        return home + std::clamp((there - kMiddle) * kPart, 0.0f, kForward);
    }
    constexpr float kRoom = 140, kDotsInUnit = 21;  // `kRoom`: pixels of height available at kBack
    const float height = static_cast<float>(app.btl_chr_height[attacker]);
    const float farthest = kBack + std::max(height - kRoom, 0.0f) / kDotsInUnit;
    return std::clamp(there + nearer, farthest, kFront);
}

Vec3 before(const GameLib& app, int attacker, int target, float nearer) {
    constexpr float kReach = 1.6f, kDotsInUnit = 60;
    const Vec3 home = tag_pos_vec_get(app, attacker), there = tag_pos_vec_get(app, target);
    // A wide attacker stops earlier and lunges, so that its target stays visible.
    constexpr int kPerson = 60, kLunge = 80, kUsualHeight = 110;
    const bool member = attacker < app.btl_ply_max;
    int wide = member ? 0 : app.btl_chr_width[attacker] - kPerson;
    if (wide > kWide - kPerson) {
        wide += std::max(kLunge, app.btl_chr_height[attacker] - kUsualHeight);
    } else if (!member) {  // enemies lunge further than the party, tall ones furthest
        constexpr int kFurther = 36;
        wide += kFurther + std::max(app.btl_chr_height[attacker] - 2 * kPerson, 0);
    }
    // The attacker of a wide target moves up to the target's body, past its tail and paws.
    const int target_width = app.btl_chr_width[target];
    const int body = std::min(target_width, kPerson) + std::max(target_width - kPerson, 0) / 2;
    const float beside = kReach + static_cast<float>(body + std::max(wide, 0)) / kDotsInUnit / 2;
    const float side = home.x > there.x ? 1 : -1;
    float x = there.x + side * beside;
    // An enemy that is already close takes at most one step back before its run.
    constexpr float kStepBack = 1.2f;
    if (!member) x = side < 0 ? std::max(x, home.x - kStepBack) : std::min(x, home.x + kStepBack);
    return {x, home.y, depth_before(app, attacker, target, nearer)};
}

void show_effect(GameLib& app, std::string_view effect, int target, int wait) {
    EffectBook* book = effect_book(app);
    if (!book) return;
    effect_request_sub(app, {.number = book->number_of(effect),
                             .battler = target,
                             .wait = std::max(wait, 0),
                             .aside = true});
}

}  // namespace

void run_up(GameLib& app, int attacker, int target, int hit, bool beside_partner) {
    constexpr int kLongestRun = 18, kWayBack = 14;
    if (attacker == target || !IsBtlEffectDrawOk(app)) return;
    const bool skill = app.btlAction == action::skill;
    if (skill && !IsBtlSkillMultiAttackType(app.selectSkillIdx)) {
        swing(app, attacker, target, hit, false);
    }
    if (keeps_its_place(app, attacker)) return;
    if (!model_object(app, BtlChrObjIdxGet(app, attacker))) return;
    const int run = std::clamp(hit - kBlow, 4, kLongestRun);
    const int wait = std::max(hit - kBlow - run, 0);  // until then, it charges up in its place
    const Vec3 place = before(app, attacker, target, beside_partner ? 1.5f : 0.1f);
    BtlObjPositionChgReq(app, attacker, place, run, wait, Ease::out);
    BtlObjPositionChgReq(app, attacker, tag_pos_vec_get(app, attacker), kWayBack, hit + kStays,
                         Ease::out);
    if (skill) show_effect(app, "rush", target, wait);
}

void swing(GameLib& app, int attacker, int target, int hit, bool around) {
    constexpr int kDash = 4;
    show_effect(app, "swing", target,
                hit - frames_to_hit(app, effect_book(app)->number_of("swing")));
    if (keeps_its_place(app, attacker) || !put_off_last_move(app, attacker, hit + kStays)) return;
    if (around) {
        BtlObjPositionChgReq(app, attacker, before(app, attacker, target, 0.1f), kDash,
                             hit - kDash - 1, Ease::out);
    }
}

void stay_for_blows(GameLib& app) {
    using namespace request_column;
    constexpr int kAfterwards = 10;
    for (int i = 0; i < app.dam_req_idx_max; ++i) {
        const auto& row = app.req_dam_tbl[i];
        const bool hurts = is_still_to_come(app, i) && app.req_dam_tbl_num[i] < 0;
        if (hurts && row[actor] >= 0) put_off_last_move(app, row[actor], row[wait] + kAfterwards);
    }
}

}  // namespace seirinki
