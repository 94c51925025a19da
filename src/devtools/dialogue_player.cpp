/*
 * Plays the game by itself and records what happens. Nearly every wait goes through `run_frame`,
 * which advances the machine and then updates the statistics, the fixed random numbers and the
 * recording, so the code that reads pages, answers questions and starts events just loops over it
 * until the game's state changes. `skip_messages` reads pages until the party can act, but stops
 * at a question or a battle and leaves that to its caller. Pictures are taken with extra machine
 * frames that bypass `run_frame`, so they aren't counted and can't trigger further pictures. The
 * click survey at the top is separate and measures the current map without advancing it.
 */
#include "devtools/dialogue_player.h"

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
#include "devtools/play_pathfinding.h"
#include "devtools/simulated_input.h"
#include "devtools/start_point.h"
#include "effects/requests.h"
#include "effects/skill_visuals.h"
#include "field/actors/collisions.h"
#include "field/actors/events.h"
#include "field/actors/move_slots.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "input/keys.h"
#include "render/render_state.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "runtime/machine.h"
#include "runtime/particles.h"
#include "script/choices.h"
#include "script/message.h"
#include "script/transitions.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

/// Removes the full-width spaces between the characters of short answers.
std::string without_wide_spaces(std::string text) {
    // The space takes up several bytes, so the whole sequence is erased at once. Removing a single
    // byte would damage the text.
    constexpr std::string_view kSpace = "　";
    for (auto at = text.find(kSpace); at != text.npos; at = text.find(kSpace))
        text.erase(at, kSpace.size());
    return text;
}

/// Returns the index of the answer with the number `wanted` (from 1), or of the first answer that
/// contains this text. Returns -1 if there is none.
int find_answer(const std::vector<std::string>& answers, const std::string& wanted) {
    int number = 0;
    const char* const text_end = wanted.data() + wanted.size();
    const auto [end, error] = std::from_chars(wanted.data(), text_end, number);
    // The text counts as a number only if it is one to its last character: "2" gives index 1,
    // while "2 coins" is searched for as text. A number out of range, such as "4" with three
    // answers, gives -1 and isn't searched for.
    if (error == std::errc() && end == text_end)
        return number >= 1 && number <= std::ssize(answers) ? number - 1 : -1;
    // Spaces are removed on both sides, so an answer is found whichever way it is written. If
    // several answers contain the text, the uppermost wins.
    const auto found = std::ranges::find_if(answers, [&](const std::string& answer) {
        return without_wide_spaces(answer).find(without_wide_spaces(wanted)) != std::string::npos;
    });
    return found == answers.end() ? -1 : static_cast<int>(found - answers.begin());
}

/// How many clicks on a picture reach the object that it shows, and how many have another effect.
/// The others have no effect.
struct ClickCounts {
    // `total` includes the clicks without effect, so their number is `total` - `correct` -
    // `wrong`.
    int total = 0, correct = 0, wrong = 0;
};

// Accepts any character or door, not a particular one. When it serves as `is_correct` for the
// listed objects, hitting a neighbouring object therefore counts as correct, and only clicks that
// start a walk are wrong.
bool is_object(const TapTarget& target) { return target.character || target.door; }

