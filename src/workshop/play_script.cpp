/*
 * Reads play files, in which a line is one step, and runs them as mouse, key and pad events or as
 * calls to the running game. `read_play_script` turns the lines into steps and checks them against
 * a table, which also supplies the help text and the `Player` method for a step. `play_script`
 * then runs the steps in order with one `Player`, which holds the state that lasts for that file.
 * Steps that run another file call `play_script` again with the same machine and game, but with a
 * new `Player`. After a lost battle, the loop goes back to the last step before which the party
 * could walk freely. Other errors leave it with the file, line and step added to their message.
 */
#include "workshop/play_script.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <iterator>
#include <ostream>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "data/engine/world.h"
#include "data/texts/names.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/machine.h"
#include "state/engine_canvas.h"
#include "workshop/play_game.h"
#include "workshop/play_names.h"

namespace seirinki {
namespace {

using rt::Words;

// The whole word has to be the number: "12a", an empty word and a value too big for `int` all
// throw. A minus sign is accepted, a plus sign isn't.
int number(const std::string& word) {
    int value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size()) {
        throw std::runtime_error("\"" + word + "\" is no number");
    }
    return value;
}

/// Returns the map with this number, or the map of the place with this name.
int map_called(const std::string& word) {
    // A place has the same index in the table of names and in `map_escape_tbl`. The beginning of a
    // name is enough, and the first match in table order wins. Spaces are taken out of the names
    // because the step gives the name as a single word.
    const auto& places = MSTR::mini_map_str;
    for (int place = 0; place < places.size(); ++place) {
        std::string name(places[place]);
        std::erase(name, ' ');
        if (name.starts_with(word)) return SYSDAT::map_escape_tbl[place].map;
    }
    // Only a word made of digits gets as far as `number`, so a misspelt name is reported as an
    // unknown place and not as a bad number.
    if (word.find_first_not_of("0123456789") != word.npos)
        throw std::runtime_error("no place is called " + word);
    return number(word);
}

// Carries out the steps of one play file. Its step methods receive the words after the step's
// name, and `kind_of` has compared their count with the limits in `kSteps` before the call.
class Player {
  public:
    Player(std::filesystem::path file, rt::Machine& machine, const PlayNames& names,
           std::ostream& out, PlayGame* game, std::filesystem::path pictures)
        : file_(std::move(file)),
          machine_(machine),
          names_(names),
          out_(out),
          game_(game),
          pictures_(std::move(pictures)),
          own_hands_(machine, Hand::keys) {}

    void wait(Words words) { frames(number(words[0])); }
    void until(Words words);
    void tap(Words words) { click_at(place(words)); }
    void click(Words words);
    void survey(Words words) { game().survey(file_.parent_path() / words[0], out_); }
    // Start and end are the same point, so the pointer rests there for N frames.
    void hold(Words words) { press_at(place(words), place(words), number(words[2])); }
    void drag(Words words) { press_at(place(words), place(words.subspan(2)), number(words[4])); }
    void key(Words words);
    void pad(Words words);
    void shot(Words words);
    void print(Words words);
    // Only sets a flag. `play_script` looks at it after the step and leaves out the rest of the
    // file.
    void quit(Words) { ended_ = true; }
    void attempt(Words words);

