#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/classes/Json.h"

class Content;

/// Logs names that nothing has, where neither compiler nor loader can tell: those of levels, scenes, modes,
/// pictures, templates, texts and tasks of lessons, as the content and the code spell them. What a name
/// stands for is known by the field that has it, or by the call that it is given to; the tables are in the
/// source.
class NameCheck {
public:
    enum class Kind { Level, LevelTitle, Scene, Mode, Picture, Icon, Template, Text, HallTask, BattleTask };

    explicit NameCheck(const Content& content);

    /// All scenes, templates and tables.
    void CheckContent() const;
    /// All sources below this folder.
    void CheckCode(const std::string& folder) const;

    // For the two above.
    /// `owner` is the class of the component or the name of the table.
    void CheckFields(const Json& json, const std::string& owner, const std::string& file) const;
    void CheckCalls(const std::string& code, const std::string& file) const;

private:
    void Expect(Kind kind, const std::string& name, const std::string& where) const;

    const Content& content;
    std::map<Kind, std::set<std::string>> known;
};
