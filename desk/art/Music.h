#pragma once
#include <string>

/// Music for a long stay: a minute and a half goes by before it comes round, and there are pauses in it, in which one
/// hears where one is.
void saveMusic(const std::string& folder);
