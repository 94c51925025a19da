#pragma once

#include <string>

#include "runtime/ui/image.h"
#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// The large picture of a character. Their sheets are big: only one is held, and who is passed over
/// quickly is never loaded.
class StatusPortrait {
  public:
    StatusPortrait(GameLib& app, const Mapper& mapper);
    ~StatusPortrait();
    StatusPortrait(const StatusPortrait&) = delete;

    void Show(int character);
    /// Shows somebody in ten frames, unless another is asked for until then.
    void Request(int character);
    void Run();

  private:
    GameLib& app;
    Handle<rt::ui::Image> picture_;
    Handle<rt::Object> loading_;
    int wanted_ = -1, wait_ = 0;
    std::string sheet_;
};

}  // namespace seirinki::XdGUI
