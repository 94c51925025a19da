#include "ui/screens/parts/portrait.h"

#include "render/sprite_tables.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {
namespace {

/// The patterns of the eyes on the image sheet, in the order in which they are shown. `kOwnEyes`
/// are the open eyes of the portrait itself, over which no other eyes are drawn.
enum EyePattern : int { kOwnEyes, kEyesLookingUp, kClosedEyes, kEyePatterns };

}  // namespace

StatusPortrait::StatusPortrait(GameLib& app, const Mapper& mapper)
    : app(app),
      image_(mapper.get<rt::ui::Image>("cha_bup")),
      eyes_(mapper.get<rt::ui::Image>("cha_bup/eyes")),
      loading_indicator_(mapper.object("NowLoading")) {
    loading_indicator_->set_active(false);
}

StatusPortrait::~StatusPortrait() {
    if (!sheet_.empty()) UiPattern::ReleaseTexture(app, sheet_);
}

void StatusPortrait::Show(int character) {
    delay_frames_ = 0;
    if (loading_indicator_) loading_indicator_->set_active(false);
    if (!image_) return;
    set_eyes(kOwnEyes);
    const std::string sheet = UiPattern::BUP_IMG(character);
    if (sheet != sheet_) {
        image_->sprite = nullptr;
        if (!sheet_.empty()) UiPattern::ReleaseTexture(app, sheet_);
        sheet_ = sheet;
    }
    constexpr int kWholePortrait = 0;
    character_ = character;
    image_->sprite = pattern(kWholePortrait);
    image_->object().set_active(true);
}

/// Returns a part of the portrait's image sheet by its number. Reloads the sheet if needed, because
/// another portrait of the same character may have released it.
SpritePtr StatusPortrait::pattern(int number) const {
    UiPattern::LoadTexture(app, sheet_, UiPattern::bup_ptn(character_));
    return UiPattern::GetSprite(app, sheet_, number);
}

void StatusPortrait::set_eyes(int eyes) {
    eyes_pattern_ = eyes;
    eyes_frames_ = 0;
    eyes_->object().set_active(eyes != kOwnEyes);
    eyes_->sprite = eyes != kOwnEyes ? pattern(eyes) : nullptr;
    if (!eyes_->sprite) return;
    // The table contains the upper left corner of the eyes. Boxes are placed by their centre.
    const FacePositions positions = SYSDAT::face_pos_tbl[character_];
    const rt::Vec2 corner(positions.eyes_x, -positions.eyes_y), size = eyes_->sprite->size;
    rt::ui::Box& box = rt::ui::box_of(eyes_->object());
    box.size_offset = size;
    box.position = corner + rt::Vec2(size.x, -size.y) / 2.0f;
}

void StatusPortrait::Request(int character) {
    constexpr int kDelayFrames = 10;
    requested_character_ = character;
    delay_frames_ = kDelayFrames;
    if (loading_indicator_) loading_indicator_->set_active(true);
    if (image_) image_->object().set_active(false);
}

void StatusPortrait::Run() {
    constexpr int kBlinkFrames = 8, kOpenFrames = 540;
    if (delay_frames_ > 0) {
        --delay_frames_;
        if (delay_frames_ == 0) Show(requested_character_);
        return;
    }
    ++eyes_frames_;
    const int duration = eyes_pattern_ == kClosedEyes ? kBlinkFrames : kOpenFrames;
    if (eyes_frames_ >= duration) set_eyes((eyes_pattern_ + 1) % kEyePatterns);
}

}  // namespace seirinki::XdGUI
