#pragma once

#include <filesystem>
#include <functional>
#include <iosfwd>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "devtools/contact_sheet.h"
#include "devtools/game_observer.h"
#include "devtools/menu_navigator.h"
#include "devtools/play_statistics.h"
#include "devtools/simulated_input.h"
#include "runtime/image.h"

namespace seirinki {

/// Runs the game, continues through its messages and answers its questions.
class DialoguePlayer : public GameObserver {
  public:
    DialoguePlayer(rt::Machine& machine, GameLib& app, std::filesystem::path names_folder,
                   InputDevice device = InputDevice::keys);
    MenuNavigator menu;  ///< navigates the menus
    /// Fails sooner when the play is stuck, without looking for the reason.
    bool gives_up_early = false;

    /// Tests how much of each character and object on this map would react to a click, and writes
    /// the counts. Samples points without clicking.
    void measure_click_areas(const std::filesystem::path& objects_file, std::ostream& out);
    /// Continues to the next question and answers it. `answer` is the answer's number or part of
    /// its text.
    void answer_question(const std::string& answer);
    /// Answers all questions with the last answer, which says no or ends the conversation.
    void decline_questions();
    /// Continues through messages until the party can walk, a question is asked, or a battle or
    /// shop starts.
    void skip_messages();
    /// From now on, also writes every page of dialogue to `out`.
    void log_dialogue(std::ostream& out) { dialogue_log_ = &out; }
    /// Sets a value or flag as a script would. For example, "4=80" sets value 4 to 80, and
    /// "B[54]=1" sets flag 54 to 1.
    void apply_setting(const std::string& setting);
    /// Starts an event or scene of this map by name or number, ignoring its conditions.
    void start_event(const std::string& name);
    /// From now on, skips drawing except while `take_screenshot`, `film_frames` or `film_battle`
    /// (auto_player.h) is running.
    void disable_drawing();
    rt::Image take_screenshot();
    /// From now on until `stop_recording`, adds pictures to contact sheets: one for each page of
    /// dialogue, and some of the parts of a scene without dialogue. If `log_dialogue` is used, too,
    /// it also writes the number of each picture to its stream.
    void start_recording(ContactSheet sheet) { recording_ = std::move(sheet); }
    std::optional<ContactSheet> stop_recording() { return std::exchange(recording_, std::nullopt); }

    /// Makes pictures reproducible, so that two plays of a scene look the same whatever happened
    /// before. Animations are captured in a fixed frame, and each scene starts with the same random
    /// numbers and with all wandering characters at their starting positions.
    bool is_reproducible = false;

    struct Question {
        std::string text;
        std::vector<std::string> answers;
        int scripted_answer = 0;  ///< index of the answer that the play file gives
    };
    /// Returns the index of the answer to give. If it differs from `Question::scripted_answer`,
    /// `answer_question` gives it and then throws `AnswerOverridden`, because the play's next steps
    /// no longer apply.
    std::function<int(const Question&)> override_answer;
    struct AnswerOverridden {};

  protected:
    void run_frame();
    /// Turns drawing on or off. When drawing is turned on, also runs one frame of the game. Has no
    /// effect unless `disable_drawing` was called before.
    void set_drawing(bool enabled);
    /// Runs frames until the player can walk, read, answer or fight.
    void wait_until_ready();
    void read_page();
    /// Presses a key, or the corresponding gamepad button, for a realistic time.
    void press(rt::Key key) { input_.press(key, run_frame_); }
    void tap(rt::Vec2 pixel) { input_.tap(pixel, run_frame_); }
    /// Taps the upper part of the screen, where there are no buttons or answers.
    void tap_empty_place();
    /// Continues to the next page, or confirms something: presses the confirm key, or with touch
    /// input taps the screen. Sometimes does so twice, like an impatient player.
    void confirm();

    SimulatedInput& input_ = menu.input;
    const SimulatedInput::RunFrame run_frame_ = [this] { run_frame(); };
    PlayStatistics statistics_;
    bool skips_drawing_ = false;
    std::function<void()> on_frame_;  ///< called after every frame
    std::ostream* dialogue_log_ = nullptr;
    std::optional<ContactSheet> recording_;
    std::string last_recorded_page_;  ///< the last page that was added to `recording_`

  private:
    PlayStatistics::Activity current_activity() const;
    /// Draws a frame if `disable_drawing` was called. Otherwise, the last frame is already drawn.
    void draw_frame();
    /// Returns the section of the map's script that contains a scene or event. Events can also be
    /// given by number.
    int find_section(const std::string& name) const;
    /// Moves the cursor to an answer and confirms it, or taps the answer.
    void choose_answer_row(int row);
    /// Adds pictures of battles, and of parts of scenes without dialogue, to `recording_`.
    void record_wordless_parts();
    /// Adds the current page to `recording_` after its text and portraits have appeared.
    void record_page();
    void record_screenshot(const std::string& text);
    /// Makes wandering characters wait at the start of their route until the next scene.
    void stop_wandering_characters();
    /// Resets the random numbers when a battle, a scene or a walk begins.
    void reset_random_numbers();
    /// Draws a frame with all animations, such as fires, water and lamps, in a fixed state. Doesn't
    /// change the state of the game.
    void draw_reproducible_frame();
    rt::Image take_reproducible_screenshot();

    int frames_without_text_ = 0;  ///< number of frames since the last page of a scene
    int battle_frames_ = 0;        ///< frames since the current battle started
    /// What was happening when the random numbers were last reset.
    PlayStatistics::Activity activity_ = PlayStatistics::Activity::watching;
    int battles_since_page_ = 0;
};

}  // namespace seirinki
