/*
 * Steers the game through its texts and scenes: turns pages, answers questions, starts events,
 * takes pictures and surveys what can be clicked. frame() is the common step; it runs one frame,
 * keeps the diary and, if a reel is set, takes a picture now and then. skip() and settle() repeat
 * it until the party can move or something needs attention, and skip() hands a waiting page to
 * read_page(). With steady set, hold_still() and steady_picture() take chance and animation out,
 * so that pictures of the same moment can be compared.
 */
#include "workshop/play_reading.h"

#include <algorithm>
#include <charconv>
#include <ostream>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "common/travel.h"
#include "effects/requests.h"
#include "effects/skill_looks.h"
#include "field/actors/events.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/move_slots.h"
#include "field/actors/tap_walk.h"
#include "input/keys.h"
#include "render/draw_work.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/machine.h"
#include "runtime/particles.h"
#include "script/choices.h"
#include "script/message.h"
#include "script/transitions.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "workshop/play_hands.h"
#include "workshop/play_start.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

/// Removes the full-width spaces between the characters of short answers.
std::string unspaced(std::string words) {
    constexpr std::string_view kSpace = "　";
    for (auto at = words.find(kSpace); at != words.npos; at = words.find(kSpace))
        words.erase(at, kSpace.size());
    return words;
}

constexpr int kStep = 15, kEdge = 12;  ///< pixels between clicks, and from the picture's edge

struct Clicks {
    // points counts all clicks, right those that met what was meant, and other those with a
    // different effect. The rest do nothing: 20 points with 12 right and 5 other leave 3.
    int points = 0, right = 0, other = 0;
};

template <class Meant>
Clicks click_all(GameLib& app, const Body& picture, Meant meant) {
    Clicks count;
    // Move the view to the picture, because only objects on the screen can be clicked.
    const int x0 = app.v2_scr_x[0], y0 = app.v2_scr_y[0];
    app.v2_scr_x[0] = picture.x - 500;
    app.v2_scr_y[0] = picture.y - 280;
    // Tests a grid inside the edge: a picture 48 pixels wide and high gets offsets 12 and 27 in
    // each direction, four points in all. One narrower or lower than 24 gets none.
    for (int y = picture.y + kEdge; y <= picture.y + picture.h - kEdge; y += kStep) {
        for (int x = picture.x + kEdge; x <= picture.x + picture.w - kEdge; x += kStep) {
            const int target = what_is_at(app, {x, y});
            ++count.points;
            // Matters only where the click meets no target: on passable floor the party would walk
            // there, elsewhere nothing happens.
            const int ground = map_hit_get(app, app.plyIdx, x / kCell, y / kCell, false, -1);
            if (meant(target)) {
                ++count.right;
            } else if (target > 0 ? target != kTappedWall : passable(app, ground)) {
                ++count.other;  // a click has another effect, for example the party walks there
            }
        }
    }
    app.v2_scr_x[0] = x0;
    app.v2_scr_y[0] = y0;
    return count;
}

void write(std::ostream& out, std::string_view kind, const std::string& name, const Body& at,
           const Clicks& count) {
    // The position is in cells; then come right, other and points. Each line is flushed at once,
    // so it is kept even if the survey breaks off later.
    out << "survey " << kind << ' ' << name << ' ' << at.x / kCell << ' ' << at.y / kCell << ' '
        << count.right << ' ' << count.other << ' ' << count.points << std::endl;
}

}  // namespace

PlayReading::PlayReading(rt::Machine& machine, GameLib& app, std::filesystem::path names, Hand hand)
    : PlayEyes(machine, app, std::move(names)), menu(machine, app, hand), diary_(app) {}

// Does nothing unless the eyes are shut. Turning drawing on also runs a frame, because there is no
// current picture until one has been drawn; so each such look moves the game on by a frame.
void PlayReading::look(bool looks) {
    if (!blind_) return;
    app_.sys->draw->unseen = !looks;
    if (looks) machine_.run_frame();
}

void PlayReading::shut_eyes() {
    blind_ = true;
    look(false);
}

rt::Image PlayReading::picture() {
    if (steady) return steady_picture();
    look(true);
    look(false);
    return machine_.capture();
}

