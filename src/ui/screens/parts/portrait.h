#pragma once

#include <string>

#include "runtime/ui/image.h"
#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// The large portrait of a character, who blinks and looks up now and then. The textures are large,
/// so only one is kept loaded, and a character that the player quickly skips isn't loaded at all.
class StatusPortrait {
  public:
    StatusPortrait(GameLib& app, const Mapper& mapper);
    ~StatusPortrait();
    StatusPortrait(const StatusPortrait&) = delete;

    void Show(int character);
    /// Shows a character after ten frames, unless another character is requested before that.
    void Request(int character);
    void Run();

  private:
    void set_eyes(int eyes);
    rt::ui::SpritePtr pattern(int number) const;

    GameLib& app;
    Handle<rt::ui::Image> image_, eyes_;
    Handle<rt::Object> loading_indicator_;
    int character_ = 0, requested_character_ = -1, delay_frames_ = 0;
    int eyes_frames_ = 0;   ///< frames since the look changed
    int eyes_pattern_ = 0;  ///< pattern of the eyes, or 0 for the eyes of the portrait itself
    std::string sheet_;
};

}  // namespace seirinki::XdGUI
