#pragma once

// The main phases, timers and buffers of the engine.

#include <string>

#include "state/types.h"

namespace seirinki {

/// The main phases (`gamPha`). Opening a screen takes two phases: the first prepares the screen,
/// and the next one shows it.
enum Phase : int {
    kPhaseBoot = 0,
    kPhaseVersion = 2,
    kPhaseTitleEntry = 3,
    kPhaseLogoHold = 4,
    kPhaseTitleSetUp = 5,
    kPhaseTitleReturn = 6,
    kPhaseTitle = 7,
    kPhaseLogo = 9,
    kPhaseMapChange = 11,
    kPhaseMapLoad = 12,
    kPhaseField = 13,
    kPhaseHelp = 14,
    kPhaseOptions = 17,
    kPhaseHelpShown = 18,
    kPhaseOptionsShown = 19,
    kPhaseLoad = 20,
    kPhaseLoadShown = 21,
    kPhaseClearData = 24,
    kPhaseClearDataShown = 25,
    kPhaseBattleStart = 32,
    kPhaseBattleScene = 33,
    kPhaseBattle = 34,
    kPhaseBattleExit = 37,
    kPhaseGameOverEntry = 38,
    kPhaseGameOver = 39,
    kPhaseFieldMenu = 40,
    kPhaseFieldMenuShown = 41,
    kPhaseStaffRollReplay = 42,
    kPhaseStaffRoll = 43,
    kPhaseClearNotice = 44,
    kPhaseBattleEnd = 47,
    kPhaseBattleRetry = 49,
    kPhaseClearNoticeEntry = 50,
    kPhaseBattleData = 52,
    kPhaseNewGame = 57,
    kPhaseDownloadSetUp = 60,
    kPhaseDownload = 61,
    kPhaseFieldReturn = 71,
    kPhasePartyModels = 75,
    kPhasePartyBattlers = 76,
    kPhaseEnemies = 77,
    kPhaseFirstTurn = 78,
    kPhaseReview = 80,
    kPhaseReviewShown = 81,
    kPhaseSharing = 89,
    kPhaseWebPage = 100,
    kPhaseOpenWebPage = 102,
    kPhaseSupportMail = 106,
    kPhaseOpenSupportMail = 107,
    kPhaseAgreementEntry = 112,
    kPhaseAgreement = 113,
    kPhaseBlackHold = 122,
    kPhaseBlackHolding = 123,
    kPhaseCount = 124,
};

/// A flag and a counter that each phase can use for its own purposes, and the loading bar.
struct PhaseCounters {
    int8_t genFlg = 0;
    int genCnt = 0;
    int16_t draw_gage_flg = 0, draw_gage_len = 0;
};

/// The current step of the main phase, timers, and the current colours.
struct PhaseState {
    int _init_flg = 0, sysTim = 0, mapTim = 0;
    float curMov = 0;
    int gamMod = 0;
    int bk_gamPha = 0, bk_bgm = 0;
    int8_t joyCnt_cnt = 0;
    int now_col = 0, now_alpha = 0, huti_col = 0, shadow_col = 0;
    uint8_t kazuSmallSize = 0;
};

/// When play started, and for how long movement keys are ignored after a warp that turned the party
/// round. Otherwise, a key that is still held would lead the party straight back.
struct PlayClock {
    int64_t startGameTime = 0, suspendTime = 0;
    int reverse_warp_delete_move_key_time = 0;
    bool reverse_warp_delete_move_key_flg = false;
};

/// A buffer for reading files, and the position in the staff roll.
struct WorkBuffer {
    int credit_idx = 0;
    Array<int8_t, 524288> any_buff{};
    int8_t proPha = 0;
    int16_t pro_str_idx = 0;
};

/// The logo, the start of the title screen, the loading indicator, and the state of the two random
/// number generators.
struct Logo {
    int16_t trans_mode = 0;
    int logo_cnt = 0, fade_cnt = 0;
    uint8_t logoFadeTime = 0, logoFadeTime2 = 0;
    bool fade_read_flg = false;
    int init_flg = 0;
    Array<int64_t, 2> srnd_x{}, srnd_y{}, srnd_z{}, srnd_w{};
    uint8_t now_loading_type = 0;
    bool tapStartFlg = false, titleCtrlEnd = false;
    int16_t titleAnimTime = 0;
    std::string download_text, download_file_name;
    float logoTime = 0;
};

}  // namespace seirinki