rt::Image PlayReading::steady_picture() {
    // Show the first frame of all animations, such as fires, water and lamps. Characters that flash
    // on and off are visible in this frame.
    constexpr int kMoment = 1;
    // Only the differences are kept: a timer at 5000 becomes 1 with since = 4999, and adding that
    // back later preserves whatever the frame in look() has added.
    const int since = app_.sysTim - kMoment, on_map = app_.mapTim - kMoment;
    app_.sysTim -= since;
    app_.mapTim -= on_map;
    const int nods = std::exchange(app_.sys->pressed_early, kNodFrames);
    const auto clouds = app_.map_top_obj_use;
    app_.map_top_obj_use.fill(-1);
    const auto steps = app_.gchr_ptn_cnt;
    // Frozen characters keep the step they were stopped in; the others are shown in step 0.
    for (int num = 0; num < kFieldCharacters; ++num)
        if (!has(app_, num, flag::frozen)) app_.gchr_ptn_cnt[num] = 0;
    look(true);
    look(false);
    app_.sysTim += since;
    app_.mapTim += on_map;
    app_.sys->pressed_early = nods;
    app_.map_top_obj_use = clouds;
    app_.gchr_ptn_cnt = steps;
    for (rt::Particles* sparks : machine_.scene.running<rt::Particles>()) sparks->repeat();
    rt::Clock& clock = machine_.scene.clock;
    const double now = std::exchange(clock.now, kMoment / 60.0);
    rt::Image seen = machine_.capture();
    clock.now = now;
    return seen;
}

void PlayReading::frame() {
    using enum PlayDiary::Doing;
    if (!machine_.run_frame()) fail("the game was closed before the play file had finished");
    diary_.frame(battle() ? fighting : free() ? walking : watching);
    if (each_frame_) each_frame_();
    if (menu.clumsy) menu.witness.watch(app_, !free(), battle());
    if (steady) hold_still();
    constexpr int kSilence = 45;  ///< frames between two pictures
    if (!reel_) return;
    constexpr int kStageStands = 75;
    // Counts the frames of the current battle. The comparison with 75 below is exact, so a battle
    // gets this picture at most once.
    fought_ = battle() ? fought_ + 1 : 0;
    const bool by_chance = steady && !get(app_, place::feature_state);
    if (fought_ == kStageStands && !by_chance) {
        if (listener_) *listener_ << "— a battle" << std::endl;
        keep_picture("a battle");
    }
    const bool silent = !free() && !battle() && !asked() && !page_stands();
    silence_ = silent ? silence_ + 1 : 0;
    // Passes at 44, 89 and 134 silent frames. A frame that isn't silent sets the count to 0 and
    // returns here.
    if (silence_ % kSilence != kSilence - 1) return;
    // Skip pictures during a fade or while a page's text is still appearing; there will be one a
    // moment later.
    if (!steady || (!transition_runs(app_) && text().empty())) keep_picture("");
}

void PlayReading::hold_still() {
    constexpr int kSame = 7;
    // Make wandering characters wait at the start of their route until the next scene.
    const bool walks = free();
    for (MoveSlot& slot : app_.move_slots)
        if (walks && slot.lop_flg == kForEver && slot.pos_idx == 0) slot.wait_time = 1;
    // 0 is a scene, 1 walking and 2 a battle. Only a change between them gets past the next line,
    // so the random numbers are seeded once per change and not in each frame.
    const int doing = battle() ? 2 : walks;
    if (std::exchange(doing_, doing) == doing) return;
    fights_ += battle();  // repeated battles need different random numbers
    // reel_page() sets fights_ back to 0, so the seed depends only on the battles since the last
    // recorded page: 8 for the first, 8 for the walk after it, 9 for the second.
    set_seed(app_, Stream::game, kSame + fights_);
    hands_.belong_to(kSame);
}

void PlayReading::reel_page() {
    constexpr int kLetters = 24;
    if (!reel_ || text() == reeled_) return;
    // Noted before the waiting below, so the picture is filed under the text just compared, and
    // the same page isn't recorded again.
    reeled_ = text();
    fights_ = 0;
    for (int i = 0; i < kLetters; ++i) frame();
    keep_picture(reeled_);
}