    void go(Words words) {
        const auto [x, y] = cell(words);
        game().go(x, y);
    }
    void steer(Words words) { game().steer(words[0], number(words[1])); }
    void change(Words /*words*/) { game().change(); }
    void travel(Words words) { game().travel(map_called(words[0])); }
    void visit(Words words) {
        if (words.empty()) return game().visit();
        game().visit(map_called(words[0]), number(words[1]), number(words[2]));
    }
    void warp(Words words) { game().warp(number(words[0])); }
    void through(Words words) { game().through(number(words[0]), number(words[1])); }
    void begins(Words words) { game().expect_quest(number(words[0])); }
    void fair(Words) { game().fair(); }
    void curious(Words) { game().be_curious(); }
    void train(Words words) { game().train(number(words[0])); }
    void hunt(Words words) { game().hunt(words[0], words.size() > 1 ? number(words[1]) : 1); }
    void outfit(Words) { game().outfit(); }
    void rest(Words) { game().rest(); }
    void play(Words words);
    void follow(Words words);
    // One word is a name. Two or three words are a cell, which `cell` reads with or without a
    // room.
    void talk(Words words) {
        if (words.size() == 1) return game().talk(words[0]);
        const auto [x, y] = cell(words);
        game().talk_at(x, y);
    }
    void answer(Words words) { game().answer(words[0]); }
    void skip(Words) { game().skip(); }
    void win(Words) { game().win_next(); }
    void lose(Words) { game().lose(); }
    void retry(Words) { game().retry(); }
    void aloud(Words /*words*/) { game().read_aloud(out_); }
    void set(Words words) { game().set(words[0]); }
    void reload(Words /*words*/) { game().reload(); }
    // Counts up before the call, so the first state of a play file gets number 1.
    void state(Words /*words*/) { game().keep_state(++states_); }
    void event(Words words) { game().event(words[0]); }
    // "battle" has to be recognised before the third word is read as a number, because `number`
    // would reject it. Without a third word, 15 pictures are taken: "film a.png 10" takes one
    // every 10 frames, 15 times.
    void film(Words words) {
        if (words.size() == 1) return game().film(words[0]);
        if (words.size() > 2 && words[2] == "battle")
            return game().film_battle(words[0], number(words[1]));
        game().film(words[0], number(words[1]), words.size() > 2 ? number(words[2]) : 15);
    }
    void use(Words words) { game().use(words[0]); }
    // The presence of a second word is what selects the party; its text isn't compared.
    void effect(Words words) { game().effect(words[0], words.size() > 1); }
    void choose(Words words) {
        for (const std::string& word : words) game().menu.choose(word);
    }
    void back(Words words) { words.empty() ? game().menu.back() : game().menu.back_to(words[0]); }
    void see(Words words);

    bool ended() const { return ended_; }

    bool is_past(const std::filesystem::path& file) const;

  private:
    void frames(int count);
    void press(rt::DeviceEvent::Kind kind, int code, Words words);
    void press_at(rt::Vec2 from, rt::Vec2 to, int count);
    // The button is released at the point that `slipped` returns for the place, and held as long
    // as `hands_` would hold the enter key.
    void click_at(rt::Vec2 place) {
        press_at(place, hands_.slipped(place), hands_.time_for(rt::Key::enter));
    }
    /// Converts a position on the game's screen (y pointing down) to a pixel of the window. If the
    /// window has a different aspect ratio, the screen is centred in it.
    rt::Vec2 place(Words words) const;
    /// Reads a cell from "X Y", or from "ROOM X Y" relative to the corner of a room.
    std::pair<int, int> cell(Words words) const {
        // For example, if the corner of ROOM is at 10, 20, then "ROOM 3 4" is the cell 13, 24.
        if (words.size() < 3) return {number(words[0]), number(words[1])};
        const auto [x, y] = game().corner_of(words[0]);
        return {x + number(words[1]), y + number(words[2])};
    }
    long value(std::string_view name) const;
    // Steps that need the game reach it through this method, so without a game they fail with a
    // message. Steps such as `wait`, `tap`, `key` and `shot` also work with the machine alone.
    PlayGame& game() const {
        if (!game_) throw std::runtime_error("this step needs the game, which isn't running");
        return *game_;
    }

