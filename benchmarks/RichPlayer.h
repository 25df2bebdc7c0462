// The dearest player to ask about and to draw: he owns everything, and nothing waits for him.
#pragma once

struct UserInfoClient;

// Needs the tables.
void MakeRich(UserInfoClient& user);
