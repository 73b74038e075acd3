/*
 * Turns a WebRefusal into an Answer with a status, a text to read and the name by which games know
 * it. The enum value is the index into one table, so the enum and the table have to change
 * together.
 */
#include "server/web/WebRefusal.h"

#include <array>

namespace {

struct Row {
    Answer::Status status;
    const char *name, *text;
};
// The rows stand in the order of the enum: MapIsGone has the value 6 and so the seventh row. The
// assertion below compares only the number of rows, not their order, so a new refusal goes to the
// same place in both.
constexpr std::array Rows{
    Row{Answer::Taken, "NameIsTaken", "This name is another player's"},
    Row{Answer::Unknown, "NoRoomsHere", "No rooms are here; start ./serve"},
    Row{Answer::Unknown, "PlayerIsGone", "This player is gone"},
    Row{Answer::Taken, "InvitationIsOpen", "One of you has asked already"},
    Row{Answer::TooOften, "TooManyInvitations", "Four players have not answered yet"},
    Row{Answer::TooOften, "TooManyAskThisPlayer", "Others have asked this player already; try again soon"},
    Row{Answer::Unknown, "MapIsGone", "There is no such map"},
    Row{Answer::Taken, "MapIsTaken", "This map is another player's"},
    Row{Answer::TooLarge, "MapIsTooLargeToShare",
        "A map's record, and each of its pictures, has 8 MB at most"},
    Row{Answer::Taken, "MapIsNewerThere", "The service has a newer version of this map"},
    Row{Answer::Taken, "MapHasAnotherCopy",
        "The service has another map under this version; save it as a newer one"},
    Row{Answer::Taken, "TitleIsTaken", "Another published map has this title"},
    Row{Answer::Taken, "TooManyMaps", "A player has 100 maps at most; delete one first"},
    Row{Answer::TooOften, "TooMuchSent", "Too much was sent today; try again later"},
    Row{Answer::Failed, "ServiceIsFull", "The service has no room left for maps"},
    Row{Answer::Failed, "ServiceHasFailed", "The service has failed; try again later"},
};
static_assert(Rows.size() == static_cast<std::size_t>(WebRefusal::Count));

}  // namespace

Answer Refused(WebRefusal why) {
    const Row& row = Rows.at(static_cast<std::size_t>(why));
    return {row.status, row.text, row.name};
}
