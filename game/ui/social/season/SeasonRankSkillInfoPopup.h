// Opens the popup that describes the skills of a boss of the season or of the clan raid.
#pragma once

void ShowBossSkills(int mob_tid);
