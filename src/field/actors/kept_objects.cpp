#include "field/actors/kept_objects.h"

#include <algorithm>

#include "field/actors/character_table.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFree = -1;

int kept(const GameLib& app) {
    return std::clamp<int>(get(app, place::kept_object_count), 0, place::kept_object_x.count);
}

int entry_of(const GameLib& app, int num) {
    for (int i = 0; i < kept(app); ++i) {
        if (get(app, place::kept_object_character[i]) == num) return i;
    }
    return -1;
}

void note(GameLib& app, int entry, int num) {
    set(app, place::kept_object_character[entry], num);
    set(app, place::kept_object_x[entry], app.gchr_x[num]);
    set(app, place::kept_object_y[entry], app.gchr_y[num]);
    set(app, place::kept_object_picture[entry], app.gchr_image_num[num] & 0xff);
    set(app, place::kept_object_facing[entry], app.gchr_muki[num]);
}

}  // namespace

void sp_chr_init(GameLib& app) {
    set(app, place::kept_object_count, 0);
    for (int i = 0; i < place::kept_object_character.count; ++i)
        set(app, place::kept_object_character[i], 0);
}

void sp_chr_req(GameLib& app, int num) {
    const int entry = entry_of(app, num), count = kept(app);
    if (entry >= 0) {
        move_character(app, num, get(app, place::kept_object_x[entry]),
                       get(app, place::kept_object_y[entry]));
        app.gchr_image_num[num] =
            static_cast<std::int16_t>(get(app, place::kept_object_picture[entry]));
        face(app, num, get(app, place::kept_object_facing[entry]));
    } else if (count < place::kept_object_x.count) {
        note(app, count, num);
        set(app, place::kept_object_count, count + 1);
    }
}

void sp_chr_hensu_set(GameLib& app, int num) {
    if (const int entry = entry_of(app, num); entry >= 0) note(app, entry, num);
}

void sp_chr_save(GameLib& app) {
    for (int i = 0; i < kept(app); ++i) {
        const int num = get(app, place::kept_object_character[i]);
        if (num > 0 && num < kFieldCharacters) note(app, i, num);
    }
}

void kotei_flo_req(GameLib& app, int num) {
    auto& floors = app.kotei_flo_num;
    if (std::ranges::find(floors, num) != floors.end()) return;
    const auto free = std::ranges::find(floors, kFree);
    if (free == floors.end()) return;
    const auto i = static_cast<std::size_t>(free - floors.begin());
    const auto cells = [](int dots) { return static_cast<std::int16_t>(dots / kCell); };
    *free = static_cast<std::int16_t>(num);
    app.kotei_flo_x[i] = cells(app.gchr_x[num]);
    app.kotei_flo_y[i] = cells(app.gchr_y[num]);
    app.kotei_flo_sx[i] = cells(app.gchr_atr_size_x[num]);
    app.kotei_flo_sy[i] = cells(app.gchr_atr_size_y[num]);
    ++app.kotei_flo_cnt;
}

void kotei_flo_free(GameLib& app, int num) {
    const auto found = std::ranges::find(app.kotei_flo_num, num);
    if (found == app.kotei_flo_num.end()) return;
    *found = kFree;
    --app.kotei_flo_cnt;
}

}  // namespace seirinki
