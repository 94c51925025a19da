/*
 * Shows the terms of use and the review question, and starts the web page and the support email.
 * The two questions work in pairs: the open function sets the soft keys, the cursor and `gamPha`
 * once, then the run function draws the panel every frame until an answer comes. The other two
 * need no question, so a single call starts them and leads back to the title. A fade driven by
 * `genFlg` and `genCnt` delays the way out of the terms, so the answer is kept in
 * `saved::terms_accepted` meanwhile.
 */
#include "core/external_link_phases.h"

#include <string>

#include "common/text.h"
#include "core/phases.h"
#include "core/title_background.h"
#include "core/title_screen.h"
#include "data/texts/notices.h"
#include "data/texts/premium.h"
#include "input/key_masks.h"
#include "menu/backdrop.h"
#include "menu/panel.h"
#include "messages/system.h"
#include "platform/adverts.h"
#include "platform/device_services.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "render/shapes.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMailPauseFrames =
    8;  // frames for which the title ignores keys after starting an email
constexpr int kAgreementFadeFrames = 5;
/// Number of lines at the end of `eula_qes_msg_str` that aren't shown here, because they belong to
/// another page.
constexpr int kHiddenLines = 8;

// The values are the positions of the buttons in `agreement_panel`, so both must keep the same
// order.
enum Answer : int { kReadTerms, kAgree, kRefuse };
/// Whether the screen fades out or in. Stored in `genFlg`.
enum FadeDirection : int8_t { kFadingOut, kFadingIn };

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
    for (int i = 0; i < GDAT::eula_qes_msg_str.size() - kHiddenLines; ++i) {
        const std::string_view line = GDAT::eula_qes_msg_str[i];
        // Runs of empty lines shrink to a single one: A, empty, empty, B becomes A, empty, B.
        const bool is_repeated_gap = i > 0 && line.empty() && GDAT::eula_qes_msg_str[i - 1].empty();
        if (!is_repeated_gap) panel.lines.emplace_back(line);
    }
    panel.lines.push_back(Format(GDAT::eula_pp_str[1], {eulaVer()}));
    return panel;
}

// Stores the answer before the fade starts, because `leave_agreement` reads it back when the fade
// is over.
void answer_terms(GameLib& app, bool agreed) {
    set(app, saved::terms_accepted, agreed);
    store_system_record(app);
    app.genFlg = kFadingOut;
    app.genCnt = kAgreementFadeFrames;
}

/// Carries out the title choice that the player made before the terms were shown, or returns to the
/// title if the player has declined them.
void leave_agreement(GameLib& app) {
    app.sftKeyChg = 0;
    if (get(app, saved::terms_accepted)) {
        CreateGameAds(app);
        changeNextPhasePhaTit(app, app.sys->selNumMemEula);
    } else {
        app.gamPha = kPhaseTitleReturn;
    }
}

}  // namespace

int open_agreement(GameLib& app) {
    app.sftKeyChg = soft_key_label::back;
    app.genFlg = kFadingIn;
    app.genCnt = kAgreementFadeFrames;
    // Refusal is preselected, so confirming without moving the cursor doesn't accept the terms.
    set_panel_cursor(app, kRefuse);
    app.gamPha = kPhaseAgreement;
    return kPhaseAgreement;
}

int run_agreement(GameLib& app) {
    draw_panel_background(app);
    const int answer = run_panel(app, agreement_panel());
    // The panel's answer is ignored during a fade, so a second press can't change the choice.
    if (app.genCnt > 0) {
        --app.genCnt;
        // `genCnt` has already been decremented here and runs from 4 to 0. Fading in turns this
        // into 5 to 1, so alpha falls from 255 to 51. Fading out turns it into 1 to 5, so alpha
        // rises from 51 to 255, and the screen is covered when `leave_agreement` changes the
        // phase.
        const int fade_frames =
            app.genFlg == kFadingIn ? app.genCnt + 1 : kAgreementFadeFrames - app.genCnt;
        const auto alpha = static_cast<std::uint32_t>(fade_frames * 255 / kAgreementFadeFrames);
        fill_screen(app, alpha << 24);
        if (app.genCnt == 0 && app.genFlg == kFadingOut) leave_agreement(app);
    } else if (answer == kReadTerms) {
        eulaView(app);
    } else if (answer >= 0) {
        answer_terms(app, answer == kAgree);
    }
    return kNoNextPhase;
}

int open_review_question(GameLib& app) {
    app.sftKeyChg = soft_key_label::cancel;
    app.sftKeyChg2 = 0;
    set_panel_cursor(app, 0);
    app.gamPha = kPhaseReviewShown;
    return kPhaseReviewShown;
}

int run_review_question(GameLib& app) {
    constexpr int kWrite = 0;
    draw_title(app);
    back_mesh_draw(app, 150);
    const int answer = run_panel(
        app, {.y = 190,
              .h = 120,
              .lines = split_lines(message::write_a_review),
              .text_y = 222,
              .line_height = 34,
              .buttons = {std::string(GDAT::review_str[0]), std::string(GDAT::review_str[1])},
              .button_y = 350});
    if (answer < 0) return kNoNextPhase;
    if (answer == kWrite) review_jump_set(app);
    app.returnPadCursor = title_choice::review;
    app.sftKeyChg = 0;
    app.title_jump = 0;
    // With 2, `not_flip_cnt_ctrl` hides this pass and the next two, so the change of phase happens
    // unseen.
    app.not_flip_cnt = 2;
    // `bk_gamPha` and `bk_bgm` must be filled before the question opens, as nothing here sets
    // them.
    app.gamPha = app.bk_gamPha;
    bgm_req(app, app.bk_bgm);
    return kNoNextPhase;
}

// Counts the review as done once the store page has been requested, whether or not the player
// writes one.
void review_jump_set(GameLib& app) {
    open_store_page(app);
    set(app, saved::review_done, 1);
    store_system_record(app);
}

int open_web_page(GameLib& app) {
    jump_web_page2(app);
    app.gamPha = kPhaseTitleSetUp;
    return kNoNextPhase;
}

int open_support_mail(GameLib& app) {
    otoiawase_req(app);
    app.sys->otoiawase_wait = kMailPauseFrames;
    app.gamPha = kPhaseTitle;
    return kPhaseTitle;
}

}  // namespace seirinki
