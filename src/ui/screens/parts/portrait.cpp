#include "ui/screens/parts/portrait.h"

#include "render/sprite_tables.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {

StatusPortrait::StatusPortrait(GameLib& app, const Mapper& mapper)
    : app(app),
      picture_(mapper.get<rt::ui::Image>("cha_bup")),
      eyes_(mapper.get<rt::ui::Image>("cha_bup/eyes")),
      loading_(mapper.object("NowLoading")) {
    loading_->set_active(false);
}

StatusPortrait::~StatusPortrait() {
    if (!sheet_.empty()) UiPattern::ReleaseTexture(app, sheet_);
}

void StatusPortrait::Show(int character) {
    wait_ = 0;
    if (loading_) loading_->set_active(false);
    if (!picture_) return;
    look(0);
    const std::string sheet = UiPattern::BUP_IMG(character);
    if (sheet != sheet_) {
        picture_->sprite = nullptr;
        if (!sheet_.empty()) UiPattern::ReleaseTexture(app, sheet_);
        sheet_ = sheet;
    }
    shown_ = character;
    picture_->sprite = pattern(0);
    picture_->object().set_active(true);
}

/// Returns a part of the portrait's image sheet by its number. Reloads the sheet if needed, because
/// another portrait of the same character may have released it.
SpritePtr StatusPortrait::pattern(int number) const {
    UiPattern::LoadTexture(app, sheet_, UiPattern::bup_ptn(shown_));
    return UiPattern::GetSprite(app, sheet_, number);
}

void StatusPortrait::look(int eyes) {
    look_ = eyes;
    frames_ = 0;
    eyes_->object().set_active(eyes > 0);
    eyes_->sprite = eyes > 0 ? pattern(eyes) : nullptr;
    if (!eyes_->sprite) return;
    const FacePlace place = SYSDAT::face_pos_tbl[shown_];
    rt::ui::Box& box = rt::ui::box_of(eyes_->object());
    const rt::Vec2 corner(place.eyes_x, -place.eyes_y), size = eyes_->sprite->size;
    box.stored_size = size;
    box.position = corner + rt::Vec2(size.x, -size.y) / 2.0f;
}

void StatusPortrait::Request(int character) {
    constexpr int kWait = 10;
    wanted_ = character;
    wait_ = kWait;
    if (loading_) loading_->set_active(true);
    if (picture_) picture_->object().set_active(false);
}

void StatusPortrait::Run() {
    constexpr int kLooks = 3, kClosed = 2, kBlink = 8, kNineSeconds = 540;
    if (wait_ > 0) {
        if (--wait_ == 0) Show(wanted_);
        return;
    }
    if (++frames_ >= (look_ == kClosed ? kBlink : kNineSeconds)) look((look_ + 1) % kLooks);
}

}  // namespace seirinki::XdGUI
