/*
 * Remembers position, picture and facing of certain characters in a small table among the saved
 * values. The entries below the saved count are in use, and each is found by its character number.
 * `sp_chr_req` restores a known character and otherwise adds it, while `sp_chr_hensu_set` and
 * `sp_chr_save` only refresh entries that exist.
 */
#include "field/actors/kept_objects.h"

#include <algorithm>

#include "field/actors/character_table.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// The count comes from saved values and bounds every loop here, so it is clamped to the size of
// the table.
int kept(const GameLib& app) {
    return std::clamp<int>(get(app, place::kept_object_count), 0, place::kept_object_x.count);
}

int entry_of(const GameLib& app, int num) {
    for (int i = 0; i < kept(app); ++i) {
        if (get(app, place::kept_object_character[i]) == num) return i;
    }
    return -1;
}

// Only the low ten bits of the picture are kept: 0x1405 comes back as 5.
void note_kept(GameLib& app, int entry, int num) {
    set(app, place::kept_object_character[entry], num);
    set(app, place::kept_object_x[entry], app.gchr_x[num]);
    set(app, place::kept_object_y[entry], app.gchr_y[num]);
    set(app, place::kept_object_picture[entry], app.gchr_image_num[num] & 0x3ff);
    set(app, place::kept_object_facing[entry], app.gchr_muki[num]);
}

}  // namespace

void sp_chr_init(GameLib& app) {
    set(app, place::kept_object_count, 0);
    for (int i = 0; i < place::kept_object_character.count; ++i)
        set(app, place::kept_object_character[i], 0);
}

bool sp_chr_recall(GameLib& app, int num) {
    const int entry = entry_of(app, num);
    if (entry < 0) return false;
    move_character(app, num, get(app, place::kept_object_x[entry]),
                   get(app, place::kept_object_y[entry]));
    app.gchr_image_num[num] =
        static_cast<std::int16_t>(get(app, place::kept_object_picture[entry]));
    face(app, num, get(app, place::kept_object_facing[entry]));
    return true;
}

void sp_chr_keep(GameLib& app, int num) {
    const int entry = entry_of(app, num), count = kept(app);
    if (entry >= 0) return note_kept(app, entry, num);
    // With a full table the character is silently not remembered.
    if (count >= place::kept_object_x.count) return;
    note_kept(app, count, num);
    set(app, place::kept_object_count, count + 1);
}

void sp_chr_req(GameLib& app, int num) {
    if (!sp_chr_recall(app, num)) sp_chr_keep(app, num);
}

void sp_chr_hensu_set(GameLib& app, int num) {
    if (const int entry = entry_of(app, num); entry >= 0) note_kept(app, entry, num);
}

void sp_chr_save(GameLib& app) {
    for (int i = 0; i < kept(app); ++i) {
        const int num = get(app, place::kept_object_character[i]);
        // Characters no longer in use keep the place noted last.
        if (num > 0 && num < kFieldCharacters && has(app, num, flag::in_use))
            note_kept(app, i, num);
    }
}

}  // namespace seirinki
