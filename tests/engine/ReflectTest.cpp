/*
 * Checks how described records and enums are written as JSON, read back from it, and read from
 * plain text. RECORD and ENUM supply the names that ToJson, FromJson and ReadText work with. The
 * records mix nested, optional, shared and inherited fields, and their defaults show what a read
 * leaves alone.
 */
#include <gtest/gtest.h>

#include "engine/reflect/Json.h"
#include "engine/reflect/Text.h"

// Counts on as in C++: iron is 0, gold and money are both 5, and steel is 6.
ENUM(eMetal, iron, gold = 5, money = gold, steel)

struct Coin {
    eMetal metal = eMetal::iron;
    int64_t amount = 7;
    RECORD(Coin, metal, amount)
};

struct Purse {
    std::string owner;
    std::optional<std::string> token;
    std::vector<Shared<Coin>> coins;
    std::map<int, std::vector<float>> rates;
    Coin spare;
    Shared<Coin> lucky;
    bool open = false;
    RECORD(Purse, owner, token, coins, rates, spare, lucky, open)
};

struct DeepPurse : Purse {
    // Same name as the bool in Purse but another type, so a mix-up of the two would show.
    std::string open = "hides the base's";
    int depth = 1;
    RECORD(DeepPurse, open, depth)
};

TEST(Reflect, WritesARecordAsJson) {
    Purse purse;
    purse.owner = "가\"\n";
    purse.coins = {std::make_shared<Coin>(), nullptr};
    purse.rates[3] = {1, 0.5f};
    EXPECT_EQ(ToJson(purse),
              R"({"owner":"가\"\n","token":null,"coins":[{"metal":0,"amount":7},null],"rates":{"3":[1.0,0.5]},)"
              R"("spare":{"metal":0,"amount":7},"lucky":null,"open":false})");
}

TEST(Reflect, ReadsWhatItKnowsAndKeepsTheRest) {
    // The amount is 2^53 + 1, which a double can't hold, so whole numbers must not pass through
    // one. Names match in any case, and an empty object still creates the lucky coin with its
    // defaults.
    auto purse = FromJson<Purse>(R"({"unknown":{"a":[1]},"OPEN":true,"coins":[{"amount":9007199254740993}],
        "spare":{"metal":77},"token":"","lucky":{}})");
    EXPECT_TRUE(purse.open);
    EXPECT_EQ(purse.coins.at(0)->amount, 9007199254740993);
    EXPECT_EQ(int(purse.spare.metal), 77) << "a number without a name survives";
    EXPECT_EQ(purse.spare.amount, 7);
    EXPECT_EQ(purse.token, "");
    EXPECT_EQ(purse.lucky->amount, 7);
}

TEST(Reflect, SaysWhereJsonDoesntFit) {
    // The last one fits 64 bits but not the enum's int, which ends at 2147483647.
    for (std::string_view json : {R"({"coins":[{},{"amount":"x"}]})", R"({"open":1})", R"({"open":null})", "[]", "{",
                                  "", R"({"spare":{"metal":3000000000}})"}) {
        EXPECT_THROW(FromJson<Purse>(json), JsonError) << json;
    }
    try {
        FromJson<Purse>(R"({"coins":[{},{"amount":"x"}]})");
    } catch (const JsonError& error) {
        // The path leads to the fault from the outside in, with list places counted from zero.
        EXPECT_STREQ(error.what(), "coins: 1: amount: a whole number of 64 bits expected");
    }
}

TEST(Reflect, ADerivedFieldHidesItsBases) {
    auto purse = FromJson<DeepPurse>(R"({"open":"door","owner":"Mina"})");
    EXPECT_EQ(purse.open, "door");
    EXPECT_FALSE(purse.Purse::open);
    EXPECT_EQ(purse.owner, "Mina");
    EXPECT_TRUE(DeepPurse::Describe().Is(Purse::Describe()));
}

TEST(Reflect, ReadsTexts) {
    int number = 1;
    EXPECT_TRUE(ReadText(" -12 ", number) && number == -12);
    EXPECT_TRUE(ReadText("+3", number) && number == 3);
    for (auto text : {"", "1x", "99999999999", "+-1"}) EXPECT_FALSE(ReadText(text, number)) << text;
    // Still the value of the last good read: a failed one leaves its target untouched.
    EXPECT_EQ(number, 3);
    float size = 2;
    std::optional<float> maybe;
    for (auto text : {"inf", "nan", "1e99", "1,5"}) EXPECT_FALSE(ReadText(text, size) || ReadText(text, maybe)) << text;
    EXPECT_TRUE(size == 2 && !maybe);
    eMetal metal{};
    EXPECT_TRUE(ReadText("MONEY", metal) && metal == eMetal::gold);
    EXPECT_TRUE(ReadText("6", metal) && metal == eMetal::steel);
    std::vector<int> list;
    // Parts that are empty or unreadable are left out without failing the whole list.
    EXPECT_TRUE(ReadText("1;;x; 3 ;", list));
    EXPECT_EQ(list, (std::vector<int>{1, 3}));
}
