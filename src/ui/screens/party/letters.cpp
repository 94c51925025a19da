/*
 * Lets the player put together a short name from a grid of letters. Open takes the current name
 * and shows the grid, the buttons change the name, and Close hides the grid and hands the name
 * back. While it is edited, the name is kept as UTF-32, so that one element is one letter and
 * erasing or counting needs no decoding. Each change ends in update_letters, which redraws the
 * grid and the typed text from the state.
 */
#include "ui/screens/party/letters.h"

#include <array>
#include <string_view>

#include "runtime/text/utf8.h"
#include "ui/framework/bridge.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kColumns = 15, kRows = 6;
// Counts letters and not bytes.
constexpr std::size_t kMaxLength = 5;

/// A kind of letters, such as katakana, and its rows in the table. A space is an empty cell.
struct Alphabet {
    std::string_view name;
    std::array<std::u32string_view, kRows> rows;
};
constexpr std::array<Alphabet, 3> kAlphabets{
    {{"カタカナ",
      {U"アイウエオハヒフヘホガギグゲゴ", U"カキクケコマミムメモザジズゼゾ",
       U"サシスセソヤユヨワヲダヂヅデド", U"タチツテトラリルレロバビブベボ",
       U"ナニヌネノンャュョッパピプペポ", U"ァィゥェォー・！？～ヴ　　　　"}},
     {"ひらがな",
      {U"あいうえおはひふへほがぎぐげご", U"かきくけこまみむめもざじずぜぞ",
       U"さしすせそやゆよわをだぢづでど", U"たちつてとらりるれろばびぶべぼ",
       U"なにぬねのんゃゅょっぱぴぷぺぽ", U"ぁぃぅぇぉー・！？～　　　　　"}},
     {"英数字",
      {U"ＡＢＣＤＥａｂｃｄｅ０１２３４", U"ＦＧＨＩＪｆｇｈｉｊ５６７８９",
       U"ＫＬＭＮＯｋｌｍｎｏ！？・ー～", U"ＰＱＲＳＴｐｑｒｓｔ　　　　　",
       U"ＵＶＷＸＹｕｖｗｘｙ　　　　　", U"Ｚ　　　　ｚ　　　　　　　　　"}}}};

// Cells count along the rows: cell 17 is row 1, column 2, which is ク in the first alphabet. Each
// row must therefore have exactly kColumns letters, filled up with wide spaces.
char32_t letter_at(std::size_t alphabet, int cell) {
    return kAlphabets[alphabet].rows[cell / kColumns][static_cast<std::size_t>(cell % kColumns)];
}

}  // namespace

LetterTable::LetterTable(GameLib& app, const Mapper& screen, int layer)
    : app(app), layer_(layer), root_(screen.object("letters")) {
    for (rt::Object* copy : Layout::make_copies(screen, "letter_button", kColumns * kRows)) {
        const int cell = static_cast<int>(letters_.size());
        letters_.push_back(std::make_unique<UiButton>(app, *copy, cell));
        letters_.back()->SetOnClickListener([this](int id) { add_letter(id); });
    }
    const auto add = [&](UiSoftButton& button, const char* name, void (LetterTable::*action)()) {
        button.Initialize(screen.child(name));
        button.OnClickAction = [this, action] {
            // The keys stay registered after Close, so they have to be ignored while the table is
            // hidden.
            if (is_open_) (this->*action)();
        };
    };
    add(alphabet_button_, "other_letters", &LetterTable::switch_alphabet);
    add(erase_button_, "erase_letter", &LetterTable::erase_letter);
    add(confirm_button_, "letters_done", &LetterTable::Close);
}

void LetterTable::Open(const std::string& name) {
    name_ = rt::to_utf32(name);
    is_open_ = true;
    root_->set_active(true);
    update_letters();
    const auto letters = InputFocus::widgets_of(letters_);
    // The links and keys are registered at the first opening and kept, so later openings just move
    // the focus.
    if (!has_focus_links_) {
        has_focus_links_ = true;
        InputFocus::SetFocusAdd(app, layer_, letters);
        InputFocus::ButtonKeyConnectAll(letters, kColumns);
        alphabet_button_.SetSpecialKeyX(layer_);
        erase_button_.SetSpecialKeyY(layer_);
        confirm_button_.SetSpecialKeyStart(layer_);
    }
    // The cursor starts at the first cell again, but the alphabet stays the one used last.
    InputFocus::FocusSet(app, letters.front(), Bridge::IsKeyInput(app));
}

void LetterTable::Close() {
    is_open_ = false;
    root_->set_active(false);
    // The table is already closed at this point, so the callback may open it again. The name can
    // be empty.
    if (on_closed) on_closed(rt::to_utf8(name_));
}

void LetterTable::switch_alphabet() {
    Bridge::Sound::PlaySe(app, ESound::Select);
    // Goes through 0, 1, 2 and back to 0.
    alphabet_ = (alphabet_ + 1) % kAlphabets.size();
    update_letters();
}

void LetterTable::add_letter(int cell) {
    const char32_t letter = letter_at(alphabet_, cell);
    // An empty cell can be focused, but pressing it does nothing.
    if (letter == U'　') return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    // In a full name the new letter replaces the last one: アイウエオ and カ give アイウエカ.
    if (name_.size() == kMaxLength) name_.pop_back();
    name_ += letter;
    update_letters();
}

void LetterTable::erase_letter() {
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    if (!name_.empty()) name_.pop_back();
    update_letters();
}

void LetterTable::update_letters() {
    for (const auto& button : letters_) {
        const char32_t letter = letter_at(alphabet_, button->Id);
        button->SetText(letter == U'　' ? "" : rt::to_utf8(std::u32string(1, letter)));
    }
    Mapper(*root_).get<rt::ui::Text>("typed")->text = rt::to_utf8(name_);
    // The button shows the alphabet it leads to, so it says ひらがな while katakana are displayed.
    const Alphabet& next_alphabet = kAlphabets[(alphabet_ + 1) % kAlphabets.size()];
    alphabet_button_.SetText(next_alphabet.name);
}

void LetterTable::Run() {
    if (!is_open_) return;
    for (const auto& letter : letters_) letter->Run();
}

}  // namespace seirinki::XdGUI
