/*
 * Lists the saved screenshots with a preview of the selected one, and shows a single picture on a
 * page of its own. The order comes from `newest_first` on both pages, because the list hands over
 * nothing but a row number and `PhotoView` looks the picture up again. `saved_` holds the folder
 * as it was last read, and `look_again` replaces it when the files differ. The preview lags behind
 * the selection: `tell` clears it and starts a countdown, and `Run` reads the picture when that
 * ends.
 */
#include "ui/screens/system/photos.h"

#include <algorithm>
#include <utility>

#include "runtime/ui/image.h"
#include "say/system.h"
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

/// Returns when a picture was taken, such as "2026年 7月 9日 07:05". The name of the picture ends
/// with the time.
std::string when_taken(const std::string& name) {
    // The name has to be at least `kTimeDigits` long, or the start passed to `substr` would wrap
    // around. The digits are year, month, day, hour and minute, so "202607090705" at the start of
    // `time` reads 2026, 07, 09, 07, 05.
    const std::string time = name.substr(name.size() - ScreenShotManager::kTimeDigits);
    // Replaces a leading zero by a space, so that "07" becomes " 7" and keeps its width. The hour
    // and the minute don't go through this and keep their zeros.
    const auto number = [&](std::size_t at) {
        std::string digits = time.substr(at, 2);
        if (digits[0] == '0') digits[0] = ' ';
        return digits;
    };
    return time.substr(0, 4) + "年" + number(4) + "月" + number(6) + "日　" + time.substr(8, 2) +
           ":" + time.substr(10, 2);
}

/// Shows a picture as large as possible within `room`.
void fit_picture(rt::ui::Image& image, const std::shared_ptr<rt::Texture>& picture, rt::Vec2 room) {
    // The smaller of the two ratios keeps the proportions and fits both sides. A picture of 1920 x
    // 1080 in a room of 480 x 300 has the ratios 0.25 and 0.28, and becomes 480 x 270. A small
    // picture is enlarged.
    const rt::Vec2 size(picture->width(), picture->height());
    image.sprite = rt::ui::cut_sprite(picture, {0, 0, size.x, size.y});
    rt::ui::box_of(image.object()).stored_size = size * std::min(room.x / size.x, room.y / size.y);
}

std::vector<std::string> newest_first(const ScreenShotManager& saved) {
    return {saved.Path().rbegin(), saved.Path().rend()};
}

/// Returns how to take a picture with the mouse, the gamepad or the keyboard, depending on which of
/// them the player is using.
std::string_view how_to_take_one(const GameLib& app) {
    return !Bridge::IsKeyInput(app)        ? say::photo_by_mouse
           : Bridge::KeyInput::is_pad(app) ? say::photo_by_pad
                                           : say::photo_by_key;
}

}  // namespace

void Photos::Initialize() {
    delete_ = &add_button("delete_sc_button", "削除", InputFocus::SPECIAL_KEY_X,
                          [this] { ask_to_delete(); });
    // `look_again` later compares this text with a new one to notice that the player has changed
    // the input device.
    list_.empty_text = how_to_take_one(app);
    list_.how_to_fill = say::photos_stay_in_folder;
    show();
}

void Photos::Setup() {
    ListScreen::Setup();
    delete_->Hide(list_.count() == 0);
}

std::vector<std::string> Photos::things() const { return newest_first(saved_); }

void Photos::write(UiElementsBaseList& row, const std::string& name) {
    row.GetText("TEXT1")->text = when_taken(name);
}

// Clears the preview for a newly selected row; null means that there is none, which also stops the
// countdown.
void Photos::tell(const std::string* name) {
    constexpr int kCalm = 8;
    screen().object("picture")->set_active(false);
    screen().object("frame")->set_active(name != nullptr);
    screen().get<rt::ui::Text>("frame/TEXT1")->text = "";
    // A further call starts the countdown again, so pictures that the player only scrolls past
    // aren't read. After 8, the eighth `Run` shows the picture.
    wait_ = name ? kCalm : 0;
}

/// Updates the list if pictures were added or removed while the page is open.
void Photos::look_again() {
    ScreenShotManager now(screenshot_folder());
    // Has to be compared before the next line overwrites the old text. The hint matters only to an
    // empty list, so only that is rebuilt for it.
    const bool other_hand = list_.empty_text != how_to_take_one(app);
    list_.empty_text = how_to_take_one(app);
    if (other_hand && list_.count() == 0) reload();
    if (now.Path() == saved_.Path()) return;
    // Must be worked out before `saved_` is replaced. With more pictures than before, the
    // selection goes to row 0, where the newest one is.
    const bool more = now.Path().size() > saved_.Path().size();
    saved_ = std::move(now);
    reload();
    if (more) list_.select(0);
    delete_->Hide(list_.count() == 0);
}

void Photos::Run() {
    constexpr int kHalfSecond = 30;
    if (++frames_ % kHalfSecond == 0) look_again();
    // The countdown starts only for a name that isn't null. `thing()` is dereferenced here, so
    // whatever empties the list has to stop the countdown through `tell(nullptr)`.
    if (wait_ > 0 && --wait_ == 0) show_picture(*thing());
}

void Photos::show_picture(const std::string& name) {
    constexpr float kFrame = 3;
    const std::shared_ptr<rt::Texture> picture = saved_.ReadTexture(name);
    // The picture itself is still hidden by `tell`, so only the message appears in the frame.
    if (!picture) {
        screen().get<rt::ui::Text>("frame/TEXT1")->text = say::photo_not_shown;
        return;
    }
    rt::ui::Image& image = *screen().get<rt::ui::Image>("picture");
    fit_picture(image, picture, rt::ui::box_of(*screen().object("frame")).size() - 2 * kFrame);
    image.object().set_active(true);
}

void Photos::chosen(const std::string&) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    open_page(app, Page::photo, list_.selected());
}

void Photos::ask_to_delete() {
    const std::string* name = thing();
    if (!name) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The question stays open while `Run` may reload the list, so the callback keeps a copy of the
    // name instead of the pointer from `thing()`.
    Bridge::ask(app, this, {.text = say::delete_photo(when_taken(*name))}, [this, name = *name] {
        if (!saved_.DeleteOne(name)) return say(say::photo_not_deleted);
        reload();
        delete_->Hide(list_.count() == 0);
    });
}

void PhotoView::Initialize() {
    wants_reading = true;
    const ScreenShotManager saved(screenshot_folder());
    const std::vector<std::string> names = newest_first(saved);
    // The phase is the row chosen in `Photos`. A negative phase turns into a huge number in this
    // cast, so the range check below rejects it as well, and the page opens without a picture.
    const auto number = static_cast<std::size_t>(Bridge::GetPhase(app, Layer));
    const auto picture = number < names.size() ? saved.ReadTexture(names[number]) : nullptr;
    const Mapper all = screen().child("picture_button");
    rt::ui::Image& image = *all.get<rt::ui::Image>("picture");
    image.object().set_active(picture != nullptr);
    // The room is the size that the image has before `fit_picture` changes it.
    if (picture) fit_picture(image, picture, rt::ui::box_of(image.object()).size());
    all_.add(app, all, "", [this] { Bridge::go_back(app); });
}

namespace {

const Screen<Photos> kPhotos{"Photos"};
const Screen<PhotoView> kPhotoView{"PhotoView"};

}  // namespace

}  // namespace seirinki::XdGUI
