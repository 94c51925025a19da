#pragma once

#include "platform/device_services.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

/// The button for getting more star stones, on the screens of the crafting draw and of the secret
/// room.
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
