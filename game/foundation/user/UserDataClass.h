#pragma once

#include <string>
#include <vector>

#include "engine/text/Date.h"

struct CompanyData {
    std::string ClientId, Name, Logo, Website, EnvImage;
    int EnvImageStereo = 0;
    float EnvImageYaw = 0;
    Date Modified;
};

/// What is known of a player.
struct UserDataClass {
    /// Of the store's account; "0" where there is none.
    std::string Id = "0";
    std::string UserName;
    std::vector<std::string> Friends;

    // The profile. Kept for stores whose accounts have one.
    std::string FirstName, LastName, CompanyShort, Website, Phone, Paypal, Title;
    CompanyData CompanyInfo;
    std::vector<std::string> Permissions;
};

/// A reply to a request for a profile. Kept for stores whose accounts have one.
struct UserDataRequest {
    std::string Result, Msg;
    UserDataClass UserData;
};
