#include "ui/data/options.h"

#include <algorithm>

#include "data/engine/menus.h"
#include "data/tables/options.h"
#include "data/texts/notices.h"
#include "data/texts/options.h"
#include "effects/map_look.h"
#include "menu/walk_mode.h"
#include "party/roster.h"
#include "platform/device_services.h"
#include "platform/quality.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "platform/version.h"
#include "render/models.h"
#include "say/system.h"
#include "script/message.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "ui/framework/screen_work.h"

namespace seirinki {
namespace {

enum Id : int {
    kVolumeReset = 0,
    kMusicVolume = 1,
    kEffectVolume = 2,
    kMoveMode = 4,
    kPadPlace = 5,
    kVibration = 8,
    kDifficulty = 11,
    kTextSpeed = 27,
    kQuality = 31,
    kAutoStays = 33,
};
constexpr int kGaugeFrom = 100;  ///< an option with at least this many values is shown as a gauge

/// Returns where an option is stored, or an empty place for an option without a value of its own,
/// such as the one that resets the volumes.
Place place_of(int option) {
    const int byte = GDAT::sys_sav_tbl[option];
    return byte < 0 ? Place{} : place::sys_byte(byte);
}

bool hidden_at_title(const GameLib& app, int option) {
    return SYSDAT::nonTitleChageOption.contains(option) && app.title_jump != 0;
}

void follow_move_mode(GameLib& app, int mode) {
    keep_walk_mode(app);
    if (mode >= kFirstPadMode) {
        set(app, place::last_pad_size, mode - kFirstPadMode);
    } else {
        set(app, place::last_tap_mode, mode);
    }
    app.event_after_chk_time = 1;
}

/// Applies the effect volume and plays a sample sound, at most once every nine frames while a gauge
/// is dragged.
void try_effect_volume(GameLib& app) {
    constexpr int kPause = 9;
    snd_vol_chg(app);
    int& next = screen_work(app).next_volume_sample;
    if (app.sysTim < next) return;
    next = app.sysTim + kPause;
    snd_req_sub(app, sound::confirm, kChannelEffect);
}

/// Applies the graphics quality: to the lights immediately, to the models when the next battle
/// reloads them.
void follow_quality(GameLib& app, int quality) {
    CHK_GSYS::setQuality(app, quality);
    app.qualityLevelSetFlg = true;  // the next frame uses the new resolution
    ImageEffectRset(app);
    for (int character = 0; character < kCharacters; ++character) {
        deleteSceneObjectRec(app, character);
        deleteSceneObjectRec(app, model_place::shadows + character);
    }
    deleteSceneObjectRec(app, model_place::background);
}

void follow(GameLib& app, int option, int value) {
    switch (option) {
        case kMusicVolume:
            snd_vol_chg(app);
            // Start the music, because it may have been off until now.
            return bgm_req(app, app.sys->shared_data.bgm_no);
        case kEffectVolume:
            return try_effect_volume(app);
        case kVibration:
            return vib_time_set(app, 6);
        case kDifficulty:
            return set(app, place::difficulty, value);
        case kMoveMode:
            return follow_move_mode(app, value);
        case kTextSpeed:
            return txt_spd_chg(app);
        case kQuality:
            return follow_quality(app, value);
        case kAutoStays:
            if (!value) app.btl_auto_flg_keep = false;  // forget the auto mode of the last battle
            return;
        default:
            return;
    }
}

}  // namespace

int GetOptionItemValue(GameLib& app, int option) {
    if (hidden_at_title(app, option)) return 0;
    const int last = GDAT::opt_idx_cnt[option] - 1;
    if (get(app, place_of(option)) > last) set(app, place_of(option), last);
    return get(app, place_of(option));
}

std::string_view GetOptionButtonText(GameLib& app, int option) {
    if (hidden_at_title(app, option)) return "タイトルでは変更不可";
    const auto values = MSTR::opt_dat_str[option];
    const auto value = static_cast<std::size_t>(GetOptionItemValue(app, option));
    return value < values.size() ? std::string_view(values.begin()[value]) : "";
}

namespace XdGUI::Bridge::Option {

void try_option(GameLib& app, int option, int value) {
    set(app, place_of(option), value);
    follow(app, option, value);
}

void SetOptionDat(GameLib& app, int option, int value) {
    int& asks = app.sys->spc_setting_flg;
    if (option < 0) return;
    if (hidden_at_title(app, option)) {
        asks = OPT_SETTING_TITLE_ERR;
    } else if (option == kPadPlace) {
        asks = OPT_SETTING_PAD;
    } else if (option == kVolumeReset) {
        asks = value == 0 ? OPT_SETTING_VOL_RESET : OPT_SETTING_VOL_RESET_OK;
        if (value == 0) return;
        SetOptionDat(app, kMusicVolume, kUsualVolume);
        SetOptionDat(app, kEffectVolume, kUsualVolume);
    } else if (value != GetOptionItemValue(app, option)) {
        try_option(app, option, value);
        store_system_record(app);
    }
}

int ItemMax() { return GDAT::opt_dat_idx.size(); }
int GetType(int row) { return GDAT::opt_dat_idx[row]; }

std::string_view GetListItemName(int row) {
    const int option = GetType(row);
    return option < 0 ? MSTR::opt_group_str[-option - 1] : MSTR::opt_idx_str[option];
}

bool IsGauge(int row) { return GetSelectMax(row) >= kGaugeFrom; }

int GetSelectMax(int row) { return IsHeadItem(row) ? -1 : GDAT::opt_idx_cnt[GetType(row)]; }

int GetSelectNum(GameLib& app, int row) {
    return IsHeadItem(row) ? -1 : GetOptionItemValue(app, GetType(row));
}

std::string_view GetSelectText(GameLib& app, int row) {
    if (IsHeadItem(row) || IsGauge(row)) return "";
    return GetOptionButtonText(app, GetType(row));
}

std::vector<std::string_view> GetGuide(const GameLib& app, int row) {
    if (IsHeadItem(row)) return {};
    if (hidden_at_title(app, GetType(row))) return {say::not_on_title, "", ""};
    const Lines<3> lines = MSTR::opt_setumei_tbl[GetType(row)];
    return {lines.begin(), lines.end()};
}

bool IsNonArrowDrawOption(int row) {
    return IsHeadItem(row) || SYSDAT::nonDrawOptionDat.contains(GetType(row));
}

bool IsNonTitleChangeOption(int row) {
    return IsHeadItem(row) || SYSDAT::nonTitleChageOption.contains(GetType(row));
}

bool IsTitleChageItem(const GameLib& app, int row) { return !hidden_at_title(app, GetType(row)); }

std::string GetVertion(const GameLib& app, int mode) {
    if (mode == 0) return app.sys->ver_str;
    return "[Build]\n" + build_date() + "\n[Res]\n" + app.sys->ver_str_res;
}

std::string GetLicenseText() {
    std::string text;
    for (const std::string_view line : GDAT::FontLicensesStr) text.append(line).append("\n");
    return text;
}

void GotoEula(GameLib& app) { eulaView(app); }

bool HatakeInjusticeUnLockSelect(GameLib& app) {
    constexpr int kTaps = 10;
    const bool recorded = get(app, place::clock_violations) || get(app, place::thaw_locked);
    if (get(app, place::violation_reset_used) || !recorded) return false;
    if (++app.hatakeResetTapCount < kTaps) return false;
    app.hatakeResetTapCount = 0;
    for (const Place record : {place::thaw_locked, place::clock_violation_counted,
                               place::clock_violations, place::clock_violations_shown}) {
        set(app, record, 0);
    }
    set(app, place::violation_reset_used, 1);
    store_system_record(app);
    return true;
}

namespace {

void add_opacity(GameLib& app, Place opacity) {
    constexpr int kStep = 10, kMost = 100;
    const int more = get(app, opacity) + kStep;
    set(app, opacity, more > kMost ? kStep : more);
    store_system_record(app);
}

}  // namespace

int GetPadAlpha(const GameLib& app) { return get(app, place::pad_opacity); }
int GetKeyAlpha(const GameLib& app) { return get(app, place::button_opacity); }
void AddPadAlpha(GameLib& app) { add_opacity(app, place::pad_opacity); }
void AddKeyAlpha(GameLib& app) { add_opacity(app, place::button_opacity); }

}  // namespace XdGUI::Bridge::Option
}  // namespace seirinki
