#include "core/quit_dialog.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>

#include "common/random.h"
#include "core/host_work.h"
#include "core/phases.h"
#include "input/cursor.h"
#include "input/keys.h"
#include "platform/adverts.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kWalker = 170;
constexpr int kWalkerWidth = 64;

struct Wording {
    std::array<std::string_view, 2> question;
    std::array<std::string_view, 2> buttons;  ///< right, left
};
constexpr Wording kLeaveGame{{"ゲームを終了しますか？"}, {"は　い", "いいえ"}};
constexpr Wording kBackToTitle{{"タイトルへ戻りますか？",
                                "タイトル画面の『自動セーブから』を押すと直前のオートセーブポイン"
                                "トから再開できます。"},
                               {"タイトルへ戻る", "キャンセル"}};

bool on_title(const GameLib& app) {
    return app.gamPha == kPhaseTitleSetUp || app.gamPha == kPhaseTitleAgain ||
           app.gamPha == kPhaseTitle || app.gamPha == kPhaseDownload;
}

int right_edge(const GameLib& app) { return 2 * app.sys->screen_ofx + 1136; }

void open(GameLib& app) {
    app.end_idx = 1;  // on "no"
    app.sys->shared_data._selNum = -1;
    app.end_y_anime = static_cast<int16_t>(srnd(app) % (right_edge(app) - kWalkerWidth));
    app.end_y_anime_add = static_cast<int16_t>(srnd(app) % 2 * 2 - 1);
    app.end_y_spd = static_cast<uint8_t>(srnd(app) % 4);
    app.end_y_jump = false;
    app.game_end_flg = kQuitShown;
}

/// Somebody walks below the question, and now and then jumps or turns back at the edge.
void draw_walker(GameLib& app) {
    int height = 0;
    if (app.end_y_jump) {
        const int frame = app.end_jump_time++;
        height = static_cast<int>(62 - 0.045 * (frame - 37) * (frame - 37));
        if (app.end_jump_time >= 75) app.end_y_jump = false;
    }
    gameSystem& sys = *app.sys;
    sys.shared_data.sprite_hanten_flg = app.end_y_anime_add > 0;
    draw_ptn_sub2(app, kWalker, static_cast<float>(app.end_y_anime - sys.screen_ofx),
                  static_cast<float>(sys.screen_ofy - height + 546), 100, 100, 0, 100, 100);
    sys.shared_data.sprite_hanten_flg = 0;

    app.end_y_anime = static_cast<int16_t>(app.end_y_anime + app.end_y_anime_add * app.end_y_spd);
    const bool out_left = app.end_y_anime < -kWalkerWidth;
    const bool out_right = app.end_y_anime > right_edge(app);
    if (out_left || out_right) {
        const bool turns = srnd(app) % 100 < 60;
        if (turns) app.end_y_anime_add = static_cast<int16_t>(-app.end_y_anime_add);
        app.end_y_anime = static_cast<int16_t>(out_left == turns ? -kWalkerWidth : right_edge(app));
    }
    if (!app.end_y_jump && (app.end_y_spd == 0 || srnd(app) % 30 == 0)) {
        app.end_y_jump = true;
        app.end_jump_time = 0;
    }
}

void draw_question(GameLib& app, const Wording& wording) {
    const gameSystem& sys = *app.sys;
    fillRectRGB(app, 0, 0, 1136, 640, 0xff000000);
    window_draw(app, -sys.screen_ofx, 220, 2 * sys.screen_ofx + 1136, 216, kWindowWide);
    setColor(app, 0xffffff);
    const bool two_lines = !wording.question[1].empty();
    drawStringCenter(app, wording.question[0], 568, two_lines ? 242 : 256);
    if (two_lines) drawStringCenter(app, wording.question[1], 568, 274);
    for (int i = 0; i < 2; ++i) {
        draw_ptn_key_sub(app, wording.buttons[i],
                         {.x = 358 + 220 * (1 - i),
                          .y = 328,
                          .w = 200,
                          .h = 34,
                          .key = KEY_DIR_0 + i,
                          .idx = i,
                          .csr = app.end_idx});
    }
}

void stay(GameLib& app) {
    app.game_end_flg = kQuitClosed;
    if (app.gamPha == kPhaseTitle) {
        sys_key_work_init(app);
        check_dem_key_csr_pos_set(app, app.selNum, -1);
    }
}

void leave(GameLib& app) {
    if (on_title(app)) {
        quit_game(app);
        return;
    }
    app.gamPha = kPhaseTitleSetUp;
    app.game_end_flg = kQuitClosed;
    RequestShowGameAds(app, TypeGameAds::TitleRet);
}

}  // namespace

void draw_end_dialog(GameLib& app) {
    if (app.game_end_flg == kQuitOpening) {
        open(app);
        return;
    }
    if (app.game_end_flg == kQuitClosed) return;
    ++app.sysTim;
    app.curTim = app.sysTim % 3;

    int& remembered = app.sys->shared_data._selNum;
    if (remembered == -1) {
        remembered = app.end_idx;
        check_dem_key_csr_pos_set(app, app.end_idx, -1);
    }
    app.end_idx = static_cast<uint8_t>(std::clamp(remembered, 0, 1));
    draw_question(app, on_title(app) ? kLeaveGame : kBackToTitle);
    draw_walker(app);

    for (int i = 0; i < 2; ++i) {
        if (!(app.joyOldOffTrg & key_bits(KEY_DIR_0 + i))) continue;
        const bool only_moves = i != app.end_idx && !app.sys->touch_mode;
        remembered = i;
        snd_req_sub(app, only_moves ? sound::cursor : sound::confirm, kChannelEffect);
        if (only_moves) return;
        i == 0 ? leave(app) : stay(app);
        return;
    }
}

}  // namespace seirinki
