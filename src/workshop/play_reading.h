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

/// Lets the game go on, and reads and answers what it says.
class PlayReading : public PlayEyes {
  public:
    PlayReading(rt::Machine& machine, GameLib& app, std::filesystem::path names,
                Hand hand = Hand::keys);
    PlayMenu menu;       ///< the way through screens
    bool hasty = false;  ///< doesn't wait where nothing leads on, nor looks why

    /// Clicks in thought on everything that is drawn on this map, and writes what stays silent.
    void survey(const std::filesystem::path& things, std::ostream& out);
    /// Reads on to the next question and answers: by number, or by some of the answer's text.
    void answer(const std::string& answer);
    /// Reads messages on until one is free, is asked something, or a battle or shop begins.
    void skip();
    /// From now on every page that is read is written there, too.
    void read_aloud(std::ostream& out) { listener_ = &out; }
    /// Changes a value or flag as a script would: "4=80", "B[54]=1".
    void set(const std::string& setting);
    /// Begins an event or scene of this map, by name or number, whatever its conditions say.
    void event(const std::string& name);
    /// From now on only what `picture` and `film` look at is drawn.
    void shut_eyes();
    rt::Image picture();
    /// From now on every page and every silence of a scene is put on sheets, until `end_reel`. Who
    /// also reads aloud finds the pictures' numbers among the pages.
    void reel(ContactSheet sheet) { reel_ = std::move(sheet); }
    std::optional<ContactSheet> end_reel() { return std::exchange(reel_, std::nullopt); }

    /// Pictures show everything in the same moment, and each scene begins with the same luck and
    /// all strollers at home: two plays of it look the same, whatever came before.
    bool steady = false;

    struct Question {
        std::string words;
        std::vector<std::string> answers;
        int given = 0;  ///< which of them
    };
    /// May choose another answer. Then `answer` gives that and throws `OtherWay`: the steps that
    /// follow no longer fit.
    std::function<int(const Question&)> chooses;
    struct OtherWay {};

  protected:
    void frame();
    void look(bool looks);
    /// Runs frames until the game is where somebody can play on.
    void settle();
    void read_page();
    /// A key, or the pad's button for it, for as long as people do.
    void press(rt::Key key) { hands_.press(key, frame_); }
    void tap(rt::Vec2 pixel) { hands_.tap(pixel, frame_); }
    /// What a finger does where others press the key that confirms.
    void confirm();

    PlayHands& hands_ = menu.hands;
    const PlayHands::Frame frame_ = [this] { frame(); };
    PlayDiary diary_;
    bool blind_ = false;
    std::function<void()> each_frame_;  ///< what a film does meanwhile
    std::ostream* listener_ = nullptr;
    std::optional<ContactSheet> reel_;
    std::string reeled_;  ///< the last page on it

  private:
    /// The page that stands, when its letters and faces are there.
    void reel_page();
    void keep_picture(const std::string& words);
    void hold_still();
    rt::Image steady_picture();

    int silence_ = 0;  ///< frames of a scene without a page
    int fought_ = 0;   ///< frames of the battle that goes on
    int doing_ = 0;    ///< what luck was last held for
    int fights_ = 0;   ///< since the last page
};

}  // namespace seirinki
