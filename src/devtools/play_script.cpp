/*
 * Reads play files, which hold one step per line, and runs the steps on the machine.
 * `read_play_script` checks the lines against `kSteps`, the table that links a step's name to its
 * argument limits, `StepRunner` method and help text. `run_play_script` then runs the steps in
 * order, tries to save the game before them, and goes back to the last saved step after a defeat.
 * A step can run another play file, which gets its own `StepRunner` but shares the machine, the
 * values and the `AutoPlayer`. Without an `AutoPlayer`, steps such as `wait`, `tap` and `key`
 * still work. Errors collect file and line on their way out.
 */
#include "devtools/play_script.h"

#include <algorithm>
#include <charconv>
#include <iterator>
#include <optional>
#include <ostream>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "data/engine/world.h"
#include "data/texts/names.h"
#include "devtools/auto_player.h"
#include "devtools/command_line.h"
#include "devtools/game_values.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "runtime/machine.h"
#include "state/engine_canvas.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;
using rt::Words;

PlayStep to_step(Words words, int line = 0) {
    return {line, words[0], {words.begin() + 1, words.end()}};
}

// Accepts a whole decimal `int`, with an optional minus sign, and throws for anything else.
int parse_number(const std::string& word) {
    int value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    // `from_chars` stops at the first character that doesn't fit and reports no error for it, so
    // "12a" would count as 12 without the comparison of `end`. An empty word or a number too large
    // for an `int` sets `error`.
    if (error != std::errc() || end != word.data() + word.size()) {
        throw std::runtime_error("\"" + word + "\" is no number");
    }
    return value;
}

/// Returns the map with this number, or the map behind the entrance of the place with this name.
int find_map(const std::string& word) {
    // The names and `map_escape_tbl` are used with the same index, so both have to list the places
    // in the same order.
    const auto& places = MSTR::mini_map_str;
    for (int place = 0; place < places.size(); ++place) {
        std::string name(places[place]);
        // An argument is a single word and can't contain a space, so spaces are removed from the
        // name before comparing.
        std::erase(name, ' ');
        // The beginning of a name is enough. If several places match, the first one in the table
        // wins, and a name that begins with digits takes precedence over a map number.
        if (name.starts_with(word)) return SYSDAT::map_escape_tbl[place].map;
    }
    // Anything but digits was meant as a name, so report an unknown place instead of a bad number.
    // This also applies to "-1".
    if (word.find_first_not_of("0123456789") != word.npos)
        throw std::runtime_error("no place is called " + word);
    return parse_number(word);
}

/// The condition of an `until` step, such as "S[4]=80".
struct Condition {
    std::string name;
    char comparison;  ///< '=', '<' or '>'
    int target;

    // `comparison` is one of the three signs that `parse_condition` looks for, so whatever is
    // neither '<' nor '>' is '='.
    bool is_met(long value) const {
        if (comparison == '<') return value < target;
        return comparison == '>' ? value > target : value == target;
    }
};

// Splits at the first sign: "S[4]=80" gives the name "S[4]", the sign '=' and the target 80. Two
// signs in a row, as in "S[4]>=80", are refused, because "=80" is then left as the number. The
// name isn't checked here, but when its value is looked up.
Condition parse_condition(const std::string& text) {
    const std::size_t sign = text.find_first_of("=<>");
    if (sign == text.npos) throw std::runtime_error("expected NAME=VALUE, not " + text);
    return {text.substr(0, sign), text[sign], parse_number(text.substr(sign + 1))};
}

/// Runs the steps of a play file. `kSteps` describes them and their arguments.
class StepRunner {
  public:
    // `player` may be null if the game isn't running. The machine, the values, the stream and the
    // player are not owned and must outlive the runner.
    StepRunner(fs::path file, rt::Machine& machine, const GameValues& values, std::ostream& out,
               AutoPlayer* player, fs::path screenshot_folder)
        : file_(std::move(file)),
          machine_(machine),
          values_(values),
          out_(out),
          player_(player),
          screenshot_folder_(std::move(screenshot_folder)),
          own_input_(machine, InputDevice::keys) {}

    void run(const PlayStep& step);

    void wait(Words words) { run_frames(parse_number(words[0])); }
    void until(Words words);
    void tap(Words words) { click_mouse(window_position(words)); }
    void click(Words words);
    // File names in a step are relative to the folder of the play file, not to the working
    // directory.
    void survey(Words words) { player().measure_click_areas(file_.parent_path() / words[0], out_); }
    // A drag whose two ends are the same point: the button stays down for N frames without moving.
    void hold(Words words) {
        const rt::Vec2 position = window_position(words);
        drag_mouse(position, position, parse_number(words[2]));
    }
    // Words 0 and 1 are the start, 2 and 3 the end, and word 4 is the number of frames.
    void drag(Words words) {
        const rt::Vec2 from = window_position(words), to = window_position(words.subspan(2));
        drag_mouse(from, to, parse_number(words[4]));
    }
    void key(Words words);
    void pad(Words words);
    void shot(Words words) { save_screenshot(words[0]); }
    void print(Words words);
    // Only sets a flag. `run_play_script` checks it before it begins the next step, so the current
    // step still ends normally.
    void quit(Words) { has_quit_ = true; }
    void attempt(Words words);

