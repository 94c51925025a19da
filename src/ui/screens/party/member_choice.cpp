// The screen on which the player chooses a party member during a scene. It shows the faces in a
// row, and below them the question and the character who asks it.

#include <algorithm>
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "input/devices.h"
#include "party/names.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/data/char_info.h"
#include "ui/framework/bridge.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/framework/sound.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// A button with the face of a party member.
class UICharaButton : public UiButton {
  public:
    UICharaButton(GameLib& app, rt::Object& object, int id) : UiButton(app, object, id) {}

    void SetIcon(SpritePtr face) {
        Mapper(*Root()).get<rt::ui::Image>("st_bup_p")->sprite = std::move(face);
    }
};

/// Like `UICharaButton`, but with HP and EP below the face, for choosing whom to heal.
class UICharaHealButton : public UICharaButton {
  public:
    enum Index { hp, mp };

    UICharaHealButton(GameLib& app, rt::Object& object, int id)
        : UICharaButton(app, object, id),
          bars_{Mapper(object).child("HPbar"), Mapper(object).child("MPbar")} {
        constexpr float kBarsHeight = 74;
        rt::ui::box_of(object).size_offset.y += kBarsHeight;
        for (const Mapper& bar : bars_) bar.root()->set_active(true);
    }

    /// Sets the maximum of HP or EP. Call this before setting the points, because they are limited
    /// to the maximum.
    void SetPointMax(Index index, int max) {
        if (max <= 0) return;
        max_points_[index] = max;
        SetPoint(index, points_[index]);
    }
    void SetPoint(Index index, int point) {
        points_[index] = std::clamp(point, 0, max_points_[index]);
        const Mapper& bar = bars_[index];
        bar.get<rt::ui::Text>("TEXT1")->text = std::to_string(points_[index]);
        bar.get<rt::ui::Text>("TEXT2")->text = std::to_string(max_points_[index]);
        UiStatusGauge(bar.get<rt::ui::Image>("bar"), kMinBarWidth)
            .SetGauge(points_[index], max_points_[index]);
    }

  private:
    std::array<Mapper, 2> bars_;
    std::array<int, 2> points_{}, max_points_{};
};

class MemberChoice : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override {
        set(app, saved::choice_answer, app.scr_btl_field);  // the answer if the player presses back
        const int count = player_num_get(app);
        const auto cells = Layout::make_copies(screen(), "member", count);
        std::vector<rt::ui::Box*> row;
        for (rt::Object* cell : cells) {
            row.push_back(&rt::ui::box_of(*cell));
            add_face(*cell);
        }
        Layout::CenterRows(row, {count});
        show_question();
    }

    void Setup() override {
        const auto faces = InputFocus::widgets_of(faces_);
        InputFocus::SetFocusAdd(app, Layer, faces);
        InputFocus::ButtonKeyConnectLR(faces);
        InputFocus::FocusSet(app, faces.front(), Bridge::IsKeyInput(app));
    }

    void Run() override {
        int number_key = static_cast<int>(rt::Key::n1);  // the number keys choose a face, too
        for (const auto& face : faces_) {
            face->Run();
            if (GKEY::GetKeyDown(app, static_cast<rt::Key>(number_key))) return choose(face->Id);
            ++number_key;
        }
    }

  private:
    void add_face(rt::Object& cell) {
        constexpr int kFirstFigure = 12;
        const int slot = static_cast<int>(faces_.size()), character = GetCharaID(app, slot);
        const CharInfo info = GetCharInfo(app, character);
        // The event that opens this screen stores the kind of choice in this value, which otherwise
        // is the group of enemies.
        const bool chooses_whom_to_heal = get(app, saved::monster_group) == kHealChoice;
        if (chooses_whom_to_heal) {
            auto face = std::make_unique<UICharaHealButton>(app, cell, character);
            face->SetPointMax(face->hp, info.MaxHP);
            face->SetPointMax(face->mp, info.MaxMP);
            face->SetPoint(face->hp, info.HP);
            face->SetPoint(face->mp, info.MP);
            faces_.push_back(std::move(face));
        } else {
            faces_.push_back(std::make_unique<UICharaButton>(app, cell, character));
        }
        UICharaButton& face = *faces_.back();
        face.SetText(info.Name);
        face.SetIcon(
            UiPattern::sheet_pattern(app, UiPattern::ST_BUP_IMG, kFirstFigure + character));
        face.SetOnClickListener([this](int member) { choose(member); });
    }

    void choose(int member) {
        Bridge::Sound::PlaySe(app, ESound::OK);
        set(app, saved::choice_answer, member);
        Bridge::XdGUIEnd(app, ETransition::FadeLayer);
    }

    /// Shows the most recent question.
    void show_question() {
        std::string question;
        for (const std::string& line : app.sys->sel_a_msg) {
            if (!line.empty()) question += (question.empty() ? "" : "\n") + line;
        }
        screen().get<rt::ui::Text>("question/TEXT1")->text = question;
        const bool is_narration = app.name_win_idx == -1;
        screen().object("speaker")->set_active(!is_narration);
        if (!is_narration)
            screen().get<rt::ui::Text>("speaker/TEXT1")->text = get_chr_name(app, app.name_win_idx);
    }

    static constexpr int kHealChoice = 1;

    std::vector<std::unique_ptr<UICharaButton>> faces_;
};

const Screen<MemberChoice> kMemberChoice{"MemberChoice"};

}  // namespace
}  // namespace seirinki::XdGUI