    // The files named by `survey`, `play` and `follow` are looked up in this file's folder. The
    // path of `shot` is used as it is written.
    std::filesystem::path file_;
    rt::Machine& machine_;
    const PlayNames& names_;
    std::ostream& out_;
    PlayGame* game_;
    // If this is empty, `see` opens its screens without saving pictures.
    std::filesystem::path pictures_;
    PlayHands own_hands_;  ///< used if `game_` is null
    // Members are initialised in the order of their declaration, so this has to stay below `game_`
    // and `own_hands_`. With a game, steps share the hands of its menu.
    PlayHands& hands_ = game_ ? game_->menu.hands : own_hands_;
    bool ended_ = false;
    int states_ = 0;
};

// One row of the step table. `run` gets the words without the step's name, and `least` and `most`
// don't count the name either.
struct StepKind {
    std::string_view name;
    std::size_t least, most;  ///< number of arguments
    void (Player::*run)(Words);
    std::string_view usage;
};

// The help lists the steps in this order. A new step needs a row here and a method in `Player`;
// reading, checking and running it then work without further changes.
constexpr StepKind kSteps[] = {
    {"wait", 1, 1, &Player::wait, "wait N — let N frames pass (60 are a second)"},
    {"until", 2, 2, &Player::until,
     "until NAME=VALUE N — wait until a value is reached, but fail after N frames; < and > also "
     "work"},
    {"tap", 2, 2, &Player::tap,
     "tap X Y — click on a point of the screen; X goes from 0 to 1136, Y from 0 to 640"},
    {"click", 2, 4, &Player::click,
     "click X Y [DX DY] — click on a cell of the map; DX and DY go from 0 to 60 and choose a "
     "point in the cell"},
    {"survey", 1, 1, &Player::survey,
     "survey FILE.things — print how people and the objects listed in this file react to clicks"},
    {"hold", 3, 3, &Player::hold, "hold X Y N — press the mouse button at a point for N frames"},
    {"drag", 5, 5, &Player::drag,
     "drag X1 Y1 X2 Y2 N — drag the mouse from one point to another in N frames"},
    {"key", 1, 2, &Player::key,
     "key NAME [N] — press a key for N frames\n"
     "  key NAME down — hold a key during the next steps, until: key NAME up"},
    {"pad", 1, 2, &Player::pad,
     "pad NAME [N] — press a gamepad button for N frames: south (A), east (B), west (X), north "
     "(Y),\n"
     "      up, down, left, right, left_shoulder, right_shoulder, left_stick, right_stick, start, "
     "select"},
    {"shot", 1, 1, &Player::shot, "shot FILE.png — save a picture of the screen"},
    {"print", 1, 99, &Player::print,
     "print NAME … — print values, or: cell, goal, people, party, diary, text; a wrong NAME lists "
     "all names"},
    {"go", 2, 3, &Player::go,
     "go X Y or go ROOM X Y — walk to a cell; stop early if a scene or another map begins"},
    {"steer", 2, 2, &Player::steer,
     "steer right N — hold a direction (right, up, left or down) for N frames"},
    {"change", 0, 0, &Player::change,
     "change — change the party's leader; if two members walk separately, switch to the other one"},
    {"travel", 1, 1, &Player::travel,
     "travel MAP — go to another map, given by its number or by a name such as セレナ村"},
    {"visit", 0, 3, &Player::visit,
     "visit MAP X Y — go to a cell of any map, and play the scenes and battles on the way\n"
     "  visit — go to the map where the story continues"},
    {"warp", 1, 1, &Player::warp, "warp N — warp to place N of the world map"},
    {"through", 2, 2, &Player::through, "through X Y — go through the door or exit at a cell"},
    {"train", 1, 1, &Player::train,
     "train LEVEL — fight random battles until the party has reached a level"},
    {"hunt", 1, 2, &Player::hunt,
     "hunt ITEM [N] — fight random battles until the party has N of an item"},
    {"outfit", 0, 0, &Player::outfit,
     "outfit — buy and equip the best gear that this map's shops sell and the party can afford"},
    {"rest", 0, 0, &Player::rest, "rest — sleep at this map's inn"},
    {"play", 1, 1, &Player::play,
     "play FILE — go to the place where another play file begins, and run that file"},
    {"follow", 1, 1, &Player::follow,
     "follow FILE — run another play file from the current state of the game"},
    {"begins", 1, 1, &Player::begins,
     "begins QUEST — fail if the game differs from one that was started with --quest QUEST"},
    {"fair", 0, 0, &Player::fair,
     "fair — from now on, fight battles by the rules; otherwise the party always wins"},
    {"curious", 0, 0, &Player::curious,
     "curious — from now on, explore everything, to measure how long players need"},
    {"talk", 1, 3, &Player::talk,
     "talk NAME, talk X Y or talk ROOM X Y — walk to a person or thing, and talk to it or use it"},
    {"answer", 1, 1, &Player::answer,
     "answer N or answer TEXT — read on to a question; choose answer N, or one containing TEXT"},
    {"skip", 0, 0, &Player::skip,
     "skip — read on until the party can walk, a question appears or a battle begins"},
    {"win", 0, 0, &Player::win, "win — read on until a battle begins, and win it"},
    {"lose", 0, 0, &Player::lose, "lose — read on until a battle begins, and lose it"},
    {"retry", 0, 0, &Player::retry, "retry — after a defeat, fight the same battle again"},
    {"aloud", 0, 0, &Player::aloud, "aloud — from now on, print every page that is read"},
    {"set", 1, 1, &Player::set,
     "set 4=80 or set S[4]=80 — change value 4 of the story\n"
     "  set B[401]=2 — change flag 401 of the story"},
    {"reload", 0, 0, &Player::reload, "reload — save the game, load that save and continue"},
    {"state", 0, 0, &Player::state, "state — store all values of the game, for tools/state"},
    {"event", 1, 1, &Player::event,
     "event NAME — begin an event or scene of this map, whatever its conditions are"},
    {"use", 1, 1, &Player::use,
     "use NAME — in a battle, let the next member use a skill or item, and wait for its effect"},
    {"effect", 1, 2, &Player::effect,
     "effect NAME — in a battle, show an effect on the first enemy\n"
     "  effect NAME party — show it on the first party member"},
    {"film", 1, 3, &Player::film,
     "film FILE.png — play the current scene to its end, and save a picture of each page\n"
     "  film FILE.png GAP [N] — take N pictures, one every GAP frames\n"
     "  film FILE.png GAP battle — take a picture every GAP frames until the battle ends"},
    {"choose", 1, 9, &Player::choose,
     "choose TEXT … — press the buttons with these texts, one after the other\n"
     "  choose TEXT=X — press this button with its shortcut key: X, Y, L, R, plus or start"},
    {"back", 0, 1, &Player::back,
     "back — go back by one screen\n"
     "  back SCREEN or back field — go back to this screen or to the map"},
    {"see", 1, 12, &Player::see,
     "see SCREEN TEXT … — press the buttons with these texts, check that SCREEN opens, and go "
     "back"},
    {"try", 1, 99, &Player::attempt, "try STEP … — run a step, and continue even if it fails"},
    {"quit", 0, 0, &Player::quit, "quit — end the game"},
};

// Needs a step with at least one word. The result refers to the constant table, so it stays valid.
// For example, "go 3" has one argument where at least two are needed, so it throws with the usage
// of `go` as its message.
const StepKind& kind_of(const PlayStep& step) {
    const auto kind = std::ranges::find(kSteps, step.words[0], &StepKind::name);
    if (kind == std::end(kSteps)) {
        throw std::runtime_error("there is no step \"" + step.words[0] + "\"; the steps are:\n" +
                                 play_script_help());
    }
    const std::size_t count = step.words.size() - 1;
    if (count < kind->least || count > kind->most) {
        throw std::runtime_error("expected: " + std::string(kind->usage));
    }
    return *kind;
}

// Calls `game()` before the `try` block, so this step itself fails if no game is running. The
// inner step gets its line number 0 only as a filler, since `kind_of` reads nothing but the words.
void Player::attempt(Words words) {
    const PlayStep step{0, {words.begin(), words.end()}};
    const bool before = std::exchange(game().hasty, true);
    try {
        (this->*kind_of(step).run)(words.subspan(1));
    } catch (const std::runtime_error&) {  // a play step after `try` may fail
    }
    // Puts back the earlier value instead of false, so that a `try` inside another `try` leaves
    // the outer one hasty.
    game().hasty = before;
}

// Steps let time pass through this method, so closing the game ends the play with an error here
// instead of leaving it waiting. A count of zero or less runs no frame.
void Player::frames(int count) {
    for (int i = 0; i < count; ++i) {
        if (!machine_.run_frame())
            throw std::runtime_error("the game was closed before the play file had finished");
    }
}

long Player::value(std::string_view name) const {
    if (const auto value = names_.value(name)) return *value;
    throw std::runtime_error("no value is called \"" + std::string(name) +
                             "\"; the names are: " + names_.all());
}

void Player::until(Words words) {
    // The first sign splits the word: "S[4]=80" becomes the name "S[4]" and the number 80. Both <
    // and > are strict, and ">=80" is refused because "=80" is no number.
    const std::size_t sign = words[0].find_first_of("=<>");
    if (sign == std::string::npos) throw std::runtime_error("expected NAME=VALUE, not " + words[0]);
    const std::string name = words[0].substr(0, sign);
    const long wanted = number(words[0].substr(sign + 1));
    const auto reached = [&](long now) {
        return words[0][sign] == '=' ? now == wanted
                                     : (words[0][sign] == '<' ? now < wanted : now > wanted);
    };
    // The value is checked before the first frame and again after each one, including the last.
    // With N = 2 there are up to three checks and two frames, and a condition that already holds
    // takes no time.
    for (int left = number(words[1]); !reached(value(name)); --left) {
        if (left <= 0) {
            throw std::runtime_error("after " + words[1] + " frames " + name + " is still " +
                                     std::to_string(value(name)));
        }
        frames(1);
    }
}

rt::Vec2 Player::place(Words words) const {
    const rt::Vec2 size(machine_.width(), machine_.height());
    // The smaller ratio makes the whole picture fit. For example, a picture of 1136 x 640 in a
    // window of 2272 x 1480 has scale 2 and a margin of 100 pixels above and below.
    const float scale = std::min(size.x / kPictureWidth, size.y / kPictureHeight);
    const rt::Vec2 margin = (size - rt::Vec2(kPictureWidth, kPictureHeight) * scale) * 0.5f;
    const rt::Vec2 at = margin + rt::Vec2(number(words[0]), number(words[1])) * scale;
    // Window pixels count upwards from the bottom, so y is turned over. In that window of 2272 x
    // 1480, the point 10, 20 first becomes 20, 140 and then 20, 1340.
    return {at.x, size.y - at.y};
}

/// Clicks on a cell of the map with the mouse. If the cell isn't on the screen yet, first clicks in
/// its direction so that the party walks towards it.
void Player::click(Words words) {
    // The error message at the end spells out the number of clicks, so change both together.
    constexpr int kMostClicks = 12, kFramesBetween = 50;
    // Avoid the field's buttons in the upper right corner.
    constexpr int kRight = 1110, kBesideButtons = 1020;
    // A cell is 60 dots wide and high, so the default of 30 aims at its middle.
    const auto dots = [&](std::size_t i) { return words.size() > i ? number(words[i]) : 30; };
    for (int i = 0; i < kMostClicks; ++i) {
        // Asked again for each click, because the view can move while the party walks.
        const auto [x, y] = game().on_screen(number(words[0]), number(words[1]), dots(2), dots(3));
        const int near_y = std::clamp(y, 60, 600);
        const bool seen = x <= kRight && y == near_y;
        // A point counts as seen up to x = 1110 if y needed no clamping. Otherwise the click stays
        // left of the buttons. For example, 1080, 300 is clicked directly, but 1080, 700 becomes
        // 1020, 600, which only leads the party in that direction.
        const int near_x = std::clamp(x, 60, seen ? kRight : kBesideButtons);
        const std::string at[] = {std::to_string(near_x), std::to_string(near_y)};
        click_at(place(at));
        // The click went to the exact point, so the step is done. It doesn't wait for the party to
        // arrive.
        if (x == near_x && y == near_y) return;
        frames(kFramesBetween);
        if (!game().text().empty()) return;  // a scene has started
    }
    throw std::runtime_error("the party hasn't arrived there after twelve clicks; it is at " +
                             game().cell());
}

/// Sends mouse events: presses at `from`, moves to `to` in `count` steps and releases.
void Player::press_at(rt::Vec2 from, rt::Vec2 to, int count) {
    using Kind = rt::DeviceEvent::Kind;
    // No frame runs between this event and the loop, so with a count of 0 the press and the
    // release reach the machine before the same frame.
    machine_.send({.kind = Kind::mouse_button, .down = true, .position = from});
    for (int i = 1; i <= count; ++i) {
        frames(1);
        // Goes up to exactly 1, so the last move ends at `to`. A count of 4 gives 0.25, 0.5, 0.75
        // and 1.
        const float way = static_cast<float>(i) / static_cast<float>(count);
        machine_.send({.kind = Kind::pointer, .position = glm::mix(from, to, way)});
    }
    machine_.send({.kind = Kind::mouse_button, .down = false, .position = to});
    // Lets the game notice the release before the next step sends anything.
    frames(1);
}

// With "down" or "up" as a further word, sends a single event and lets no frame pass, so that the
// button stays held during the following steps. The size is checked because "up" and "down" are
// also names of buttons: "pad down" is a short press, "pad down down" holds the button.
void Player::press(rt::DeviceEvent::Kind kind, int code, Words words) {
    const bool goes_down = words.back() == "down";
    if (words.size() > 1 && (goes_down || words.back() == "up"))
        return machine_.send({.kind = kind, .code = code, .down = goes_down});
    machine_.send({.kind = kind, .code = code, .down = true});
    frames(words.size() > 1 ? number(words[1]) : hands_.time_for(rt::key_named(words[0])));
    machine_.send({.kind = kind, .code = code, .down = false});
    frames(1);
}

void Player::key(Words words) {
    const rt::Key key = rt::key_named(words[0]);
    if (key == rt::Key::none) throw std::runtime_error("there is no key \"" + words[0] + "\"");
    press(rt::DeviceEvent::Kind::key, static_cast<int>(key), words);
}

void Player::pad(Words words) {
    const rt::PadButton button = rt::pad_button_named(words[0]);
    // `count` is what the lookup returns for an unknown name.
    if (button == rt::PadButton::count) {
        throw std::runtime_error("a pad has no button \"" + words[0] + "\"; --help lists them");
    }
    // A pad has to be plugged in before its buttons can be pressed. Later `pad` steps find it
    // present and skip this.
    if (!machine_.devices.has(rt::DeviceEvent::pad)) {
        machine_.send(
            {.kind = rt::DeviceEvent::Kind::plugged, .code = rt::DeviceEvent::pad, .down = true});
    }
    press(rt::DeviceEvent::Kind::pad_button, static_cast<int>(button), words);
}

/// Opens a screen and saves a picture of it under the screen's name. A suffix gives the picture a
/// different name: "Menu01_item:empty".
void Player::see(Words words) {
    // Without a colon, `find` returns `npos` and the whole word is the screen. The picture's file
    // name keeps the suffix, so one screen can have several pictures.
    const std::string screen = words[0].substr(0, words[0].find(':'));
    game().menu.visit(screen, {words.begin() + 1, words.end()}, [&] {
        // The visit still takes place without a folder for pictures, so the step checks that the
        // screen opens in either case.
        if (pictures_.empty()) return;
        const std::string file = (pictures_ / (words[0] + ".png")).string();
        shot(std::array{file});
    });
}

void Player::shot(Words words) {
    const std::filesystem::path file = words[0];
    // A plain file name has no parent folder that could be created.
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    // With a game, the picture has to come from `picture()`, because after `shut_eyes` ordinary
    // frames aren't drawn.
    rt::write_png(file, game_ ? game_->picture() : machine_.capture());
}

void Player::print(Words words) {
    for (const std::string& name : words) {
        out_ << name << '=';
        // These special names need the game. Without it they are looked up like other values by
        // `value`, which throws for unknown names.
        if (game_ && name == "cell") {
            out_ << game_->cell();
        } else if (game_ && name == "goal") {
            out_ << game_->goal();
        } else if (game_ && name == "people") {
            out_ << game_->people();
        } else if (game_ && name == "diary") {
            out_ << game_->diary() << game_->quests();
        } else if (game_ && name == "party") {
            out_ << '\n' << game_->party();
        } else if (game_ && name == "text") {
            // Dialogue takes precedence; the menu's text is printed only if nobody is speaking.
            const std::string said = game_->text();
            out_ << (said.empty() ? game_->menu.text() : said);
        } else {
            out_ << value(name);
        }
        out_ << std::endl;
    }
}

/// Whether the story has already reached the end of a play file. The file's last line waits for a
/// value that never decreases, so the end has also been reached if the value is higher.
bool Player::is_past(const std::filesystem::path& file) const {
    const PlayStep last = read_play_script(file).back();
    // Only a last step of the form "until NAME=VALUE N" can tell that the end was reached; for
    // others the answer is no. For example, with "until S[4]=80 600" the file is past if S[4] is
    // 80 or 95, but not if it is 79.
    const std::size_t equals =
        last.words[0] == "until" ? last.words[1].find('=') : std::string::npos;
    if (equals == std::string::npos) return false;
    return value(last.words[1].substr(0, equals)) >= number(last.words[1].substr(equals + 1));
}

/// Returns the words after an option in the result of `play_begins`.
Words after(const std::vector<std::string>& start, std::string_view option) {
    // The result points into `start`, which therefore has to outlive it. It runs to the end of the
    // list, including later options, so callers take only the first words. If the option is
    // missing, nothing may be skipped, because the range is already empty.
    const auto found = std::ranges::find(start, option);
    return Words(found, start.end()).subspan(found == start.end() ? 0 : 1);
}

/// Runs a play file that continues from the current state. If that file starts from a save when it
/// is run on its own, first stores the current state as this save.
void Player::follow(Words words) {
    // Unlike `play`, doesn't travel anywhere first and doesn't check whether the story is already
    // past the file.
    const std::filesystem::path file = file_.parent_path() / words[0];
    const std::vector<std::string> start = play_begins(file);
    if (const Words kept = after(start, "--game"); !kept.empty()) game().keep_for_others(kept[0]);
    play_script(file, machine_, names_, out_, game_, pictures_);
}

/// Whether a play file is the first one of a story quest, not a later part or a side quest.
bool opens(const std::filesystem::path& file, const std::string& quest) {
    // Quest 7 is padded to "quest_07", so "quest_07" and "quest_07a" open it, while "quest_07b" is
    // a later part.
    const std::string name = "quest_" + std::string(quest.size() < 2 ? "0" : "") + quest;
    return file.stem() == name || file.stem() == name + "a";
}

void Player::play(Words words) {
    const std::filesystem::path file = file_.parent_path() / words[0];
    const std::vector<std::string> start = play_begins(file);
    // The expectations have to be set before the visit below, which can already lead through
    // scenes and battles. Only the file that opens a quest also checks which quest the game has
    // reached.
    if (const auto quest = after(start, "--quest"); !quest.empty()) {
        if (opens(file, quest[0])) game().expect_quest(number(quest[0]));
        game().expect(game().expected_level(number(quest[0])));
    }
    if (const auto level = after(start, "--level"); !level.empty()) game().expect(number(level[0]));
    // Needs a map, X and Y. Without them, the party goes to where the story continues.
    if (const auto at = after(start, "--at"); at.size() > 2) {
        game().visit(number(at[0]), number(at[1]), number(at[2]));
    } else {
        game().visit();
    }
    // The party has travelled to the place where this play file starts. If scenes on the way have
    // already completed its quest, don't run it.
    if (!is_past(file)) play_script(file, machine_, names_, out_, game_, pictures_);
    game().look_around();
    out_ << file.stem().string() << ": " << game().diary() << std::endl;
}

/// Whether a step takes no game time, so that the state of the screen doesn't matter.
bool prepares(const PlayStep& step) {
    // Used by `play_script`, which keeps `begins` set while such steps run, so that they don't
    // count as the first real step.
    constexpr std::string_view kPrepares[] = {"aloud", "curious", "fair", "set"};
    return std::ranges::count(kPrepares, step.words[0]) > 0;
}

/// Whether a step needs the game to show something. Other steps wait by themselves or count frames.
bool looks(const PlayStep& step) {
    constexpr std::string_view kLooks[] = {"print", "shot", "choose"};
    return std::ranges::count(kLooks, step.words[0]) > 0;
}

// Returns the exception, so that the caller's `throw` is visible. If files run each other, each
// level puts its own place in front, and the message leads from the outermost file to the step
// that failed.
std::runtime_error at_line(const std::filesystem::path& file, const PlayStep& step,
                           const std::exception& error) {
    std::string text;
    for (const std::string& word : step.words) text += (text.empty() ? "" : " ") + word;
    return std::runtime_error(file.string() + ":" + std::to_string(step.line) + ": " + text + ": " +
                              error.what());
}

}  // namespace