/// Tests clicks at regular distances in an area. `is_correct` tells whether a click on this target
/// reaches the right object.
template <class IsCorrect>
ClickCounts count_clicks(GameLib& app, const PixelRect& area, IsCorrect is_correct) {
    // An area 54 pixels wide is clicked at 12, 27 and 42 pixels from its left edge. An area less
    // than 24 pixels wide or high gets no clicks at all, and its `total` stays 0.
    constexpr int kSpacing = 15, kEdgeMargin = 12;  // pixels between clicks, and from the edge
    ClickCounts count;
    // Move the view, so that the picture is near the middle of the screen. Only objects on the
    // screen can be clicked.
    constexpr int kMiddleX = 500, kMiddleY = 280;
    // The old view position is kept here and put back after the survey, so that measuring doesn't
    // scroll the game.
    const int x0 = app.v2_scr_x[0], y0 = app.v2_scr_y[0];
    // This places the area's upper left corner, not its centre, at the chosen point. The position
    // isn't limited to the map: an area at x = 100 gives -400.
    app.v2_scr_x[0] = area.x - kMiddleX;
    app.v2_scr_y[0] = area.y - kMiddleY;
    for (int y = area.y + kEdgeMargin; y <= area.y + area.h - kEdgeMargin; y += kSpacing) {
        for (int x = area.x + kEdgeMargin; x <= area.x + area.w - kEdgeMargin; x += kSpacing) {
            const TapTarget target = tap_target_at(app, {x, y});
            ++count.total;
            const int ground = map_hit_get(app, app.plyIdx, x / kCellSize, y / kCellSize);
            // A click on the ground does harm only where the party would walk off. On impassable
            // ground it counts towards neither `correct` nor `wrong`.
            const bool starts_walk = target == kTappedGround && is_passable(app, ground);
            // The right target is tested first, because it is usually an object too and would
            // otherwise count as wrong.
            if (is_correct(target))
                ++count.correct;
            else if (is_object(target) || starts_walk)
                ++count.wrong;
        }
    }
    app.v2_scr_x[0] = x0;
    app.v2_scr_y[0] = y0;
    return count;
}

/// Writes a line for tools/check-clicks.
void write_click_counts(std::ostream& out, std::string_view kind, const std::string& name,
                        const PixelRect& at, const ClickCounts& count) {
    // The position is written in map cells, not in pixels. The fields are separated by single
    // spaces, so `name` must not contain any.
    out << "survey " << kind << ' ' << name << ' ' << at.x / kCellSize << ' ' << at.y / kCellSize
        << ' ' << count.correct << ' ' << count.wrong << ' ' << count.total << std::endl;
}

void count_clicks_on_people(GameLib& app, std::ostream& out) {
    // Starts at 1, because a `TapTarget` whose `character` is 0 means that no character was hit.
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!is_present(app, num)) continue;
        if (app.gchr_image_num[num] < 1 || is_flat_object(app.gchr_char_type[num])) continue;
        const bool has_event = Scr_event_go_chk_sub(app, num, EventMode::check_only);
        if (!has_event) continue;
        const PixelRect feet = body(app, num);
        // Include the character's upper body, not just its position on the ground.
        constexpr int kBodyHeight = 30;
        // The top moves up and the height grows by the same amount, so the lower edge stays at the
        // feet: y = 100 and h = 32 become y = 70 and h = 62, and both end at 132.
        const PixelRect visible_area = {feet.x, feet.y - kBodyHeight, feet.w, feet.h + kBodyHeight};
        const auto is_person = [&](const TapTarget& target) { return target.character == num; };
        write_click_counts(out, "person", std::to_string(num), visible_area,
                           count_clicks(app, visible_area, is_person));
    }
}

/// Counts clicks on the objects that a file lists. Returns the areas of these objects.
std::vector<PixelRect> count_clicks_on_objects(GameLib& app,
                                               const std::filesystem::path& objects_file,
                                               std::ostream& out) {
    const rt::FileContent file = rt::read_file(objects_file);
    std::istringstream lines{std::string(rt::as_text(file.bytes))};
    std::vector<PixelRect> areas;
    std::string name;
    // An entry is a name without spaces, followed by x, y, width and height in pixels. Reading
    // stops at the first entry that is incomplete or has something other than a number in these
    // places; whatever follows it is ignored.
    for (PixelRect area{}; lines >> name >> area.x >> area.y >> area.w >> area.h;) {
        // The prefix `door:` changes only the label in the output. Doors and things are measured
        // in the same way.
        write_click_counts(out, name.starts_with("door:") ? "door" : "thing", name, area,
                           count_clicks(app, area, is_object));
        areas.push_back(area);
    }
    return areas;
}

