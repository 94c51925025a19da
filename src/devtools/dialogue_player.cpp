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
    constexpr std::string_view kSpace = "　";
    for (auto at = text.find(kSpace); at != text.npos; at = text.find(kSpace))
        text.erase(at, kSpace.size());
    return text;
}

std::vector<std::string> displayed_answers(const GameLib& app) {
    std::vector<std::string> answers;
    for (int i = 0; i < answer_count(app); ++i) answers.push_back(app.a_msg[app.rnd_line_sta + i]);
    return answers;
}

/// Returns the index of the answer with the number `wanted` (from 1), or of the first answer that
/// contains this text. Returns -1 if there is none.
int find_answer(const std::vector<std::string>& answers, const std::string& wanted) {
    int number = 0;
    const char* const text_end = wanted.data() + wanted.size();
    const auto [end, error] = std::from_chars(wanted.data(), text_end, number);
    if (error == std::errc() && end == text_end)
        return number >= 1 && number <= std::ssize(answers) ? number - 1 : -1;
    const auto found = std::ranges::find_if(answers, [&](const std::string& answer) {
        return without_wide_spaces(answer).find(without_wide_spaces(wanted)) != std::string::npos;
    });
    return found == answers.end() ? -1 : static_cast<int>(found - answers.begin());
}

constexpr int kClickSpacing = 15,
              kClickMargin = 12;  ///< pixels between clicks, and from the picture's edge

struct ClickCounts {
    int total = 0, expected = 0, other = 0;
};

template <class IsExpected>
ClickCounts count_clicks(GameLib& app, const PixelRect& area, IsExpected is_expected) {
    ClickCounts count;
    // Move the view, so that the picture is near the middle of the screen. Only objects on the
    // screen can be clicked.
    constexpr int kMiddleX = 500, kMiddleY = 280;
    const int x0 = app.v2_scr_x[0], y0 = app.v2_scr_y[0];
    app.v2_scr_x[0] = area.x - kMiddleX;
    app.v2_scr_y[0] = area.y - kMiddleY;
    for (int y = area.y + kClickMargin; y <= area.y + area.h - kClickMargin; y += kClickSpacing) {
        for (int x = area.x + kClickMargin; x <= area.x + area.w - kClickMargin;
             x += kClickSpacing) {
            const int target = tap_target_at(app, {x, y});
            ++count.total;
            const int ground = map_hit_get(app, app.plyIdx, x / kCellSize, y / kCellSize);
            const bool is_object = target > 0 && target != kTappedWall;
            const bool is_free_ground = target <= 0 && is_passable(app, ground);
            if (is_expected(target))
                ++count.expected;
            else if (is_object || is_free_ground)
                ++count.other;  // a click has another effect, for example the party walks there
        }
    }
    app.v2_scr_x[0] = x0;
    app.v2_scr_y[0] = y0;
    return count;
}

void write_click_counts(std::ostream& out, std::string_view kind, const std::string& name,
                        const PixelRect& at, const ClickCounts& count) {
    out << "survey " << kind << ' ' << name << ' ' << at.x / kCellSize << ' ' << at.y / kCellSize
        << ' ' << count.expected << ' ' << count.other << ' ' << count.total << std::endl;
}

void measure_people(GameLib& app, std::ostream& out) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!gchr_chk_life(app, num) || has_flags(app, num, character_flag::hidden)) continue;
        if (app.gchr_image_num[num] < 1 || is_flat_object(app.gchr_char_type[num])) continue;
        if (!Scr_event_go_chk_sub(app, num, EventMode::check_only)) continue;
        const PixelRect feet = body(app, num);
        // Include the character's upper body, not just its position on the ground.
        constexpr int kBodyHeight = 30;
        const PixelRect visible_area = {feet.x, feet.y - kBodyHeight, feet.w, feet.h + kBodyHeight};
        write_click_counts(
            out, "person", std::to_string(num), visible_area,
            count_clicks(app, visible_area, [&](int target) { return target == num; }));
    }
}

