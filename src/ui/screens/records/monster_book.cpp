#include "ui/screens/records/monster_book.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/view/enemy_sizes.h"
#include "battle/view/models.h"
#include "data/tables/monster_book.h"
#include "data/texts/names.h"
#include "party/items.h"
#include "render/models.h"
#include "runtime/camera.h"
#include "runtime/machine.h"
#include "runtime/scene.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/common.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kModelSlot = 8, kStageLayer = 30, kVisibleRows = 7;

/// Returns the vertical field of view of the camera. If the window is taller in proportion than
/// 1136 × 640, more is visible at the top and bottom. With a fixed field of view, less would be
/// visible on the left and right instead.
float vertical_field_of_view(float window_width, float window_height) {
    constexpr float kCanvasRatio = 640.0f / 1136;
    const float height_ratio = std::max(1.0f, window_height / window_width / kCanvasRatio);
    const float half = glm::radians(GDAT::zukan_cam_tbl[0].field_of_view) / 2;
    return glm::degrees(2 * std::atan(std::tan(half) * height_ratio));
}

/// An attack or ailment that has no effect on monsters with this trait.
struct Immunity {
    int trait;
    std::string_view name;
    int condition = 0;
};
constexpr Immunity kImmunities[] = {
    {enemy_trait::physical_immunity, "物理攻撃"},
    {enemy_trait::fire_absorption, "火の技"},
    {enemy_trait::water_absorption, "水の技"},
    {enemy_trait::wind_absorption, "風の技"},
    {enemy_trait::poison_immunity, "毒", 1 << TAISEI_POISON01},
    {enemy_trait::paralysis_immunity, "麻痺", 1 << TAISEI_MAHI},
    {enemy_trait::blindness_immunity, "暗闇", 1 << TAISEI_SILENT},
    {enemy_trait::sleep_immunity, "睡眠", 1 << TAISEI_SLEEP},
};

/// Returns the names of everything that has no effect on monsters with these traits.
std::string immunity_names(int traits) {
    std::string names;
    for (const Immunity& immunity : kImmunities) {
        if (traits & immunity.trait) names.append(names.empty() ? "" : "・").append(immunity.name);
    }
    return names.empty() ? "なし" : names;
}

/// Returns the ailments that these traits prevent, as bits for `UiCondition`.
int resisted_ailments(int traits) {
    int ailments = 0;
    for (const Immunity& immunity : kImmunities)
        if (traits & immunity.trait) ailments |= immunity.condition;
    return ailments;
}

std::string number_text(int value) { return value == 0 ? "------" : Common::GetLargeNumber(value); }

std::string drop_name(int item) { return item < 0 ? "なし" : std::string(GetItemName(item)); }

/// Whether a row of the book is the heading of a habitat.
bool is_heading_row(int row) { return GDAT::mon_zukan_narabi_tbl2[row] < 0; }

/// Returns the first row to show so that the heading of a monster's habitat is visible, too. If
/// there isn't room for both, returns the monster's row.
int first_row_for(const std::vector<BookRow>& rows, int monster_row) {
    int first = monster_row;
    while (first > 0 && monster_row - first < kVisibleRows - 1 && !rows[first].is_heading())
        --first;
    return rows[first].is_heading() ? first : monster_row;
}

}  // namespace

/// Makes the camera that draws the stage over the screen.
void Menu07_Book_Controller::make_camera() {
    constexpr float kAboveScreens = 1000;
    rt::Object& camera_object = scene().create("book stage");
    camera_ = &camera_object.add<rt::Camera>();
    camera_->mask = 1u << kStageLayer;
    camera_->depth = kAboveScreens;
    camera_->clear = rt::Camera::Clear::depth;
    const CameraView view = GDAT::zukan_cam_tbl[0];
    camera_object.set_rotation(rt::quat_of_euler({view.angles.x, view.angles.y, view.angles.z}));
}