/// Reports invisible event spots on walkable floor that aren't covered by an object, because they
/// intercept clicks on the floor.
void report_invisible_events(GameLib& app, const std::vector<PixelRect>& object_areas,
                             std::ostream& out) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const PixelRect at = body(app, num);
        constexpr bool kOnFoot = true;
        const int ground = map_hit_get(app, num, at.x / kCellSize, at.y / kCellSize, kOnFoot);
        const bool is_floor = is_passable(app, ground) && !is_hole(app, ground);
        const bool is_invisible =
            !app.gchr_image_num[num] && !is_flat_object(app.gchr_char_type[num]);
        // Touching any part of the event's spot is enough to cover it.
        const auto covers_event = [&](const PixelRect& picture) { return picture.overlaps(at); };
        if (is_floor && is_invisible && gchr_chk_life(app, num) &&
            std::ranges::none_of(object_areas, covers_event))
            write_click_counts(out, "person", "invisible-event", at, {.total = 1});
    }
}

/// The frame of all animations that reproducible pictures show. Characters that flash on and off
/// are visible in this frame.
constexpr int kAnimationFrame = 1;

}  // namespace

DialoguePlayer::DialoguePlayer(rt::Machine& machine, GameLib& app,
                               std::filesystem::path names_folder, InputDevice device)
    : GameObserver(machine, app, std::move(names_folder)),
      menu(machine, app, device),
      statistics_(app) {}

void DialoguePlayer::set_drawing(bool enabled) {
    // Until `disable_drawing` has been called, the game draws its frames as usual and there is
    // nothing to switch.
    if (!skips_drawing_) return;
    app_.sys->draw->is_frame_hidden = !enabled;
    // Runs a frame so that there is a current picture to capture. It calls the machine directly:
    // `run_frame` of this class could record a picture and end up here again.
    if (enabled) machine_.run_frame();
}

void DialoguePlayer::disable_drawing() {
    // The flag has to be set first, because `set_drawing` returns at once without it.
    skips_drawing_ = true;
    set_drawing(false);
}

rt::Image DialoguePlayer::take_screenshot() {
    if (is_reproducible) return take_reproducible_screenshot();
    draw_frame();
    return machine_.capture();
}

void DialoguePlayer::draw_frame() {
    set_drawing(true);
    set_drawing(false);
}

void DialoguePlayer::draw_reproducible_frame() {
    // Keeps the differences rather than the old values, so that time passing during the drawn
    // frame isn't lost. With `sysTim` at 500 the offset is 499 and the frame starts at 1; if it
    // ends at 2, the timer continues from 501.
    const int time_offset = app_.sysTim - kAnimationFrame,
              map_time_offset = app_.mapTim - kAnimationFrame;
    app_.sysTim -= time_offset;
    app_.mapTim -= map_time_offset;
    const int press_frames = std::exchange(app_.sys->early_press_frames, kEarlyPressFrames);
    // The positions of the clouds and the walking steps depend on how long the map has been open.
    // They are replaced for this one frame and restored afterwards, so the game goes on as if no
    // picture had been taken.
    const auto clouds = app_.map_top_obj_use;
    app_.map_top_obj_use.fill(-1);
    const auto walk_frames = app_.gchr_ptn_cnt;
    // Frozen characters keep their step, so the picture shows them in the pose in which they were
    // stopped.
    for (int num = 0; num < kFieldCharacters; ++num)
        if (!has_flags(app_, num, character_flag::frozen)) app_.gchr_ptn_cnt[num] = 0;
    draw_frame();
    app_.sysTim += time_offset;
    app_.mapTim += map_time_offset;
    app_.sys->early_press_frames = press_frames;
    app_.map_top_obj_use = clouds;
    app_.gchr_ptn_cnt = walk_frames;
}

rt::Image DialoguePlayer::take_reproducible_screenshot() {
    draw_reproducible_frame();
    for (rt::Particles* sparks : machine_.scene.running_components<rt::Particles>())
        sparks->replay();
    rt::Clock& clock = machine_.scene.clock;
    // The clock is changed only after the frame has been drawn and just for the capture. 1 / 60 is
    // the time in seconds of `kAnimationFrame` at 60 frames per second.
    const double now = std::exchange(clock.now, kAnimationFrame / 60.0);
    rt::Image image = machine_.capture();
    clock.now = now;
    return image;
}

