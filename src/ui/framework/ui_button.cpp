/*
 * Wraps a button of a template: the constructor looks up its parts among the children, remembers
 * the captions' normal colours and puts the button into its unfocused look. Since parts may be
 * missing, the setters check their handles and skip what isn't there. Focus shows through cursor
 * objects and through swapping the first caption for the second, while greying out works by colour
 * and leaves the listeners connected. The variants at the end build on this and replace some
 * setters with their own.
 */
#include "ui/framework/ui_button.h"

#include "ui/framework/driver.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI {
namespace {

void set_visible(const Handle<rt::Object>& object, bool active) {
    if (object) object->set_active(active);
}

template <class Part>
void set_visible(const Handle<Part>& part, bool active) {
    if (part) part->object().set_active(active);
}

void write_label(const Handle<rt::ui::Text>& label, std::string_view text) {
    if (label) label->text = text;
}

// Takes the normal colour from the caller instead of reading the label, so greying twice doesn't
// darken it twice and the old colour can be restored.
void set_greyed_out(const Handle<rt::ui::Text>& label, const rt::Colour& normal, bool isGray) {
    if (label) label->colour = isGray ? Layout::GetFontGrayColor(normal) : normal;
}

}  // namespace

UiButton::UiButton(GameLib& app, rt::Object& object, int id, UiButtonMode mode)
    : app(app), root_(object), mode_(mode) {
    Id = id;
    Button = object.get<rt::ui::Button>();
    m_buttonAnime = object.get<ButtonAnimePushMove>();
    // Has to come before the rest of the constructor, which builds the cursors from the images
    // found here and reads the captions' colours.
    bind_children(object);
    Cursor = SelectableCursor(app, CursorImg.get());
    rt::ui::Image* select = CursorSelectObj ? CursorSelectObj->get<rt::ui::Image>() : nullptr;
    CursorSelect = SelectableCursor(app, select);
    if (Text) DefaultTextColor = Text->colour;
    if (Text2) DefaultTextColor2 = Text2->colour;
    if (Text3) DefaultTextColor3 = Text3->colour;
    if (Button && ActImage) Button->state_image = ActImage;
    SetCursor(false);
    SetSelected(false);
}

void UiButton::bind_children(rt::Object& object) {
    for (rt::Object* child : object.children()) bind_child(*child);
}

void UiButton::bind_child(rt::Object& child) {
    const std::string& name = child.name;
    rt::ui::Image* image = child.get<rt::ui::Image>();
    if (name == "icon" && !IconImg) IconImg = image;
    if (name == "emoji" && mode_.isEmojiBtn && !TextImg) TextImg = image;
    if (mode_.isBtnText) {
        rt::ui::Text* text = child.get<rt::ui::Text>();
        // Takes the first text whatever its name, so the main caption must precede "TEXT2" among
        // the children. Otherwise `Text` and `Text2` would be the same element, and
        // `SetActiveText(false)` would show it and hide it again.
        if (text && !Text) Text = text;
        if (name == "TEXT2" && !Text2) Text2 = text;
        if (name == "TEXT3" && !Text3) Text3 = text;
    }
    if ((name == "CursorSA" || name == "cursorSA") && !CursorObj && image) {
        CursorImg = image;
        CursorObj = child;
    }
    if (name == "CursorSA_S" && !CursorSelectObj) CursorSelectObj = child;
    if (name == "CursorSA_L" && mode_.isLockBace && !CursorLockObj) CursorLockObj = child;
    if (name == "count") bind_counter(child);
    // The name doesn't matter here: an icon or cursor placed before the main image would be taken
    // instead.
    if (image && !ActImage) ActImage = image;  // the first child with an image
}

/// Finds the texts that show the progress in learning a skill: "TEXT1" shows the current number,
/// "TEXT2" the maximum.
void UiButton::bind_counter(rt::Object& counter) {
    for (rt::Object* child : counter.children()) {
        rt::ui::Text* text = child->get<rt::ui::Text>();
        if (child->name == "TEXT1") SkillLearningNumText = text;
        if (child->name == "TEXT2") SkillLearningMaxText = text;
        if (child->name == "slash" && text) text->text = "/Max";
    }
}

void UiButton::SetActive(bool active) { set_visible(root_, active); }

void UiButton::SetText(std::string_view text) {
    write_label(Text, text);
    write_label(Text2, text);
}

void UiButton::SetFontSize(float size) {
    for (const auto& label : {Text, Text2}) {
        if (label) label->font_size = size;
    }
}

void UiButton::SetFontAlignment(rt::AlignX x, rt::AlignY y) {
    for (const auto& label : {Text, Text2}) {
        if (!label) continue;
        label->align_x = x;
        label->align_y = y;
    }
}

void UiButton::MoveTextPosY(float moveY) {
    if (!Text) return;
    Text->box().position.y += moveY;
    // Copies the whole position, so the second caption also takes over x. The move is relative:
    // two calls with 4 add up to 8.
    if (Text2) Text2->box().position = Text->box().position;
}

