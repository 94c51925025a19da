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
#include "state/save_map.h"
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
          places_{Mapper(object).child("HPbar"), Mapper(object).child("MPbar")} {
        constexpr float kRoom = 74;
        rt::ui::box_of(object).stored_size.y += kRoom;
        for (const Mapper& place : places_) place.root()->set_active(true);
    }

    /// Sets the maximum of HP or EP. Call this before setting the points, because they are limited
    /// to the maximum.
    void SetPointMax(Index index, int max) {
        if (max <= 0) return;
        max_[index] = max;
        SetPoint(index, now_[index]);
    }
    void SetPoint(Index index, int point) {
        now_[index] = std::clamp(point, 0, max_[index]);
        const Mapper& place = places_[index];
        place.get<rt::ui::Text>("TEXT1")->text = std::to_string(now_[index]);
        place.get<rt::ui::Text>("TEXT2")->text = std::to_string(max_[index]);
        UiStatusGauge(place.get<rt::ui::Image>("bar"), kLastPoints)
            .SetGauge(now_[index], max_[index]);
    }

  private:
    std::array<Mapper, 2> places_;
    std::array<int, 2> now_{}, max_{};
};

class MemberChoice : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override {
        set(app, place::choice_answer, app.scr_btl_field);  // the answer if the player presses back
        const int count = player_num_get(app);
        const auto places = Layout::make_copies(screen(), "member", count, true);
        std::vector<rt::ui::Box*> row;
        for (rt::Object* place : places) {
            row.push_back(&rt::ui::box_of(*place));
            add_face(*place);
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
        int number = static_cast<int>(rt::Key::n1);  // the number keys choose a face, too
        for (const auto& face : faces_) {
            face->Run();
            if (GKEY::GetKeyDown(app, static_cast<rt::Key>(number++))) return choose(face->Id);
        }
    }

  private:
    void add_face(rt::Object& place) {
        constexpr int kWholeFigures = 12;
        const int slot = static_cast<int>(faces_.size()), who = GetCharaID(app, slot);
        const CharInfo info = GetCharInfo(app, who);
        if (get(app, place::monster_group) == kWithPoints) {
            auto face = std::make_unique<UICharaHealButton>(app, place, who);
            face->SetPointMax(face->hp, info.MaxHP);
            face->SetPointMax(face->mp, info.MaxMP);
            face->SetPoint(face->hp, info.HP);
            face->SetPoint(face->mp, info.MP);
            faces_.push_back(std::move(face));
        } else {
            faces_.push_back(std::make_unique<UICharaButton>(app, place, who));
        }
        UICharaButton& face = *faces_.back();
        face.SetText(info.Name);
        face.SetIcon(UiPattern::sheet_pattern(app, UiPattern::ST_BUP_IMG, kWholeFigures + who));
        face.SetOnClickListener([this](int member) { choose(member); });
    }

    void choose(int member) {
        Bridge::Sound::PlaySe(app, ESound::OK);
        set(app, place::choice_answer, member);
        Bridge::XdGUIEnd(app, ETransition::FadeLayer);
    }

    /// Shows the most recent question.
    void show_question() {
        std::string words;
        for (const std::string& line : app.sys->sel_a_msg) {
            if (!line.empty()) words += (words.empty() ? "" : "\n") + line;
        }
        screen().get<rt::ui::Text>("question/TEXT1")->text = words;
        const bool told = app.name_win_idx == -1;
        screen().object("speaker")->set_active(!told);
        if (!told)
            screen().get<rt::ui::Text>("speaker/TEXT1")->text = get_chr_name(app, app.name_win_idx);
    }

    static constexpr int kWithPoints = 1;

    std::vector<std::unique_ptr<UICharaButton>> faces_;
};

const Screen<MemberChoice> kMemberChoice{"MemberChoice"};

}  // namespace
}  // namespace seirinki::XdGUI
