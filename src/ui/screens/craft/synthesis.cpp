#include "ui/screens/craft/synthesis.h"

#include <algorithm>
#include <array>
#include <string>

#include "common/text.h"
#include "party/equip.h"
#include "party/gear_names.h"
#include "party/items.h"
#include "party/names.h"
#include "party/worn.h"
#include "say/party.h"
#include "say/pastimes.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr std::string_view kSynthesisTitle = "武具合成";
constexpr int kArmourTab = 6;  // after the weapon tabs of the six characters

Gear gear_in(int tab) { return tab == kArmourTab ? Gear::armour : Gear::weapon; }
std::string_view stat_in(int tab) { return tab == kArmourTab ? "DEF" : "ATK"; }

HaveItems pieces_in(const GameLib& app, int tab) {
    return tab == kArmourTab ? GetCustomArmList(app) : GetCustomWepList(app, tab);
}

ListParts list_parts() { return {.row = "buki_ryaku_BTN"}; }

void write_growing(GameLib& app, GoodsRow& row, int tab, const HaveItem& piece) {
    write_piece(app, row, gear_in(tab), piece);
    const Growth now = growth_of(app, {.gear = gear_in(tab), .base = piece.SoubiIndex});
    row.GetText("next/TEXT1")->text = progress(now);
}

}  // namespace

int forge_tab_of(int item) { return IsWeapon(item) ? GetWeaponCharaID(item) : kArmourTab; }

std::string favourite_remark(const GameLib& app, Gear gear, int position) {
    return is_favourite(app, gear, position) ? "お気に入り：売却・素材不可\n" : "";
}

// Choosing the piece to upgrade

Menu01_ItemBuguKyouka_Controller::Menu01_ItemBuguKyouka_Controller(GameLib& app)
    : GoodsScreen(app, list_parts()) {}

Gear Menu01_ItemBuguKyouka_Controller::gear() const { return gear_in(tab_); }

void Menu01_ItemBuguKyouka_Controller::Initialize() {
    tab_ = std::clamp(Bridge::GetPhase(app, Layer), 0, kArmourTab);
    list_.empty_text = tab_ == kArmourTab ? "防具を入手すると" : "武器を入手すると";
    list_.how_to_fill = say::things_come_from;
    const auto [first, selected] = Tab::GetStoredInfo(app, kind(), {-1, piece_asked_for()});
    begin(kSynthesisTitle, selected, first);
    add_button("okiniiri/soft_L_sc_button", "お気に入り", InputFocus::SPECIAL_KEY_X, [this] {
        flip_favourite();
    }).Hide(list_.count() == 0);
}

ETabType Menu01_ItemBuguKyouka_Controller::kind() const {
    return Tab::GetType(app, EComTab::CustomMain, tab_);
}

int Menu01_ItemBuguKyouka_Controller::piece_asked_for() const {
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    const HaveItems pieces = things();
    const auto piece =
        std::ranges::find(pieces, param.empty() ? -1 : param[0], &HaveItem::SoubiIndex);
    return piece == pieces.end() ? 0 : static_cast<int>(piece - pieces.begin());
}

void Menu01_ItemBuguKyouka_Controller::Setup() {
    GoodsScreen::Setup();
    Bridge::SendCommand(app, ECommand::TabSelect, Layer + 1, tab_);
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_MAKAIZOU);
}

HaveItems Menu01_ItemBuguKyouka_Controller::things() const { return pieces_in(app, tab_); }

void Menu01_ItemBuguKyouka_Controller::write(GoodsRow& row, const HaveItem& thing) {
    write_growing(app, row, tab_, thing);
}

std::string Menu01_ItemBuguKyouka_Controller::remark(const HaveItem& thing) const {
    return favourite_remark(app, gear(), thing.SoubiIndex) +
           wearer_of(app, gear(), thing.SoubiIndex);
}

void Menu01_ItemBuguKyouka_Controller::chosen(const HaveItem& thing) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (thing.Level >= GetSoubiLvMax()) return say(say::strongest_already);
    open_page(app, Page::synthesis, tab_, {thing.SoubiIndex});
}

