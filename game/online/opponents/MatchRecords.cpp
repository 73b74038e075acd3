/*
 * Ties the fields of the service's answers to their names as text, so that renaming a C++ member
 * need not change the name it is described by.
 */
#include "game/online/opponents/MatchRecords.h"

#include "engine/classes/ClassOf.h"

void wsRequestNewMatch::Describe(ClassOf<wsRequestNewMatch>& it) {
    it.Field("PlayerFound", &wsRequestNewMatch::PlayerFound);
    it.Field("MatchId", &wsRequestNewMatch::MatchId);
    it.Field("Player1", &wsRequestNewMatch::Player1);
}

void wsGetMatchStatus::Describe(ClassOf<wsGetMatchStatus>& it) {
    it.Field("Status", &wsGetMatchStatus::Status);
    it.Field("Player1", &wsGetMatchStatus::Player1);
    it.Field("Player2", &wsGetMatchStatus::Player2);
    it.Field("Result", &wsGetMatchStatus::Result);
    it.Field("Port", &wsGetMatchStatus::Port);
    it.Field("Room", &wsGetMatchStatus::Room);
}

void wsChangeMatchStatusRequest::Describe(ClassOf<wsChangeMatchStatusRequest>& it) {
    it.Field("Result", &wsChangeMatchStatusRequest::Result);
}

// These names begin in lower case, unlike those of the other records here.
void MessageData::Describe(ClassOf<MessageData>& it) {
    it.Field("id", &MessageData::id);
    it.Field("username", &MessageData::username);
    it.Field("msg", &MessageData::msg);
}

void PendingMessagesData::Describe(ClassOf<PendingMessagesData>& it) {
    // One field holds the whole list; the elements are described by MessageData itself.
    it.Field("Data", &PendingMessagesData::Data);
}
