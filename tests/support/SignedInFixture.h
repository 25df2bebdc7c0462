// A player who is signed in, with the real tables and a server of the test's own, but without any screen: what the calls
// do is seen in the records on both sides.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Caller.h"
#include "tests/support/GameServer.h"
#include "tests/support/NetFixture.h"

// See SignedInFixture::Differences.
std::string DifferencesFrom(GameServer& server, const std::string& id, const std::set<std::string>& except = {});

class SignedInFixture : public NetFixture {
protected:
    void SetUp() override;

    // Signs in as this player, whose account is made if there is none. The test begins as "mina".
    void SignIn(const std::string& id);
    // How much of a resource the player has, as the client knows.
    BigInteger Have(eSubTypeResource type);
    // The titles of the mails in the player's mailbox on the server.
    std::vector<std::string> MailTitles();

    // Plays until the call is over: `EXPECT_TRUE(Do(SendRoulette(false)))`, `EXPECT_EQ(Do(...).Result(), ...)`.
    template <class Res>
    Network::Sent<Res> Do(Network::Sent<Res> call) {
        Await(call);
        return call;
    }
    void Await(const Network::SentCall& call);

    // Changes the player on the server, and signs in again so that the client knows.
    void Change(const std::function<void(Caller&)>& change);
    void Give(eSubTypeResource type, const BigInteger& amount);
    void Give(eRewardMainType kind, int tid, const BigInteger& amount = 1);
    // Lets time pass on both sides; the session goes on. The client asks for a new day by itself.
    void Pass(std::chrono::seconds time);

    // The fields in which the client's copy differs from the server's player, a line each with both values. Those that no
    // reply brings are not compared, nor are the ones named here.
    std::string Differences(const std::set<std::string>& except = {});

    // The errors in a log, a line each, except those about sounds and pictures, which these tests don't download.
    static std::string Errors(const LogCapture& log);

    GameServer server;
    std::string signedIn;
};
