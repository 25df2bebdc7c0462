// Every call of the server with requests that no client would send. They are built from the request's description, so a
// new call is tried as soon as it is there.
#include <ctime>

#include "game/net/ServerCall.h"
#include "server/Calls.h"
#include "server/social/Clans.h"
#include "server/social/Neighbours.h"
#include "tests/support/SignedInFixture.h"

using namespace std::chrono_literals;

namespace {

using Texts = std::vector<std::string>;  // of JSON
using Kind = Type::Kind;

// Sends requests to each path of the server, first broken and plausible ones, then ones with a
// single hostile field, and checks what the caller's account and the reply look like afterwards.
// Record builds a request from its type's description, with Plausible filling the fields and
// Hostile supplying the odd value. Ask sends it, compares the caller's goods before and after, and
// puts the account back after a success. These two session texts mark whose session is whose, so a
// reply that holds the second one has told about somebody else.
constexpr const char *ownSession = "session-of-the-caller", *otherSession = "session-of-another";

// Successes with a hostile value that are none of its doing: the call can do without the field.
const std::set<std::string> harmless{
    "OpenMailReq.mail_uniqueID",
    "RewardPvpRankReq.tier",
    "BuySummonReq.rate_up_tid",
    "QuestRewardReq.clientSideUpdateInfo",
    "QuestRewardAllReq.clientSideUpdateInfo",
    "BasicStageRewardReq.clientSideUpdateInfo",
};

class HostileRequestsTest : public SignedInFixture {
protected:
    // The caller is a clan's master who owns some of everything.
    void SetUp() override {
        // Comes first, since the fixture's server has to exist before its realm can be filled.
        SignedInFixture::SetUp();
        server.With([&](Realm& realm) {
            GrowNeighbours(realm);
            // Marks everybody, the later caller included; the caller's own session is set further
            // down and has to come after this loop.
            for (auto& [uid, account] : realm.accounts.All()) realm.accounts.Get(uid).user->session_id = otherSession;
            Caller caller(realm, *realm.FindAccount(NeighbourId(2)));
            // Large stocks of each resource, so that a request isn't turned down just because the
            // caller is too poor, which would keep the hostile value from being reached.
            for (auto& resource : DescribeEnum(eSubTypeResource{}).members) {
                caller.Grant(eSubTypeResource(resource.value), 100'000);
            }
            using enum eRewardMainType;
            for (auto [kind, tid] : {std::pair(player, 1001),
                                     {equipment, 1001},
                                     {ruzaz, 1},
                                     {zirev, 1},
                                     {sticker, 1},
                                     {ruzaz_equipment, 1001},
                                     {artifact, 101},
                                     {puzzle_piece, 101}}) {
                caller.Grant(RewardInfo{int(kind), tid, 20});
            }
            caller.user.session_id = ownSession;
            mUid = caller.user.uid;
            // Taken after the grants and the session, because Ask returns the account to exactly
            // this state. Whatever is changed later in SetUp would be lost after the first
            // success.
            mStart = ToJson(caller.account);
            auto& clan = *Clans::Of(realm, mUid);
            // A mix of ids that fit and ids that don't: the caller, the uid before his, a clan
            // member, his clan and the uid after it. A field for a player may thus get a clan's id
            // and the other way round.
            for (int64_t id : {mUid, mUid - 1, clan.info.member_uids.back(), clan.Uid(), clan.Uid() + 1}) {
                mIds.push_back(std::to_string(id));
            }
        });
    }

    // The list must not be empty, as the roll is taken modulo its size.
    const std::string& Pick(const Texts& texts) { return texts[mDice() % texts.size()]; }

    // One that may well get past the first checks.
    std::string Plausible(const Type& type, std::string_view name) {
        // With a wrong session or version the request would end before the call itself looks at
        // the other fields.
        if (name == "session_id") return ToJson(std::string(ownSession));
        if (name == "clientVer") return ToJson(Network::ClientVersion());
        switch (type.kind) {
            case Kind::Bool:
                return Pick({"false", "true"});
            case Kind::Enum: {
                auto& members = type.enumeration().members;
                // Picks among the first eight members at most, so that long enums don't scatter
                // the few tries over rare values.
                return std::to_string(members[mDice() % std::min<size_t>(members.size(), 8)].value);
            }
            case Kind::Text:
            case Kind::Value:
                // A text that can also be read as a number, for fields that carry amounts as text.
                return R"("12")";
            case Kind::List:
                return "[" + Plausible(*type.element, name) + "]";
            case Kind::Holder:
                return Plausible(*type.element, name);
            case Kind::Class:
                return Record(type, nullptr, "");
            default:
                // Eight-byte numbers whose names end in "uid" get one of the ids gathered in
                // SetUp.
                if (name.ends_with("uid") && type.size == 8 && !name.starts_with("artifact")) return Pick(mIds);
                // The tids are among those granted in SetUp, so they often name something the
                // caller owns. For other numbers, 1 is listed three times out of six and comes up
                // in half of the picks.
                return name.ends_with("tid") ? Pick({"1", "101", "1001"}) : Pick({"0", "1", "1", "1", "2", "10"});
        }
    }

    Texts Hostile(const Type& type) {
        Texts texts;
        switch (type.kind) {
            case Kind::Bool:
                // Both values of a bool are plausible, so there is nothing odd to try.
                return {};
            case Kind::Text:
            case Kind::Value:
                // An empty text, a negative number, one too large for a double, signs that mean
                // something to databases, formatting and markup, bytes that aren't UTF-8, and half
                // a million digits.
                return {R"("")",        R"("-1")",
                        R"("1e999")",   R"("'; DROP TABLE parts; --{0}<b>\u0000")",
                        "\"\xff\xc0\"", '"' + std::string(500'000, '9') + '"'};
            case Kind::List: {
                // The element is built once and repeated, which makes a list of 10,001 equal
                // entries. A call that pays per entry without noticing duplicates would show as a
                // gain.
                std::string same = Plausible(*type.element, "tid"), many = same;
                for (int i = 0; i < 10'000; ++i) many += "," + same;
                texts = {"[null]", "[" + many + "]"};
                // Each odd value of the element is also tried alone in a list.
                for (auto& element : Hostile(*type.element)) texts.push_back("[" + element + "]");
                return texts;
            }
            case Kind::Holder:
                texts = Hostile(*type.element);
                texts.push_back("null");
                return texts;
            case Kind::Class:
                // Nested records are spoiled one field at a time, so a failure can be traced to a
                // single value.
                for (auto& field : type.classInfo().fields) {
                    for (auto& value : Hostile(*field.type)) texts.push_back(Record(type, &field, value));
                }
                return texts;
            default:
                // The limits of the type, where adding, negating or multiplying would overflow,
                // and -1 for amounts that could turn a price into a gain.
                if (type.size == 8) return {"-1", "9223372036854775807", "-9223372036854775808"};
                return {"-1", "7777", "2147483647", "-2147483648"};
        }
    }

    // Plausible but for this one field.
    std::string Record(const Type& type, const Field* odd, const std::string& value) {
        std::string json;
        for (auto& field : type.classInfo().fields) {
            // The odd field is recognised by its address, so the pointer must come from this very
            // type's list of fields. With nullptr none matches and the whole record is plausible.
            json += fmt::format(R"({}"{}":{})", json.empty() ? "" : ",", field.name,
                                &field == odd ? value : Plausible(*field.type, field.name));
        }
        return "{" + json + "}";
    }

    // How much the caller has of each thing.
    std::map<std::string, BigInteger> Goods() {
        std::map<std::string, BigInteger> goods;
        server.With([&](Realm& realm) {
            auto& user = *realm.accounts.Look(mUid)->user;
            for (auto& purse : user.resourceInfos) goods[std::to_string(int(purse->sub_type))] = purse->GetValue();
            auto count = [&](const char* kind, auto& list) {
                // The kind goes in front because tids repeat between kinds: a hero and a piece of
                // gear can both be 1001.
                for (auto& record : list) goods[kind + std::to_string(record->tid)] = record->count;
            };
            count("hero", user.playerInfos);
            count("gear", user.equipmentInfos);
            count("butler", user.ruzazInfos);
            count("accessory", user.ruzazEquipmentInfos);
            count("ornament", user.zirevInfos);
            count("sticker", user.stickerInfos);
            count("piece", user.puzzlePieceInfos);
        });
        return goods;
    }

    // Tells whether the caller gained something and gave nothing.
    bool Ask(const std::string& path, const std::string& request) {
        // Cut to 300 characters, since some requests are half a million long.
        SCOPED_TRACE(path + " " + request.substr(0, 300));
        auto before = Goods();
        // The processor's time, which doesn't pass while other programs run.
        std::clock_t start = std::clock();
        std::string reply = server.Ask(path, request);
        EXPECT_LT((std::clock() - start) / CLOCKS_PER_SEC, 5) << "seconds, after which clients give up";
        EXPECT_NE(FromJson<DefaultRes>(reply).result, eResult::unknown_error);
        EXPECT_EQ(reply.find(otherSession), reply.npos);
        bool gains = false, gives = false;
        for (auto& [name, amount] : Goods()) {
            EXPECT_TRUE(amount >= 0) << name;
            // A thing the caller didn't have before is missing from the old map and counts as 0
            // there, so a new kind of thing is a gain as well.
            gains |= amount > before[name];
            gives |= amount < before[name];
        }
        if (FromJson<DefaultRes>(reply).result != eResult::success) {
            // A refusal must come before anything is paid or taken; a call that changes goods and
            // then fails is caught here.
            EXPECT_FALSE(gains || gives) << "though it was refused";
            return false;
        }
        server.With([&](Realm& realm) {
            // Some growth is normal after a success. A stored text of 500,000 digits would go far
            // beyond the 20,000 characters allowed.
            EXPECT_LT(ToJson(*realm.accounts.Look(mUid)).size(), mStart.size() + 20'000) << "the request is kept";
            // Puts the account back, so that goods used up or limits reached by one request don't
            // decide how the next one ends.
            realm.accounts.Get(mUid) = FromJson<Account>(mStart);
        });
        return gains && !gives;
    }

private:
    // Other requests with --gtest_random_seed.
    std::mt19937 mDice{unsigned(GTEST_FLAG_GET(random_seed))};
    int64_t mUid = 0;
    std::string mStart;  // the caller's account, as every call finds it
    Texts mIds;          // of the caller, of others and of clans
};

TEST_F(HostileRequestsTest, NoCallBreaksGivesFromNothingOrTellsOfOthersSessions) {
    for (auto& path : Calls::Paths()) {
        auto& type = Calls::RequestOf(path);
        // Bodies that aren't a usable request: nothing, the wrong kind of JSON, no fields, and one
        // that breaks off in the middle.
        for (auto* broken : {"", "null", "[]", "{}", R"({"session_id":)"}) EXPECT_FALSE(Ask(path, broken)) << path;
        // The answer is ignored, because a plausible request may rightly earn something. The
        // checks inside Ask still apply.
        for (int i = 0; i < 3; ++i) Ask(path, Record(type, nullptr, ""));
        for (auto& field : type.classInfo().fields) {
            // These are read before the call itself, in the same way for all.
            if (field.name == "session_id" || field.name == "clientVer") continue;
            // Written like the entries of harmless, for example "RewardPvpRankReq.tier".
            std::string name = fmt::format("{}.{}", type.classInfo().name, field.name);
            for (auto& value : Hostile(*field.type)) {
                // Several times, so that the other fields fit in some.
                for (size_t i = 0; i < std::min<size_t>(type.classInfo().fields.size(), 3); ++i) {
                    bool isGift = Ask(path, Record(type, &field, value));
                    EXPECT_TRUE(!isGift || harmless.contains(name)) << name << " = " << value.substr(0, 100);
                }
            }
        }
    }
    // Looked at once at the end, for errors that were logged while the replies themselves seemed
    // in order.
    EXPECT_EQ(Errors(mLog), "");
}

}  // namespace
