// A fixture for the growth screens, with a player who is signed in to the test's own server. Tests tap through the
// screens, then check the player's records and the calls that the server got.
#pragma once

#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Caller.h"
#include "tests/support/GameServer.h"
#include "tests/support/ScreenFixture.h"

class GrowthScreenFixture : public ScreenFixture {
protected:
    // The test begins at 1280 by 720 in Korean, as a new player to whom every content has opened.
    void SetUp() override;
    void TearDown() override { End(); }
    // Restarts the client. The player's state is kept.
    void Start(int width = 1280, int height = 720, eLocale locale = eLocale::Korean);

    // ---- The player ----

    BigInteger Have(eSubTypeResource type);
    // Changes the player on the server, and signs in again so that the client knows.
    void Change(const std::function<void(Caller&)>& change);
    void Set(eSubTypeResource type, const BigInteger& amount);
    void Give(eRewardMainType kind, int tid, int amount = 1);
    void ReachMainQuest(int step);
    // Copies of every hero, butler, piece of gear, ornament, accessory and puzzle piece, and plenty of all that levels them.
    void OwnEverything();

    // Lets time pass on both sides. The client asks for a new day by itself.
    void Pass(std::chrono::seconds time);

    // ---- The hand: each waits for the server's answers, and fails the test where it can't touch ----

    Object& Open(const std::string& path);  // the path of its template below content/
    void Press(const std::string& name);
    void Hold(const std::string& name, float seconds);
    void Settle();

    // ---- The eye ----

    bool CanTouch(const std::string& name);
    // The shown element of this name, or null.
    Object* Shown(const std::string& name);
    // All texts that show in an element, as they were set, joined by spaces; without a name those of the whole display.
    std::string TextOf(const std::string& name = "");
    // Has `show` bring up a screen in three languages and three shapes. Its texts must fit and the log must stay clean;
    // the pictures go to build/pictures/NAME-LANGUAGE.png.
    void LookAt(const std::string& name, const std::function<Object&()>& show);

    GameServer server;

private:
    void SignIn();
};