void UiButton::SetIconImg(int index) {
    UiPattern::LoadTexture(app, UiPattern::NSYS00_IMG, UiPattern::nsys00_ptn);
    SetIconImg(UiPattern::GetSprite(app, UiPattern::NSYS00_IMG, index));
}
void UiButton::SetIconImg(SpritePtr sprite) {
    if (IconImg) IconImg->sprite = std::move(sprite);
}
void UiButton::SetIconImgActive(bool active) { set_visible(IconImg, active); }

void UiButton::SetTextImg(int index) {
    UiPattern::LoadTexture(app, UiPattern::SYS04_IMG, UiPattern::sys04_ptn);
    SetTextImg(UiPattern::GetSprite(app, UiPattern::SYS04_IMG, index));
}
void UiButton::SetTextImg(SpritePtr sprite) {
    if (TextImg) TextImg->sprite = std::move(sprite);
}
void UiButton::SetTextImgActive(bool active) { set_visible(TextImg, active); }

void UiButton::SetSkillLearningNumText(std::string_view text) {
    write_label(SkillLearningNumText, text);
}
void UiButton::SetSkillLearningMaxText(std::string_view text) {
    write_label(SkillLearningMaxText, text);
}

void UiButton::SetSelected(bool selected, bool isTextActiveOnly) {
    IsSelected = selected;
    // Gaining the focus this way swaps the captions but leaves the cursor's mode alone. Losing it
    // resets the cursor in either case.
    const bool only_changes_text = selected && isTextActiveOnly;
    if (!only_changes_text) {
        using Mode = SelectableCursor::Mode;
        Cursor.SetMode(selected ? Mode::Select : Mode::None);
        // Applies the current frame at once instead of waiting for the next `Run`.
        if (selected) Cursor.Run(Driver::FrameCount(app));
    }
    if (Text2) SetActiveText(selected);
}

void UiButton::SetCursor(bool active, bool isNonTextChg) {
    set_visible(isSelectMode ? CursorSelectObj : CursorObj, active);
    // The two markers exclude each other. Hiding the cursor later doesn't bring the lock marker
    // back; that takes another `SetCursorLock(true)`.
    if (active) set_visible(CursorLockObj, false);
    // Without a second caption, swapping would hide the first one and show nothing in its place.
    if (!isNonTextChg && Text2) SetActiveText(active);
}

void UiButton::SetCursorLock(bool active) {
    set_visible(CursorLockObj, active);
    if (active) set_visible(CursorObj, false);
    if (Text2) SetActiveText(active);
}

void UiButton::SetSelectMode(bool active) {
    const bool has_visible_cursor =
        CursorObj && CursorSelectObj && (CursorObj->active() || CursorSelectObj->active());
    // Swaps the cursors only if one is on show. Otherwise just the flag changes, and the next
    // `SetCursor` picks the object by it.
    if (has_visible_cursor) {
        CursorSelectObj->set_active(active);
        CursorObj->set_active(!active);
        using Mode = SelectableCursor::Mode;
        CursorSelect.SetMode(active ? Mode::Select : Mode::None);
    }
    isSelectMode = active;
}

void UiButton::SetActiveText(bool active) {
    set_visible(Text, !active);
    set_visible(Text2, active);
}

void UiButton::Run() {
    const int frame = Driver::FrameCount(app);
    Cursor.Run(frame);
    CursorSelect.Run(frame);
}

void UiButton::SetInteractable(bool active, bool isCursor) {
    const rt::Colour tint = Layout::GetFontColor(!active);
    if (ActImage) ActImage->colour = tint;
    // Captions take precedence: a button with both modes set, such as `UiButtonList`, doesn't get
    // its icon and emoji tinted here.
    if (mode_.isBtnText) {
        set_greyed_out(Text, DefaultTextColor, !active);
        set_greyed_out(Text2, DefaultTextColor2, !active);
        set_greyed_out(Text3, DefaultTextColor3, !active);
    } else if (mode_.isEmojiBtn) {
        if (IconImg) IconImg->colour = tint;
        if (TextImg) TextImg->colour = tint;
    }
    // Checks for a visible cursor first because `SetCursor(false)` also switches back to the first
    // caption, which would be wrong for a button that shows only its lock marker.
    if (isCursor && !active && CursorObj && CursorObj->active()) SetCursor(false);
}

void UiButton::SetOnClickListener(std::function<void(int)> action) {
    // The listener keeps `this`, so the button must stay at its address for as long as the
    // listener can run. The press is recorded before the action, which may itself move the focus.
    add_click_listener(Button, [this, action = std::move(action)](int id) {
        InputFocus::remember_pressed_button(app, Button);
        action(id);
    });
}

void UiButton::SetOnClickListener(std::function<void(int, int)> action) {
    // `IdSub` is read at the time of the tap, so it may still be changed after the listener is
    // set.
    SetOnClickListener([this, action = std::move(action)](int id) { action(id, IdSub); });
}