void Menu07_Book_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), "敵図鑑");
    add_button("soft_L_sc_button", "頭出し", InputFocus::SPECIAL_KEY_X,
               [this] { select_next_habitat(); });
    spin_button_ = &add_button("turn_sc_button", "回転", InputFocus::SPECIAL_KEY_Y,
                               [this] { rotation_ = 360; });  // returns to 0 by itself: a full turn

    resistance_icons_.Initialize(screen().child("mon_txt/line8/resisted"));
    make_camera();
    const std::vector<BookRow> rows = entries();
    list_.can_select = [](int row) { return !is_heading_row(row); };
    constexpr int kFirstMonster = 1;  // row 0 is a heading
    const int last_row = static_cast<int>(rows.size()) - 1;
    const int row = std::clamp<int>(get(app, saved::monster_book_row), kFirstMonster, last_row);
    show_list(row, first_row_for(rows, row));
}

void Menu07_Book_Controller::Setup() {
    ListScreen::Setup();
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_27);  // explains the monster book
}

void Menu07_Book_Controller::DestroyBegin() {
    ObjKeepDataDestroy(app, kModelSlot);
    if (camera_) camera_->object().destroy();
}

void Menu07_Book_Controller::fill_row(UiElementsBaseList& row, const BookRow& monster) {
    row.GetObj("zukan_BTN")->set_active(!monster.is_heading());
    row.GetObj("option_name")->set_active(monster.is_heading());
    if (monster.is_heading()) {
        row.GetText("option_name/TEXT1")->text = monster.name;
        return;
    }
    constexpr int kUnknownElement = -1;
    rt::ui::Text& name = *row.GetText("zukan_BTN/TEXT1");
    name.text = monster.name;
    name.colour = Layout::GetFontColor(!monster.is_met);
    row.GetImage("zukan_BTN/icon")->sprite =
        Bridge::Sprite::GetMonsterZoku(app, monster.is_met ? monster.element : kUnknownElement);
    row.GetObj("zukan_BTN/new")
        ->set_active(monster.is_unread && !get(app, saved::monster_page_read[monster.monster]));
}

void Menu07_Book_Controller::show_details(const BookRow* monster) {
    constexpr int kModelDelay = 5;
    const bool is_known = monster && monster->is_met;
    const bool is_unknown = monster && !is_known && !monster->is_heading();
    const bool has_model = is_known || is_unknown;  // unknown monsters are shown as silhouettes
    ObjKeepDataDestroy(app, kModelSlot);
    screen().object("visual_area/TEXT1")->set_active(!is_known);
    spin_button_->Hide(!is_known);
    model_delay_ = has_model ? kModelDelay : 0;
    is_silhouette_ = is_unknown;
    if (monster) set(app, saved::monster_book_row, list_.selected());
    if (has_model) page_ = book_page(app, monster->monster);
    if (is_known && monster->is_unread) {
        constexpr bool kIsNew = false;
        SetZukanNewFlag(app, monster->monster, kIsNew);
        list_.refresh();
    }
    show_values(is_known ? monster : nullptr);
    resistance_icons_.SetCondition(is_known ? resisted_ailments(page_.traits) : 0);
}

/// Writes the values of a monster that the party has met, or question marks for null.
void Menu07_Book_Controller::show_values(const BookRow* monster) {
    const std::string element(monster ? GDAT::zokuNameTbl[monster->element] : "");
    const std::pair<std::string_view, std::string> lines[] = {
        {"属性", element},
        {"ＨＰ", Common::GetLargeNumber(page_.hp)},
        {"ＥＸＰ", number_text(page_.exp)},
        {"ＧＯＬＤ", number_text(page_.gold)},
        {"ドロップ", drop_name(page_.drops[0])},
        {"レア", drop_name(page_.drops[1])},
        {"激レア", drop_name(page_.drops[2])},
        {"効かない", immunity_names(page_.traits)}};
    int number = 0;
    for (const auto& [label, value] : lines) {
        ++number;
        const Mapper line = screen().child("mon_txt/line" + std::to_string(number));
        line.get<rt::ui::Text>("label")->text = label;
        line.get<rt::ui::Text>("value")->text = monster ? value : "？？？";
    }
}