/// Measures the objects that a file lists. Returns their areas.
std::vector<PixelRect> measure_objects(GameLib& app, const std::filesystem::path& objects_file,
                                       std::ostream& out) {
    const rt::FileContent file = rt::read_file(objects_file);
    std::istringstream lines{std::string(rt::as_text(file.bytes))};
    std::vector<PixelRect> areas;
    std::string name;
    for (PixelRect area{}; lines >> name >> area.x >> area.y >> area.w >> area.h;) {
        const ClickCounts count = count_clicks(
            app, area, [&](int target) { return target > 0 && target != kTappedWall; });
        write_click_counts(out, name.starts_with("door:") ? "door" : "thing", name, area, count);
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
        const bool free = is_passable(app, ground) && !is_hole(app, ground);
        const bool is_invisible =
            !app.gchr_image_num[num] && !is_flat_object(app.gchr_char_type[num]);
        const auto covers_event = [&](const PixelRect& picture) { return picture.overlaps(at); };
        if (free && is_invisible && gchr_chk_life(app, num) &&
            std::ranges::none_of(object_areas, covers_event))
            write_click_counts(out, "person", "free-floor-below-a-look", at, {.total = 1});
    }
}

}  // namespace

DialoguePlayer::DialoguePlayer(rt::Machine& machine, GameLib& app,
                               std::filesystem::path names_folder, InputDevice device)
    : GameObserver(machine, app, std::move(names_folder)),
      menu(machine, app, device),
      statistics_(app) {}

void DialoguePlayer::set_drawing(bool enabled) {
    if (!skips_drawing_) return;
    app_.sys->draw->is_frame_hidden = !enabled;
    if (enabled) machine_.run_frame();
}

void DialoguePlayer::disable_drawing() {
    skips_drawing_ = true;
    set_drawing(false);
}

rt::Image DialoguePlayer::take_screenshot() {
    if (is_reproducible) return take_reproducible_screenshot();
    set_drawing(true);  // also draws a frame
    set_drawing(false);
    return machine_.capture();
}

rt::Image DialoguePlayer::take_reproducible_screenshot() {
    // Show the first frame of all animations, such as fires, water and lamps. Characters that flash
    // on and off are visible in this frame.
    constexpr int kAnimationFrame = 1;
    const int time_offset = app_.sysTim - kAnimationFrame,
              map_time_offset = app_.mapTim - kAnimationFrame;
    app_.sysTim -= time_offset;
    app_.mapTim -= map_time_offset;
    const int press_frames = std::exchange(app_.sys->early_press_frames, kEarlyPressFrames);
    const auto clouds = app_.map_top_obj_use;
    app_.map_top_obj_use.fill(-1);
    const auto walk_frames = app_.gchr_ptn_cnt;
    for (int num = 0; num < kFieldCharacters; ++num)
        if (!has_flags(app_, num, character_flag::frozen)) app_.gchr_ptn_cnt[num] = 0;
    set_drawing(true);
    set_drawing(false);
    app_.sysTim += time_offset;
    app_.mapTim += map_time_offset;
    app_.sys->early_press_frames = press_frames;
    app_.map_top_obj_use = clouds;
    app_.gchr_ptn_cnt = walk_frames;
    for (rt::Particles* sparks : machine_.scene.running_components<rt::Particles>())
        sparks->replay();
    rt::Clock& clock = machine_.scene.clock;
    const double now = std::exchange(clock.now, kAnimationFrame / 60.0);
    rt::Image image = machine_.capture();
    clock.now = now;
    return image;
}

PlayStatistics::Activity DialoguePlayer::current_activity() const {
    if (in_battle()) return PlayStatistics::Activity::fighting;
    return can_act() ? PlayStatistics::Activity::walking : PlayStatistics::Activity::watching;
}

