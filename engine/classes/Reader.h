#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/Json.h"
#include "engine/classes/Ref.h"

/// Keeps the place while JSON is read into C++ values, and collects what is wrong there. Reading never
/// stops at a mistake: the value in question stays as it was.
class Reader {
public:
    /// Texts of other versions and makers hold keys that this one does not know; our own content must not.
    enum class Unknown { Ignore, Report };

    explicit Reader(Unknown unknown) : unknown(unknown) {}
    virtual ~Reader() = default;

    /// What a reference may point to, and how messages call it.
    struct Wanted {
        std::string_view name;
        bool (*suits)(Referable&);
    };
    /// The object or component that a reference names; reports and returns none where there is none.
    virtual Ref<Referable> Find(const Json& reference, const Wanted& wanted);

    /// Whether the content has this file; only those who read content know.
    virtual bool HasFile(const std::string& /*file*/) { return true; }

    /// A step into a part of the text, for as long as it lives.
    class Inside {
    public:
        Inside(Reader& reader, std::string_view part);
        ~Inside();
        Inside(const Inside&) = delete;

    private:
        Reader& reader;
        std::size_t length;
    };

    void Report(const std::string& problem);
    /// "expected text, found 7"
    void ReportKind(const char* expected, const Json& found);
    bool ReportsUnknown() const { return unknown == Unknown::Report; }
    /// Each with its place before it.
    const std::vector<std::string>& Problems() const { return problems; }

private:
    Unknown unknown;
    std::string place;
    std::vector<std::string> problems;
};