void Menu07_Book_Controller::select_next_habitat() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const int count = GDAT::mon_zukan_narabi_tbl2.size();
    for (int i = 1; i < count; ++i) {
        const int row = (list_.selected() + i) % count, first_monster = row + 1;
        if (is_heading_row(row) && first_monster < count) return show_list(first_monster, row);
    }
}

void Menu07_Book_Controller::show_model(const BookPage& page) {
    constexpr int kFirstEnemy = 0;  // its model is in `kModelSlot`
    constexpr Colour kSilhouetteColour{0.02f, 0.03f, 0.1f, 1};
    load_enemy_model(app, kFirstEnemy, page.image, page.colour);
    rt::Object* model = model_object(app, kModelSlot);
    if (!model) return;
    model->set_layer_recursively(kStageLayer);
    if (is_silhouette_) g3d_col_set(app, kModelSlot, kSilhouetteColour);
    // Large monsters would be taller than the stage, so they are scaled down.
    constexpr float kMaxHeight = 150;
    const float scale_to_fit =
        std::min(1.0f, kMaxHeight / static_cast<float>(enemy_sizes[page.image].height));
    const Point2 scale = GDAT::mon_zukan_scale_tbl[page.image];
    const bool mirrored = IsBtlDefaultHantenEmy(page.image);  // as in battles
    M_postScale(app, kModelSlot, scale_to_fit * (mirrored ? -scale.x : scale.x),
                scale_to_fit * scale.y, 1);
    // All models stand on the same ground: their feet touch the lower edge of the stage.
    constexpr float kCameraX = 2.18f, kCameraY = -0.18f;
    camera_->object().set_position({kCameraX, kCameraY, GDAT::zukan_cam_tbl[0].position.z});
    rotation_ = 0;
}

void Menu07_Book_Controller::Run() {
    constexpr int kPageFrames = 90;
    const rt::Machine& machine = *scene().machine;
    camera_->field_of_view = vertical_field_of_view(static_cast<float>(machine.width()),
                                                    static_cast<float>(machine.height()));
    if (model_delay_ > 0) {
        --model_delay_;
        if (model_delay_ == 0) show_model(page_);
    }
    resistance_icons_.ConditionUpdate(app.sysTim / kPageFrames);
    turn_model_by_touch();
    rt::Object* model = model_object(app, kModelSlot);
    if (!model) return;
    constexpr float kTilt = -10;  // in degrees
    M_postRotate(app, kModelSlot, kTilt, rotation_, 0);
    // In battles, large monsters stand in front of their place. Here they are moved back, so that
    // they turn on the spot.
    const rt::Object* feet = ObjBoneTransGet(app, kModelSlot, "shadow");
    if (feet) model->set_position(model->position() - feet->world_position());
}

/// Turns the monster while a finger is dragged across the stage. When the finger is lifted, the
/// monster turns back.
void Menu07_Book_Controller::turn_model_by_touch() {
    constexpr int kStageLeft = 664, kStageBottom = 300;
    constexpr float kDegreesPerPixel = 0.6f, kReturnFactor = 0.92f;
    const int x = app.sys->touch_pos_x[0] - app.sys->screen_ofx, y = app.sys->touch_pos_y[0];
    const bool is_touched = x >= kStageLeft && y >= 0 && y < kStageBottom;
    if (is_touched && last_touch_x_ >= 0)
        rotation_ += static_cast<float>(x - last_touch_x_) * kDegreesPerPixel;
    if (!is_touched) rotation_ *= kReturnFactor;
    last_touch_x_ = is_touched ? x : -1;
}

namespace {

const Screen<Menu07_Book_Controller> kMenu07Book{"Menu07_Book"};

}  // namespace

}  // namespace seirinki::XdGUI
