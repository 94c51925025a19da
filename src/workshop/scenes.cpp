#include "workshop/scenes.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <set>
#include <stdexcept>

#include "platform/records.h"
#include "runtime/image.h"
#include "runtime/texture.h"
#include "state/game_system.h"
#include "workshop/contact_sheet.h"
#include "workshop/own_game.h"
#include "workshop/play_game.h"
#include "workshop/play_script.h"
#include "workshop/scene_changes.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

constexpr const char* kWords = "words.txt";
constexpr const char* kWay = "000 way";

std::string numbered(const char* format, std::size_t number) {
    char name[32];
    std::snprintf(name, sizeof name, format, number);
    return name;
}
std::string picture_name(std::size_t number) { return numbered("%03zu.png", number); }

void write_scene(const fs::path& folder, const std::vector<ContactSheet::Picture>& pages) {
    fs::create_directories(folder);
    std::ofstream words(folder / kWords);
    for (std::size_t i = 0; i < pages.size(); ++i) {
        rt::write_png(folder / picture_name(i + 1), pages[i].seen);
        std::string line = pages[i].words;
        std::ranges::replace(line, '\n', ' ');
        words << line << '\n';
    }
}

/// Returns the beginning of a text in a form that can be used as a file name.
std::string beginning(std::string words) {
    constexpr std::size_t kBytes = 60;
    const auto continues = [](char byte) { return (byte & 0xC0) == 0x80; };
    std::erase_if(words, [](char c) { return c == '/' || c == '\n'; });
    if (words.size() <= kBytes) return words;
    std::size_t end = kBytes;
    while (continues(words[end])) --end;
    return words.substr(0, end);
}

/// Runs a play file and records its pages. At each question, the game continues with the answer
/// from the play, and also in a forked process for each other answer that wasn't tried yet.
class Filming {
  public:
    explicit Filming(const ProgramOptions& options)
        : options_(options),
          own_(options, start_of(options.play), kSeed),
          game_(own_.machine, own_.host.app(), options.assets / "story", Hand::keys) {
        game_.shut_eyes();
        game_.begins = game_.steady = true;
        game_.chooses = [this](const PlayGame::Question& question) { return split(question); };
        begin_reel();
    }

    int run() {
        int failed = 0;
        try {
            std::ofstream silent;
            play_script(options_.play, own_.machine, own_.names, silent, &game_);
        } catch (const PlayGame::OtherWay&) {
            see_out();
        } catch (const std::exception& error) {
            tell(scene_, error.what());
            failed = 1;
        }
        write_scene(options_.scenes / scene_, game_.end_reel()->pictures());
        // A forked process ends here. Its parent continues with the other answers.
        if (scene_ != kWay) std::_Exit(failed);
        return failed;
    }

  private:
    static constexpr unsigned kSeed = 7;

    void tell(const std::string& scene, const std::string& what) const {
        std::cout << options_.play.stem().string() << ", " << scene << ": " << what << std::endl;
    }
    void begin_reel() { game_.reel(ContactSheet({}, 1, 1, SheetSize::whole)); }

    int split(const PlayGame::Question& question) {
        if (scene_ != kWay) return question.given;
        ++questions_;
        const auto is_new = [&](int answer) {
            return heard_
                .insert(beginning(question.words) + " → " + beginning(question.answers[answer]))
                .second;
        };
        is_new(question.given);
        GameLib& app = own_.host.app();
        for (int answer = 0; answer < static_cast<int>(question.answers.size()); ++answer) {
            if (!is_new(answer)) continue;
            // Wait until all saves are written, because the forked process couldn't finish that.
            read_record(app, record::system);
            const std::string scene = numbered("%03zu ", questions_) + beginning(question.words) +
                                      " → " + beginning(question.answers[answer]);
            if (const pid_t other = fork(); other != 0) {
                int end = 0;
                if (waitpid(other, &end, 0) < 0 || !WIFEXITED(end))
                    tell(scene, "the game has crashed");
                continue;
            }
            scene_ = scene;
            const fs::path games = options_.storage / "other";
            fs::remove_all(games);
            fs::copy(app.sys->mem_path, games, fs::copy_options::recursive);
            app.sys->mem_path = (games / "").string();
            begin_reel();
            return answer;
        }
        return question.given;
    }

    /// Plays a scene to its end. Stops early at a question that can't be answered or a battle that
    /// can't be won.
    void see_out() {
        try {
            game_.see_out();
        } catch (const std::exception& error) {
            tell(scene_, error.what());
        }
    }

    const ProgramOptions& options_;
    OwnGame own_;
    PlayGame game_;
    std::string scene_ = kWay;
    std::size_t questions_ = 0;
    std::set<std::string> heard_;
};

}  // namespace

int film_scenes(ProgramOptions options) {
    // The text is still readable at this size, and filming takes half the time.
    options.width = 568, options.height = 320;
    // After a fork, only the software renderer can continue drawing, and only if no other threads
    // are running.
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    rt::Texture::read_in_turn();
    const int failed = Filming(options).run();
    if (!options.before.empty()) compare_scenes(options.before, options.scenes, options.pictures);
    return failed;
}

std::vector<ScenePage> read_scene(const fs::path& folder) {
    std::vector<ScenePage> pages;
    std::ifstream words(folder / kWords);
    for (std::string line; std::getline(words, line);)
        pages.push_back({folder / picture_name(pages.size() + 1), line});
    return pages;
}

}  // namespace seirinki
