#pragma once

#include "server/web/Endpoint.h"

/// What a player reads when the service refuses something. Games know it by its name and have their own words
/// for it, in each language; older ones show the text.
enum class WebRefusal {
    NameIsTaken,
    NoRoomsHere,
    PlayerIsGone,
    InvitationIsOpen,
    TooManyInvitations,
    TooManyAskThisPlayer,
    MapIsGone,
    MapIsTaken,
    MapIsTooLargeToShare,
    MapIsNewerThere,
    MapHasAnotherCopy,
    TitleIsTaken,
    TooManyMaps,
    TooMuchSent,
    ServiceIsFull,
    ServiceHasFailed,
    Count
};

Answer Refused(WebRefusal why);
