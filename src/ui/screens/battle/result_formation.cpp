/*
 * Steps through the formations learned in the battle, one per press. A tap, the next button, the
 * back key and a command all lead to SetData, which plays a sound and moves on. The view keeps the
 * position in the list, and each step writes an answer to SyousaiSel, which tells the battle
 * whether another formation was shown or the list is finished.
 */
#include "ui/screens/battle/result_formation.h"

#include <string>

#include "battle/result/result_steps.h"
#include "messages/battle.h"
#include "party/formations.h"
#include "state/game_lib.h"
#include "ui/data/battle_info.h"
#include "ui/data/char_info.h"
#include "ui/framework/bridge.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

void Btl07_Result_Jinkei_View::Initialize(const Mapper& screen) {
    constexpr int kCellCount = 18;
    for (rt::Object* cell : Layout::make_copies(screen, "aria", kCellCount)) {
        cells_.emplace_back(cell->get<rt::ui::Image>());
    }
    UtilityUI::TapBackShadowInit(app, screen, while_alive(this, [this] { SetData(); }));
    next_button_.Initialize(screen.child("next"));
    next_button_.OnClickAction = [this] { SetData(); };
    // Skips SetData, so that opening the screen plays no sound. With no learned formation, this
    // already answers that all were shown.
    show_next_formation();
}

void Btl07_Result_Jinkei_View::SetData() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    show_next_formation();
}

/// Shows the next formation. Sets `SyousaiSel`, so that the battle knows whether there was one.
void Btl07_Result_Jinkei_View::show_next_formation() {
    const auto learned_formations = Bridge::Battle::ResultJinkeiData(app);
    const bool has_next = next_formation_ < learned_formations.size();
    app.SyousaiSel = has_next ? result_answer::next_formation : result_answer::all_shown;
    if (!has_next) return;

    const auto [character, formation] = learned_formations[next_formation_];
    // Advanced before has_more is worked out, so that the test looks past the formation being
    // shown. With two formations and no items, the button reads 次へ on the first and マップ on the
    // second.
    ++next_formation_;
    // After the last formation, the battle shows the found items, if there are any.
    const bool has_more = next_formation_ < learned_formations.size() || app.get_item_cnt > 0;
    next_button_.SetText(has_more ? "次へ" : "マップ");
    show_formation(character, formation);
}

/// Shows the name, the effect and the grid of a formation that a character has learned.
void Btl07_Result_Jinkei_View::show_formation(int character, int formation) {
    const std::string name(GetJinkeiName(formation));
    const auto write = [&](std::string_view path, std::string text) {
        m_UiCache.get<rt::ui::Text>(path)->text = std::move(text);
    };
    write("formation_setumei/TEXT1", message::formation_learned(GetCharName(app, character), name));
    write("formation_BTN/name/TEXT1", name);
    std::string lines;
    for (const std::string& line : GetJinkeiDesc(app, formation)) lines += line + '\n';
    write("item_makaizou_waku/TEXT1", lines);
    const auto icons = GetJinkeiAreaIconTbl(app, formation);
    // Cell i takes icon i, so the table needs an icon for each of the 18 cells.
    for (std::size_t i = 0; i < cells_.size(); ++i) {
        cells_[i]->sprite = Bridge::Sprite::GetSys00(app, icons[i]);
    }
}

bool Btl07_Result_Jinkei_Controller::Back() {
    view().SetData();
    return true;
}

void Btl07_Result_Jinkei_Controller::RecieveCommand(ECommand command, int) {
    // The view is checked first, so a command that arrives while there is none is ignored.
    if (has_view() && command == ECommand::BtlResulrJinkeiUpdate) view().SetData();
}

namespace {

const Screen<Btl07_Result_Jinkei_View, Btl07_Result_Jinkei_Controller> kBtl07ResultJinkei{
    "Btl07_Result_Jinkei"};

}  // namespace

}  // namespace seirinki::XdGUI