// Indents only the first line of each usage. Usages with several lines contain the indentation of
// the others themselves.
std::string play_script_help() {
    std::string help;
    for (const StepKind& kind : kSteps) {
        if (!kind.usage.empty()) help += "  " + std::string(kind.usage) + '\n';
    }
    return help;
}

std::vector<PlayStep> read_play_script(const std::filesystem::path& file) {
    const rt::FileContent content = rt::read_file(file);
    if (!content) throw std::runtime_error(file.string() + ": cannot be read");
    std::vector<PlayStep> steps;
    rt::each_line(rt::as_text(content.bytes), file.string(), [&](rt::Words words, int line) {
        steps.push_back({line, {words.begin(), words.end()}});
        // Called only for its checks, so that a misspelt step or a wrong number of arguments is
        // found before the first step runs.
        kind_of(steps.back());
    });
    return steps;
}

std::vector<std::string> play_begins(const std::filesystem::path& file) {
    const rt::FileContent content = rt::read_file(file);
    if (!content) throw std::runtime_error(file.string() + ": cannot be read");
    std::istringstream lines{std::string(rt::as_text(content.bytes))};
    // Only the first line that starts with the mark counts. "# with --quest 7 --at 3 10 12" gives
    // the six words from "--quest" to "12".
    for (std::string line; std::getline(lines, line);) {
        constexpr std::string_view kMark = "# with ";
        if (!line.starts_with(kMark)) continue;
        std::istringstream words(line.substr(kMark.size()));
        return {std::istream_iterator<std::string>(words), {}};
    }
    // A file without such a line has no options, and `after` then finds nothing for any of them.
    return {};
}

