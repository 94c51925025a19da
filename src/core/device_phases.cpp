/*
 * Asks the player about the terms of use and about a review, and opens the game's web page or an
 * email. Each question has a set-up, which prepares the soft key label and the cursor, and a
 * handler that keeps running until `panel_ctrl` reports a button. The terms also fade in and out
 * by means of `genFlg` and `genCnt`, and the title goes on only after the fade-out.
 */
#include "core/device_phases.h"

#include <string>

#include "common/text.h"
#include "core/phases.h"
#include "core/title_back.h"
#include "core/title_screen.h"
#include "data/texts/notices.h"
#include "data/texts/premium.h"
#include "menu/backdrop.h"
#include "menu/panel.h"
#include "platform/adverts.h"
#include "platform/device_services.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "render/shapes.h"
#include "say/system.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kMailPause = 8;  // frames for which the title ignores keys after starting an email
constexpr int kAppearFrames = 5;
/// Number of lines at the end of `eula_qes_msg_str` that aren't shown here, because they belong to
/// another page.
constexpr int kOtherLines = 8;

// `panel_ctrl` returns the position of the chosen button, so this order has to match `buttons` in
// `agreement_panel`, where text 1 agrees and text 0 refuses.
enum Answer : int { kReadTerms, kAgree, kRefuse };
/// Whether the screen fades out or in. Stored in `genFlg`.
enum LoadStep : int8_t { kLeaves, kAppears };

Panel agreement_panel() {
    Panel panel{.y = 20,
                .h = 440,
                .text_y = 54,
                .line_height = 32,
                .buttons = {std::string(GDAT::eula_pp_str[0]), std::string(GDAT::eula_qes_str[1]),
                            std::string(GDAT::eula_qes_str[0])},
                .button_y = 474,
                .button_step = 54,
                .x = 118,
                .w = 900};
    // Runs of empty lines shrink to a single one: "A", "", "", "B" becomes "A", "", "B".
    for (int i = 0; i < GDAT::eula_qes_msg_str.size() - kOtherLines; ++i) {
        const std::string_view line = GDAT::eula_qes_msg_str[i];
        const bool second_gap = i > 0 && line.empty() && GDAT::eula_qes_msg_str[i - 1].empty();
        if (!second_gap) panel.lines.emplace_back(line);
    }
    panel.lines.push_back(Format(GDAT::eula_pp_str[1], {eulaVer()}));
    return panel;
}

// Stores the answer before the fade-out begins. `leave` reads it back when the fade is over to
// decide where to go.
void answer_terms(GameLib& app, bool agreed) {
    set(app, place::terms_accepted, agreed);
    store_system_record(app);
    app.genFlg = kLeaves;
    app.genCnt = kAppearFrames;
}

/// Carries out the title choice that the player made before the terms were shown, or returns to the
/// title if the player has declined them.
void leave(GameLib& app) {
    app.sftKeyChg = 0;
    if (get(app, place::terms_accepted)) {
        CreateGameAds(app);
        changeNextPhasePhaTit(app, app.sys->selNumMemEula);
    } else {
        app.gamPha = kPhaseTitleAgain;
    }
}

}  // namespace

int agreement_set_up(GameLib& app) {
    app.sftKeyChg = 2;  // label "back"
    app.genFlg = kAppears;
    app.genCnt = kAppearFrames;
    panel_cursor_set(app, kRefuse);
    app.gamPha = kPhaseAgreement;
    return kPhaseAgreement;
}

int agreement(GameLib& app) {
    panel_back(app);
    const int answer = panel_ctrl(app, agreement_panel());
    // During a fade the panel still runs but its answer is dropped, so a second press can't change
    // the stored choice.
    if (app.genCnt > 0) {
        --app.genCnt;
        // `genCnt` has just been lowered, so it runs from 4 to 0. Fading in gives 5 down to 1, an
        // alpha of 255 down to 51. Fading out gives 1 up to 5, so the screen is fully black when
        // `leave` changes the phase.
        const int dark = app.genFlg == kAppears ? app.genCnt + 1 : kAppearFrames - app.genCnt;
        const auto alpha = static_cast<std::uint32_t>(dark * 255 / kAppearFrames);
        fill_screen(app, alpha << 24);
        if (app.genCnt == 0 && app.genFlg == kLeaves) leave(app);
    } else if (answer == kReadTerms) {
        eulaView(app);
    } else if (answer >= 0) {
        answer_terms(app, answer == kAgree);
    }
    return kWait;
}

int review_set_up(GameLib& app) {
    app.sftKeyChg = 3;  // label "cancel"
    app.sftKeyChg2 = 0;
    panel_cursor_set(app, 0);
    app.gamPha = kPhaseReviewShown;
    return kPhaseReviewShown;
}

int review(GameLib& app) {
    constexpr int kWrite = 0, kReviewItem = 5;
    draw_title(app);
    back_mesh_draw(app, 150);
    const int answer = panel_ctrl(
        app, {.y = 190,
              .h = 120,
              .lines = lines_of(say::write_a_review),
              .text_y = 222,
              .line_height = 34,
              .buttons = {std::string(GDAT::review_str[0]), std::string(GDAT::review_str[1])},
              .button_y = 350});
    if (answer < 0) return kWait;
    if (answer == kWrite) review_jump_set(app);
    app.returnPadCursor = kReviewItem;
    app.sftKeyChg = 0;
    app.title_jump = 0;
    app.not_flip_cnt = 2;
    // `bk_gamPha` and `bk_bgm` are only read here. Whoever starts this question has to fill them
    // beforehand.
    app.gamPha = app.bk_gamPha;
    bgm_req(app, app.bk_bgm);
    return kWait;
}

// The flag records that the page was opened, not that a review was written.
void review_jump_set(GameLib& app) {
    open_store_page(app);
    set(app, place::review_done, 1);
    store_system_record(app);
}

int web_page(GameLib& app) {
    jump_web_page2(app);
    app.gamPha = kPhaseTitleSetUp;
    return kWait;
}

int support_mail(GameLib& app) {
    otoiawase_req(app);
    app.sys->otoiawase_wait = kMailPause;
    app.gamPha = kPhaseTitle;
    return kPhaseTitle;
}

}  // namespace seirinki
