#include "devtools/table_reload.h"

#include <dlfcn.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>

#include "data/generated_tables.h"

namespace seirinki {

namespace fs = std::filesystem;

void overwrite_table(const void* table, const void* new_data, std::size_t size) {
    const auto page = static_cast<std::uintptr_t>(sysconf(_SC_PAGESIZE));
    const auto address = reinterpret_cast<std::uintptr_t>(table);
    const std::uintptr_t first = address / page * page;
    void* const pages = reinterpret_cast<void*>(first);
    if (mprotect(pages, address + size - first, PROT_READ | PROT_WRITE) != 0)
        throw std::runtime_error(
            "--watch: the new tables can't be loaded into the running game (mprotect failed)");
    std::memcpy(const_cast<void*>(table), new_data, size);
}

void reload_tables(const fs::path& build) {
    // `dlopen` doesn't reload a library with the same name, so give each copy a new name.
    static int number = 0;
    const fs::path copy = build / ("things_" + std::to_string(++number) + ".so");
    fs::copy_file(build / "libgame_tables_reload.so", copy, fs::copy_options::overwrite_existing);
    void* const library = dlopen(copy.c_str(), RTLD_NOW | RTLD_LOCAL);
    fs::remove(copy);
    if (library == nullptr) throw std::runtime_error(std::string("--watch: ") + dlerror());
    const auto* new_tables =
        static_cast<const GeneratedTable*>(dlsym(library, "seirinki_made_tables"));
    // Never close the old library, because the game may still use its strings. Tables whose size or
    // name has changed are only updated when the game is restarted.
    for (const GeneratedTable* old_table = seirinki_made_tables; old_table->table != nullptr;
         ++old_table)
        for (const GeneratedTable* new_table = new_tables; new_table->table != nullptr; ++new_table)
            if (std::strcmp(old_table->name, new_table->name) == 0 &&
                old_table->size == new_table->size)
                overwrite_table(old_table->table, new_table->table, old_table->size);
}

}  // namespace seirinki
