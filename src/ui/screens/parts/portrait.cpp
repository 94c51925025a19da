#include "ui/screens/parts/portrait.h"

#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {

StatusPortrait::StatusPortrait(GameLib& app, const Mapper& mapper)
    : app(app),
      picture_(mapper.get<rt::ui::Image>("cha_bup")),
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
    const std::string sheet = UiPattern::BUP_IMG(character);
    if (sheet != sheet_) {
        picture_->sprite = nullptr;
        if (!sheet_.empty()) UiPattern::ReleaseTexture(app, sheet_);
        sheet_ = sheet;
        UiPattern::LoadTexture(app, sheet, UiPattern::bup_ptn(character));
    }
    picture_->sprite = UiPattern::GetSprite(app, sheet, 0);
    picture_->object().set_active(true);
}

void StatusPortrait::Request(int character) {
    constexpr int kWait = 10;
    wanted_ = character;
    wait_ = kWait;
    if (loading_) loading_->set_active(true);
    if (picture_) picture_->object().set_active(false);
}

void StatusPortrait::Run() {
    if (wait_ > 0 && --wait_ == 0) Show(wanted_);
}

}  // namespace seirinki::XdGUI