// Replaces steps that run other files by the steps of those files, at any depth, without running
// anything. Files mustn't lead back to themselves, or this never ends. Each step keeps the line
// number of its own file, so the numbers in the result don't simply rise.
std::vector<PlayStep> read_whole_play(const std::filesystem::path& file) {
    std::vector<PlayStep> steps;
    for (PlayStep& step : read_play_script(file)) {
        if (step.words[0] != "play" && step.words[0] != "follow") {
            steps.push_back(std::move(step));
            continue;
        }
        const std::filesystem::path part = file.parent_path() / step.words[1];
        const std::vector<std::string> start = play_begins(part);
        const Words at = after(start, "--at");
        // Stands for the journey that `Player::play` makes before it runs the part. With "--at 3
        // 10 12" it becomes "visit 3 10 12", and without the option a plain "visit". `follow` has
        // no journey, so it adds nothing.
        if (step.words[0] == "play") steps.push_back({step.line, {"visit"}});
        if (step.words[0] == "play" && at.size() > 2)
            std::ranges::copy(at.first(3), std::back_inserter(steps.back().words));
        std::ranges::move(read_whole_play(part), std::back_inserter(steps));
    }
    return steps;
}

void play_step(const PlayStep& step, rt::Machine& machine, const PlayNames& names,
               std::ostream& out, PlayGame& game) {
    // The `Player` lasts for this one step. Its file is empty, so files named by the step are
    // looked up from the working directory, and `see` saves no pictures.
    Player player({}, machine, names, out, &game, {});
    (player.*kind_of(step).run)(Words(step.words).subspan(1));
}

