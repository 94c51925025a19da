/*
 * Shows the player's screenshots as a list, newest first, and a single one in full screen. A
 * selection in the list starts a short countdown; `Run` counts it down and then loads the picture,
 * and it also compares the folder with the list at intervals. Choosing a row passes only its row
 * number to the full screen view, which reads the folder again and finds the file by the same
 * order from `newest_first`. Deleting waits for the player's answer and then rebuilds the list.
 */
#include "ui/screens/system/screenshots.h"

#include <algorithm>
#include <utility>

#include "messages/system.h"
#include "runtime/ui/image.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/key_input.h"
#include "ui/framework/pages.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Returns when a screenshot was taken, such as "2026年 7月 9日 07:05". Its name ends
/// with the time.
std::string screenshot_time(const std::string& name) {
    // The name must have at least `kTimeDigits` characters. With fewer, the unsigned subtraction
    // would wrap around and `substr` would throw.
    const std::string time = name.substr(name.size() - ScreenShotManager::kTimeDigits);
    // The digits run from the year to the minute without separators, so "202607090705" gives
    // "2026", "07", "09", "07" and "05". Digits after the twelfth are ignored.
    const std::string year = time.substr(0, 4), month = time.substr(4, 2), day = time.substr(6, 2),
                      hour = time.substr(8, 2), minute = time.substr(10, 2);
    // A space takes the place of the zero, so "07" becomes " 7" and keeps two characters, while
    // "10" stays as it is. The hour and the minute keep their zeros.
    const auto without_zero = [](std::string digits) {
        if (digits[0] == '0') digits[0] = ' ';
        return digits;
    };
    return year + "年" + without_zero(month) + "月" + without_zero(day) + "日　" + hour + ":" +
           minute;
}

/// Shows an image as large as possible within `max_size`.
void show_fitted_image(rt::ui::Image& image, const std::shared_ptr<rt::Texture>& texture,
                       rt::Vec2 max_size) {
    // The smaller of the two ratios is the scale, so both sides fit and the proportions stay. An
    // image of 1920 x 1080 in 960 x 600 has the ratios 0.5 and 0.56 and becomes 960 x 540. Small
    // images are enlarged in the same way.
    const rt::Vec2 size(texture->width(), texture->height());
    image.sprite = rt::ui::cut_sprite(texture, {0, 0, size.x, size.y});
    rt::ui::box_of(image.object()).size_offset =
        size * std::min(max_size.x / size.x, max_size.y / size.y);
}

// Reverses the order of `Path()`. The list and the full screen view must both use this order,
// because a row number is all that passes between them.
std::vector<std::string> newest_first(const ScreenShotManager& screenshots) {
    return {screenshots.Path().rbegin(), screenshots.Path().rend()};
}

/// Returns how to take a screenshot with the mouse, the gamepad or the keyboard, depending on which
/// of them the player is using.
std::string_view screenshot_hint(const GameLib& app) {
    if (!Bridge::IsKeyInput(app)) return message::photo_by_mouse;
    return Bridge::KeyInput::is_gamepad_active(app) ? message::photo_by_pad : message::photo_by_key;
}

}  // namespace

void ScreenshotList::Initialize() {
    // The button stays reachable through this pointer because it has to be hidden whenever the
    // list becomes empty.
    delete_button_ = &add_button("delete_sc_button", "削除", InputFocus::SPECIAL_KEY_X,
                                 [this] { confirm_delete(); });
    list_.empty_text = screenshot_hint(app);
    list_.empty_hint = message::photos_stay_in_folder;
    show_list();
}

void ScreenshotList::Setup() {
    ListScreen::Setup();
    delete_button_->Hide(list_.count() == 0);
}

std::vector<std::string> ScreenshotList::entries() const { return newest_first(screenshots_); }

void ScreenshotList::fill_row(UiElementsBaseList& row, const std::string& name) {
    row.GetText("TEXT1")->text = screenshot_time(name);
}

// Runs without loading anything, so moving through the list stays quick. The old picture is hidden
// at once, or it would stand beside the wrong row until the new one is loaded. Every call restarts
// the countdown at 8 frames; a null name sets it to 0, which stops it.
void ScreenshotList::show_details(const std::string* name) {
    constexpr int kLoadDelay = 8;
    screen().object("picture")->set_active(false);
    screen().object("frame")->set_active(name != nullptr);
    screen().get<rt::ui::Text>("frame/TEXT1")->text = "";
    load_delay_ = name ? kLoadDelay : 0;
}