void PlayReading::keep_picture(const std::string& words) {
    const rt::Image seen = picture();
    // A picture without words is kept only if the reel finds it new; one with words is always
    // added.
    if (words.empty() && !reel_->add_if_new(seen)) return;
    if (!words.empty()) reel_->add(seen, words);
    if (listener_) *listener_ << "— " << reel_->size() << std::endl;
}

void PlayReading::settle() {
    // Wait a moment, because right after entering a map its characters aren't there yet and its
    // scene hasn't started.
    constexpr int kMoment = 30;
    for (int quiet = 0, left = kMinute; quiet < kMoment; --left) {
        if (asked() || page_stands() || battle() || in_feature()) return;
        if (left == 0)
            fail(
                "after a minute, the party still can't move, and no page or question has appeared");
        quiet = free() ? quiet + 1 : 0;
        frame();
    }
}

void PlayReading::read_page() {
    reel_page();
    if (!page_stands()) return;  // a question has appeared in the meantime
    // diary_.read() stands before the test of listener_, so the diary gets the page even when
    // nobody listens.
    if (const std::string page = text(); diary_.read(page) && listener_) {
        *listener_ << page << std::endl;
    }
    // Continue, and wait a moment for the next page.
    confirm();
    for (int i = 0; i < 8 && !page_stands(); ++i) frame();
}

void PlayReading::skip() {
    constexpr int kMoment = 30;
    // waited limits the whole scene, silent the time since the last page, and quiet ends the wait
    // after 30 calm frames in a row. A page resets the last two, but not waited.
    int waited = 0, silent = 0;
    for (int quiet = 0; quiet < kMoment; ++waited, ++silent) {
        if (waited > 10 * kMinute) fail("the scene is still running after ten minutes");
        if (hasty && silent > kMinute)
            fail("the party can't move, and no text has appeared for a minute");
        if (asked() || battle() || app_.gamPha == kPhaseStaffRoll) return;
        if (page_stands()) {
            read_page();
            quiet = silent = 0;
            continue;
        }
        quiet = free() || in_feature() ? quiet + 1 : 0;
        frame();
    }
}

void PlayReading::answer(const std::string& answer) {
    skip();
    hands_.change();
    if (!asked()) fail("there is no question to answer");
    menu.witness.decided();
    reel_page();
    if (listener_) *listener_ << text() << "\n> " << answer << std::endl;
    diary_.answered(text());
    int row = -1;
    // Only a text that is a number from start to end counts as one: 2 means row 1, while 2
    // followed by a word is searched for among the answers. 0 gives row -1 and fails below.
    const auto [end, error] = std::from_chars(answer.data(), answer.data() + answer.size(), row);
    const bool number = error == std::errc() && end == answer.data() + answer.size();
    row = number ? row - 1 : -1;
    std::vector<std::string> answers;
    for (int i = 0; i < answer_count(app_); ++i) {
        answers.push_back(app_.a_msg[app_.rnd_line_sta + i]);
        const bool meant = unspaced(answers.back()).find(unspaced(answer)) != std::string::npos;
        if (!number && row < 0 && meant) row = i;
    }
    if (row < 0 || row >= answer_count(app_)) fail("the question has no such answer:\n" + text());
    std::string words;
    for (const std::string& line : app_.sys->sel_a_msg) words += line;
    const int chosen = chooses ? chooses({words, answers, row}) : row;
    // row becomes the answer to press, and leaves tells whether it differs from the requested one:
    // row 0 with chosen 2 gives row 2 and true. OtherWay is thrown only after the pressing, so the
    // caller learns of it with the answer already given.
    const bool leaves = std::exchange(row, chosen) != chosen;
    // Answers ignore input right after they appear, and while a key is still held down.
    constexpr int kMostPresses = 30, kReads = 30;
    for (int i = 0; i < kReads && asked(); ++i) frame();
    const auto question = app_.sys->sel_a_msg;  // to notice when the next question appears
    const auto still_asked = [&] {
        return app_.scr_msg_wait == kForChoice && app_.sys->sel_a_msg == question;
    };
    // Each round makes at most one press. With keys, going from the first row to the third takes
    // down, down and enter. A finger touches the answer directly, but only while its button is
    // shown; otherwise the round just waits.
    for (int i = 0; i < kMostPresses && still_asked(); ++i) {
        if (hands_.kind == Hand::finger) {
            const int key = KEY_DIR_0 + row;
            if (menu.shows(key)) tap(menu.pixel_of(key));
        } else {
            press(app_.sel_idx == row ? rt::Key::enter : rt::Key::down);
        }
        for (int wait = 0; wait < 4 && still_asked(); ++wait) frame();
    }
    if (leaves) throw OtherWay{};
}