    void go(Words words) {
        const auto [x, y] = cell(words);
        player().walk_to_cell(x, y);
    }
    void steer(Words words) { player().walk_towards(words[0], parse_number(words[1])); }
    void change(Words /*words*/) { player().switch_leader(); }
    void travel(Words words) { player().travel_to_map(find_map(words[0])); }
    void visit(Words words) {
        if (words.empty()) return player().travel_to_goal();
        player().travel_to_cell(find_map(words[0]), parse_number(words[1]), parse_number(words[2]));
    }
    void warp(Words words) { player().warp_to_place(parse_number(words[0])); }
    void through(Words words) {
        player().use_door_at(parse_number(words[0]), parse_number(words[1]));
    }
    void begins(Words words) { player().check_quest_start(parse_number(words[0])); }
    void fair(Words) { player().enable_fair_battles(); }
    void curious(Words) { player().enable_exploration(); }
    void train(Words words) { player().train_to_level(parse_number(words[0])); }
    // The amount is optional, and one item is enough without it.
    void hunt(Words words) {
        player().hunt_item(words[0], words.size() > 1 ? parse_number(words[1]) : 1);
    }
    void outfit(Words) { player().outfit_party(); }
    void rest(Words) { player().rest_at_inn(); }
    void play(Words words);
    void run_continuation(Words words);
    // The number of words decides what they mean: one is a name, two are a cell on the map, and
    // three are a room with a cell relative to its corner.
    void talk(Words words) {
        if (words.size() == 1) return player().talk_to_named(words[0]);
        const auto [x, y] = cell(words);
        player().talk_to_character_at(x, y);
    }
    void answer(Words words) { player().answer_question(words[0]); }
    void skip(Words) { player().skip_messages(); }
    void win(Words) { player().win_next_battle(); }
    void lose(Words) { player().lose_battle(); }
    void retry(Words) { player().retry_battle(); }
    void aloud(Words /*words*/) { player().log_dialogue(out_); }
    void set(Words words) { player().apply_setting(words[0]); }
    void reload(Words /*words*/) { player().save_and_reload(); }
    void state(Words /*words*/) { player().dump_state(++state_count_); }
    void event(Words words) { player().start_event(words[0]); }
    void film(Words words);
    void use(Words words) { player().use_skill_or_item(words[0]); }
    // Whatever the second word is, its presence alone moves the effect to the party.
    void effect(Words words) {
        const bool on_party = words.size() > 1;
        player().show_effect(words[0], on_party);
    }
    void choose(Words words) {
        for (const std::string& word : words) player().menu.press_button(word);
    }
    void back(Words words) {
        words.empty() ? player().menu.go_back() : player().menu.go_back_to(words[0]);
    }
    void see(Words words);

    bool has_quit() const { return has_quit_; }

  private:
    void run_frames(int count);
    void save_screenshot(const fs::path& file) const;
    void press(rt::DeviceEvent::Kind kind, int code, Words words);
    void drag_mouse(rt::Vec2 from, rt::Vec2 to, int steps);
    // The simulated input device determines how long a click lasts and where it is released, so a
    // click can end at a different point than it began.
    void click_mouse(rt::Vec2 position) {
        drag_mouse(position, input_.touch_end_position(position),
                   input_.press_frames(rt::Key::enter));
    }
    /// Converts a position on the game's screen (y pointing down) to a pixel of the window. If the
    /// window has a different aspect ratio, the screen is centred in it.
    rt::Vec2 window_position(int x, int y) const;
    rt::Vec2 window_position(Words words) const {
        return window_position(parse_number(words[0]), parse_number(words[1]));
    }
    /// Reads a cell from "X Y", or from "ROOM X Y" relative to the corner of a room.
    std::pair<int, int> cell(Words words) const {
        // With a room, the numbers are offsets: if the corner of the room is at (10, 20), "ROOM 3
        // 4" is the cell (13, 24).
        if (words.size() < 3) return {parse_number(words[0]), parse_number(words[1])};
        const auto [x, y] = player().room_corner(words[0]);
        return {x + parse_number(words[1]), y + parse_number(words[2])};
    }
    long value(std::string_view name) const;
    // Gives access to the player for steps that need the running game. The exception turns a
    // missing player into an ordinary step error instead of a null dereference.
    AutoPlayer& player() const {
        if (!player_) throw std::runtime_error("this step needs the game, which isn't running");
        return *player_;
    }

    // Empty for a single step from `run_play_step`. File names in its arguments are then relative
    // to the working directory.
    fs::path file_;
    rt::Machine& machine_;
    const GameValues& values_;
    std::ostream& out_;
    AutoPlayer* player_;
    // If this is empty, `see` opens its screens without saving pictures.
    fs::path screenshot_folder_;
    SimulatedInput own_input_;  ///< used if `player_` is null
    // Must be declared after `player_` and `own_input_`, because members are initialized in the
    // order of their declaration and this one reads both. With a player, the steps and its menus
    // share one input device.
    SimulatedInput& input_ = player_ ? player_->menu.input : own_input_;
    bool has_quit_ = false;
    int state_count_ = 0;
};

