#pragma once

#include <filesystem>
#include <iosfwd>
#include <memory>
#include <string>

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
    ~PlayReading();  ///< writes the sheets of pictures that were taken

    PlayMenu menu;  ///< the way through screens

    /// Clicks in thought on everything that is drawn on this map, and writes what stays silent.
    void survey(const std::filesystem::path& things, std::ostream& out);
    /// Reads on to the next question and answers: by number, or by some of the answer's text.
    void answer(const std::string& answer);
    /// Reads messages on until one is free, is asked something, or a battle or shop begins.
    void skip();
    /// From now on every page that is read is written there, too.
    void read_aloud(std::ostream& out) { listener_ = &out; }
    /// From now on every page and every longer silence of scenes is kept on sheets, which lie there
    /// when the play ends. Who also reads aloud finds their numbers among the pages.
    void take_pictures(const std::filesystem::path& file);
    /// Changes a value or flag as a script would: "4=80", "B[54]=1".
    void set(const std::string& setting);
    /// Begins an event or scene of this map, by name or number, whatever its conditions say.
    void event(const std::string& name);
    /// From now on only what `picture` and `film` look at is drawn.
    void shut_eyes();
    rt::Image picture();

  protected:
    void frame();
    void look(bool looks);
    /// Runs frames until the game is where somebody can play on.
    void settle();
    void read_page();
    /// A key, or the pad's button for it.
    void press(rt::Key key, int frames = 2);
    void tap(rt::Vec2 pixel);
    /// What a finger does where others press the key that confirms.
    void confirm();

    PlayHands hands_;
    PlayDiary diary_;
    bool blind_ = false;
    std::ostream* listener_ = nullptr;

  private:
    void take_picture(bool only_if_new = false);

    std::unique_ptr<ContactSheet> camera_;
    int taken_ = 0, silent_ = 0;  ///< pictures; frames without a page since the last of them
};

}  // namespace seirinki
