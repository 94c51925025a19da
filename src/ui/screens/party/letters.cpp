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
constexpr std::size_t kLongest = 5;

/// A kind of letters, such as katakana, and its rows in the table. A space is an empty cell.
struct Kind {
    std::string_view name;
    std::array<std::u32string_view, kRows> rows;
};
constexpr std::array<Kind, 3> kKinds{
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

char32_t letter_at(std::size_t kind, int place) {
    return kKinds[kind].rows[place / kColumns][static_cast<std::size_t>(place % kColumns)];
}

}  // namespace

LetterTable::LetterTable(GameLib& app, const Mapper& screen, int layer)
    : app(app), layer_(layer), root_(screen.object("letters")) {
    for (rt::Object* copy : Layout::make_copies(screen, "letter_button", kColumns * kRows, true)) {
        const int place = static_cast<int>(letters_.size());
        letters_.push_back(std::make_unique<UiButton>(app, *copy, place));
        letters_.back()->SetOnClickListener([this](int id) { put(id); });
    }
    const auto add = [&](UiSoftButton& button, const char* name, void (LetterTable::*act)()) {
        button.Initialize(screen.child(name));
        button.OnClickAction = [this, act] {
            if (open_) (this->*act)();
        };
    };
    add(other_, "other_letters", &LetterTable::turn);
    add(erase_, "erase_letter", &LetterTable::erase);
    add(done_, "letters_done", &LetterTable::Close);
}

void LetterTable::Open(const std::string& name) {
    name_ = rt::characters_of(name);
    open_ = true;
    root_->set_active(true);
    show();
    const auto letters = InputFocus::widgets_of(letters_);
    if (!std::exchange(linked_, true)) {
        InputFocus::SetFocusAdd(app, layer_, letters);
        InputFocus::ButtonKeyConnectAll(letters, kColumns);
        other_.SetSpecialKeyX(layer_);
        erase_.SetSpecialKeyY(layer_);
        done_.SetSpecialKeyStart(layer_);
    }
    InputFocus::FocusSet(app, letters.front(), Bridge::IsKeyInput(app));
}

void LetterTable::Close() {
    open_ = false;
    root_->set_active(false);
    if (on_done) on_done(rt::text_of(name_));
}

void LetterTable::turn() {
    Bridge::Sound::PlaySe(app, ESound::Select);
    kind_ = (kind_ + 1) % kKinds.size();
    show();
}

void LetterTable::put(int place) {
    const char32_t letter = letter_at(kind_, place);
    if (letter == U'　') return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (name_.size() == kLongest) name_.pop_back();
    name_ += letter;
    show();
}

void LetterTable::erase() {
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    if (!name_.empty()) name_.pop_back();
    show();
}

void LetterTable::show() {
    for (const auto& button : letters_) {
        const char32_t letter = letter_at(kind_, button->Id);
        button->SetText(letter == U'　' ? "" : rt::text_of(std::u32string(1, letter)));
    }
    Mapper(*root_).get<rt::ui::Text>("typed")->text = rt::text_of(name_);
    other_.SetText(kKinds[(kind_ + 1) % kKinds.size()].name);
}

void LetterTable::Run() {
    if (!open_) return;
    for (const auto& letter : letters_) letter->Run();
}

}  // namespace seirinki::XdGUI