// Describes one kind of step. The limits are inclusive and don't count the step's name.
struct StepType {
    std::string_view name;
    std::size_t min_arguments, max_arguments;  ///< number of arguments
    // All step methods take the same argument list, even those that ignore it, so that one pointer
    // type fits them all.
    void (StepRunner::*run)(Words);
    std::string_view usage;
};

// To add a step, write a method and add a row here; checking, running and the help text all follow
// from the table. The limits are tested before a method runs, which is why methods such as `wait`
// and `drag` index their words without a check. A method may be named differently from its step:
// `try` is a C++ keyword, so its method is `attempt`.
constexpr StepType kSteps[] = {
    {"wait", 1, 1, &StepRunner::wait, "wait N — let N frames pass (60 are a second)"},
    {"until", 2, 2, &StepRunner::until,
     "until NAME=VALUE N — wait until a value is reached, but fail after N frames; < and > also "
     "work"},
    {"tap", 2, 2, &StepRunner::tap,
     "tap X Y — click on a point of the screen; X goes from 0 to 1136, Y from 0 to 640"},
    {"click", 2, 4, &StepRunner::click,
     "click X Y [DX DY] — click on a cell of the map; DX and DY go from 0 to 60 and choose a "
     "point in the cell"},
    {"survey", 1, 1, &StepRunner::survey,
     "survey FILE.things — print how people and the objects listed in this file react to clicks"},
    {"hold", 3, 3, &StepRunner::hold,
     "hold X Y N — press the mouse button at a point for N frames"},
    {"drag", 5, 5, &StepRunner::drag,
     "drag X1 Y1 X2 Y2 N — drag the mouse from one point to another in N frames"},
    {"key", 1, 2, &StepRunner::key,
     "key NAME [N] — press a key for N frames\n"
     "  key NAME down — hold a key during the next steps, until: key NAME up"},
    {"pad", 1, 2, &StepRunner::pad,
     "pad NAME [N] — press a gamepad button for N frames: south (A), east (B), west (X), north "
     "(Y),\n"
     "      up, down, left, right, left_shoulder, right_shoulder, left_stick, right_stick, start, "
     "select"},
    {"shot", 1, 1, &StepRunner::shot, "shot FILE.png — save a picture of the screen"},
    {"print", 1, 99, &StepRunner::print,
     "print NAME … — print values, or: cell, goal, people, party, diary, text; a wrong NAME lists "
     "all names"},
    {"go", 2, 3, &StepRunner::go,
     "go X Y or go ROOM X Y — walk to a cell; stop early if a scene or another map begins"},
    {"steer", 2, 2, &StepRunner::steer,
     "steer right N — hold a direction (right, up, left or down) for N frames"},
    {"change", 0, 0, &StepRunner::change,
     "change — change the party's leader; if two members walk separately, switch to the other one"},
    {"travel", 1, 1, &StepRunner::travel,
     "travel MAP — go to another map, given by its number or by a name such as セレナ村"},
    {"visit", 0, 3, &StepRunner::visit,
     "visit MAP X Y — go to a cell of any map, and play the scenes and battles on the way\n"
     "  visit — go to the map where the story continues"},
    {"warp", 1, 1, &StepRunner::warp, "warp N — warp to place N of the world map"},
    {"through", 2, 2, &StepRunner::through, "through X Y — go through the door or exit at a cell"},
    {"train", 1, 1, &StepRunner::train,
     "train LEVEL — fight random battles until the party has reached a level"},
    {"hunt", 1, 2, &StepRunner::hunt,
     "hunt ITEM [N] — fight random battles until the party has N of an item"},
    {"outfit", 0, 0, &StepRunner::outfit,
     "outfit — buy and equip the best gear that this map's shops sell and the party can afford"},
    {"rest", 0, 0, &StepRunner::rest, "rest — sleep at this map's inn"},
    {"play", 1, 1, &StepRunner::play,
     "play FILE — go to the place where another play file begins, and run that file"},
    {"follow", 1, 1, &StepRunner::run_continuation,
     "follow FILE — run another play file from the current state of the game"},
    {"begins", 1, 1, &StepRunner::begins,
     "begins QUEST — fail if the game differs from one that was started with --quest QUEST"},
    {"fair", 0, 0, &StepRunner::fair,
     "fair — from now on, fight battles by the rules; otherwise the party always wins"},
    {"curious", 0, 0, &StepRunner::curious,
     "curious — from now on, explore everything, to measure how long players need"},
    {"talk", 1, 3, &StepRunner::talk,
     "talk NAME, talk X Y or talk ROOM X Y — walk to a person or thing, and talk to it or use it"},
    {"answer", 1, 1, &StepRunner::answer,
     "answer N or answer TEXT — read on to a question; choose answer N, or one containing TEXT"},
    {"skip", 0, 0, &StepRunner::skip,
     "skip — read on until the party can walk, a question appears or a battle begins"},
    {"win", 0, 0, &StepRunner::win, "win — read on until a battle begins, and win it"},
    {"lose", 0, 0, &StepRunner::lose, "lose — read on until a battle begins, and lose it"},
    {"retry", 0, 0, &StepRunner::retry, "retry — after a defeat, fight the same battle again"},
    {"aloud", 0, 0, &StepRunner::aloud, "aloud — from now on, print every page that is read"},
    {"set", 1, 1, &StepRunner::set,
     "set 4=80 or set S[4]=80 — change value 4 of the story\n"
     "  set B[401]=2 — change flag 401 of the story"},
    {"reload", 0, 0, &StepRunner::reload, "reload — save the game, load that save and continue"},
    {"state", 0, 0, &StepRunner::state,
     "state — store all values of the game, for tools/compare-states"},
    {"event", 1, 1, &StepRunner::event,
     "event NAME — begin an event or scene of this map, whatever its conditions are"},
    {"use", 1, 1, &StepRunner::use,
     "use NAME — in a battle, let the next member use a skill or item, and wait for its effect"},
    {"effect", 1, 2, &StepRunner::effect,
     "effect NAME — in a battle, show an effect on the first enemy\n"
     "  effect NAME party — show it on the first party member"},
    {"film", 1, 3, &StepRunner::film,
     "film FILE.png — play the current scene to its end, and save a picture of each page\n"
     "  film FILE.png GAP [N] — take N pictures, one every GAP frames\n"
     "  film FILE.png GAP battle — take a picture every GAP frames until the battle ends"},
    {"choose", 1, 9, &StepRunner::choose,
     "choose TEXT … — press the buttons with these texts, one after the other\n"
     "  choose TEXT=X — press this button with its shortcut key: X, Y, L, R, plus or start"},
    {"back", 0, 1, &StepRunner::back,
     "back — go back by one screen\n"
     "  back SCREEN or back field — go back to this screen or to the map"},
    {"see", 1, 12, &StepRunner::see,
     "see SCREEN TEXT … — press the buttons with these texts, check that SCREEN opens, and go "
     "back"},
    {"try", 1, 99, &StepRunner::attempt, "try STEP … — run a step, and continue even if it fails"},
    {"quit", 0, 0, &StepRunner::quit, "quit — end the game"},
};