void Menu01_ItemBuguKyouka_Controller::flip_favourite() {
    const HaveItem* piece = thing();
    if (!piece) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    ChangeBuguLock(app, gear(), piece->SoubiIndex);
    reload();
}

void Menu01_ItemBuguKyouka_Controller::TabSelected(int index) {
    list_.keep_place(kind());
    Tab::SetTabNo(app, index);
    Tab::SelectTab(app, Layer, Tab::GetType(app, EComTab::CustomMain, index), index, {});
}

// Choosing the pieces to use up

Menu02_CustomBugu_Controller::Menu02_CustomBugu_Controller(GameLib& app)
    : GoodsScreen(app, list_parts()) {}

void Menu02_CustomBugu_Controller::Initialize() {
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    tab_ = std::clamp(Bridge::GetPhase(app, Layer), 0, kArmourTab);
    synthesis_ = {.gear = gear_in(tab_), .base = param.empty() ? 0 : param[0]};
    list_.empty_text = tab_ == kArmourTab ? "防具がもうひとつあると" : "武器がもうひとつあると";
    list_.how_to_fill = say::things_come_from;
    begin(kSynthesisTitle);

    const Piece piece = piece_at(app, synthesis_.gear, synthesis_.base);
    const Mapper target = screen().child("bugu_gousei_BTN");
    target.get<rt::ui::Image>("item_icon")->sprite =
        Bridge::Sprite::GetSys00(app, get_item_icon(piece.item));
    target.get<rt::ui::Text>("name")->text = GetItemName(piece.item);
    target.object("equip_icon")->set_active(piece.character >= 0);
    screen().get<rt::ui::Text>("stat_name")->text = stat_in(tab_);
    all_ = &add_button("all/soft_L_sc_button", "", InputFocus::SPECIAL_KEY_X,
                       [this] { choose_all_or_none(); });
    act_ = &add_button("do_it/soft_L_sc_button", "強化する", InputFocus::SPECIAL_KEY_Y,
                       [this] { ask(); });
    show_growth();
}

void Menu02_CustomBugu_Controller::Setup() {
    GoodsScreen::Setup();
    list_.lead_to(*act_);
}

HaveItems Menu02_CustomBugu_Controller::things() const {
    HaveItems pieces = pieces_in(app, tab_);
    std::erase_if(pieces,
                  [&](const HaveItem& piece) { return piece.SoubiIndex == synthesis_.base; });
    return pieces;
}

bool Menu02_CustomBugu_Controller::is_chosen(int position) const {
    return std::ranges::find(synthesis_.materials, position) != synthesis_.materials.end();
}

void Menu02_CustomBugu_Controller::write(GoodsRow& row, const HaveItem& thing) {
    write_growing(app, row, tab_, thing);
    const bool chosen = is_chosen(thing.SoubiIndex);
    const Mapper parts(*row.Root());
    parts.object("check")->set_active(!is_favourite(app, synthesis_.gear, thing.SoubiIndex));
    parts.object("tick")->set_active(chosen);
    row.SetGrayDown(!chosen && growth_of(app, synthesis_).full);
}

std::string Menu02_CustomBugu_Controller::remark(const HaveItem& thing) const {
    return wearer_of(app, synthesis_.gear, thing.SoubiIndex);
}

void Menu02_CustomBugu_Controller::chosen(const HaveItem& thing) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (is_favourite(app, synthesis_.gear, thing.SoubiIndex))
        return say(say::favourite_is_no_material);
    if (is_chosen(thing.SoubiIndex)) {
        std::erase(synthesis_.materials, thing.SoubiIndex);
    } else {
        if (growth_of(app, synthesis_).full) return say(say::no_more_material_helps);
        synthesis_.materials.push_back(thing.SoubiIndex);
    }
    show_growth();
}

bool Menu02_CustomBugu_Controller::can_choose_all() const {
    return std::ranges::any_of(things(), [&](const HaveItem& piece) {
        return piece.SoubiIndex < kWornFrom &&
               !is_favourite(app, synthesis_.gear, piece.SoubiIndex);
    });
}

