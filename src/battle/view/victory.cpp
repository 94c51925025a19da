#include "battle/view/victory.h"

#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/phases.h"
#include "battle/view/animations.h"
#include "battle/view/object_changes.h"
#include "effects/battle_effects.h"
#include "effects/battle_view.h"
#include "effects/effect_book.h"
#include "effects/requests.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr Vec3 kStageMiddle{0, 0, 15};

void show_lettering(GameLib& app) {
    EffectBook* book = effect_book(app);
    if (!book) return;
    effect_request_sub(app, {.number = book->number_of("victory"),
                             .x = static_cast<int>(kStageMiddle.x * 100),
                             .y = 0,
                             .z = static_cast<int>(kStageMiddle.z * 100),
                             .aside = true});
}

/// Whether an enemy still has to be defeated. Chests don't count.
bool still_stands(const GameLib& app, int idx) {
    const bool chest = app.btl_chr_agl[idx] == 0;
    return app.btl_chr_hp[idx] > 0 && app.btl_chr_hp_write[idx] > 0 && !chest;
}

bool decides_story_fight(const GameLib& app, int idx) {
    if (app.normalBtlMode || is_quiet_battle(app)) return false;
    if ((app.btl_chr_flg[idx] & mark::revival_ready) || (app.btl_chr_flg3[idx] & mark3::reraise))
        return false;
    if (falls_with_all(app.btl_emy_no[idx - app.btl_ply_max])) return true;
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        if (still_stands(app, other)) return false;
    }
    return true;
}

}  // namespace

void show_last_blow(GameLib& app, int enemy) {
    EffectBook* book = effect_book(app);
    const int idx = app.btl_ply_max + enemy;
    if (!book || !IsBtlEffectDrawOk(app) || !decides_story_fight(app, idx)) return;
    const int number = book->number_of("last-blow");
    if (!is_requested(app, number)) request_effect_on(app, idx, {.number = number, .aside = true});
}

void cheer(GameLib& app, int who) {
    constexpr float kApart = 1.75f;
    constexpr int kFrames = 22;
    const bool fell = app.btl_chr_hp[who] < 1;
    if (fell) BtlPlyAnimationStop(app, who, party_motion::death);
    BtlPlyAnimationSet(app, who, fell ? party_motion::dying : party_motion::win);
    if (who == 0) show_lettering(app);
    const float place = static_cast<float>(BtlPlayerMaxGet(app) - 1) / 2 - static_cast<float>(who);
    BtlObjPositionChgReq(app, who, kStageMiddle + Vec3(place * kApart, 0, 0), kFrames, 0,
                         Ease::out);
}

bool is_victory(const GameLib& app) {
    const int phase = app.btl_pha;
    return app.btlWinFlg && !app.battle_kyousei_end_flg &&
           (phase == battle_phase::won || phase == battle_phase::result);
}

}  // namespace seirinki