/// Throws std::runtime_error if there is no such step or if its number of arguments is wrong.
const StepType& step_type(const PlayStep& step) {
    const auto kind = std::ranges::find(kSteps, step.name, &StepType::name);
    if (kind == std::end(kSteps)) {
        // The message contains the help for all steps, so a mistyped name shows what is possible.
        throw std::runtime_error("there is no step \"" + step.name + "\"; the steps are:\n" +
                                 play_script_help());
    }
    const std::size_t count = step.arguments.size();
    if (count < kind->min_arguments || count > kind->max_arguments) {
        throw std::runtime_error("expected: " + std::string(kind->usage));
    }
    return *kind;
}

// Looks the step up again, which also checks it. This matters for steps that didn't pass through
// `read_play_script`, such as the one after `try`. The words passed on are a view of
// `step.arguments`, so `step` must live until the method returns.
void StepRunner::run(const PlayStep& step) { (this->*step_type(step).run)(step.arguments); }

// Runs the words after `try` as a step of their own, on this same runner, so that `try quit` still
// ends the play. The step needs a player, even if the one it contains doesn't.
void StepRunner::attempt(Words words) {
    // Remembers the earlier value instead of assuming false. With `try try STEP`, the inner call
    // then restores true, and only the outer one returns to normal.
    const bool gave_up_early = std::exchange(player().gives_up_early, true);
    try {
        run(to_step(words));
    } catch (const std::runtime_error&) {  // a play step after `try` may fail
    }
    player().gives_up_early = gave_up_early;
}

// Advances the game frame by frame. A count of zero or less does nothing. Steps that wait go
// through here, so that closing the window ends the play with an error.
void StepRunner::run_frames(int count) {
    for (int i = 0; i < count; ++i) {
        if (!machine_.run_frame())
            throw std::runtime_error("the game was closed before the play file had finished");
    }
}

long StepRunner::value(std::string_view name) const {
    if (const auto value = values_.value(name)) return *value;
    throw std::runtime_error("no value is called \"" + std::string(name) +
                             "\"; the names are: " + values_.all_names());
}

// Checks the value before the first frame, so a condition that is already met takes no time. With
// N = 60, the value is checked up to 61 times, the last time after the 60th frame.
void StepRunner::until(Words words) {
    const Condition condition = parse_condition(words[0]);
    const int max_frames = parse_number(words[1]);
    for (int frames = 0; !condition.is_met(value(condition.name)); ++frames) {
        if (frames >= max_frames) {
            throw std::runtime_error("after " + words[1] + " frames " + condition.name +
                                     " is still " + std::to_string(value(condition.name)));
        }
        // Advances by single frames, so that a value that is reached only briefly isn't missed
        // between two checks.
        run_frames(1);
    }
}

