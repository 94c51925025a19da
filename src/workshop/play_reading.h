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

/// Runs the game, reads its messages and answers its questions.
class PlayReading : public PlayEyes {
  public:
    PlayReading(rt::Machine& machine, GameLib& app, std::filesystem::path names,
                Hand hand = Hand::keys);
    PlayMenu menu;       ///< finds the way through screens
    bool hasty = false;  ///< gives up sooner when nothing leads on, without looking for the reason

    /// Tests which dots of everything drawn on this map would react to a click, without clicking,
    /// and writes the counts.
    void survey(const std::filesystem::path& things, std::ostream& out);
    /// Reads on to the next question and answers it: by the answer's number, or by part of its
    /// text.
    void answer(const std::string& answer);
    /// Reads messages until the party can walk, a question is asked, or a battle or shop begins.
    void skip();
    /// From now on also writes every page that is read to `out`.
    void read_aloud(std::ostream& out) { listener_ = &out; }
    /// Changes a value or flag as a script would: "4=80", "B[54]=1".
    void set(const std::string& setting);
    /// Starts an event or scene of this map, by name or number, whatever its conditions say.
    void event(const std::string& name);
    /// From now on only draws the frames that `picture` and `film` take.
    void shut_eyes();
    rt::Image picture();
    /// From now on puts a picture of every page and every silence of a scene on sheets, until
    /// `end_reel`. With `read_aloud`, the pictures' numbers stand among the pages.
    void reel(ContactSheet sheet) { reel_ = std::move(sheet); }
    std::optional<ContactSheet> end_reel() { return std::exchange(reel_, std::nullopt); }

    /// Makes pictures repeatable: everything animated shows the same moment, and each scene begins
    /// with the same random numbers and with all strollers at home. Two plays of a scene look the
    /// same, whatever came before.
    bool steady = false;

    struct Question {
        std::string words;
        std::vector<std::string> answers;
        int given = 0;  ///< index of the answer that the play gives
    };
    /// May choose another answer. `answer` then gives that one and throws `OtherWay`, because the
    /// steps that follow no longer fit.
    std::function<int(const Question&)> chooses;
    struct OtherWay {};

  protected:
    void frame();
    void look(bool looks);
    /// Runs frames until the player can do something: walk, read, answer or fight.
    void settle();
    void read_page();
    /// Presses a key, or the pad's button for it, for as long as people do.
    void press(rt::Key key) { hands_.press(key, frame_); }
    void tap(rt::Vec2 pixel) { hands_.tap(pixel, frame_); }
    /// Presses the confirm key; with a finger, taps the upper part of the screen instead.
    void confirm();

    PlayHands& hands_ = menu.hands;
    const PlayHands::Frame frame_ = [this] { frame(); };
    PlayDiary diary_;
    bool blind_ = false;
    std::function<void()> each_frame_;  ///< called after every frame, for example by a film
    std::ostream* listener_ = nullptr;
    std::optional<ContactSheet> reel_;
    std::string reeled_;  ///< the last page that was put on the reel

  private:
    /// Puts the current page on the reel, once its letters and faces are there.
    void reel_page();
    void keep_picture(const std::string& words);
    void hold_still();
    rt::Image steady_picture();

    int silence_ = 0;  ///< frames of a scene without a page
    int fought_ = 0;   ///< frames since the current battle began
    /// For what the random numbers were last reset: 0 a scene, 1 walking, 2 a battle.
    int doing_ = 0;
    int fights_ = 0;  ///< battles since the last page
};

}  // namespace seirinki
