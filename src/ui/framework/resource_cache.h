#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/routine.h"
#include "ui/framework/config.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;
}

/// Finds and caches the templates of all screens. A text file lists their paths in quotes: first
/// the screens in the order of `EPrefab`, then an entry with "##", then the dialogs in the order of
/// `EDialog`.
namespace seirinki::XdGUI::ResourceCache {

/// An entry of the list. Its template is read on first use.
struct TemplateEntry {
    std::string path;
    const rt::Object* prefab = nullptr;
};

struct TemplateTable {
    std::vector<TemplateEntry> PrefabList, DialogList;
    int DialogListIdx = 0;  ///< index of the first dialog among all entries
};

/// Returns all strings in quotes. A last string without a closing quote is ignored.
std::vector<std::string> ExtractQuotedStrings(std::string_view content);
TemplateTable parse_table(std::string_view content);

/// Returns the list of templates, which is read on first use.
TemplateTable& Main(GameLib& app);
bool IsInitDone(GameLib& app);  ///< not called yet
/// Discards the list and the templates, so that they are read again when the next screen opens.
void clear(GameLib& app);

/// Returns the name of a screen or dialog, or an empty string for None. The classes are registered
/// under the same name.
std::string name_of(EPrefab screen);
std::string name_of(EDialog dialog);

// These functions return null if the template doesn't exist or can't be read.
const rt::Object* Driver(GameLib& app);
const rt::Object* GetGUI(GameLib& app, EPrefab screen);
const rt::Object* GetDialog(GameLib& app, EDialog dialog);

/// Reads all templates, one per frame, so that screens open without a delay.
rt::Routine LoadAsync(GameLib& app);

}  // namespace seirinki::XdGUI::ResourceCache