PlayStatistics::Activity DialoguePlayer::current_activity() const {
    // Battles are tested first, because the remaining time is divided only by whether the party
    // can act. `watching` is everything else, including open questions.
    if (in_battle()) return PlayStatistics::Activity::fighting;
    return can_act() ? PlayStatistics::Activity::walking : PlayStatistics::Activity::watching;
}

void DialoguePlayer::run_frame() {
    if (!machine_.run_frame()) fail("the game was closed before the play file had finished");
    statistics_.count_frame(current_activity());
    if (on_frame_) on_frame_();
    if (menu.simulates_mistakes) menu.item_loss_check.check(app_, !can_act(), in_battle());
    // This happens after the machine's frame, so it takes effect in the next one.
    if (is_reproducible) {
        stop_wandering_characters();
        reset_random_numbers();
    }
    // Comes last, because it may run another machine frame for a picture, which the steps above
    // must not count.
    if (recording_) record_wordless_parts();
}

void DialoguePlayer::record_wordless_parts() {
    constexpr int kBattleStartFrames = 75, kScreenshotInterval = 45;
    battle_frames_ = in_battle() ? battle_frames_ + 1 : 0;
    const bool is_wanted_battle = in_story_battle() || !is_reproducible;
    // Compares for equality, so that a battle gets one picture, in its 75th frame. Battles that
    // end sooner get none. Reproducible recordings include story battles only.
    if (battle_frames_ == kBattleStartFrames && is_wanted_battle) {
        if (dialogue_log_) *dialogue_log_ << "— a battle" << std::endl;
        record_screenshot("a battle");
    }
    const bool has_text = is_question_open() || is_page_waiting();
    const bool is_wordless_scene = !can_act() && !in_battle() && !has_text;
    frames_without_text_ = is_wordless_scene ? frames_without_text_ + 1 : 0;
    // The first picture is taken when the counter reaches 44, the next at 89 and 134. Text, a
    // battle or regained control sets the counter to 0, which also returns here.
    if (frames_without_text_ % kScreenshotInterval != kScreenshotInterval - 1) return;
    // Skip pictures during a fade or while a page's text is still appearing; there will be one a
    // moment later.
    if (!is_reproducible || (!is_transition_running(app_) && message_text().empty()))
        record_screenshot("");
}

void DialoguePlayer::stop_wandering_characters() {
    if (!can_act()) return;
    for (MoveSlot& slot : app_.move_slots) {
        // Renewing the wait after each frame holds an endless route at its first position. A
        // character who is already further along walks on until the route starts again, so it
        // stops in a predictable place.
        const bool is_at_start = slot.lop_flg == kLoopForever && slot.pos_idx == 0;
        if (is_at_start) slot.wait_time = 1;
    }
}

void DialoguePlayer::reset_random_numbers() {
    constexpr int kFixedSeed = 7;
    // The seeds are set only when the activity changes. Setting them in every frame would make the
    // game draw the same numbers over and over.
    const PlayStatistics::Activity last_activity = std::exchange(activity_, current_activity());
    if (activity_ == last_activity) return;
    if (in_battle()) ++battles_since_page_;
    // If several battles follow each other, each needs different random numbers.
    set_seed(app_, RandomStream::game, kFixedSeed + battles_since_page_);
    input_.set_seed(kFixedSeed);
}

void DialoguePlayer::record_page() {
    constexpr int kTextFrames = 24;
    // Both `read_page` and `answer_question` call this, possibly for the same text. Comparing it
    // with the last one avoids a second picture.
    if (!recording_ || message_text() == last_recorded_page_) return;
    last_recorded_page_ = message_text();
    battles_since_page_ = 0;
    // Gives the text time to appear in full. The game goes on meanwhile, so the picture is stored
    // with the text remembered above, and callers must check again what is on the screen.
    for (int i = 0; i < kTextFrames; ++i) run_frame();
    record_screenshot(last_recorded_page_);
}

