#include "engine/classes/Ref.h"

#include <memory>
#include <mutex>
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

/// The stores of threads that have ended, for the next ones. Like those it is never destroyed, since statics
/// of the game may hold references until the very end.
struct IdleStores {
    std::mutex turn;
    std::vector<FreeMarks*> stores;

    static IdleStores& All() {
        static IdleStores* const all = new IdleStores;
        return *all;
    }
};

/// For this thread, until it ends.
FreeMarks* BorrowStore() {
    struct Loan {
        FreeMarks* store = nullptr;
        ~Loan() {
            const std::lock_guard lock(IdleStores::All().turn);
            IdleStores::All().stores.push_back(store);
        }
    };
    thread_local Loan loan;
    IdleStores& idle = IdleStores::All();
    const std::lock_guard lock(idle.turn);
    if (idle.stores.empty())
        return loan.store = new FreeMarks;
    loan.store = idle.stores.back();
    idle.stores.pop_back();
    return loan.store;
}

FreeMarks& Marks() {
    thread_local FreeMarks* const marks = BorrowStore();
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
