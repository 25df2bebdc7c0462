// Computer-made accounts that populate a new server: thirty players, from far advanced to just begun, and their clans.
// They are ordinary accounts that stay as they were created, unless somebody signs in as one of them. Each week they
// repeat their arena score, their clan points and their raids.
#pragma once

#include <string>

struct Account;
class Realm;

constexpr int neighbourCount = 30;

// The id by which one of them signs in, as a guest; number 1 is the most advanced.
std::string NeighbourId(int number);

// The account of one of them; null if it is gone or damaged.
Account* FindNeighbour(Realm& realm, int number);

// Creates the neighbours. Does nothing if this server has created them before.
void GrowNeighbours(Realm& realm);
