#include <ranges>

#include "bake/baker.h"
#include "tables/tables.h"

namespace bake {
namespace {

/// Copies a text file that the game reads unchanged.
Job copy_job(const fs::path& from, const fs::path& to) {
    return {from.filename().string(), {from}, {to}, [=] { write_file(to, read_file(from)); }};
}

/// Copies the UI screens to the paths that `templates.txt` lists.
std::vector<Job> screen_jobs(const Folders& folders) {
    const fs::path screens = folders.content / "screens", target = folders.assets / "XdGUI";
    std::vector<Job> jobs;
    for (const fs::path& file : files_below(screens, {".xml"})) {
        jobs.push_back(copy_job(file, target / "Prefab" / file.lexically_relative(screens)));
    }
    jobs.push_back(copy_job(screens / "sprites.txt", target / "sprites.txt"));
    jobs.push_back(copy_job(screens / "templates.txt", target / "XdGUIResourceCache_tbl.txt"));
    return jobs;
}

/// Writes the effects of each kind of skill, followed by all skills that have their own effects.
Job looks_job(const Folders& folders) {
    const fs::path kinds = folders.content / "effects/skills.txt",
                   to = folders.assets / "effects/skills.txt";
    const fs::path data = folders.content / "data";
    return {"looks of skills", {kinds, data / "skills.txt", data / "supplies.txt"}, {to}, [=] {
                write_file(to, read_file(kinds) + tables::skill_effect_lines(folders.content));
            }};
}

/// Returns the state of the game at the start of a quest: quest, level, party, map, value of the
/// chapter, marker on the world map, advice, cell (-1 -1 = at the door), and all other values that
/// have changed by then, whether scripts set them or the player's actions.
std::string quest_start_line(const tables::QuestStart& quest) {
    std::string text;
    for (const int number : {quest.quest, quest.level, quest.party, quest.map})
        text += std::to_string(number) + " ";
    const std::string& chapter = quest.changes.front();
    const auto other_changes = quest.changes | std::views::drop(1);
    text += chapter;
    for (const int number : {quest.marker, quest.advice}) text += " " + std::to_string(number);
    for (const std::size_t axis : {0, 1})
        text += " " + std::to_string(quest.cell.empty() ? -1 : quest.cell[axis]);
    for (const std::string& change : other_changes) text += " " + change;
    for (const std::string& change : quest.player_changes) text += " " + change;
    return text + "\n";
}

/// Writes the state at the start of each quest of the story, for games that start there.
Job story_job(const Folders& folders) {
    const fs::path from = folders.content / "data/story.txt",
                   to = folders.assets / "story/quests.txt";
    return {"quests of the story", {from}, {to}, [=] {
                std::string text;
                for (const tables::QuestStart& quest : tables::story_starts(folders.content))
                    text += quest_start_line(quest);
                write_file(to, text);
            }};
}

}  // namespace

std::vector<Job> text_jobs(const Folders& folders) {
    std::vector<Job> jobs = screen_jobs(folders);
    for (const fs::path& file : files_below(folders.content / "effects", {".effect", ".txt"})) {
        if (file.filename() != "skills.txt")
            jobs.push_back(copy_job(file, folders.assets / "effects" / file.filename()));
    }
    jobs.push_back(looks_job(folders));
    jobs.push_back(story_job(folders));
    jobs.push_back(code_table_job(folders));
    jobs.push_back(enemy_stats_job(folders));
    jobs.push_back(
        copy_job(folders.content / "data/version.txt", folders.assets / "data/set1_150.bin"));
    return jobs;
}

}  // namespace bake