void DialoguePlayer::record_screenshot(const std::string& text) {
    const rt::Image image = take_screenshot();
    // A picture without text is kept only if it shows something new. Pages are kept even if they
    // look alike, so that no text is missing. `recording_` must be set; both callers see to that.
    if (text.empty() && !recording_->add_if_new(image)) return;
    if (!text.empty()) recording_->add(image, text);
    // The size after adding is the picture's number on the sheet, counted from 1.
    if (dialogue_log_) *dialogue_log_ << "— " << recording_->size() << std::endl;
}

void DialoguePlayer::wait_until_ready() {
    // Wait a moment, because right after entering a map its characters aren't there yet and its
    // scene hasn't started.
    constexpr int kReadyFrames = 30;
    // The 30 frames must follow each other without interruption: a single frame in which the party
    // can't act starts the count again. `left` limits the whole wait to a minute.
    for (int ready_frames = 0, left = kFramesPerMinute; ready_frames < kReadyFrames; --left) {
        if (is_question_open() || is_page_waiting() || in_battle() || is_feature_open()) return;
        if (left == 0)
            fail(
                "after a minute, the party still can't move, and no page or question has appeared");
        ready_frames = can_act() ? ready_frames + 1 : 0;
        run_frame();
    }
}

void DialoguePlayer::read_page() {
    record_page();
    if (!is_page_waiting()) return;  // a question has appeared in the meantime
    // Copied before confirming, because the message may be replaced as soon as the game continues.
    const std::string page = message_text();
    const bool is_new_page = statistics_.count_page(page);
    if (is_new_page && dialogue_log_) *dialogue_log_ << page << std::endl;
    // Continue, and wait a moment for the next page.
    confirm();
    constexpr int kMaxWaitFrames = 8;
    // Stops as soon as the next page is there. If there is none after 8 frames, the caller decides
    // what to do next.
    for (int i = 0; i < kMaxWaitFrames && !is_page_waiting(); ++i) run_frame();
}

void DialoguePlayer::skip_messages() {
    constexpr int kReadyFrames = 30;
    int frames = 0, frames_since_page = 0;
    // The player must be able to act for a moment, because another scene may be about to start.
    for (int ready_frames = 0; ready_frames < kReadyFrames; ++frames, ++frames_since_page) {
        // `frames` counts passes through this loop. A page counts as one, however many frames
        // `read_page` runs.
        if (frames > 10 * kFramesPerMinute) fail("the scene is still running after ten minutes");
        if (gives_up_early && frames_since_page > kFramesPerMinute)
            fail("the party can't move, and no text has appeared for a minute");
        // These end the wait without the party being ready, so callers have to check which of them
        // occurred.
        if (is_question_open() || in_battle() || app_.gamPha == kPhaseStaffRoll) return;
        if (is_page_waiting()) {
            read_page();
            ready_frames = frames_since_page = 0;
            continue;
        }
        ready_frames = can_act() || is_feature_open() ? ready_frames + 1 : 0;
        run_frame();
    }
}

void DialoguePlayer::answer_question(const std::string& answer) {
    skip_messages();
    input_.pick_device();
    if (!is_question_open()) fail("there is no question to answer");
    menu.item_loss_check.allow_loss();  // the answer may cost something
    record_page();
    if (dialogue_log_) *dialogue_log_ << message_text() << "\n> " << answer << std::endl;
    statistics_.count_answer(message_text());
    const std::vector<std::string> answers = displayed_answers();
    const int row = find_answer(answers, answer);
    if (row < 0) fail("the question has no such answer:\n" + message_text());
    // The override sees the row that was asked for and returns the one to choose, which may be the
    // same.
    const int chosen = override_answer ? override_answer({question_text(), answers, row}) : row;
    choose_answer_row(chosen);
    // The other answer is given in the game before this is thrown, so whoever catches it finds the
    // play already on the new path.
    if (chosen != row) throw AnswerOverridden{};
}

void DialoguePlayer::decline_questions() {
    // Takes the last answer: with three answers, "3" becomes row 2. The loop also ends at a battle
    // or the staff roll, because `skip_messages` then returns without an open question.
    for (skip_messages(); is_question_open(); skip_messages())
        answer_question(std::to_string(answer_count(app_)));
}