rt::Vec2 StepRunner::window_position(int x, int y) const {
    const rt::Vec2 size(machine_.width(), machine_.height());
    // The smaller of the two ratios makes the whole screen fit into the window. For a screen of
    // 1136 x 640 in a window of 2272 x 1440, these are 2 and 2.25, so the scale is 2.
    const float scale = std::min(size.x / kCanvasWidth, size.y / kCanvasHeight);
    // Half of the unused space goes to each side. In the same example, the screen takes up 2272 x
    // 1280 pixels, which leaves a margin of 0 at the sides and 80 above and below.
    const rt::Vec2 margin = (size - rt::Vec2(kCanvasWidth, kCanvasHeight) * scale) * 0.5f;
    const rt::Vec2 position = margin + rt::Vec2(x, y) * scale;
    // Pixels of the window are counted from the bottom, so y is flipped. In the example, the upper
    // left corner (0, 0) becomes (0, 80) and then (0, 1360).
    return {position.x, size.y - position.y};
}

/// Clicks on a cell of the map with the mouse. If the cell isn't on the screen yet, first clicks in
/// its direction so that the party walks towards it.
void StepRunner::click(Words words) {
    constexpr int kMaxClicks = 12, kFramesBetween = 50, kMiddleOfCell = 30;
    constexpr int kLeft = 60, kRight = 1110, kTop = 60, kBottom = 600;  // edges of the screen
    constexpr int kLeftOfButtons = 1020;  // the field's buttons are in the upper right corner
    const int cell_x = parse_number(words[0]), cell_y = parse_number(words[1]);
    const int dx = words.size() > 2 ? parse_number(words[2]) : kMiddleOfCell;
    const int dy = words.size() > 3 ? parse_number(words[3]) : kMiddleOfCell;
    for (int i = 0; i < kMaxClicks; ++i) {
        // Computed again on each round, because the map scrolls while the party walks.
        const auto [x, y] = player().screen_position(cell_x, cell_y, dx, dy);
        const bool is_on_screen = x >= kLeft && x <= kRight && y >= kTop && y <= kBottom;
        if (is_on_screen) return click_mouse(window_position(x, y));
        // Aims at the edge in the direction of the cell: a cell at (1500, 300) gives a click at
        // (1020, 300). The right limit is smaller here than in the check above, so that these
        // clicks don't hit a button instead of the ground.
        click_mouse(
            window_position(std::clamp(x, kLeft, kLeftOfButtons), std::clamp(y, kTop, kBottom)));
        run_frames(kFramesBetween);
        // The step counts as done in this case, although the cell itself was never clicked. The
        // next steps have to deal with the message.
        if (!player().message_text().empty()) return;  // a scene has started
    }
    // The text spells out the value of `kMaxClicks`, so change both together.
    throw std::runtime_error("the party hasn't arrived there after twelve clicks; it is at " +
                             player().describe_position());
}

/// Sends mouse events: presses at `from`, moves to `to` in `steps` steps and releases.
void StepRunner::drag_mouse(rt::Vec2 from, rt::Vec2 to, int steps) {
    using Kind = rt::DeviceEvent::Kind;
    // Events are only queued for the machine here; frames have to run for the game to react to
    // them.
    machine_.inject_event({.kind = Kind::mouse_button, .down = true, .position = from});
    // A frame runs before each movement, so the game first sees the button pressed at `from`. With
    // four steps, the pointer then moves to 1/4, 1/2, 3/4 and the whole of the way. With zero
    // steps, the loop is skipped, and the division below never happens.
    for (int i = 1; i <= steps; ++i) {
        run_frames(1);
        const float fraction = static_cast<float>(i) / static_cast<float>(steps);
        machine_.inject_event({.kind = Kind::pointer, .position = glm::mix(from, to, fraction)});
    }
    machine_.inject_event({.kind = Kind::mouse_button, .down = false, .position = to});
    // Lets the game handle the release before the next step sends new events.
    run_frames(1);
}

// Shared by `key` and `pad`. `words` are those of the step: the name, and optionally a number of
// frames, "down" or "up".
void StepRunner::press(rt::DeviceEvent::Kind kind, int code, Words words) {
    const bool is_pressed = words.back() == "down";
    // The size is checked because "down" and "up" can also be the name itself: `key down` is a
    // short press of that arrow key, while `key down down` holds it. Holding and releasing send a
    // single event and let no frame pass.
    if (words.size() > 1 && (is_pressed || words.back() == "up"))
        return machine_.inject_event({.kind = kind, .code = code, .down = is_pressed});
    machine_.inject_event({.kind = kind, .code = code, .down = true});
    // Without a number, the simulated input device chooses the duration.
    run_frames(words.size() > 1 ? parse_number(words[1])
                                : input_.press_frames(rt::key_named(words[0])));
    machine_.inject_event({.kind = kind, .code = code, .down = false});
    run_frames(1);
}

void StepRunner::key(Words words) {
    const rt::Key key = rt::key_named(words[0]);
    // `key_named` returns `none` for an unknown name, which must not reach the machine as a key
    // code.
    if (key == rt::Key::none) throw std::runtime_error("there is no key \"" + words[0] + "\"");
    press(rt::DeviceEvent::Kind::key, static_cast<int>(key), words);
}

