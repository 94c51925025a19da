/*
 * Keeps a table in the save data, with one column each for character number, position, image and
 * facing. Entries are found by searching for the character number, and new ones are appended at
 * the count, so used entries stay contiguous from 0. Values are copied from the live character
 * arrays when stored and go back to the character on recall.
 */
#include "field/actors/saved_objects.h"

#include <algorithm>

#include "field/actors/character_table.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

int stored_count(const GameLib& app) {
    // The count bounds every search and save loop here, so it is clamped to the column size to
    // keep indexes in range.
    return std::clamp<int>(get(app, saved::stored_object_count), 0, saved::stored_object_x.count);
}

int entry_index(const GameLib& app, int num) {
    for (int i = 0; i < stored_count(app); ++i) {
        if (get(app, saved::stored_object_character[i]) == num) return i;
    }
    return -1;
}

void store_entry(GameLib& app, int entry, int num) {
    set(app, saved::stored_object_character[entry], num);
    set(app, saved::stored_object_x[entry], app.gchr_x[num]);
    set(app, saved::stored_object_y[entry], app.gchr_y[num]);
    // Keeps the low ten bits: 0x1405 is stored as 0x005, and recall writes it back without the
    // higher bits.
    constexpr int kImageBits = 0x3ff;
    set(app, saved::stored_object_image[entry], app.gchr_image_num[num] & kImageBits);
    set(app, saved::stored_object_facing[entry], app.gchr_muki[num]);
}

}  // namespace

void sp_chr_init(GameLib& app) {
    set(app, saved::stored_object_count, 0);
    for (int i = 0; i < saved::stored_object_character.count; ++i)
        set(app, saved::stored_object_character[i], 0);
}

bool sp_chr_recall(GameLib& app, int num) {
    const int entry = entry_index(app, num);
    if (entry < 0) return false;
    set_character_position(app, num, get(app, saved::stored_object_x[entry]),
                           get(app, saved::stored_object_y[entry]));
    app.gchr_image_num[num] =
        static_cast<std::int16_t>(get(app, saved::stored_object_image[entry]));
    set_facing(app, num, get(app, saved::stored_object_facing[entry]));
    return true;
}

void sp_chr_keep(GameLib& app, int num) {
    const int entry = entry_index(app, num), count = stored_count(app);
    if (entry >= 0) return store_entry(app, entry, num);
    // With a full table, a new object is not stored, while known ones still update.
    if (count >= saved::stored_object_x.count) return;
    store_entry(app, count, num);
    set(app, saved::stored_object_count, count + 1);
}

void sp_chr_req(GameLib& app, int num) {
    // Recall must come first: storing first would overwrite the saved position with the current
    // one.
    if (!sp_chr_recall(app, num)) sp_chr_keep(app, num);
}

void sp_chr_hensu_set(GameLib& app, int num) {
    if (const int entry = entry_index(app, num); entry >= 0) store_entry(app, entry, num);
}

void sp_chr_save(GameLib& app) {
    for (int i = 0; i < stored_count(app); ++i) {
        const int num = get(app, saved::stored_object_character[i]);
        // Entries of characters not in use keep their last stored values.
        if (num > 0 && num < kFieldCharacters && has_flags(app, num, character_flag::in_use))
            store_entry(app, i, num);
    }
}

}  // namespace seirinki