void DialoguePlayer::choose_answer_row(int row) {
    // Answers ignore input right after they appear, and while a key is still held down.
    constexpr int kMaxPresses = 30, kInputDelayFrames = 30, kFramesBetweenPresses = 4;
    for (int i = 0; i < kInputDelayFrames && is_question_open(); ++i) run_frame();
    const auto question = app_.sys->sel_a_msg;  // to notice when the next question appears
    const auto is_still_asked = [&] {
        return app_.scr_msg_wait == kWaitForChoice && app_.sys->sel_a_msg == question;
    };
    for (int i = 0; i < kMaxPresses && is_still_asked(); ++i) {
        if (input_.device == InputDevice::touch) {
            const int button = screen_button::first_entry + row;
            if (menu.is_button_visible(button)) tap(menu.button_position(button));
        } else {
            // Moves one row per press and then looks at the cursor again, so a press that the game
            // ignored is simply repeated. Only Down is used, so a row above the cursor is reached
            // by wrapping around at the end.
            press(app_.sel_idx == row ? rt::Key::enter : rt::Key::down);
        }
        for (int wait = 0; wait < kFramesBetweenPresses && is_still_asked(); ++wait) run_frame();
    }
}

void DialoguePlayer::apply_setting(const std::string& setting) {
    menu.item_loss_check.allow_loss();
    set_by_name(app_, setting);
}

int DialoguePlayer::find_section(const std::string& name) const {
    constexpr int kFirstEventSection = 10'000;
    int scene_section = 0;
    for_each_name("scene", [&](const std::string& scene_name, int section) {
        if (scene_name == name) scene_section = section;
    });
    // Scenes take precedence over events of the same name. Section 0 means that no scene was
    // found.
    if (scene_section) return scene_section;
    int event = 0;
    const char* const name_end = name.data() + name.size();
    const auto [end, error] = std::from_chars(name.data(), name_end, event);
    const bool is_number = error == std::errc() && end == name_end;
    // "12" gives section 10012. Any other text is looked up as the name of an event.
    return kFirstEventSection + (is_number ? event : find_id(name, "event"));
}

void DialoguePlayer::start_event(const std::string& name) {
    wait_until_ready();
    // Start the section in the same way as when a scene continues after a change of map.
    const int player = app_.plyIdx;
    // The section, the arrival and the phase are all set before the next frame runs, so the change
    // of map finds them together.
    seirinki::set(app_, saved::next_section, find_section(name));
    set_arrival(app_, {app_.gchr_x[player], app_.gchr_y[player]},
                straight_facing(app_.gchr_muki[player]), MapEntry::walk_in);
    app_.gamPha = kPhaseMapChange;
    do run_frame();
    while (app_.gamPha != kPhaseField);
}

void DialoguePlayer::measure_click_areas(const std::filesystem::path& objects_file,
                                         std::ostream& out) {
    count_clicks_on_people(app_, out);
    // The areas are kept for the next step, which must not report events that lie under a listed
    // object.
    const std::vector<PixelRect> object_areas = count_clicks_on_objects(app_, objects_file, out);
    report_invisible_events(app_, object_areas, out);
}

void DialoguePlayer::tap_empty_place() {
    // On a screen of 1280 × 720, this is the point 640, 90.
    tap({static_cast<float>(machine_.width()) / 2, static_cast<float>(machine_.height()) / 8});
}

void DialoguePlayer::confirm() {
    constexpr int kFramesBetweenPresses = 6;
    const auto press_once = [&] {
        if (input_.device == InputDevice::touch) return tap_empty_place();
        press(rt::Key::enter);
    };
    // Decided before the first press. `should_repeat_press` isn't asked when mistakes are
    // simulated, because then the press is repeated anyway.
    const bool is_impatient = menu.simulates_mistakes || input_.should_repeat_press();
    press_once();
    // Don't press again while recording pages, because that might skip the next page.
    if (!is_impatient || recording_) return;
    for (int i = 0; i < kFramesBetweenPresses; ++i) run_frame();
    press_once();
}

}  // namespace seirinki
