// Every design table that the game loads. A new one needs its row class in game/tables/, a line here and its rows in
// content/.
#include "game/core/tables/TableMgr.h"
#include "game/tables/BoxTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/SoundTables.h"
#include "game/tables/TextTables.h"

template <class Row>
static DesignTable Plain() {
    return TableMgr::Describe<Row>(false);
}

template <class Row>
static DesignTable Crypto() {
    return TableMgr::Describe<Row>(true);
}

std::span<const DesignTable> TableMgr::Tables() {
    static const DesignTable tables[] = {
        Plain<tc_bad_word>(),
        Plain<tc_localization>(),
        Crypto<tc_account_exp>(),
        Crypto<tc_const>(),
        Crypto<tc_const_string>(),
        Crypto<tc_error>(),
        Crypto<tc_randombox>(),
        Crypto<tc_content>(),
        Crypto<tc_sound>(),
        Crypto<tc_player_icon>(),
        Crypto<tc_randombox_description>(),
        Crypto<tc_clan_exp>(),
        Crypto<tc_scenario_script>(),
    };
    return tables;
}
