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

/// Finds and caches the templates of all screens. A text file lists their paths in quotes: screens
/// in the order of `EPrefab`, an entry with "##", then dialogs in the order of `EDialog`.
namespace seirinki::XdGUI::ResourceCache {

/// One entry of the list. Its template is read when it is first needed.
struct Slot {
    std::string path;
    const rt::Object* made = nullptr;
};

struct Table {
    std::vector<Slot> PrefabList, DialogList;
    int DialogListIdx = 0;  ///< place of the first dialog among all entries
};

/// Returns the strings in quotes. A last one without a closing quote is ignored.
std::vector<std::string> ExtractQuotedStrings(std::string_view content);
Table table_of(std::string_view content);

/// Returns the list of templates, which is read on first use.
Table& Main(GameLib& app);
bool IsInitDone(GameLib& app);  ///< nobody calls it yet
/// Forgets the list and the templates, so that they are read again when a screen next opens.
void Forget(GameLib& app);

/// Returns the name of a screen or dialog, under which its classes are registered as well; empty
/// for None.
std::string name_of(EPrefab screen);
std::string name_of(EDialog dialog);

// These return null if there is no template or it can't be read.
const rt::Object* Driver(GameLib& app);
const rt::Object* GetGUI(GameLib& app, EPrefab screen);
const rt::Object* GetDialog(GameLib& app, EDialog dialog);

/// Reads all templates, one a frame, so that screens open without a hitch.
rt::Routine LoadAsync(GameLib& app);

}  // namespace seirinki::XdGUI::ResourceCache
