/*
 * Writes the parts of one list row through the mapper of its template. OtherInit saves the two
 * name colours and hides the optional markers, so it has to run before the setters. The name
 * exists twice, in TEXT1 and TEXT2, and the selection decides which of them is active. Optional
 * parts are looked up at each write and skipped if the template lacks them. Run advances the
 * cursor and the change icons with the frame count.
 */
#include "ui/screens/parts/goods_row.h"

#include <string>
#include <utility>

#include "ui/framework/driver.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {

void GoodsRow::OtherInit() {
    constexpr int kDigits = 2;
    rt::ui::Image* cursor = GetImage("CursorSA");
    Cursor = SelectableCursor(app, cursor, cursor);
    name_colour_ = GetText("name/TEXT1")->colour;
    lit_colour_ = GetText("name/TEXT2")->colour;
    if (m_Mapper.maybe("kosuu_number")) {
        count_ = UiNumberUtility::Make(m_Mapper, "kosuu_number/number", kDigits,
                                       UiNumberResource::GetSprite(app));
    }
    SetEquipIcon(false);
    SetLock(false);
    SetParam("", -1);
}

void GoodsRow::write(std::string_view path, std::string_view text) {
    if (auto* label = m_Mapper.maybe<rt::ui::Text>(path)) label->text = text;
}

void GoodsRow::show(std::string_view path, bool active) {
    if (rt::Object* part = m_Mapper.maybe(path)) part->set_active(active);
}

void GoodsRow::SetIcon(SpritePtr icon) {
    rt::ui::Image& image = *GetImage("item_icon");
    image.sprite = std::move(icon);
    // The test reads image.sprite because `icon` has been moved from. A null sprite hides the
    // image.
    image.object().set_active(image.sprite != nullptr);
}

void GoodsRow::SetName(std::string_view name) {
    write("name/TEXT1", name);
    write("name/TEXT2", name);
}

void GoodsRow::SetHaveValue(int count) { count_.SetNumber(count, 0, 2, UiNumber::ZERO_FILL_MODE); }

void GoodsRow::SetHaveValueActive(bool active) {
    show("kosuu_x", active);
    show("kosuu_number", active);
}

void GoodsRow::SetEquipIcon(bool active) { show("equip_icon", active); }

// The text overload switches the part on, so the test that may hide it has to come last. A value
// of 0 stays visible, while the -1 from OtherInit hides the part.
void GoodsRow::SetParam(std::string_view caption, int value) {
    SetParam(caption, std::to_string(value));
    show("param", value >= 0);
}

void GoodsRow::SetParam(std::string_view caption, std::string_view value) {
    show("param", true);
    write("param/param", caption);
    write("param/TEXT1", value);
}

void GoodsRow::SetLock(bool locked) { show("icon_rock", locked); }

void GoodsRow::SetChanges(std::vector<ConditionIcon> changes) {
    // The icons are built on first use, so a row that never gets changes doesn't need the
    // "changes" part.
    if (!marks_) {
        marks_ = std::make_unique<ConditionRow>(app);
        marks_->places = 2;
        marks_->Initialize(m_Mapper.child("changes"));
        marks_->Root()->set_active(true);
    }
    changes_ = std::move(changes);
}

void GoodsRow::SetGrayDown(bool grey) {
    const rt::Colour colour = Layout::GetFontColor(grey);
    GetImage("buttonS")->colour = GetImage("item_icon")->colour = colour;
    // Both colours are derived from those saved in OtherInit, not from the present ones. Greying a
    // row twice therefore doesn't darken it further, and ungreying restores the template's colour.
    GetText("name/TEXT1")->colour = grey ? Layout::GetFontGrayColor(name_colour_) : name_colour_;
    GetText("name/TEXT2")->colour = grey ? Layout::GetFontGrayColor(lit_colour_) : lit_colour_;
    if (auto* times = m_Mapper.maybe<rt::ui::Image>("kosuu_x")) times->colour = colour;
    count_.SetColor(colour);
}

void GoodsRow::SetSelected(bool selected) {
    IsSelected = selected;
    Cursor.SetMode(selected ? SelectableCursor::Mode::Select : SelectableCursor::Mode::None);
    GetObj("name/TEXT1")->set_active(!selected);
    GetObj("name/TEXT2")->set_active(selected);
}

void GoodsRow::Run() {
    Cursor.Run(Driver::FrameCount(app));
    if (marks_) marks_->ConditionUpdate(Driver::FrameCount(app), changes_);
}

}  // namespace seirinki::XdGUI