void StepRunner::pad(Words words) {
    const rt::PadButton button = rt::pad_button_named(words[0]);
    // `count` is no button; here it means that the name is unknown.
    if (button == rt::PadButton::count) {
        throw std::runtime_error("a pad has no button \"" + words[0] + "\"; --help lists them");
    }
    // Connects a gamepad before its first button event. Later `pad` steps find it connected and
    // skip this.
    if (!machine_.devices.has(rt::DeviceEvent::pad)) {
        machine_.inject_event({.kind = rt::DeviceEvent::Kind::connection,
                               .code = rt::DeviceEvent::pad,
                               .down = true});
    }
    press(rt::DeviceEvent::Kind::pad_button, static_cast<int>(button), words);
}

/// Opens a screen and saves a picture of it under the screen's name. A suffix gives the picture a
/// different name: "Menu01_item:empty".
void StepRunner::see(Words words) {
    const std::string& picture_name = words[0];
    // Without a colon, `find` returns `npos`, and `substr` then keeps the whole name.
    // "Menu01_item:empty" opens the screen "Menu01_item", but the picture keeps the full name.
    const std::string screen = picture_name.substr(0, picture_name.find(':'));
    player().menu.visit_screen(screen, {words.begin() + 1, words.end()}, [&] {
        if (!screenshot_folder_.empty())
            save_screenshot(screenshot_folder_ / (picture_name + ".png"));
    });
}

void StepRunner::save_screenshot(const fs::path& file) const {
    // A plain file name has no parent path, and there is no folder to create for it.
    if (file.has_parent_path()) fs::create_directories(file.parent_path());
    // Without a player, the picture comes straight from the machine.
    rt::write_png(file, player_ ? player_->take_screenshot() : machine_.capture());
}

void StepRunner::film(Words words) {
    constexpr int kDefaultPictures = 15;
    const fs::path file = words[0];
    // The number of words selects the mode: a file alone films the scene page by page, a gap adds
    // pictures at regular intervals, and a third word is either "battle" or the number of
    // pictures.
    if (words.size() == 1) return player().film_scene(file);
    const int interval = parse_number(words[1]);
    if (words.size() == 2) return player().film_frames(file, interval, kDefaultPictures);
    if (words[2] == "battle") return player().film_battle(file, interval);
    player().film_frames(file, interval, parse_number(words[2]));
}

void StepRunner::print(Words words) {
    for (const std::string& name : words) {
        out_ << name << '=';
        // The special names need a player. Without one, they are looked up like any other value by
        // the last branch, which throws for an unknown name.
        if (player_ && name == "cell") {
            out_ << player_->describe_position();
        } else if (player_ && name == "goal") {
            out_ << player_->describe_goal();
        } else if (player_ && name == "people") {
            out_ << player_->describe_people();
        } else if (player_ && name == "diary") {
            out_ << player_->summary() << player_->quest_summary();
        } else if (player_ && name == "party") {
            out_ << '\n' << player_->describe_party();
        } else if (player_ && name == "text") {
            const std::string message = player_->message_text();
            // An open message has priority. The text of the menu screen is printed only if there
            // is none.
            out_ << (message.empty() ? player_->menu.screen_text() : message);
        } else {
            out_ << value(name);
        }
        // `endl` also flushes, so the output is visible even while later steps are still running.
        out_ << std::endl;
    }
}

/// Runs a play file that continues from the current state. If that file starts from a save when it
/// is run on its own, first writes this save again, so that it matches the current game.
void StepRunner::run_continuation(Words words) {
    const fs::path file = file_.parent_path() / words[0];
    const auto start = read_start_point(file);
    // Passes on only the file name, without the folder that `read_start_point` has put in front of
    // it.
    if (start && !start->save_file.empty()) player().export_save(start->save_file.filename());
    run_play_script(file, machine_, values_, out_, player_, screenshot_folder_);
}

/// Whether a play file is the first one of a story quest, not a later part or a side quest.
bool is_first_part(const fs::path& file, int quest) {
    // Quest 7 matches "quest_07" and "quest_07a", but not "quest_07b". From 10 on, no zero is
    // added.
    const std::string name = "quest_" + std::string(quest < 10 ? "0" : "") + std::to_string(quest);
    return file.stem() == name || file.stem() == name + "a";
}

