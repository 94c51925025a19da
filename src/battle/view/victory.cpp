#include "battle/view/victory.h"

#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/view/animations.h"
#include "battle/view/object_changes.h"
#include "effects/battle_view.h"
#include "effects/effect_book.h"
#include "effects/requests.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr Vec3 kMiddle{0, 0, 15};

void show_lettering(GameLib& app) {
    EffectBook* book = effect_book(app);
    if (!book) return;
    effect_request_sub(app, {.number = book->number_of("victory"),
                             .x = static_cast<int>(kMiddle.x * 100),
                             .y = 0,
                             .z = static_cast<int>(kMiddle.z * 100),
                             .aside = true});
}

}  // namespace

void cheer(GameLib& app, int who) {
    constexpr float kApart = 1.75f;
    constexpr int kFrames = 22;
    BtlPlyAnimationSet(app, who, party_motion::win);
    int all = 0, before = 0;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (app.btl_chr_hp[idx] < 1) continue;
        ++all;
        before += idx < who;
    }
    if (before == 0) show_lettering(app);
    const float place = static_cast<float>(all - 1) / 2 - static_cast<float>(before);
    BtlObjPositionChgReq(app, who, kMiddle + Vec3(place * kApart, 0, 0), kFrames, 0, Ease::out);
}

bool is_victory(const GameLib& app) {
    const int phase = app.btl_pha;
    return app.btlWinFlg && !app.battle_kyousei_end_flg &&
           (phase == battle_phase::won || phase == battle_phase::result);
}

}  // namespace seirinki
