/*
 * Fills the panels shown after a won battle with the gains, levels, element ranks, learned skills
 * and level-up effects. The view reads the battle and party state again on every Run; the panels
 * and the view keep just what later frames need, such as the highest gain, the last level and the
 * skill on the banner. Panels are numbered by party slot, and so are the effect positions and
 * skills. Initialize creates the panels and sets the effect positions before the first Run, which
 * stores the starting levels.
 */
#include "ui/screens/battle/result.h"

#include <algorithm>
#include <string>
#include <utility>

#include "common/easing.h"
#include "data/tables/growth.h"
#include "party/elements.h"
#include "party/roster.h"
#include "runtime/ui/group.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "ui/data/skill_icon.h"
#include "ui/framework/effect.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/pattern.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kMaxRank = 99, kMaxLevel = 999;

/// Returns the experience that a character still needs for the next rank in an element; 0 at the
/// last rank, and until the ranks gained in this battle have been added.
int points_to_next_rank(const GameLib& app, int character, int element) {
    const int rank = GetCharaSkillLv(app, character, element);
    // The range check has to come before the table is read, because a rank at or past the table's
    // end has no threshold there.
    if (app.role_lvup_cnt[character][element] || rank >= GDAT::ply_next_skill_lv.size()) return 0;
    const int experience = get(app, saved::element_experience(element, character));
    return std::max(0, GDAT::ply_next_skill_lv[rank] - experience);
}

}  // namespace

void UiRankData::Set(int character, int element) {
    const int stored_rank = GetCharaSkillLv(app, character, element);  // the first rank is 0
    // The cap keeps the shown rank at 99: stored rank 0 shows 1, and both 98 and 99 show 99.
    const int rank = std::min(stored_rank + 1, kMaxRank);
    const int next = points_to_next_rank(app, character, element);
    GetText("TEXT1")->text = std::to_string(rank);
    // A remainder of 0 alone isn't enough for the dashes. While a gained rank is still to be
    // added, a rank below 99 shows 0.
    GetText("TEXT2")->text = next == 0 && rank == kMaxRank ? "---" : std::to_string(next);
    SetEnable(IsChrUseZokusei(app, character, element) ||
              IsChrUseZokuseiSub(app, character, element));
}

void UiRankData::SetEnable(bool enable) {
    constexpr float kDisabledOpacity = 0.35f;
    Root()->get<rt::ui::Group>()->opacity = enable ? 1 : kDisabledOpacity;
}

void UiResultCockpit::OtherInit() {
    points_ = PointBars(m_Mapper);
    const auto icons = Bridge::Sprite::GetListResultZoku(app);
    ranks_ = Layout::Make<UiRankData>(app, m_Mapper, "rank/parameter", kElements,
                                      [&](UiRankData& rank, int element) {
                                          rank.GetImage("skill_icon")->sprite = icons[element];
                                      });
    banner_ = &rt::ui::box_of(*GetObj("resultList/list"));
    // Has to be read before the first banner is shown, because SetSkillGetData overwrites the
    // position with a fraction of this value.
    slide_start_ = banner_->position.x;
}

void UiResultCockpit::SetFace(int character, bool is_small) {
    constexpr int kFirstLargeCard = 6, kFirstSmallCard = 30;
    // The pattern is the character's number plus the first card of that size: character 2 uses
    // pattern 8 on a large panel and 32 on a small one.
    GetImage("st_bup_p")->sprite = UiPattern::sheet_pattern(
        app, UiPattern::ST_BUP_IMG, character + (is_small ? kFirstSmallCard : kFirstLargeCard));
}

void UiResultCockpit::SetInfo(const CharInfo& info) {
    const auto write = [&](std::string_view path, int value) {
        GetText(path)->text = std::to_string(value);
    };
    GetText("name/TEXT1")->text = info.Name;
    write("lv/TEXT2", info.Level);
    // Either condition is enough. The dashes appear from level 999 on when nothing is left to
    // gain; a lower level with NextExp at 0 shows 0.
    const bool has_next_level = info.NextExp > 0 || info.Level < kMaxLevel;
    GetText("next_exp/TEXT3")->text =
        has_next_level ? std::to_string(std::max(0, info.NextExp)) : "-------";
    points_.Set(info);
    for (int element = 0; element < kElements; ++element) {
        ranks_[element]->Set(info.ChrNo, element);
    }
}

bool UiResultCockpit::update_level(int level) {
    // Level 0 stands for no stored level, so the first call only sets the starting point. After
    // 12, a call with 14 returns true once, and the next call with 14 returns false.
    const bool is_first_call = level_ == 0;
    const int previous_level = std::exchange(level_, level);
    return !is_first_call && level > previous_level;
}

void UiResultCockpit::SetSkillGetData(const Bridge::Battle::LearnedSkill& skill,
                                      std::string_view text) {
    constexpr float kMaxSlide = 270;  // `skill.slide` when the banner starts to move
    // The text and icon change only with a new index. The stored index starts at -1, so skill 0
    // also counts as new and makes the banner visible.
    if (skill.index != skill_index_) {
        skill_index_ = skill.index;
        banner_->object().set_active(true);
        GetText("resultList/list/TEXT1")->text = text;
        GetImage("resultList/list/icon")->sprite = GetSkillSprite(app, skill.skill);
    }
    // Runs on every call, so the banner keeps moving: a slide of 270 puts it at its starting x,
    // 135 at half of that and 0 at x 0.
    banner_->position.x = slide_start_ * static_cast<float>(skill.slide) / kMaxSlide;
}