void UiButton::ClearOnClickListener() {
    if (Button) Button->on_click.clear();
}

void UiButton::SetOnClick() {
    if (Button) Button->on_click.call();
}

bool UiButton::IsButtonPressed() {
    // The number of frames between two repeats, and the number of repeats after which the interval
    // gets shorter.
    constexpr int m_pushIntervalTbl[] = {10, 6, 3, 1}, m_pushIntervalChgCount[] = {5, 12, 20};
    if (!m_buttonAnime || !m_buttonAnime->isPointerDown) {
        ButtonPressedCounterClear();
        return false;
    }
    ++m_ButtonPushTime;
    // The comparison lets the table's number of frames pass first: with 10, the 11th frame returns
    // true. The first six repeats come at frames 11, 22 and so on up to 66. The sixth exceeds the
    // count 5 and moves to the next interval, so the seventh follows at frame 73.
    if (m_ButtonPushTime <= m_pushIntervalTbl[m_ButtonPushTblIdx]) return false;
    ++m_ButtonPushCount;
    // The last interval has no count after which it ends; this check keeps the index within the
    // shorter table.
    const bool is_fastest = m_ButtonPushTblIdx == std::ssize(m_pushIntervalChgCount);
    const bool should_speed_up =
        !is_fastest && m_ButtonPushCount > m_pushIntervalChgCount[m_ButtonPushTblIdx];
    if (should_speed_up) ++m_ButtonPushTblIdx;
    m_ButtonPushTime = 0;
    return true;
}

// Also makes `has_repeated` false. `IsButtonPressed` calls this once the button is up, so a caller
// has to ask `has_repeated` before that.
void UiButton::ButtonPressedCounterClear() {
    m_ButtonPushCount = m_ButtonPushTime = m_ButtonPushTblIdx = 0;
}

void UiButton::SetPushAnimeOn() {
    if (!m_buttonAnime) return;
    // Both flags are set together, so a stop left by `SetPushAnimeOff` doesn't remain.
    m_buttonAnime->isKyouseiAnime = true;
    m_buttonAnime->isStopAnime = false;
}

void UiButton::SetPushAnimeOff() {
    if (!m_buttonAnime) return;
    m_buttonAnime->isKyouseiAnime = false;
    m_buttonAnime->isStopAnime = true;
}

// Variants

UiButtonExt::UiButtonExt(GameLib& app, rt::Object& object, int id, bool isOtherImgChk,
                         UiButtonMode mode)
    : UiButton(app, object, id, mode) {
    if (!isOtherImgChk) return;
    for (rt::Object* child : object.children()) {
        rt::ui::Image* image = child->get<rt::ui::Image>();
        const bool is_main_image = child == object.children().front();
        const bool is_cursor = child->name == "CursorSA";
        // Icons and emoji images end up in this list, too. The cursor is left out because
        // `SetGrayDown` tints it through `CursorImg`.
        if (image && !is_main_image && !is_cursor) otherImage.emplace_back(image);
    }
}

void UiButtonExt::SetCursor(bool active) {
    UiButton::SetCursor(active);
    // Runs even without a second caption. The condition then yields false, which keeps the first
    // caption visible under the cursor.
    SetActiveText(active && Text2);
}

/// Moves the caption in front of the cursor or behind it.
void UiButtonExt::SetTextSibling(bool isUp) {
    constexpr int kBack = 1, kFront = 2;  // later siblings are drawn in front of earlier ones
    if (Text) Text->object().set_sibling_index(isUp ? kFront : kBack);
    if (CursorObj) CursorObj->set_sibling_index(isUp ? kBack : kFront);
}

void UiButtonExt::SetTextIconHide(bool isHide, bool isCursorActive) {
    set_visible(Text, !isHide);
    // Without the cursor, the second caption keeps its state, so showing the texts again doesn't
    // reveal it by accident.
    if (isCursorActive) set_visible(Text2, !isHide);
    set_visible(IconImg, !isHide);
}

void UiButtonExt::SetGrayDown(bool isGrayDown, bool useDefColor) {
    const rt::Colour tint = Layout::GetFontColor(isGrayDown);
    if (ActImage) ActImage->colour = tint;
    if (CursorImg) CursorImg->colour = tint;
    for (const auto& image : otherImage) {
        if (image) image->colour = tint;
    }
    // `useDefColor` affects only the grey of the first caption. Its normal colour comes back from
    // `DefaultTextColor` either way.
    const rt::Colour grey = Layout::GetFontGrayColor(useDefColor ? DefaultTextColor : rt::Colour());
    if (Text) Text->colour = isGrayDown ? grey : DefaultTextColor;
    set_greyed_out(Text2, DefaultTextColor2, isGrayDown);
}

void UiButtonImgOnly::SetGrayDown(bool isGrayDown) {
    if (ActImage) ActImage->colour = Layout::GetFontColor(isGrayDown);
}

}  // namespace seirinki::XdGUI
