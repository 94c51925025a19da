#include "battle/view/run_up.h"

#include <algorithm>
#include <string_view>

#include "battle/actions/skill_rows.h"
#include "battle/positions.h"
#include "battle/view/object_changes.h"
#include "data/tables/battle_effects.h"
#include "data/tables/enemy_looks.h"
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

/// Whoever shoots, or is too large to run.
bool keeps_its_place(const GameLib& app, BattlerNo battler) {
    if (battler >= app.btl_ply_max) {
        return app.btl_chr_size[battler] > 1 ||
               !GDAT::btl_emy_atk_efe_dat[app.btl_chr_img_no[battler]].flash;
    }
    const int character = GetCharaID(app, battler);
    return character >= 0 && GDAT::mov_efe_no[character] == -1;
}

constexpr int kBlow = 6, kStays = 14;

Vec3 before(const GameLib& app, int attacker, int target, float nearer) {
    constexpr float kReach = 1.6f, kDotsInUnit = 60;
    const Vec3 home = tag_pos_vec_get(app, attacker), there = tag_pos_vec_get(app, target);
    // A wide one stops earlier and lunges, so that whoever is struck is seen.
    constexpr int kPerson = 60, kWide = 140, kLunge = 80;
    int wide = attacker < app.btl_ply_max ? 0 : app.btl_chr_width[attacker] - kPerson;
    if (wide > kWide - kPerson) wide += kLunge;
    const float beside =
        kReach +
        static_cast<float>(app.btl_chr_width[target] + std::max(wide, 0)) / kDotsInUnit / 2;
    const float side = home.x > there.x ? 1 : -1;
    // At the back a tall one's head would leave the picture.
    const float depth = there.z + nearer;
    return {there.x + side * beside, home.y, wide > kWide ? std::max(depth, home.z) : depth};
}

void show(GameLib& app, std::string_view effect, int target, int wait) {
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
    const int wait = std::max(hit - kBlow - run, 0);  // what it gathers before is seen at home
    const Vec3 place = before(app, attacker, target, beside_partner ? 1.5f : 0.1f);
    BtlObjPositionChgReq(app, attacker, place, run, wait, Ease::out);
    BtlObjPositionChgReq(app, attacker, tag_pos_vec_get(app, attacker), kWayBack, hit + kStays,
                         Ease::out);
    if (skill) show(app, "rush", target, wait);
}

void swing(GameLib& app, int attacker, int target, int hit, bool around) {
    constexpr int kDash = 4;
    show(app, "swing", target, hit - frames_to_hit(app, effect_book(app)->number_of("swing")));
    if (keeps_its_place(app, attacker) || !put_off_last_move(app, attacker, hit + kStays)) return;
    if (around) {
        BtlObjPositionChgReq(app, attacker, before(app, attacker, target, 0.1f), kDash,
                             hit - kDash - 1, Ease::out);
    }
}

}  // namespace seirinki
