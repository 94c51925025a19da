#pragma once

namespace seirinki {
struct GameLib;

// The game is always in one main phase (`gamPha`). Its handler runs in every frame, draws the whole
// picture and writes the number of the next phase when it is done.

/// Numbers of the phases. Those that only open something lie right before the phase that follows.
enum Phase : int {
    kPhaseBoot = 0,
    kPhaseVersion = 2,
    kPhaseTitleEntry = 3,
    kPhaseLogoHold = 4,
    kPhaseTitleSetUp = 5,
    kPhaseTitleAgain = 6,
    kPhaseTitle = 7,
    kPhaseLogo = 9,
    kPhaseMapChange = 11,
    kPhaseMapLoad = 12,
    kPhaseField = 13,
    kPhaseHelp = 14,
    kPhaseOptions = 17,
    kPhaseLoad = 20,
    kPhaseBattle = 34,
    kPhaseNewGame = 57,
    kPhasePadSettings = 58,
    kPhaseDownloadSetUp = 60,
    kPhaseDownload = 61,
    kPhaseReview = 80,
    kPhaseWebPage = 100,
    kPhaseOpenWebPage = 102,
    kPhaseSupportMail = 106,
    kPhaseOpenSupportMail = 107,
    kPhaseAgreementEntry = 112,
    kPhaseAgreement = 113,
    kPhaseBlackHold = 122,
    kPhaseBlackHolding = 123,
    kPhases = 124,
};

/// What a handler answers: the phase that runs in the same frame, or this for none.
inline constexpr int kWait = -1;
/// The same, and nothing else happens in this frame.
inline constexpr int kEndFrame = -2;

/// Runs the frame of the current phase, with what comes before and after every phase.
void paint_sub(GameLib& app);

}  // namespace seirinki
