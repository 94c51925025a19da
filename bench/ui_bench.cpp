#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "runtime/resources.h"
#include "runtime/text/font.h"
#include "runtime/ui/binder.h"
#include "runtime/ui/canvas.h"
#include "runtime/ui/template.h"
#include "runtime/ui/text.h"

namespace {

namespace fs = std::filesystem;

/// A scene without a window, with a template that has the given number of rows. Each row has four
/// elements.
struct Screen {
    fs::path folder = fs::temp_directory_path() / "seirinki_ui_bench";
    rt::Resources resources{SEIRINKI_ASSETS}, own{folder};
    rt::ui::Templates templates{own, rt::Font::load(resources)};
    rt::Scene scene;
    const rt::Object* screen_template = nullptr;

    explicit Screen(int rows) {
        fs::create_directories(folder);
        std::ofstream file(folder / "rows.xml");
        file << "<canvas><column spacing=\"2\">";
        for (int i = 0; i < rows; ++i) {
            file << "<button name=\"row" << i << "\" w=\"300\" h=\"20\"><image colour=\"#203060\"/>"
                 << "<text name=\"TEXT1\" size=\"16\" text=\"項目　" << i << "\"/>"
                 << "<image name=\"CursorSA\" colour=\"#ffffff\" hidden=\"yes\"/></button>";
        }
        file << "</column></canvas>";
        file.close();
        screen_template = templates.find("rows");
    }
    ~Screen() { fs::remove_all(folder); }
};

/// Measures a frame in which nothing changes: 50 rows of four elements.
void IdleScreen(benchmark::State& state) {
    Screen screen(50);
    auto& canvas = *screen.scene.clone(*screen.screen_template).get<rt::ui::Canvas>();
    for (auto _ : state) {
        screen.scene.step();
        canvas.build_mesh();
    }
}
BENCHMARK(IdleScreen)->Unit(benchmark::kMicrosecond);

/// Measures opening a screen: clones 200 objects, finds each row's text and computes the first
/// layout.
void OpenScreen(benchmark::State& state) {
    Screen screen(50);
    for (auto _ : state) {
        rt::Object& root = screen.scene.clone(*screen.screen_template);
        const rt::ui::Mapper mapper(root);
        for (int i = 0; i < 50; ++i) {
            mapper.get<rt::ui::Text>("row" + std::to_string(i) + "/TEXT1")->text = "開いた";
        }
        root.get<rt::ui::Canvas>()->build_mesh();
        root.destroy_now();
        screen.scene.sweep();
    }
}
BENCHMARK(OpenScreen)->Unit(benchmark::kMicrosecond);

/// Measures 1,000 labels, of which ten change in each frame.
void ThousandLabels(benchmark::State& state) {
    Screen screen(1000);
    rt::Object& root = screen.scene.clone(*screen.screen_template);
    const std::vector<rt::ui::Text*> labels = root.all<rt::ui::Text>();
    std::size_t next = 0;
    for (auto _ : state) {
        for (int i = 0; i < 10; ++i, ++next) {
            labels[next % labels.size()]->text = std::to_string(next);
        }
        root.get<rt::ui::Canvas>()->build_mesh();
    }
}
BENCHMARK(ThousandLabels)->Unit(benchmark::kMicrosecond);

}  // namespace
