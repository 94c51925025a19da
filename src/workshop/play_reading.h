#pragma once

#include <filesystem>
#include <functional>
#include <iosfwd>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/image.h"
#include "workshop/contact_sheet.h"
#include "workshop/play_diary.h"
#include "workshop/play_eyes.h"
#include "workshop/play_hands.h"
#include "workshop/play_menu.h"

namespace seirinki {

/// Runs the game, continues through its messages and answers its questions.
class PlayReading : public PlayEyes {
  public:
    PlayReading(rt::Machine& machine, GameLib& app, std::filesystem::path names,
                Hand hand = Hand::keys);
    PlayMenu menu;       ///< navigates the menus
    bool hasty = false;  ///< fails sooner when the play is stuck, without looking for the reason

    /// Tests how much of each character and object on this map would react to a click, and writes
    /// the counts. Samples points without clicking.
    void survey(const std::filesystem::path& things, std::ostream& out);
    /// Continues to the next question and answers it. `answer` is the answer's number or part of
    /// its text.
    void answer(const std::string& answer);
    /// Continues through messages until the party can walk, a question is asked, or a battle or
    /// shop starts.
    void skip();
    /// From now on, also writes every page of dialogue to `out`.
    void read_aloud(std::ostream& out) { listener_ = &out; }
    /// Sets a value or flag as a script would. For example, "4=80" sets value 4 to 80, and
    /// "B[54]=1" sets flag 54 to 1.
    void set(const std::string& setting);
    /// Starts an event or scene of this map by name or number, ignoring its conditions.
    void event(const std::string& name);
    /// From now on, skips drawing except for the frames that `picture` and `film` capture.
    void shut_eyes();
    rt::Image picture();
    /// From now on until `end_reel`, adds pictures to contact sheets: one for each page of
    /// dialogue, and some of the parts of a scene without dialogue. If `read_aloud` is used, too,
    /// it also writes the number of each picture to its stream.
    void reel(ContactSheet sheet) { reel_ = std::move(sheet); }
    std::optional<ContactSheet> end_reel() { return std::exchange(reel_, std::nullopt); }

    /// Makes pictures reproducible, so that two plays of a scene look the same whatever happened
    /// before. Animations are captured in a fixed frame, and each scene starts with the same random
    /// numbers and with all wandering characters at their starting positions.
    bool steady = false;

    struct Question {
        std::string words;
        std::vector<std::string> answers;
        int given = 0;  ///< index of the answer that the play file gives
    };
    /// Returns the index of the answer to give. If it differs from `Question::given`, `answer`
    /// gives it and then throws `OtherWay`, because the play's next steps no longer apply.
    std::function<int(const Question&)> chooses;
    struct OtherWay {};

  protected:
    void frame();
    void look(bool looks);
    /// Runs frames until the player can walk, read, answer or fight.
    void settle();
    void read_page();
    /// Presses a key, or the corresponding gamepad button, for a realistic time.
    void press(rt::Key key) { hands_.press(key, frame_); }
    void tap(rt::Vec2 pixel) { hands_.tap(pixel, frame_); }
    /// Presses the confirm key, or with touch input taps the upper part of the screen.
    void confirm();

    PlayHands& hands_ = menu.hands;
    const PlayHands::Frame frame_ = [this] { frame(); };
    PlayDiary diary_;
    bool blind_ = false;
    std::function<void()> each_frame_;  ///< called after every frame
    std::ostream* listener_ = nullptr;
    std::optional<ContactSheet> reel_;
    std::string reeled_;  ///< the last page that was added to `reel_`

  private:
    /// Adds the current page to `reel_` after its text and portraits have appeared.
    void reel_page();
    void keep_picture(const std::string& words);
    void hold_still();
    rt::Image steady_picture();

    int silence_ = 0;  ///< number of frames since the last page of a scene
    int fought_ = 0;   ///< frames since the current battle started
    /// What was happening when the random numbers were last reset: 0 = a scene, 1 = walking, 2 = a
    /// battle.
    int doing_ = 0;
    int fights_ = 0;  ///< battles since the last page
};

}  // namespace seirinki
