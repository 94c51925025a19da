#pragma once

#include "platform/device_services.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

/// The button that brings the player more star stones, on every screen where something costs them.
class StoneButton : public UiSoftButton {
  public:
    using UiSoftButton::UiSoftButton;

  protected:
    void OtherInit() override {
        UiSoftButton::OtherInit();
        SetText("今日の小袋");
        OnClickAction = [this] {
            Bridge::Sound::PlaySe(app, ESound::OK);
            KakinPointBuyReq(app);
        };
    }
};

}  // namespace seirinki::XdGUI
