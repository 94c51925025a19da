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

}  // namespace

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
