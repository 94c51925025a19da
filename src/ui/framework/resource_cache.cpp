/*
 * Turns the quoted paths of a text file into lists of screens and dialogs and looks up their
 * templates by enum value. Both lists live in the `ScreenState`. `Main` fills them on demand, and
 * the getters go through it, so no separate setup call is needed. `LoadAsync` walks the same list
 * of screens ahead of time, and `clear` drops everything so that the next access starts over.
 */
#include "ui/framework/resource_cache.h"

#include "runtime/log.h"
#include "runtime/memory.h"
#include "runtime/resources.h"
#include "state/game_lib.h"
#include "state/phase.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::ResourceCache {
namespace {

constexpr std::string_view kTable = "XdGUI/XdGUIResourceCache_tbl.txt";
constexpr std::string_view kDriver = "XdGUI/Prefab/XdGUIDriver";

// Rejects an index outside the list. A failed lookup leaves `prefab` null, so the next call tries
// again.
const rt::Object* load_prefab(GameLib& app, std::vector<TemplateEntry>& entries, int index) {
    if (index < 0 || index >= static_cast<int>(entries.size())) return nullptr;
    TemplateEntry& entry = entries[index];
    rt::ui::Templates* templates = screen_state(app).templates.get();
    if (!entry.prefab && templates) entry.prefab = templates->find(entry.path);
    return entry.prefab;
}

/// Removes the extension ".xml", which entries of the list may have.
std::string remove_extension(std::string path) {
    constexpr std::string_view kExtension = ".xml";
    std::size_t position = path.find(kExtension);
    while (position != path.npos) {
        path.erase(position, kExtension.size());
        // Searches from the start again, so every occurrence is removed, not only one at the end:
        // "a.xml.xml" becomes "a".
        position = path.find(kExtension);
    }
    return path;
}

}  // namespace

// Skips everything outside the quotes. An empty pair of quotes still yields an entry, which keeps
// later entries at their positions.
std::vector<std::string> ExtractQuotedStrings(std::string_view content) {
    std::vector<std::string> entries;
    while (true) {
        const std::size_t open = content.find('"');
        if (open == content.npos) return entries;
        const std::size_t close = content.find('"', open + 1);
        if (close == content.npos) return entries;
        entries.emplace_back(content.substr(open + 1, close - open - 1));
        content.remove_prefix(close + 1);
    }
}

TemplateTable parse_table(std::string_view content) {
    TemplateTable table;
    std::vector<TemplateEntry>* list = &table.PrefabList;
    int entry_count = 0;
    for (std::string& entry : ExtractQuotedStrings(content)) {
        ++entry_count;
        const bool starts_dialogs = entry.find("##") != entry.npos;
        if (starts_dialogs) {
            // The count already includes the marker, so it equals the zero-based index of the next
            // entry. With three screens, the marker is the fourth entry and the first dialog has
            // index 4.
            table.DialogListIdx = entry_count;
            list = &table.DialogList;
        } else {
            list->push_back({remove_extension(std::move(entry))});
        }
    }
    return table;
}

TemplateTable& Main(GameLib& app) {
    ScreenState& state = screen_state(app);
    if (!state.template_table) state.template_table = std::make_unique<TemplateTable>();
    if (!state.template_table->PrefabList.empty() || !state.resources) return *state.template_table;
    // If the file is missing, the next call looks for it again.
    const std::string text = state.resources->text(kTable);
    if (text.empty()) rt::log("File not found in Resources: " + std::string(kTable));
    *state.template_table = parse_table(text);
    // Add the screens whose templates aren't in the list.
    std::vector<TemplateEntry>& screens = state.template_table->PrefabList;
    // Continues at the first name without an entry: with three listed screens, it starts at
    // `kScreenNames[3]`. An empty list stays empty, because that is what makes the next call read
    // the file again.
    while (!screens.empty() && screens.size() < std::size(kScreenNames))
        screens.push_back({"XdGUI/Prefab/" + std::string(kScreenNames[screens.size()])});
    return *state.template_table;
}

// The entries hold plain pointers to templates, so the table and the template cache are dropped
// together. References obtained from `Main` are invalid afterwards.
void clear(GameLib& app) {
    ScreenState& state = screen_state(app);
    state.template_table.reset();
    if (state.templates) state.templates->clear_cache();
}

// Becomes true with the first call of `Main`, even if the list is still empty.
bool IsInitDone(GameLib& app) { return screen_state(app).template_table != nullptr; }

const rt::Object* Driver(GameLib& app) {
    rt::ui::Templates* templates = screen_state(app).templates.get();
    return templates ? templates->find(kDriver) : nullptr;
}

const rt::Object* GetGUI(GameLib& app, EPrefab screen) {
    return load_prefab(app, Main(app).PrefabList, static_cast<int>(screen));
}

const rt::Object* GetDialog(GameLib& app, EDialog dialog) {
    return load_prefab(app, Main(app).DialogList, static_cast<int>(dialog));
}

std::string name_of(EPrefab screen) {
    // A negative value becomes a huge unsigned one, so a single comparison covers both ends of the
    // range.
    const auto index = static_cast<std::size_t>(screen);
    return index < std::size(kScreenNames) ? std::string(kScreenNames[index]) : std::string();
}

std::string name_of(EDialog dialog) {
    const auto index = static_cast<std::size_t>(dialog);
    return index < std::size(kDialogNames) ? std::string(kDialogNames[index]) : std::string();
}

rt::Routine LoadAsync(GameLib& app) {
    const int count = static_cast<int>(Main(app).PrefabList.size());
    Driver(app);  // reads this template now, because every screen needs it
    // Wait until the game has begun. The title needs only a few screens, which are read when they
    // open.
    while (app.gamPha < kPhaseMapChange) co_await rt::next_frame();
    for (int i = 0; i < count; ++i) {
        // Fetches the list anew in each round, because it may have been replaced while the routine
        // was waiting. The reference isn't used after the wait below.
        const TemplateEntry& entry = Main(app).PrefabList[i];
        const rt::Resources* resources = screen_state(app).resources;
        // Entries that are already loaded or have no file are passed over without spending a
        // frame.
        if (entry.prefab || !resources || resources->find(entry.path, ".xml").empty()) continue;
        load_prefab(app, Main(app).PrefabList, i);
        co_await rt::next_frame();
    }
    if (screen_state(app).templates) screen_state(app).templates->close_files();
    rt::release_free_memory();
}

}  // namespace seirinki::XdGUI::ResourceCache
