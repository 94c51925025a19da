#pragma once

namespace seirinki {
struct GameLib;

// Phases that leave the game for something beside it.

/// Phases 112 and 113: the terms of use over the title. On agreement the title goes on with the
/// choice that it had put aside in `selNumMemEula`.
int agreement_set_up(GameLib& app);
int agreement(GameLib& app);

/// Phases 80 and 81: whether the player would like to write a review.
int review_set_up(GameLib& app);
int review(GameLib& app);

/// Opens the page for reviews.
void review_jump_set(GameLib& app);

/// Phases 100 and 102: the game's page in the browser. Phases 106 and 107: a letter to the makers.
int web_page(GameLib& app);
int support_mail(GameLib& app);

}  // namespace seirinki