void UiResultCockpit::Run(float seconds) {
    constexpr float kGrowSeconds = 0.5f;
    // The clamp holds a panel at size 0 while its time is still negative, which is how the view
    // delays the later panels, and at full size after half a second.
    const float size =
        Easing::QuintOut(std::clamp(seconds, 0.0f, kGrowSeconds), kGrowSeconds, 0, 1);
    Root()->set_scale(rt::Vec3(size));
}

void Btl07_Result_View::Initialize(const Mapper& screen) {
    const int count = player_num_get(app);
    const bool has_small_panels = count > kMaxLargePanels;
    screen.object("parameter_4")->set_active(!has_small_panels);
    screen.object("parameter_6")->set_active(has_small_panels);
    members_ = Layout::Make<UiResultCockpit>(
        app, screen, has_small_panels ? "parameter_mini" : "parameter", count,
        [&](UiResultCockpit& member, int i) {
            member.SetFace(GetCharaID(app, i), has_small_panels);
        });
    SetLvUpEfePos();
    Run();  // fills the panels before they appear
}

void Btl07_Result_View::SetLvUpEfePos() {
    constexpr int kLargePanelOffset = 25;  // moves the effect up
    const int y_offset =
        static_cast<int>(members_.size()) > kMaxLargePanels ? 0 : kLargePanelOffset;
    // Distance of the effect to the left of the panel's centre, as a fraction of the panel's width.
    // At this position it doesn't cover the numbers.
    constexpr float kEffectOffset = 0.38f;
    constexpr bool kWithoutMargins = true;
    for (int i = 0; i < static_cast<int>(members_.size()); ++i) {
        rt::ui::Box& panel = rt::ui::box_of(*members_[i]->Root());
        const rt::Vec2 middle = Bridge::Effect::GetXdObjectPosVector2(app, panel, kWithoutMargins);
        // For a large panel 200 wide with its centre at (300, 180), the effect goes to x 300 - 76
        // = 224 and y 180 - 25 = 155.
        Bridge::Battle::SetLvUpEfePos(app, i,
                                      static_cast<int>(middle.x - kEffectOffset * panel.size().x),
                                      static_cast<int>(middle.y) - y_offset);
    }
}

void Btl07_Result_View::Run() {
    constexpr float kPanelDelaySeconds = 0.05f;
    SetGains();
    SetMembers();
    SetSkills();
    // Each panel runs 0.05 s behind the one before it: at 0.12 s, the first four get 0.12, 0.07,
    // 0.02 and -0.03, so the fourth hasn't appeared yet.
    float seconds = elapsed_seconds_;
    for (const auto& member : members_) {
        member->Run(seconds);
        seconds -= kPanelDelaySeconds;
    }
    // Added last, so that the call from Initialize draws the panels at time 0.
    elapsed_seconds_ += scene().clock.delta;
}

void Btl07_Result_View::SetGains() {
    // The battle counts these values down while it adds them to the party. The screen keeps showing
    // the full gain.
    const auto write = [&](const char* path, int value) {
        int& displayed_gain = gains_[path];
        displayed_gain = std::max(displayed_gain, value);
        m_UiCache.get<rt::ui::Text>(path)->text = std::to_string(displayed_gain);
    };
    write("gold_data/TEXT1", app.btl_get_gold);
    write("gold_data/TEXT2", app.btl_get_gold_bonus);
    write("exp_data/TEXT1", app.btl_get_exp);
    write("exp_data/TEXT2", app.btl_get_exp_bonus);
    write("enp_data/TEXT1", app.btl_get_skill_point);
    write("enp_data/TEXT2", app.btl_get_skill_point_bonus);
}

void Btl07_Result_View::SetMembers() {
    int slot = 0;
    for (const auto& member : members_) {
        const CharInfo info = GetPartyMemberInfo(app, slot);
        member->SetInfo(info);
        // Call this once per member and frame: it also stores the level, so a second call would
        // miss the rise.
        const bool has_level_risen = member->update_level(info.Level);
        if (has_level_risen) show_level_up(slot);
        ++slot;
    }
}

void Btl07_Result_View::show_level_up(int slot) {
    constexpr int kLevelUpEffect = 199;
    constexpr float kSmallEffectScale = 0.6f;
    const int x = app.BtlResultLvUpEfePos[slot][0], y = app.BtlResultLvUpEfePos[slot][1];
    rt::Object* effect = Bridge::Effect::Request(app, x, y, kLevelUpEffect);
    // On the low panels of a large party, the full-size effect would cover the face above.
    if (effect && static_cast<int>(members_.size()) > kMaxLargePanels)
        effect->set_scale(kSmallEffectScale * effect->scale());
}

void Btl07_Result_View::SetSkills() {
    const auto skills = Bridge::Battle::ResultSkills(app);
    if (skills.empty()) return;
    const auto names = Bridge::Battle::ResultSkillName(app);
    for (const auto& skill : skills) {
        const auto panel = static_cast<std::size_t>(skill.party_slot);
        const auto name_index = static_cast<std::size_t>(skill.first_index + skill.index);
        // Negative values become huge in the casts above, so these comparisons reject them too.
        // The name's index counts from the member's first one: with first_index 3, skill 1 takes
        // name 4.
        if (panel < members_.size() && name_index < names.size()) {
            members_[panel]->SetSkillGetData(skill, names[name_index]);
        }
    }
}

void Btl07_Result_Controller::DestroyBegin() { Bridge::Effect::MenuEffectAllDestory(app); }

namespace {

const Screen<Btl07_Result_View, Btl07_Result_Controller> kBtl07Result{"Btl07_Result"};

}  // namespace

}  // namespace seirinki::XdGUI