void DialoguePlayer::run_frame() {
    if (!machine_.run_frame()) fail("the game was closed before the play file had finished");
    statistics_.count_frame(current_activity());
    if (on_frame_) on_frame_();
    if (menu.simulates_mistakes) menu.item_loss_check.check(app_, !can_act(), in_battle());
    if (is_reproducible) make_reproducible();
    if (recording_) record_wordless_parts();
}

void DialoguePlayer::record_wordless_parts() {
    constexpr int kBattleStartFrames = 75, kScreenshotInterval = 45;
    battle_frames_ = in_battle() ? battle_frames_ + 1 : 0;
    const bool is_ignored_battle = is_reproducible && !get(app_, saved::feature_request_state);
    if (battle_frames_ == kBattleStartFrames && !is_ignored_battle) {
        if (dialogue_log_) *dialogue_log_ << "— a battle" << std::endl;
        record_screenshot("a battle");
    }
    const bool silent = !can_act() && !in_battle() && !is_question_open() && !is_page_waiting();
    silent_frames_ = silent ? silent_frames_ + 1 : 0;
    if (silent_frames_ % kScreenshotInterval != kScreenshotInterval - 1) return;
    // Skip pictures during a fade or while a page's text is still appearing; there will be one a
    // moment later.
    if (!is_reproducible || (!is_transition_running(app_) && message_text().empty()))
        record_screenshot("");
}

void DialoguePlayer::make_reproducible() {
    constexpr int kFixedSeed = 7;
    // Make wandering characters wait at the start of their route until the next scene.
    const bool can_walk = can_act();
    for (MoveSlot& slot : app_.move_slots)
        if (can_walk && slot.lop_flg == kLoopForever && slot.pos_idx == 0) slot.wait_time = 1;
    const PlayStatistics::Activity last_activity = std::exchange(activity_, current_activity());
    if (activity_ == last_activity) return;
    if (in_battle()) ++battle_count_;  // repeated battles need different random numbers
    set_seed(app_, RandomStream::game, kFixedSeed + battle_count_);
    input_.set_seed(kFixedSeed);
}

void DialoguePlayer::record_page() {
    constexpr int kTextFrames = 24;
    if (!recording_ || message_text() == last_recorded_page_) return;
    last_recorded_page_ = message_text();
    battle_count_ = 0;
    for (int i = 0; i < kTextFrames; ++i) run_frame();
    record_screenshot(last_recorded_page_);
}

void DialoguePlayer::record_screenshot(const std::string& text) {
    const rt::Image image = take_screenshot();
    if (text.empty() && !recording_->add_if_new(image)) return;
    if (!text.empty()) recording_->add(image, text);
    if (dialogue_log_) *dialogue_log_ << "— " << recording_->size() << std::endl;
}

void DialoguePlayer::wait_until_ready() {
    // Wait a moment, because right after entering a map its characters aren't there yet and its
    // scene hasn't started.
    constexpr int kReadyFrames = 30;
    for (int quiet = 0, left = kFramesPerMinute; quiet < kReadyFrames; --left) {
        if (is_question_open() || is_page_waiting() || in_battle() || is_feature_open()) return;
        if (left == 0)
            fail(
                "after a minute, the party still can't move, and no page or question has appeared");
        quiet = can_act() ? quiet + 1 : 0;
        run_frame();
    }
}

void DialoguePlayer::read_page() {
    record_page();
    if (!is_page_waiting()) return;  // a question has appeared in the meantime
    if (const std::string page = message_text(); statistics_.count_page(page) && dialogue_log_) {
        *dialogue_log_ << page << std::endl;
    }
    // Continue, and wait a moment for the next page.
    confirm();
    constexpr int kMaxWaitFrames = 8;
    for (int i = 0; i < kMaxWaitFrames && !is_page_waiting(); ++i) run_frame();
}

