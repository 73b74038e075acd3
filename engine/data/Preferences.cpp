/*
 * Holds named values in memory and moves them to and from a JSON file with one section for each
 * type. The constructor loads, the setters only mark a change, and Save, SaveAside or the
 * destructor writes. They share isChanged, which is true again after a failed write, so that the
 * next save repeats it. At most one write runs beside the game, and a new one starts only after
 * the result of the last has been collected, so older values can't land on newer ones.
 */
#include "engine/data/Preferences.h"

#include <array>
#include <chrono>
#include <exception>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/classes/Types.h"
#include "engine/data/DataFolder.h"
#include "engine/data/ParseJson.h"

namespace {

constexpr const char* FileName = "preferences.json";
constexpr const char* FileBefore = "preferences.before.json";
/// The parts of the file, one for each type of value.
constexpr std::array Sections{"ints", "floats", "texts"};

}  // namespace

Preferences::Preferences(DataFolder& folder, std::function<void(const std::string&)> report)
    : folder(folder), report(std::move(report)) {
    try {
        Load();
    } catch (const std::exception& error) {
        // The parameter of the same name has been moved from, so the member must be called.
        this->report(std::string("The damaged preferences can't be kept. ") + error.what());
    }
}

Preferences::~Preferences() {
    // An exception that left the destructor would end the program.
    try {
        Save();
    } catch (const std::exception& error) {
        report(std::string("The preferences are not saved. ") + error.what());
    }
}

bool Preferences::Has(std::string_view name) const {
    return values.contains(name);
}

int Preferences::GetInt(std::string_view name, int missing) const {
    return Get(name, missing);
}

float Preferences::GetFloat(std::string_view name, float missing) const {
    return Get(name, missing);
}

std::string Preferences::GetText(std::string_view name, const std::string& missing) const {
    return Get(name, missing);
}

void Preferences::SetInt(std::string_view name, int value) {
    Set(name, value);
}

void Preferences::SetFloat(std::string_view name, float value) {
    Set(name, value);
}

void Preferences::SetText(std::string_view name, std::string value) {
    Set(name, std::move(value));
}

void Preferences::Delete(std::string_view name) {
    const auto found = values.find(name);
    if (found == values.end())
        return;
    values.erase(found);
    isChanged = true;
}

void Preferences::DeleteAll() {
    isChanged |= !values.empty();
    values.clear();
}

void Preferences::Save() {
    try {
        // This waits even if nothing has changed since. A failure sets isChanged, so the same
        // values are written again below.
        FinishWriting();
    } catch (const std::exception&) {
        // It is written below.
    }
    if (!isChanged)
        return;
    // When this throws, isChanged stays true and a later save tries again.
    Write(folder, values);
    isChanged = false;
}

void Preferences::SaveAside() {
    if (IsWriting())
        return;
    std::exception_ptr problem;
    try {
        FinishWriting();
    } catch (const std::exception&) {
        problem = std::current_exception();
    }
    // The thread gets its own copy of the values, so the setters can go on meanwhile. The folder
    // is only referred to and must outlive the writing.
    if (isChanged)
        writing = std::async(std::launch::async, [&folder = folder, values = values] { Write(folder, values); });
    isChanged = false;
    // Thrown last, when the next attempt is already under way.
    if (problem)
        std::rethrow_exception(problem);
}

