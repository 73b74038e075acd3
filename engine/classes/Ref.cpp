#include "engine/classes/Ref.h"

#include <memory>
#include <string>
#include <vector>

namespace {

constexpr std::size_t MarksInBlock = 1024;

/// Marks that nobody holds at the moment. They are kept for ever: references may still look at them.
struct FreeMarks {
    std::vector<LifeMark*> free;
    std::vector<std::unique_ptr<LifeMark[]>> blocks;

    LifeMark* Take() {
        if (free.empty()) {
            blocks.push_back(std::make_unique<LifeMark[]>(MarksInBlock));
            for (std::size_t i = MarksInBlock; i-- > 0;)
                free.push_back(&blocks.back()[i]);
        }
        LifeMark* mark = free.back();
        free.pop_back();
        return mark;
    }
};

/// One store a thread, never destroyed, since statics of the game may hold references until the very end.
FreeMarks& Marks() {
    thread_local FreeMarks* marks = new FreeMarks;
    return *marks;
}

}  // namespace

EmptyReference::EmptyReference(const std::string& type)
    : std::logic_error("used an empty reference to a " + type) {}

Referable::Referable() : life(Marks().Take()) {}

Referable::~Referable() {
    if (exists)
        EndLife();
    Marks().free.push_back(life);
}

void Referable::EndLife() {
    exists = false;
    ++life->generation;
}