int play_script(const std::filesystem::path& file, rt::Machine& machine, const PlayNames& names,
                std::ostream& out, PlayGame* game, const std::filesystem::path& pictures) {
    Player player(file, machine, names, out, game, pictures);
    const std::vector<PlayStep> steps = read_play_script(file);
    std::size_t free = 0;  // the last step before which the party could walk freely
    // Counted for the whole file and not for each battle: the sixth defeat ends the play.
    constexpr int kMostDefeats = 5;
    int defeats = 0;
    // Whether this file has already passed a point to which it can return after a defeat.
    bool noted = false;
    for (std::size_t i = 0; i < steps.size(); ++i) {
        const PlayStep& step = steps[i];
        try {
            // Only call one of the two, because both save the game, and timed puzzles leave no time
            // for two saves.
            if (game && (game->careless ? game->stray() : game->note_place())) {
                free = i;
                noted = true;
            }
            if (game && game->careless && step.words[0] == "win" && game->lose_first()) {
                // The loop adds 1 before the next round, so the play resumes at `free`. If `free`
                // is 0, the unsigned value wraps around and the addition brings it back to 0.
                i = free - 1;
                continue;
            }
            // The order of the conditions matters: steps that only prepare leave `begins` set, and
            // the first other step clears it. `arrive_at_start` is called only if that step needs
            // something on the screen.
            if (game && !prepares(step) && std::exchange(game->begins, false) && looks(step))
                game->arrive_at_start();
            if (game && game->guided) game->tell_goal(out, file.stem().string(), step.line);
            (player.*kind_of(step).run)(Words(step.words).subspan(1));
        } catch (const Beaten& defeat) {
            // Thrown on unchanged, without `at_line`, so that the outer file can still catch it as
            // `Beaten` and return to its own last free step.
            if (!noted) throw;  // the play file that runs this one handles the defeat
            // `at_line` makes this an ordinary error, so an outer file doesn't recover from it and
            // try again.
            if (++defeats > kMostDefeats) throw at_line(file, step, defeat);
            out << file.stem().string() << ':' << step.line << ": " << defeat.what() << std::endl;
            game->recover();
            // Has to follow `recover`, since the way back can itself advance the story. Repeating
            // the steps would then wait for things that have already happened.
            if (player.is_past(file)) break;  // the story has progressed while the party returned
            i = free - 1;
        } catch (const std::exception& error) {
            // This handler has to stay below the one for `Beaten`, which is also a
            // `std::exception` and would otherwise end the play here.
            throw at_line(file, step, error);
        }
        // Checked after each step that ran, so `quit` lets its own step finish and skips those
        // after it.
        if (player.ended()) break;
    }
    return machine.exit_code();
}

}  // namespace seirinki