// Travels to the start of another play file, runs it if its quest is still open, and then explores
// the map. That file needs at least one step, because its last step tells whether the quest is
// done.
void StepRunner::play(Words words) {
    const fs::path file = file_.parent_path() / words[0];
    // A file without start options gets an empty start point, so the party goes to the current
    // goal of the story.
    const StartPoint start = read_start_point(file).value_or(StartPoint{});
    if (start.quest) {
        // Later parts begin in the middle of a quest, where the game no longer matches the quest's
        // start.
        if (is_first_part(file, *start.quest)) player().check_quest_start(*start.quest);
        player().set_expected_level(player().expected_level(*start.quest));
    }
    // Comes after the quest's level, so that a level given in the file replaces it.
    if (start.level) player().set_expected_level(*start.level);
    if (start.cell) {
        player().travel_to_cell(start.cell->map, start.cell->x, start.cell->y);
    } else {
        player().travel_to_goal();
    }
    // The party has travelled to the place where this play file starts. If scenes on the way have
    // already completed its quest, don't run it.
    if (!is_play_finished(read_play_script(file).back(), values_))
        run_play_script(file, machine_, values_, out_, player_, screenshot_folder_);
    player().explore_map();
    out_ << file.stem().string() << ": " << player().summary() << std::endl;
}

/// Whether a step takes no game time, so that the state of the screen doesn't matter.
bool is_instant(const PlayStep& step) {
    // These names have to match those in `kSteps`; a renamed step would silently be treated as one
    // that takes time.
    constexpr std::string_view kInstantSteps[] = {"aloud", "curious", "fair", "set"};
    return std::ranges::count(kInstantSteps, step.name) > 0;
}

/// Whether a step needs the game to show something. Other steps wait by themselves or count frames.
bool needs_visible_game(const PlayStep& step) {
    constexpr std::string_view kVisibleGameSteps[] = {"print", "shot", "choose"};
    return std::ranges::count(kVisibleGameSteps, step.name) > 0;
}

/// Gets the game ready for a step, and prints the player's goal if this is enabled.
void prepare_step(AutoPlayer& player, const PlayStep& step, const std::string& play,
                  std::ostream& out) {
    if (!is_instant(step)) {
        // The first step that isn't instant clears the flag, whether or not it waits. Instant
        // steps leave it set, so in a play that begins with `fair` and then `shot`, the picture
        // still waits for the start.
        const bool is_first_step = std::exchange(player.is_starting, false);
        if (is_first_step && needs_visible_game(step)) player.wait_for_start();
    }
    if (player.prints_goals) player.print_goal(out, play, step.line);
}

/// Saves the game as a point from which the play can continue after a defeat. Returns false if the
/// party can't walk freely now.
bool save_before_step(AutoPlayer& player) {
    // `test_side_actions` also saves the game, and timed puzzles leave no time for two saves.
    return player.plays_carelessly ? player.test_side_actions() : player.save_recovery_point();
}

// Gives "FILE:LINE: STEP: reason". Errors in a nested play file pass through here once per file,
// so the message shows the whole chain, from the outer `play` step to the step that failed.
std::runtime_error error_at_line(const fs::path& file, const PlayStep& step,
                                 const std::exception& error) {
    return std::runtime_error(file.string() + ":" + std::to_string(step.line) + ": " + step.text() +
                              ": " + error.what());
}

}  // namespace

std::string PlayStep::text() const {
    std::string text = name;
    for (const std::string& argument : arguments) text += " " + argument;
    return text;
}

// Splits at whitespace. `text` must contain at least one word. Whether the step exists is only
// checked when it runs.
PlayStep parse_play_step(const std::string& text) {
    std::istringstream in(text);
    const std::vector<std::string> words(std::istream_iterator<std::string>(in), {});
    return to_step(words);
}

std::string play_script_help() {
    std::string help;
    for (const StepType& kind : kSteps) {
        // A step with an empty usage text would work but stay out of the help.
        if (!kind.usage.empty()) help += "  " + std::string(kind.usage) + '\n';
    }
    return help;
}

// Checks all steps while reading, so that a typing error near the end is reported before the first
// step runs. Files named by `play` and `follow` are only read when their turn comes, and a step
// after `try` is checked when it runs.
std::vector<PlayStep> read_play_script(const fs::path& file) {
    const rt::FileContent content = rt::read_file(file);
    if (!content) throw std::runtime_error(file.string() + ": cannot be read");
    std::vector<PlayStep> steps;
    rt::for_each_line(rt::as_text(content.bytes), file.string(), [&](Words words, int line) {
        steps.push_back(to_step(words, line));
        step_type(steps.back());  // throws if the step is invalid
    });
    return steps;
}

// Returns the words after the first line that begins with "# with ", or an empty list if there is
// none. "# with --quest 3" gives {"--quest", "3"}. Further lines of this kind are ignored.
std::vector<std::string> read_start_options(const fs::path& file) {
    const rt::FileContent content = rt::read_file(file);
    if (!content) throw std::runtime_error(file.string() + ": cannot be read");
    std::istringstream lines{std::string(rt::as_text(content.bytes))};
    for (std::string line; std::getline(lines, line);) {
        constexpr std::string_view kPrefix = "# with ";
        if (!line.starts_with(kPrefix)) continue;
        std::istringstream words(line.substr(kPrefix.size()));
        return {std::istream_iterator<std::string>(words), {}};
    }
    return {};
}

