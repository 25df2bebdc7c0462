// A server full of other players: enough of them to fill every ranking and to keep the chat busy.
#pragma once

#include <string>

class LocalServer;
class Realm;

constexpr int crowdSize = 100;

// The neighbours, and the crowd beside them. Each of the crowd leads a clan and stands in the same rankings as the first
// neighbour. Needs the tables.
void GrowCrowd(Realm& realm);

// The one of this number, from 0, connects to the chat, says a line to everybody and leaves.
void SayInChat(LocalServer& server, int number, const std::string& text);
