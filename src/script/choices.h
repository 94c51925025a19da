#pragma once

#include <string_view>

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

// A message can end with a choice. The answers are shown in rows over the field, and each leads to
// a section of the same message. In the text, each answer is enclosed by two marks. `uin_cnt`
// counts the marks while they are drawn, and `uin_cnt_copy` is their number in the last frame.
inline constexpr int kMarksPerAnswer = 2;

/// When the window with the content of a treasure box is opened, `Opening::phase` is the item's
/// number. This value is added to it if the party has no room for the item.
inline constexpr int kNoRoomForItem = 0x1000;

/// In a timed choice, the time is up when `kaiwa_time` reaches this value. To set a time
/// limit, let `kaiwa_time` start that many frames below this value.
inline constexpr int kChoiceTimeoutFrame = 270;
/// Number of frames for which a new choice can't be answered, so that the player can notice it
/// first. The cursor can already be moved.
inline constexpr int kAnswerDelayFrames = 24;

/// State of each answer (`saved::choice_states`). An unavailable answer becomes `kWasUnavailable`
/// when the player has chosen another one, and is available again when the page is cleared.
enum AnswerState { kAvailable, kUnavailable, kWasUnavailable };

/// Shuffles the order in which the answers are shown. The stored result is still the number that
/// the answer has in the script.
void shuffle_answers(GameLib& app);

int answer_count(const GameLib& app);
/// Whether the player may choose this answer.
bool is_answer_available(const GameLib& app, int answer);
/// Returns the top left corner of an answer's text.
Point answer_position(const GameLib& app, int answer);
/// Returns the question that a shopkeeper or innkeeper asks below the greeting, or an empty string
/// elsewhere. Each town has its own questions, unless a script has set `shopkeeper`.
std::string_view keeper_question(const GameLib& app);

/// Draws the rows behind the answers, and lets the player tap them.
void draw_answer_rows(GameLib& app);
/// Chooses an answer that the player has tapped in a separate window instead of the answer rows.
void choose_answer(GameLib& app, int answer);
/// Handles the player's input, and continues the message at the section of the chosen answer.
void update_choice(GameLib& app);

}  // namespace seirinki
