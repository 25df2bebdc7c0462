/*
 * Sets the rows of the battle's tables and the objects of templates against rules that the battle
 * relies on. For a table, a sheet is turned into typed rows, and a function looks at each row and
 * answers with a message, or with an empty text if the row is good. For an object, reflection
 * finds the actions and marker fields of its components. Faults are gathered in a list and not
 * thrown, so one run can report many.
 */
#include "tools/BattleChecks.h"

#include "engine/animate/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Csv.h"
#include "game/core/app/NamedClass.h"
#include "game/tables/HeroTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/SkillTables.h"
#include "game/tables/StageTables.h"

class SkillBase;

namespace {

// `faultOf` says what is wrong with a row, or nothing.
template <class Row>
void CheckRows(const Sheets& sheets, std::vector<std::string>& errors, auto faultOf) {
    const Sheet& sheet = sheets.find(Row::Describe().name)->second;
    try {
        auto rows = FromCsv<Row>(sheet.Csv());
        for (size_t i = 0; i < rows.size(); ++i) {
            std::string fault(faultOf(rows[i]));
            // The typed rows and the sheet's rows are matched by index, so both must keep the same
            // order and number.
            if (!fault.empty()) errors.push_back(sheet.rows[i].place.Says(fault));
        }
    } catch (const CsvError&) {
        // Told of when the table is packed.
    }
}

// A race climbs its ladder row by row, so a row that asks for no more than the one before would be passed over.
template <class Row>
void CheckLadder(const Sheets& sheets, std::vector<std::string>& errors) {
    // The lambda keeps the last VALUE between calls, so it needs the rows in order and a fresh
    // copy for each table. A refused VALUE is stored too: after 100, 300, 200, 250 only 200 is
    // reported, since 250 is compared with 200.
    CheckRows<Row>(sheets, errors, [below = BigInteger()](const Row& row) mutable {
        return row.VALUE > std::exchange(below, row.VALUE) ? "" : "the VALUE of a ladder must rise from row to row";
    });
}

std::string_view HeroFault(const tc_player& row) {
    // A set drops duplicates, so its size is 3 only if all three clips differ.
    if (std::set{row.NORMAL_ATTACK_1, row.NORMAL_ATTACK_2, row.NORMAL_ATTACK_3}.size() == 3) return {};
    return "two normal attacks have the same clip: it wouldn't start again, and the hero would stand for ever";
}

std::string_view SkillFault(const tc_skill& row) {
    // An empty NAME_CLASS is allowed; only a name that leads to no class is a fault.
    bool isKnown = row.NAME_CLASS.empty() || NamedClasses<SkillBase>::Find(row.NAME_CLASS);
    return isKnown ? "" : "no class of skills has this NAME_CLASS: the skill would never be cast";
}

std::string_view BuffFault(const tc_buff& row) {
    // Type 0 marks a heal. Only the first entries count, and both lists must have one before it is
    // read.
    bool heals = !row.STAT_TYPE.empty() && row.STAT_TYPE[0] == 0 && !row.STAT_VALUE.empty();
    return heals && row.STAT_VALUE[0] < 0.001f ? "a heal divides the hit points by its value, which can't be 0" : "";
}

// Where the map is smaller than the view, the camera stands still. At the usual zoom it should be able to follow.
std::string_view MapFault(const tc_map_info& row) {
    constexpr float usualZoom = 0.8f;
    // With a HEIGHT of 20 the map needs a SIZE_Y of 16: 15 is reported, 17 passes.
    return row.SIZE_Y < row.HEIGHT * usualZoom ? "SIZE_Y is less than the camera shows at its usual zoom" : "";
}

void CheckClips(const Object& object, std::vector<std::string>& faults) {
    auto* animator = object.Get<Animator>();
    if (!animator || !animator->animations) return;
    for (auto& state : animator->animations->States()) {
        for (auto& event : state.events) {
            // Any one component of the object may provide the action.
            auto hasIt = [&](auto& component) { return component->Class().FindAction(event.action); };
            if (!std::ranges::any_of(object.Components(), hasIt))
                faults.push_back(fmt::format("nothing here has the action {} of {}", event.action, state.name));
            if (event.action != "ApplyDamage") continue;
            if (event.time == 0) faults.push_back(state.name + " hits at time 0, before it knows who is inside");
            if (!object.GetBelow<Collider>(true)) faults.push_back(state.name + " hits, but there is no collider");
        }
    }
}

// The markers of all waves are counted through by the number of the first wave's.
void CheckWaves(const Component& component, std::vector<std::string>& faults) {
    auto count = [&](const Field& field) {
        // Counts the elements that this instance holds, so the result depends on how the template
        // filled the field.
        int markers = 0;
        field.type->each(field.In(&component), [&](void*) { ++markers; });
        return markers;
    };
    for (std::string kind : {"mWave", "mTimeAttackWave"}) {
        const Field* first = component.Class().Find(kind + "1SpawnPos");
        // Ends at the first number without a field, and never starts if the component has no first
        // wave. With 5 markers in wave 1, a wave of 4 is reported and one of 6 passes.
        for (int wave = 2; first; ++wave) {
            const Field* later = component.Class().Find(fmt::format("{}{}SpawnPos", kind, wave));
            if (!later) break;
            if (count(*later) < count(*first))
                faults.push_back(fmt::format("{} has fewer markers than {}", later->name, first->name));
        }
    }
}

}  // namespace

void CheckBattleTables(const Sheets& sheets, std::vector<std::string>& errors) {
    CheckRows<tc_player>(sheets, errors, HeroFault);
    CheckRows<tc_skill>(sheets, errors, SkillFault);
    CheckRows<tc_buff>(sheets, errors, BuffFault);
    CheckRows<tc_map_info>(sheets, errors, MapFault);
    CheckLadder<tc_zazoda_express_stage>(sheets, errors);
    CheckLadder<tc_zirev_bigboss_stage>(sheets, errors);
    CheckLadder<tc_season_rank_bigboss_stage>(sheets, errors);
    CheckLadder<tc_clan_raid_bigboss_stage>(sheets, errors);
}

std::vector<std::string> BattleFaultsOf(const Object& object) {
    std::vector<std::string> faults;
    CheckClips(object, faults);
    for (auto& component : object.Components()) CheckWaves(*component, faults);
    return faults;
}
