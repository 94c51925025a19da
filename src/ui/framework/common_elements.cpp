/*
 * Fills in and shows elements found by fixed template paths. An element that isn't found is
 * skipped, so a screen may call these functions for parts that its template lacks. Only the shadow
 * leaves something behind that runs later: a tap handler, which depends on the flag
 * `m_isNextSelect` in the driver's state.
 */
#include "ui/framework/common_elements.h"

#include <string>
#include <utility>

#include "runtime/ui/image.h"
#include "runtime/ui/text.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"

namespace seirinki::XdGUI::UtilityUI {
namespace {

void set_text_at(const Mapper& mapper, std::string_view path, std::string_view text) {
    if (auto* label = mapper.get<rt::ui::Text>(path)) label->text = text;
}

void set_visible_at(const Mapper& mapper, std::string_view path, bool active) {
    if (rt::Object* object = mapper.object(path)) object->set_active(active);
}

}  // namespace

rt::ui::Text* GetTitleTextObj(const Mapper& mapper) {
    return mapper.get<rt::ui::Text>("title/TEXT1");
}

void SetTitleText(const Mapper& mapper, std::string_view setText) {
    set_text_at(mapper, "title/TEXT1", setText);
}

void SetTitleIcon(const Mapper& mapper, SpritePtr setSprite) {
    SetTitleIcon(mapper, "menu_icon/title_icon", std::move(setSprite));
}

void SetTitleIcon(const Mapper& mapper, std::string_view path, SpritePtr setSprite) {
    if (auto* image = mapper.get<rt::ui::Image>(path)) image->sprite = std::move(setSprite);
}

void SetTitleTextSub(const Mapper& mapper, std::string_view powText, std::string_view waitText,
                     std::string_view mpText) {
    set_text_at(mapper, "detail_icon/category1/TEXT2", powText);
    set_text_at(mapper, "detail_icon/category2/TEXT2", waitText);
    set_text_at(mapper, "detail_icon/category3/TEXT2", mpText);
}

void SetTitleIconSubActive(const Mapper& mapper, bool spActive) {
    // The two panels get opposite states, so one call switches between them.
    set_visible_at(mapper, "detail_icon/category3/sp_panel", spActive);
    set_visible_at(mapper, "detail_icon/category3/mp_panel", !spActive);
}

void TapBackShadowInit(GameLib& app, const Mapper& mapper, std::function<void()> action) {
    rt::Object* shadow = mapper.object("Shadow");
    // Without the element, `action` is dropped and no tap area is set up.
    if (!shadow) return;
    Driver::SetRectTransformWindow(app, *shadow);
    shadow->set_active(true);
    Driver::SetBorderOutTapArea(app, *shadow, [&app, action = std::move(action)] {
        // Reading and clearing the flag in one step keeps one press from counting for a later
        // release, even if `action` is empty. The handler holds `app` by reference, so `app` must
        // outlive it.
        const bool began_on_shadow = std::exchange(Driver::state(app).m_isNextSelect, false);
        if (began_on_shadow && action) action();
    });
}

}  // namespace seirinki::XdGUI::UtilityUI
