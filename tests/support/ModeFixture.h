// The whole game with a player who enters content modes, and a server that can be made to refuse or fall silent:
//
//     Give(eSubTypeResource::ticket_content_type2, 1);
//     ASSERT_TRUE(Enter(eContentType::JJMedicineStage));
//     ASSERT_TRUE(SlayUntilOver());
//     ASSERT_TRUE(Shows("ResultContentPopup/obj_clear"));
//     ASSERT_TRUE(ComesBack());
#pragma once

#include "tests/support/BattleFixture.h"

class Caller;

class ModeFixture : public BattleFixture {
protected:
    // ---- The player, on both sides ----

    // Sets the player's amount of a resource.
    void Give(eSubTypeResource type, const BigInteger& amount);
    void SetCleared(eContentType type, int level);
    // Changes the player on the server only; the client isn't told.
    void OnServer(const std::function<void(Caller&)>& change);
    // A day passes on the server, and the client's clock follows.
    void BeginNextDay();
    static BigInteger Have(eSubTypeResource type);
    BigInteger HaveOnServer(eSubTypeResource type);
    static int Cleared(eContentType type);

    // ---- The run ----

    // Enters as the menu does, and plays until the fight begins.
    bool Enter(eContentType type, std::optional<int> tid = {});
    // Plays until a run of this mode has finished its intro and the fight has begun.
    bool Fights(eContentType type);
    // Kills all that can be fought, and plays a frame.
    void Slay();
    bool SlayUntilOver(double seconds = 200);
    // Keeps restoring the heroes' hit points from now on.
    void Protect();
    // Plays, and confirms every message, until the basic stage runs again.
    bool ComesBack(double seconds = 40);

    // ---- The server's answers to a call, by its path ----

    // Refuse, Silence and Mend change only the replies at this path. The server still carries the call out.
    void Refuse(const std::string& path);
    void Silence(const std::string& path);
    void Mend(const std::string& path) { server.Spoil(path, nullptr); }

    // ---- Screens. "Popup/txt_name" names an element anywhere below another ----

    static bool IsShown(std::string_view path) { return FindShown(path) != nullptr; }
    bool Shows(std::string_view path, double seconds = 20);
    static std::string TextOf(std::string_view path);
    // Writes what the display shows to build/pictures/NAME.png.
    void Photograph(const std::string& name);

private:
    static Object* FindShown(std::string_view path);
    Task<> KeepHeroesWhole();
};
