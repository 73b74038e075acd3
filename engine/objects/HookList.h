#pragma once

#include <vector>

class Component;

/// The components that wait for one of the repeated hooks, in the order in which it runs: by the ranks of
/// their classes, then as they came. Those that were switched off since are dropped on the way. A component
/// whose hook fails a hundred times in a row is switched off; the log has the first and the last of these
/// failures.
class HookList {
public:
    using Hook = void (Component::*)();

    void Add(Component& component);
    /// Components that are added meanwhile wait for the next time, unless their rank's turn is still to come.
    void Run(Hook hook, const char* name);
    /// To be called before components are freed.
    void DropSwitchedOff();

private:
    struct Entry {
        Component* component;
        /// The component's own number has grown if it was switched off and on again since.
        unsigned turn;
        /// In a row.
        int failures = 0;

        bool IsCurrent() const;
    };

    /// How often it has failed in a row by now.
    static int Run(const Entry& entry, Hook hook, const char* name);

    std::vector<std::vector<Entry>> ranks;
};
