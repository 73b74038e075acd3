#pragma once

/// The addresses of the web service that several places ask; `server/web/README.md` tells what they answer.
namespace ServicePaths {

inline constexpr const char* Maps = "/Games/Api/customMaps.php";
inline constexpr const char* Matchmaking = "/Games/Api/matchmaking.php";
/// Whether a name is free.
inline constexpr const char* Names = "/Games/Api/getUserProfile.php";
inline constexpr const char* Progress = "/Games/Api/progress.php";
inline constexpr const char* Users = "/Games/Api/users.php";
/// Lessons, and visits to the editor.
inline constexpr const char* Visits = "/Games/Api/KeltarsLog.php";

}  // namespace ServicePaths
