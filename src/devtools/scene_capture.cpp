#include "devtools/scene_capture.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <set>
#include <stdexcept>

#include "devtools/auto_player.h"
#include "devtools/contact_sheet.h"
#include "devtools/headless_game.h"
#include "devtools/play_script.h"
#include "devtools/scene_diff.h"
#include "platform/records.h"
#include "runtime/image.h"
#include "runtime/texture.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

constexpr const char* kTextFile = "words.txt";
constexpr const char* kMainScene = "000 way";

std::string format_number(const char* format, std::size_t number) {
    char name[32];
    std::snprintf(name, sizeof name, format, number);
    return name;
}
std::string screenshot_name(std::size_t number) { return format_number("%03zu.png", number); }

void write_scene(const fs::path& folder, const std::vector<ContactSheet::Screenshot>& pages) {
    fs::create_directories(folder);
    std::ofstream words(folder / kTextFile);
    for (std::size_t i = 0; i < pages.size(); ++i) {
        rt::write_png(folder / screenshot_name(i + 1), pages[i].image);
        std::string line = pages[i].text;
        std::ranges::replace(line, '\n', ' ');
        words << line << '\n';
    }
}

/// Returns the beginning of a text in a form that can be used as a file name.
std::string short_name(std::string text) {
    constexpr std::size_t kMaxBytes = 60;
    const auto is_continuation = [](char byte) { return (byte & 0xC0) == 0x80; };
    std::erase_if(text, [](char c) { return c == '/' || c == '\n'; });
    if (text.size() <= kMaxBytes) return text;
    std::size_t end = kMaxBytes;
    while (is_continuation(text[end])) --end;
    return text.substr(0, end);
}

/// Runs a play file and records its pages. At each question, the game continues with the answer
/// from the play, and also in a forked process for each other answer that wasn't tried yet.
class SceneRecorder {
  public:
    explicit SceneRecorder(const ProgramOptions& options)
        : options_(options),
          game_(options, require_start_point(options.play_file), kSeed),
          player_(game_.machine, game_.host.app(), options.assets / "story", InputDevice::keys) {
        player_.disable_drawing();
        player_.is_starting = player_.is_reproducible = true;
        player_.override_answer = [this](const AutoPlayer::Question& question) {
            return is_forked() ? question.scripted_answer : choose_answer(question);
        };
        start_recording();
    }

    int run() {
        int failed = 0;
        try {
            std::ofstream null_output;
            run_play_script(options_.play_file, game_.machine, game_.values, null_output, &player_);
        } catch (const AutoPlayer::AnswerOverridden&) {
            // This is a process that `choose_answer` has forked. It gave another answer, so the
            // play file's next steps no longer apply.
            finish_scene();
        } catch (const std::exception& error) {
            report(scene_, error.what());
            failed = 1;
        }
        write_scene(options_.scene_folder / scene_, player_.stop_recording()->screenshots());
        if (is_forked()) std::_Exit(failed);  // the parent continues in `choose_answer`
        return failed;
    }

  private:
    static constexpr unsigned kSeed = 7;

    void report(const std::string& scene, const std::string& what) const {
        std::cout << options_.play_file.stem().string() << ", " << scene << ": " << what
                  << std::endl;
    }
    void start_recording() { player_.start_recording(ContactSheet({}, 1, 1, SheetSize::whole)); }
    bool is_forked() const { return scene_ != kMainScene; }

    /// Returns the answer from the play. Before that, forks a process for each other answer that
    /// wasn't tried yet, and waits until it has recorded the scene. In the forked process, returns
    /// that other answer.
    int choose_answer(const AutoPlayer::Question& question) {
        ++question_count_;
        const auto scene_name = [&](int answer) {
            return short_name(question.text) + " → " + short_name(question.answers[answer]);
        };
        tried_answers_.insert(scene_name(question.scripted_answer));
        for (int answer = 0; answer < static_cast<int>(question.answers.size()); ++answer) {
            const bool is_new = tried_answers_.insert(scene_name(answer)).second;
            if (!is_new) continue;
            // Wait until all saves are written, because the forked process couldn't finish that.
            read_record(game_.host.app(), record::system);
            const std::string scene = format_number("%03zu ", question_count_) + scene_name(answer);
            const pid_t child = fork();
            const bool is_child = child == 0;
            if (is_child) {
                begin_forked_scene(scene);
                return answer;
            }
            int status = 0;
            if (waitpid(child, &status, 0) < 0 || !WIFEXITED(status))
                report(scene, "the game has crashed");
        }
        return question.scripted_answer;
    }

    /// Starts the recording of a forked process. It uses a copy of the saves, so that the parent's
    /// saves don't change.
    void begin_forked_scene(const std::string& scene) {
        scene_ = scene;
        std::string& current_folder = game_.host.app().sys->mem_path;
        const fs::path save_folder = options_.storage / "other";
        fs::remove_all(save_folder);
        fs::copy(current_folder, save_folder, fs::copy_options::recursive);
        current_folder = (save_folder / "").string();
        start_recording();
    }

    /// Plays a scene to its end. Stops early at a question that can't be answered or a battle that
    /// can't be won.
    void finish_scene() {
        try {
            player_.finish_scene();
        } catch (const std::exception& error) {
            report(scene_, error.what());
        }
    }

    const ProgramOptions& options_;
    HeadlessGame game_;
    AutoPlayer player_;
    std::string scene_ = kMainScene;  ///< the scene that this process records
    std::size_t question_count_ = 0;
    std::set<std::string> tried_answers_;
};

}  // namespace

int film_scenes(ProgramOptions options) {
    // The text is still readable at this size, and filming takes half the time.
    options.width = 568, options.height = 320;
    // After a fork, only the software renderer can continue drawing, and only if no other threads
    // are running.
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    rt::Texture::disable_background_reading();
    const int failed = SceneRecorder(options).run();
    if (!options.previous_scenes.empty())
        compare_scenes(options.previous_scenes, options.scene_folder, options.screenshot_folder);
    return failed;
}

std::vector<ScenePage> read_scene(const fs::path& folder) {
    std::vector<ScenePage> pages;
    std::ifstream words(folder / kTextFile);
    for (std::string line; std::getline(words, line);)
        pages.push_back({folder / screenshot_name(pages.size() + 1), line});
    return pages;
}

}  // namespace seirinki
