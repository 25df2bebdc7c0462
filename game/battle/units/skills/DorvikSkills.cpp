// Dorvik's skills.
#include "game/battle/units/skills/SkillBase.h"

// A spray of shot before him, wherever the clip says.
class DorvikShotgunSkill : public SkillBase {};
NAMED_CLASS(SkillBase, DorvikShotgunSkill)
