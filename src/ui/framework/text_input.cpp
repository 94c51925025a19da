/*
 * Runs a single text field whose object, default text, mode and end flag live in the state that
 * `input_state` returns. `Init2` creates the field and connects two listeners: one shortens the
 * text after a change, the other fills in an empty text and sets the end flag. Callers start
 * typing with `OnInputField2`, poll `EndFlag` and then read `InputText2`.
 */
#include "ui/framework/text_input.h"

#include "runtime/text/font.h"
#include "runtime/text/utf8.h"
#include "runtime/ui/canvas.h"
#include "runtime/ui/field.h"
#include "ui/framework/layout.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::TextInput {
namespace {

constexpr std::string_view kInputTemplate = "XdGUI/Prefab/TextInputMenu2";
constexpr std::size_t kMaxCharacters = 5;

TextInputState& input_state(GameLib& app) { return screen_state(app).text_input; }

rt::ui::TextField* text_field(GameLib& app) {
    rt::Object* object = input_state(app).object.get();
    return object ? object->first<rt::ui::TextField>() : nullptr;
}

/// Whether a character is a combining mark or a joiner, which belongs to the character before it.
bool is_combining(char32_t c) {
    // Diacritics, voicing marks of kana, the joiner, and two ranges of variation selectors.
    return (c >= 0x300 && c <= 0x36f) || (c >= 0x3099 && c <= 0x309a) || c == 0x200d ||
           (c >= 0xfe00 && c <= 0xfe0f) || (c >= 0xe0100 && c <= 0xe01ef);
}

/// Returns the first `count` characters of a text. Combining marks and joiners aren't counted.
std::string first_characters(const std::string& text, std::size_t count) {
    std::u32string result;
    std::size_t counted = 0;
    for (const char32_t c : rt::to_utf32(text)) {
        if (!is_combining(c)) ++counted;
        // Stops only at the next counted character, so marks after the last one are kept. With a
        // `count` of 5, five kana that each carry a U+3099 make ten code points, and all ten stay.
        if (counted > count) break;
        result += c;
    }
    return rt::to_utf8(result);
}

void on_change(GameLib& app) {
    rt::ui::TextField* input = text_field(app);
    const std::string shortened_text = first_characters(input->text(), kMaxCharacters);
    // A text within the limit isn't written back. If `set_text` reports a change itself, the
    // second pass finds nothing to cut and the recursion ends.
    if (shortened_text != input->text()) input->set_text(shortened_text);
}

void on_end(GameLib& app) {
    // Comes before the flag, so whoever sees `EndFlag` return true because of it reads the final
    // text.
    if (text_field(app)->text().empty()) text_field(app)->set_text(input_state(app).defaultText);
    input_state(app).endFlag = true;
}

}  // namespace

void Init2(GameLib& app, const std::string& defaultText) {
    if (input_state(app).object) return;
    // Drops the mode and flag of an earlier field. This has to precede the next line, as it clears
    // the object too.
    input_state(app) = {};
    input_state(app).object = Layout::Create(app, kInputTemplate);
    if (!input_state(app).object) return;
    if (rt::ui::TextField* input = text_field(app)) {
        input->on_change.add([&app] { on_change(app); });
        input->on_edit_end.add([&app] { on_end(app); });
    }
    SetDefaultText2(app, defaultText);
    SetMode2(app, hidden);
}

void Delete(GameLib& app) {
    if (!input_state(app).object) return;
    // Editing stops while the object still exists, because `on_end` uses the field without
    // checking for null.
    OffInputField2(app);
    input_state(app).object->destroy();
    input_state(app).object = nullptr;
}

void SetPos(GameLib& app, const rt::Rect& area) {
    rt::Object* object = input_state(app).object.get();
    rt::ui::Canvas* canvas = object ? object->get<rt::ui::Canvas>() : nullptr;
    auto* panel = object ? rt::ui::Mapper(*object).get<rt::ui::Box>("Panel") : nullptr;
    if (!canvas || !panel) return;
    canvas->fit();
    const rt::Vec2 low = canvas->pixel_to_canvas({area.x, area.y});
    const rt::Vec2 high = canvas->pixel_to_canvas({area.x + area.w, area.y + area.h});
    // For corners that convert to (100, 50) and (300, 90), the size is 200 by 40 and the position
    // is the centre, (200, 70).
    panel->size_offset = high - low;
    panel->position = (low + high) / 2.0f;
}

void SetMode2(GameLib& app, int mode) {
    input_state(app).mode = mode;
    if (!text_field(app)) return;
    // Modes other than `read_only` leave the field interactable; `hidden` works by deactivating
    // the whole object.
    text_field(app)->interactable = mode != read_only;
    input_state(app).object->set_active(mode != hidden);
}

bool Active2(GameLib& app) { return input_state(app).object && input_state(app).object->active(); }

void OnInputField2(GameLib& app) {
    // An end flag left from earlier typing would make the new input look finished at once.
    input_state(app).endFlag = false;
    if (text_field(app)) text_field(app)->start_editing();
}

void OffInputField2(GameLib& app) {
    if (text_field(app)) text_field(app)->stop_editing();
}

bool EndFlag(GameLib& app) { return !input_state(app).object || input_state(app).endFlag; }

std::string InputText2(GameLib& app) {
    return text_field(app) ? text_field(app)->text() : std::string();
}

void SetDefaultText2(GameLib& app, const std::string& text) {
    input_state(app).defaultText = text;
    if (text_field(app)) text_field(app)->set_text(text);
}

void CheckString2(GameLib& app) {
    rt::ui::TextField* input = text_field(app);
    if (!input || !input->label || !input->label->font) return;
    std::u32string characters = rt::to_utf32(input->text());
    bool changed = false;
    for (char32_t& c : characters) {
        const bool has_glyph = input->label->font->find(c);
        if (has_glyph && c != U'<') continue;
        // A character that has a glyph gets here only if it is "<".
        c = has_glyph ? U'＜' : U'？';  // "<u>" would be a tag wherever the text is shown
        changed = true;
    }
    if (changed) input->set_text(rt::to_utf8(characters));
}

}  // namespace seirinki::XdGUI::TextInput

void seirinki::XdGUI::Bridge::TextInit(GameLib& app, const rt::Rect& rect,
                                       const std::string& text) {
    // Does nothing if a field exists, which then keeps its text but is still moved and made
    // editable.
    TextInput::Init2(app, text);
    TextInput::SetPos(app, rect);
    TextInput::SetMode2(app, TextInput::editable);
}
