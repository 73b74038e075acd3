#pragma once

/// Why a player does not get into a session, or is out of it before it has begun.
enum class SessionTrouble { NoConnection, WrongPassword, RoomFull, RoomGone, RoomClosed, NameTaken };
