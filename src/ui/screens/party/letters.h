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

    std::function<void(std::string)> on_closed;

    void Open(const std::string& name);
    /// Hides the table and passes the name to `on_closed`.
    void Close();
    bool is_open() const { return is_open_; }
    void Run();

  private:
    void switch_alphabet();  ///< switches to the next kind of letters
    void add_letter(int cell);
    void erase_letter();
    void update_letters();

    GameLib& app;
    int layer_;
    bool is_open_ = false, has_focus_links_ = false;
    std::size_t alphabet_ = 0;
    std::u32string name_;
    Handle<rt::Object> root_;
    std::vector<std::unique_ptr<UiButton>> letters_;
    UiSoftButton alphabet_button_{app}, erase_button_{app}, confirm_button_{app};
};

}  // namespace seirinki::XdGUI
