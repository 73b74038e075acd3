#pragma once

#include <string>

/// The name of the other user of this computer whose program listens on that TCP port; empty when it is this
/// user's own, or nobody's.
std::string OtherUserOfPort(int port);
