#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ui/framework/soft_button.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

/// A table of letters for entering a name without a keyboard. In the template it is the object
/// "letters".
class LetterTable {
  public:
    LetterTable(GameLib& app, const Mapper& screen, int layer);

    std::function<void(std::string)> on_done;

    void Open(const std::string& name);
    /// Hides the table and passes the name to `on_done`.
    void Close();
    bool open() const { return open_; }
    void Run();

  private:
    void turn();  ///< switches to the next kind of letters
    void put(int place);
    void erase();
    void show();

    GameLib& app;
    int layer_;
    bool open_ = false, linked_ = false;
    std::size_t kind_ = 0;
    std::u32string name_;
    Handle<rt::Object> root_;
    std::vector<std::unique_ptr<UiButton>> letters_;
    UiSoftButton other_{app}, erase_{app}, done_{app};
};

}  // namespace seirinki::XdGUI