/// Updates the list if screenshots were added or removed while the page is open.
void ScreenshotList::reload_if_changed() {
    // The text of an empty list depends on the device that the player is using.
    const bool hint_changed = list_.empty_text != screenshot_hint(app);
    list_.empty_text = screenshot_hint(app);
    // Only an empty list shows this text, so a change of device doesn't rebuild a list that has
    // rows.
    if (hint_changed && list_.count() == 0) reload();
    // Reads the folder into a second object first. If the names are the same, nothing is touched
    // and the selection and its picture stay.
    ScreenShotManager current(screenshot_folder());
    if (current.Path() == screenshots_.Path()) return;
    // Compared before the move below, which replaces the old names. If one file was added and
    // another removed between two checks, the counts are equal and the selection doesn't jump to
    // the newest.
    const bool has_new_screenshot = current.Path().size() > screenshots_.Path().size();
    screenshots_ = std::move(current);
    reload();
    constexpr int kNewest = 0;
    if (has_new_screenshot) list_.select(kNewest);
    delete_button_->Hide(list_.count() == 0);
}

void ScreenshotList::Run() {
    constexpr int kCheckFrames = 30;
    ++frames_;
    // Reading the folder in every frame would be wasteful, so it happens in every 30th.
    if (frames_ % kCheckFrames == 0) reload_if_changed();
    if (load_delay_ == 0) return;
    --load_delay_;
    // The dereference relies on the countdown running only after `show_details` got a name; after
    // a null name, the delay is 0 and `Run` has already returned.
    if (load_delay_ == 0) show_screenshot(*selected_entry());
}

void ScreenshotList::show_screenshot(const std::string& name) {
    constexpr float kFrameThickness = 3;
    const std::shared_ptr<rt::Texture> texture = screenshots_.ReadTexture(name);
    // The picture is still hidden from `show_details`, so the frame contains just this message.
    if (!texture) {
        screen().get<rt::ui::Text>("frame/TEXT1")->text = message::photo_not_shown;
        return;
    }
    rt::ui::Image& image = *screen().get<rt::ui::Image>("picture");
    // The border takes 3 units on each of two opposite sides, so a frame of 646 x 366 leaves 640 x
    // 360 for the picture.
    show_fitted_image(image, texture,
                      rt::ui::box_of(*screen().object("frame")).size() - 2 * kFrameThickness);
    image.object().set_active(true);
}

void ScreenshotList::on_chosen(const std::string&) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    open_page(app, Page::screenshot, list_.selected());
}

void ScreenshotList::confirm_delete() {
    const std::string* name = selected_entry();
    if (!name) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The callback keeps its own copy of the name, since it runs when the player answers and the
    // pointer may no longer be valid by then. If deleting fails, the list stays as it is.
    Bridge::ask_question(app, this, {.text = message::delete_photo(screenshot_time(*name))},
                         [this, name = *name] {
                             if (!screenshots_.DeleteOne(name))
                                 return show_message(message::photo_not_deleted);
                             reload();
                             delete_button_->Hide(list_.count() == 0);
                         });
}

void ScreenshotView::Initialize() {
    needs_reading_time = true;
    const ScreenShotManager screenshots(screenshot_folder());
    const std::vector<std::string> names = newest_first(screenshots);
    // A negative index becomes a huge unsigned number, so the one comparison below rejects it as
    // well as an index past the end, for example after files were removed. The view then has no
    // picture, but its button still leads back.
    const auto index = static_cast<std::size_t>(requested_index());
    const auto texture = index < names.size() ? screenshots.ReadTexture(names[index]) : nullptr;
    const Mapper button = screen().child("picture_button");
    rt::ui::Image& image = *button.get<rt::ui::Image>("picture");
    image.object().set_active(texture != nullptr);
    // The size that the box has in the layout is the limit; the call then replaces it with the
    // fitted size.
    if (texture) show_fitted_image(image, texture, rt::ui::box_of(image.object()).size());
    screenshot_button_.add(app, button, "", [this] { Bridge::go_back(app); });
}

namespace {

const Screen<ScreenshotList> kPhotos{"Photos"};
const Screen<ScreenshotView> kPhotoView{"PhotoView"};

}  // namespace

}  // namespace seirinki::XdGUI
