#pragma once

namespace seirinki {
struct GameLib;

// Phases that lead out of the game: terms of use, reviews, the game's web page and emails.

/// Phases 112 and 113: show the terms of use over the title. If the player agrees, the game
/// continues with the title choice that was stored in `selNumMemEula`.
int open_agreement(GameLib& app);
int run_agreement(GameLib& app);

/// Phases 80 and 81: ask whether the player would like to write a review.
int open_review_question(GameLib& app);
int run_review_question(GameLib& app);

/// Opens the store page, where reviews are written.
void review_jump_set(GameLib& app);

/// Phases 100 and 102: open the game's page in the browser. Phases 106 and 107: start an email to
/// the developers.
int open_web_page(GameLib& app);
int open_support_mail(GameLib& app);

}  // namespace seirinki
