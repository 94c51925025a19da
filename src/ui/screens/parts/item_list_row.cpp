/*
 * Maps the contents of one list row onto the widgets of its template. OtherInit comes first: it
 * creates the cursor and the count, saves the name colours that SetGrayDown later starts from, and
 * hides the markers and the value. After that the setters can be called in any order, since each
 * one changes its own parts. Run is the per-frame step that moves the cursor and the change icons
 * on.
 */
#include "ui/screens/parts/item_list_row.h"

#include <string>
#include <utility>

#include "ui/framework/driver.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {
namespace {

// The number widget is built with this many digits and SetNumber is given the same figure, so both
// have to change together.
constexpr int kCountDigits = 2;

}  // namespace

void ItemListRow::OtherInit() {
    rt::ui::Image* cursor = GetImage("CursorSA");
    Cursor = SelectableCursor(app, cursor);
    name_colour_ = GetText("name/TEXT1")->colour;
    selected_name_colour_ = GetText("name/TEXT2")->colour;
    if (m_Mapper.find("kosuu_number")) {
        count_ = UiNumberUtility::Make(m_Mapper, "kosuu_number/number", kCountDigits,
                                       UiNumberResource::GetSprite(app));
    }
    // A new row starts without markers and value, whatever state the template has them in.
    SetEquipIcon(false);
    SetLock(false);
    HideParam();
}

// Does nothing if the template lacks the label. Parts fetched with GetText or GetImage are used
// without such a test, so each template must have them.
void ItemListRow::set_text(std::string_view path, std::string_view text) {
    if (auto* label = m_Mapper.find<rt::ui::Text>(path)) label->text = text;
}

void ItemListRow::set_visible(std::string_view path, bool active) {
    if (rt::Object* part = m_Mapper.find(path)) part->set_active(active);
}

void ItemListRow::SetIcon(SpritePtr icon) {
    rt::ui::Image& image = *GetImage("item_icon");
    image.sprite = std::move(icon);
    image.object().set_active(image.sprite != nullptr);
}

void ItemListRow::SetName(std::string_view name) {
    set_text("name/TEXT1", name);
    set_text("name/TEXT2", name);
}

void ItemListRow::SetHaveValue(int count) {
    constexpr int kFirstPlace = 0;
    count_.SetNumber(count, kFirstPlace, kCountDigits, UiNumber::ZERO_FILL_MODE);
}

void ItemListRow::SetHaveValueActive(bool active) {
    set_visible("kosuu_x", active);
    set_visible("kosuu_number", active);
}

void ItemListRow::SetEquipIcon(bool active) { set_visible("equip_icon", active); }

// The value is shown whatever its sign; -3 appears as "-3". To remove the part, call HideParam.
void ItemListRow::SetParam(std::string_view caption, int value) {
    SetParam(caption, std::to_string(value));
}

void ItemListRow::SetParam(std::string_view caption, std::string_view value) {
    set_visible("param", true);
    set_text("param/param", caption);
    set_text("param/TEXT1", value);
}

void ItemListRow::HideParam() { set_visible("param", false); }

void ItemListRow::SetLock(bool locked) { set_visible("icon_rock", locked); }

void ItemListRow::SetChanges(std::vector<ConditionIcon> changes) {
    // Created at the first call, so that templates without a "changes" part work as long as no
    // changes are set. Later calls just replace the icons that Run passes on.
    if (!change_icons_) {
        change_icons_ = std::make_unique<ConditionRow>(app);
        change_icons_->slot_count = 2;
        change_icons_->Initialize(m_Mapper.child("changes"));
        change_icons_->Root()->set_active(true);
    }
    changes_ = std::move(changes);
}

void ItemListRow::SetGrayDown(bool grey) {
    const rt::Colour colour = Layout::GetFontColor(grey);
    GetImage("buttonS")->colour = GetImage("item_icon")->colour = colour;
    // Starts from the saved colours rather than the current ones, so repeated calls with the same
    // flag give the same result.
    GetText("name/TEXT1")->colour = grey ? Layout::GetFontGrayColor(name_colour_) : name_colour_;
    GetText("name/TEXT2")->colour =
        grey ? Layout::GetFontGrayColor(selected_name_colour_) : selected_name_colour_;
    if (auto* times_sign = m_Mapper.find<rt::ui::Image>("kosuu_x")) times_sign->colour = colour;
    count_.SetColor(colour);
}

void ItemListRow::SetSelected(bool selected) {
    IsSelected = selected;
    Cursor.SetMode(selected ? SelectableCursor::Mode::Select : SelectableCursor::Mode::None);
    // Exactly one of the two name labels is active at a time, which is why SetName writes both.
    GetObj("name/TEXT1")->set_active(!selected);
    GetObj("name/TEXT2")->set_active(selected);
}

void ItemListRow::Run() {
    Cursor.Run(Driver::FrameCount(app));
    if (change_icons_) change_icons_->ConditionUpdate(Driver::FrameCount(app), changes_);
}

}  // namespace seirinki::XdGUI
