#pragma once

#include <functional>
#include <future>
#include <map>
#include <string>
#include <string_view>
#include <variant>

class DataFolder;

/// The player's choices and progress, kept between runs: under each name one whole number, number or text.
///
/// Beside the file lies the one that was saved before it, which takes its place when it is lost or damaged. A
/// value that makes no sense is left out, and costs no other. A damaged file is reported, and kept under
/// another name.
class Preferences {
public:
    /// What this run began with.
    enum class State { Whole, WithoutSomeValues, FromBefore, Lost };

    Preferences(DataFolder& folder, std::function<void(const std::string&)> report);
    /// Saves, too; a failure is reported.
    ~Preferences();
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    State StateAtStart() const { return state; }

    bool Has(std::string_view name) const;
    /// The value under this name; `missing` when there is none; 0 or an empty text when it is of another
    /// type.
    int GetInt(std::string_view name, int missing = 0) const;
    float GetFloat(std::string_view name, float missing = 0) const;
    std::string GetText(std::string_view name, const std::string& missing = "") const;

    void SetInt(std::string_view name, int value);
    void SetFloat(std::string_view name, float value);
    void SetText(std::string_view name, std::string value);
    void Delete(std::string_view name);
    void DeleteAll();

    /// Writes the file if anything has changed; waits for the disk. Throws when it cannot.
    void Save();
    /// The same beside the game, which waits for nothing. While a file is being written, this does nothing; the
    /// next one then has all that has changed. Throws when the one before could not be written, but tries again.
    void SaveAside();
    bool IsWriting() const;

private:
    using Value = std::variant<int, float, std::string>;
    using Values = std::map<std::string, Value, std::less<>>;

    template <class T>
    T Get(std::string_view name, const T& missing) const;
    void Set(std::string_view name, Value value);
    void Load();
    /// Takes all values of the file that make sense; none when it can't be read at all. Tells what is wrong.
    bool Read(const char* file, std::string& problem);
    /// Under a new name.
    void KeepDamagedFile();

    static void Write(DataFolder& folder, const Values& values);
    /// Waits for the file that is being written. Throws when it could not be.
    void FinishWriting();

    DataFolder& folder;
    std::function<void(const std::string&)> report;
    Values values;
    State state = State::Whole;
    /// Not in a file yet, nor in the one that is being written.
    bool isChanged = false;
    std::future<void> writing;
};