void DialoguePlayer::skip_messages() {
    constexpr int kReadyFrames = 30;
    int waited = 0, silent = 0;
    for (int quiet = 0; quiet < kReadyFrames; ++waited, ++silent) {
        if (waited > 10 * kFramesPerMinute) fail("the scene is still running after ten minutes");
        if (gives_up_early && silent > kFramesPerMinute)
            fail("the party can't move, and no text has appeared for a minute");
        if (is_question_open() || in_battle() || app_.gamPha == kPhaseStaffRoll) return;
        if (is_page_waiting()) {
            read_page();
            quiet = silent = 0;
            continue;
        }
        quiet = can_act() || is_feature_open() ? quiet + 1 : 0;
        run_frame();
    }
}

void DialoguePlayer::answer_question(const std::string& answer) {
    skip_messages();
    input_.pick_device();
    if (!is_question_open()) fail("there is no question to answer");
    menu.item_loss_check.allow_loss();
    record_page();
    if (dialogue_log_) *dialogue_log_ << message_text() << "\n> " << answer << std::endl;
    statistics_.count_answer(message_text());
    const std::vector<std::string> answers = displayed_answers(app_);
    const int row = find_answer(answers, answer);
    if (row < 0) fail("the question has no such answer:\n" + message_text());
    std::string question_text;
    for (const std::string& line : app_.sys->sel_a_msg) question_text += line;
    const int chosen = override_answer ? override_answer({question_text, answers, row}) : row;
    choose_answer_row(chosen);
    if (chosen != row) throw AnswerOverridden{};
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
            const int key = KEY_DIR_0 + row;
            if (menu.is_key_visible(key)) tap(menu.key_position(key));
        } else {
            press(app_.sel_idx == row ? rt::Key::enter : rt::Key::down);
        }
        for (int wait = 0; wait < kFramesBetweenPresses && is_still_asked(); ++wait) run_frame();
    }
}

void DialoguePlayer::apply_setting(const std::string& setting) {
    menu.item_loss_check.allow_loss();
    set_by_name(app_, setting);
}

void DialoguePlayer::start_event(const std::string& name) {
    wait_until_ready();
    constexpr int kFirstEventSection = 10'000;
    int section = 0, number = 0;
    for_each_name("scene", [&](const std::string& scene_name, int num) {
        if (scene_name == name) section = num;
    });
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    const bool is_name = error != std::errc() || end != name.data() + name.size();
    if (!section) section = kFirstEventSection + (is_name ? find_id(name, "event") : number);
    // Start the section in the same way as when a scene continues after a change of map.
    const int player = app_.plyIdx;
    seirinki::set(app_, saved::next_section, section);
    set_arrival(app_, {app_.gchr_x[player], app_.gchr_y[player]}, app_.gchr_muki[player] & 3,
                MapEntry::walk_in);
    app_.gamPha = kPhaseMapChange;
    do run_frame();
    while (app_.gamPha != kPhaseField);
}

void DialoguePlayer::measure_click_areas(const std::filesystem::path& objects_file,
                                         std::ostream& out) {
    measure_people(app_, out);
    const std::vector<PixelRect> object_areas = measure_objects(app_, objects_file, out);
    report_invisible_events(app_, object_areas, out);
}

void DialoguePlayer::confirm() {
    constexpr int kFramesBetweenPresses = 6;  // frames between the two presses
    // Press only once while recording pages, because the second press might skip the next page.
    const bool again = menu.simulates_mistakes || input_.should_repeat_press();
    for (int times = again && !recording_ ? 2 : 1; times > 0; --times) {
        if (input_.device == InputDevice::touch) {
            tap({static_cast<float>(machine_.width()) / 2,
                 static_cast<float>(machine_.height()) / 8});
        } else {
            press(rt::Key::enter);
        }
        for (int i = 0; i < kFramesBetweenPresses && times > 1; ++i) run_frame();
    }
}

}  // namespace seirinki