std::optional<StartPoint> read_start_point(const fs::path& file) {
    const std::vector<std::string> words = read_start_options(file);
    // Imitates a command line, where the first argument is the program's name, so that play files
    // and the command line share one parser.
    std::vector<const char*> arguments{"seirinki"};
    // The pointers refer to the strings in `words`, which must stay unchanged until `read_options`
    // has returned.
    for (const std::string& word : words) arguments.push_back(word.c_str());
    std::optional<StartPoint> start =
        read_options(static_cast<int>(arguments.size()), arguments.data()).start;
    // Makes the path of the save relative to the play file. An absolute path stays as it is,
    // because `/` then discards the folder on its left.
    if (start && !start->save_file.empty())
        start->save_file = file.parent_path() / start->save_file;
    return start;
}

/// Returns the step that travels to the place where a play file starts.
PlayStep visit_step(const fs::path& file) {
    const auto start = read_start_point(file);
    if (!start || !start->cell) return {.name = "visit"};  // to the goal of the story
    const auto [map, x, y] = *start->cell;
    return {.name = "visit",
            .arguments = {std::to_string(map), std::to_string(x), std::to_string(y)}};
}

// Replaces `play` and `follow` by the steps of the files they name, at any depth, so the files
// must not include each other in a circle. An included step keeps the line number from its own
// file. A `play` after `try` isn't expanded, because the name of that step is `try`.
std::vector<PlayStep> read_expanded_play(const fs::path& file) {
    std::vector<PlayStep> steps;
    for (PlayStep& step : read_play_script(file)) {
        if (step.name != "play" && step.name != "follow") {
            steps.push_back(std::move(step));
            continue;
        }
        const fs::path included_file = file.parent_path() / step.arguments[0];
        // `play` travels to the start of the file first, while `follow` continues wherever the
        // party is.
        if (step.name == "play") steps.push_back(visit_step(included_file));
        std::ranges::move(read_expanded_play(included_file), std::back_inserter(steps));
    }
    return steps;
}

// Judges by the last step, which has to be an `until` with '='. A greater value counts as finished
// too: with "S[4]=80", both 80 and 90 do, because the story may already have moved on. An unknown
// name counts as 0 instead of throwing.
bool is_play_finished(const PlayStep& last_step, const GameValues& values) {
    if (last_step.name != "until") return false;
    const Condition condition = parse_condition(last_step.arguments[0]);
    return condition.comparison == '=' &&
           values.value(condition.name).value_or(0) >= condition.target;
}

void run_play_step(const PlayStep& step, rt::Machine& machine, const GameValues& values,
                   std::ostream& out, AutoPlayer& player) {
    // Has neither a file nor a folder for pictures. Saving and recovering from a defeat are left
    // to `run_play_script`, so a defeat reaches the caller.
    StepRunner({}, machine, values, out, &player, {}).run(step);
}

int run_play_script(const fs::path& file, rt::Machine& machine, const GameValues& values,
                    std::ostream& out, AutoPlayer* player, const fs::path& screenshot_folder) {
    StepRunner runner(file, machine, values, out, player, screenshot_folder);
    // Reads the whole file first, so an invalid step throws before the game is changed.
    const std::vector<PlayStep> steps = read_play_script(file);
    const std::string play = file.stem().string();
    std::optional<std::size_t> saved_step;  // the last step before which the game was saved
    constexpr int kMaxDefeats = 5;
    // Counted for the whole file, not per step. It isn't reset when a step succeeds.
    int defeats = 0;
    std::size_t next = 0;
    while (next < steps.size() && !runner.has_quit()) {
        const PlayStep& step = steps[next];
        try {
            // If the game can't be saved now, `saved_step` keeps its earlier value, and a defeat
            // repeats all steps since then. Saved before step 4 and defeated in step 6, the play
            // continues with step 4.
            if (player && save_before_step(*player)) saved_step = next;
            // Only careless plays lose on purpose, and only where the play file expects a battle.
            const bool loses_first = player && player->plays_carelessly && step.name == "win";
            if (loses_first && player->lose_battle_first()) {  // the party is back at the last save
                next = saved_step.value_or(0);
                continue;
            }
            if (player) prepare_step(*player, step, play, out);
            runner.run(step);
            // Reached only if the step didn't throw, so a step that ends in defeat never counts as
            // done.
            ++next;
        } catch (const PartyDefeated& defeat) {
            // Nothing was saved in this file, so there is no step to return to. `throw` without an
            // operand keeps the exception's type, which lets the outer play file catch it as a
            // defeat as well.
            if (!saved_step) throw;  // the play file that runs this one handles the defeat
            ++defeats;
            // The sixth defeat becomes an ordinary error, which an outer play file no longer
            // treats as a defeat to recover from.
            if (defeats > kMaxDefeats) throw error_at_line(file, step, defeat);
            out << play << ':' << step.line << ": " << defeat.what() << std::endl;
            // `player` can't be null here, because `saved_step` is only set if there is one.
            player->recover_from_defeat();
            if (is_play_finished(steps.back(), values))
                break;  // the story has progressed while the party returned
            next = *saved_step;
        } catch (const std::exception& error) {
            throw error_at_line(file, step, error);
        }
    }
    // Also reached after `quit` or when the story has moved on; failures leave through an
    // exception instead.
    return machine.exit_code();
}

}  // namespace seirinki
