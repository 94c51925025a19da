#pragma once

#include <memory>
#include <string>

#include "ui/framework/ui_button.h"
#include "ui/screens/parts/portrait.h"
#include "ui/screens/party/letters.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The page for renaming a party member. `ScreenRequest::param` contains the member's position in
/// the party and the character. Events can open this page, too.
class Rename : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;
    bool Back() override;
    void DestroyBegin() override;

  private:
    /// Shows the text field over the name or, if the player needs it, the table of letters.
    void start_typing();
    void open_letter_table();  ///< opens the table of letters instead of the text field
    void end_typing();
    void confirm();
    void show_name();

    int character_ = 0;
    std::string name_;
    bool is_typing_ = false;
    std::unique_ptr<StatusPortrait> portrait_;
    std::unique_ptr<UiButton> edit_button_, confirm_button_;
    std::unique_ptr<LetterTable> letters_;
};

}  // namespace seirinki::XdGUI