void PlayReading::set(const std::string& setting) {
    menu.witness.decided();
    set_as_script(app_, setting);
}

void PlayReading::event(const std::string& name) {
    settle();
    constexpr int kFirstSection = 10'000;
    int section = 0, number = 0;
    each_name("scene", [&](const std::string& there, int num) {
        if (there == name) section = num;
    });
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    const bool named = error != std::errc() || end != name.data() + name.size();
    // A name found among the scenes has its section already. Otherwise the number 12 becomes
    // section 10012, and an event's name is turned into a number first.
    if (!section) section = kFirstSection + (named ? numbered(name, "event") : number);
    // Start the section in the same way as when a scene continues after a change of map.
    const int me = app_.plyIdx;
    seirinki::set(app_, place::next_section, section);
    arrive_at(app_, {app_.gchr_x[me], app_.gchr_y[me]}, app_.gchr_muki[me] & 3, Entry::quietly);
    app_.gamPha = kPhaseMapChange;
    do frame();
    while (app_.gamPha != kPhaseField);
}

void PlayReading::survey(const std::filesystem::path& things, std::ostream& out) {
    GameLib& app = app_;
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!gchr_chk_life(app, num) || has(app, num, flag::hidden)) continue;
        if (app.gchr_image_num[num] < 1 || lies_flat(app.gchr_char_type[num])) continue;
        if (!Scr_event_go_chk_sub(app, num, EventStart::ask)) continue;
        const Body feet = body(app, num);
        // Include the character's upper body, not just its position on the ground.
        const Body picture = {feet.x, feet.y - 30, feet.w, feet.h + 30};
        write(out, "person", std::to_string(num), picture,
              click_all(app, picture, [&](int target) { return target == num; }));
    }
    const rt::FileContent file = rt::read_file(things);
    std::istringstream lines{std::string(rt::as_text(file.bytes))};
    std::string name;
    std::vector<Body> pictures;
    // Reads name, x, y, width and height until the file ends or an entry doesn't fit. The last
    // loop needs the collected pictures, so it has to come after this one.
    for (Body at{}; lines >> name >> at.x >> at.y >> at.w >> at.h; pictures.push_back(at)) {
        const Clicks count =
            click_all(app, at, [&](int target) { return target > 0 && target != kTappedWall; });
        write(out, name.starts_with("door:") ? "door" : "thing", name, at, count);
    }
    // Report invisible event spots on walkable floor that aren't covered by an object, because they
    // intercept clicks on the floor.
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const Body at = body(app, num);
        const int ground = map_hit_get(app, num, at.x / kCell, at.y / kCell, true, -1);
        const bool free = passable(app, ground) && !is_hole(app, ground);
        const bool unseen = !app.gchr_image_num[num] && !lies_flat(app.gchr_char_type[num]);
        const auto shows = [&](const Body& picture) { return picture.overlaps(at); };
        // The braces set points to 1 and leave right and other at 0, so the line ends in 0 0 1,
        // like a picture on which no click hits.
        if (free && unseen && gchr_chk_life(app, num) && std::ranges::none_of(pictures, shows))
            write(out, "person", "free-floor-below-a-look", at, {1});
    }
}

void PlayReading::confirm() {
    constexpr int kBetween = 6;  // frames between the two presses
    // Press only once while recording pages, because the second press might skip the next page.
    const bool again = menu.clumsy || hands_.press_again();
    for (int times = again && !reel_ ? 2 : 1; times > 0; --times) {
        if (hands_.kind == Hand::finger) {
            // Taps the middle of the width, an eighth down from the top: (640, 90) on a screen of
            // 1280 by 720.
            tap({static_cast<float>(machine_.width()) / 2,
                 static_cast<float>(machine_.height()) / 8});
        } else {
            press(rt::Key::enter);
        }
        // Waits only between two presses, not after the last one.
        for (int i = 0; i < kBetween && times > 1; ++i) frame();
    }
}

}  // namespace seirinki
