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

/// Where the templates of all screens lie. A text lists them in quotes: screens in the order of
/// `EPrefab`, an entry with "##", then dialogs in the order of `EDialog`.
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

/// What stands in quotes; one left open at the end counts for nothing.
std::vector<std::string> ExtractQuotedStrings(std::string_view content);
Table table_of(std::string_view content);

/// The list, read on first use.
Table& Main(GameLib& app);
bool IsInitDone(GameLib& app);  ///< nobody calls it yet
/// Reads list and templates anew when a screen next opens.
void Forget(GameLib& app);

/// The name of an id, which is also that of its classes; empty for none.
std::string name_of(EPrefab screen);
std::string name_of(EDialog dialog);

// None when the id has no template or that cannot be read.
const rt::Object* Driver(GameLib& app);
const rt::Object* GetGUI(GameLib& app, EPrefab screen);
const rt::Object* GetDialog(GameLib& app, EDialog dialog);

/// Reads all templates, one a frame, so that screens open without a hitch.
rt::Routine LoadAsync(GameLib& app);

}  // namespace seirinki::XdGUI::ResourceCache