void Menu02_CustomBugu_Controller::choose_all_or_none() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!can_choose_all() && synthesis_.materials.empty()) return say(say::no_material);
    std::vector<int> positions;
    for (const HaveItem& piece : things()) positions.push_back(piece.SoubiIndex);
    const std::size_t before = synthesis_.materials.size();
    choose_all(app, synthesis_, positions);
    if (synthesis_.materials.size() == before) synthesis_.materials.clear();
    show_growth();
}

void Menu02_CustomBugu_Controller::show_growth() {
    const Growth growth = growth_of(app, synthesis_);
    const int level = gear_level(app, synthesis_.gear, synthesis_.base);
    const auto write = [&](const char* path, std::string words, bool grows) {
        auto& text = *screen().get<rt::ui::Text>(path);
        text.text = std::move(words);
        text.colour = grows ? Layout::Int2Color(0x8ce8a0) : Layout::GetFontColor(false);
    };
    const auto with = [](int now, int more) {
        return std::to_string(now) + (more > 0 ? " → " + std::to_string(now + more) : "");
    };
    write("grown_level", with(level, growth.levels), growth.levels > 0);
    write("grown_value", with(gear_value_at(app, synthesis_.gear, synthesis_.base), growth.value),
          growth.value > 0);
    write("grown_next", progress(growth), !synthesis_.materials.empty());

    const bool none = synthesis_.materials.empty();
    std::vector<int> positions;
    Synthesis more = synthesis_;
    for (const HaveItem& piece : things()) positions.push_back(piece.SoubiIndex);
    choose_all(app, more, positions);
    const bool all = !none && more.materials.size() == synthesis_.materials.size();
    all_->SetText(all ? "全解除" : "全選択");
    all_->SetGrayDown(none && !can_choose_all());
    act_->SetGrayDown(none);
    list_.refresh();
}

void Menu02_CustomBugu_Controller::ask() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (synthesis_.materials.empty()) return say(say::no_material_chosen);
    const auto any = [&](auto is_so) { return std::ranges::any_of(synthesis_.materials, is_so); };
    const int value = gear_value_at(app, synthesis_.gear, synthesis_.base);
    const auto& question =
        any([](int position) { return position >= kWornFrom; }) ? say::strengthen_with_worn
        : any([&](int position) { return gear_value_at(app, synthesis_.gear, position) > value; })
            ? say::strengthen_with_stronger
            : say::strengthen;
    const std::string count = full_width(static_cast<int>(synthesis_.materials.size()));
    Bridge::ask(app, this, {.text = question(count), .answers = {"強化する", "やめておく"}},
                [this] { act(); });
}

void Menu02_CustomBugu_Controller::act() {
    // The number of the light effect for each tab.
    constexpr std::array kEffects{753, 750, 751, 752, 753, 750, 754};
    const Growth growth = growth_of(app, synthesis_);
    const Synthesised result = CustomAction(app, synthesis_);
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = growth.levels > 0 ? std::string(say::gear_strengthened)
                                   : say::gear_fed(progress(growth)),
         .Layer = Layer,
         .effect = {.number = kEffects[tab_], .x = kMiddleX, .y = kMiddleY}},
        while_alive(this, [this, result] { offer(result); }));
}

/// Offers the upgraded piece to the character who wore one of the pieces that were used up, if
/// there is one.
void Menu02_CustomBugu_Controller::offer(const Synthesised& result) {
    const auto leave = while_alive(this, [this] { Bridge::leave_page(app); });
    if (result.wearer < 0) return leave();
    const std::string name = get_chr_name(app, result.wearer);
    Bridge::ask(
        app, this,
        {.text = say::wear_strengthened(name),
         .answers = {"装備させる", "やめておく"},
         .safe = true},  // the cursor starts on "yes", so no character is left without gear
        [this, result, leave] {
            const Piece piece = piece_at(app, synthesis_.gear, result.base);
            item_soubi_sub(app, static_cast<int>(synthesis_.gear),
                           packed_gear(piece.item, piece.record), result.wearer);
            leave();
        },
        leave);
}

namespace {

const Screen<Menu01_ItemBuguKyouka_Controller> kMenu01ItemBuguKyouka{"Menu01_ItemBuguKyouka"};
const Screen<Menu02_CustomBugu_Controller> kMenu02CustomBugu{"Menu02_CustomBugu"};

}  // namespace

}  // namespace seirinki::XdGUI