bool Preferences::IsWriting() const {
    // A future without a result to come must not be waited for, so valid() is asked first. Waiting
    // zero seconds only looks.
    return writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

void Preferences::FinishWriting() {
    if (!writing.valid())
        return;
    // True while get() may throw: a failed write leaves it so, a good one brings back what it was.
    const bool hasChanged = std::exchange(isChanged, true);
    writing.get();
    isChanged = hasChanged;
}

void Preferences::Write(DataFolder& folder, const Values& values) {
    Json json;
    // Empty sections are written too, since Read takes a file that lacks one for damaged.
    for (const char* section : Sections)
        json[section] = Json::object();
    // The index of a value picks its section, so Sections must keep the order of the types in
    // Value: a float has index 1 and goes to "floats".
    for (const auto& [name, value] : values) {
        // Appended, since the names differ already: json[name] would compare each with all others.
        auto& section = json[Sections[value.index()]].get_ref<Json::object_t&>();
        Json& written = section.emplace_back(name, nullptr).second;
        std::visit([&]<class T>(const T& content) { TypeOf<T>().Write(&content, written, {}); }, value);
    }
    // Kept before the new file is written, so that Load has one to fall back on.
    if (folder.Exists(FileName))
        folder.Keep(FileName, FileBefore);
    folder.Write(FileName, json.dump(4, ' ', false, Json::error_handler_t::replace));
}

template <class T>
T Preferences::Get(std::string_view name, const T& missing) const {
    const auto found = values.find(name);
    if (found == values.end())
        return missing;
    const T* value = std::get_if<T>(&found->second);
    return value ? *value : T();
}

void Preferences::Set(std::string_view name, Value value) {
    const auto [entry, isNew] = values.try_emplace(std::string(name));
    // A new entry starts as the whole number 0, so without isNew a first SetInt("Level", 0) would
    // go unnoticed. Values of different types are never equal: 2.0f in place of 2 is a change.
    isChanged |= isNew || entry->second != value;
    entry->second = std::move(value);
}

void Preferences::Load() {
    // With neither file this is a first start, not damage. With only the one from before, Read
    // fails below and that one is taken.
    if (!folder.Exists(FileName) && !folder.Exists(FileBefore))
        return;
    std::string problem, problemBefore;
    if (Read(FileName, problem)) {
        if (problem.empty())
            return;
        state = State::WithoutSomeValues;
        report("Some preferences are damaged and left out. " + problem);
        KeepDamagedFile();
    } else {
        state = Read(FileBefore, problemBefore) ? State::FromBefore : State::Lost;
        report((state == State::FromBefore
                    ? "The preferences are damaged; those saved before them are taken. "
                    : "The preferences are damaged and start anew. ") +
               problem);
        // Values and state are settled by now. If this throws, the deletion below is skipped and
        // the damaged file stays where it is.
        KeepDamagedFile();
        // The next save must not take it for the good one from before.
        folder.Delete(FileName);
    }
}

// Values are gathered in `loaded` and taken over only at the end, so a file that fails halfway
// leaves the present ones alone.
bool Preferences::Read(const char* file, std::string& problem) try {
    const Json json = ParseJson(folder.Read(file), file);
    Values loaded;
    const auto read = [&]<class T>(const char* section, T value) {
        for (const auto& [name, written] : json.at(section).get_ref<const Json::object_t&>()) {
            // Each value has its own reader, or one problem would shut out all values after it.
            Reader reader(Reader::Unknown::Ignore);
            const Reader::Inside inside(reader, name);
            TypeOf<T>().Read(&value, written, reader);
            if (reader.Problems().empty())
                loaded[name] = value;
            else
                problem += reader.Problems().front() + " ";
        }
    };
    // The second argument only chooses the type. A name found in two sections ends up with the
    // value from the later one.
    read(Sections[0], int());
    read(Sections[1], float());
    read(Sections[2], std::string());
    values = std::move(loaded);
    return true;
} catch (const std::exception& error) {
    problem = error.what();
    return false;
}

void Preferences::KeepDamagedFile() {
    isChanged = true;
    if (!folder.Exists(FileName))
        return;
    std::string name;
    // The empty name lets the first round run. If damaged-1 exists already, damaged-2 is tried,
    // and so on, so no kept file is replaced.
    for (int number = 1; name.empty() || folder.Exists(name); ++number)
        name = "preferences.damaged-" + std::to_string(number) + ".json";
    folder.Keep(FileName, name);
}
