// The states of heroes and the butler, and their animation clips.
#pragma once

#include "engine/reflect/Enum.h"

// Max is only a marker: it makes the next state be entered anew, even if it is the same as before.
ENUM(PlayerFSMState, Stop, Pause, Idle, Attack, DashAttack, ManualMove, Move, SkillReady, SkillPlay, Dorvik_PicketDash,
     Dorvik_PicketAttack, Dorvik_TripleKickDash, Dorvik_TripleKickAttack, Pelmora_RapPlay, Pelmora_RapEnd,
     Transform_Begin, Transform_Idle, Transform_Move, Transform_Attack, Transform_DashAttack, Transform_Fly,
     Transform_End, Jump_Begin, Jump_End, Jump_Idle, Jump_Return, Jump, Ruzaz_Firecracker, TakeDamage, Dying, Dead,
     Getting, Sturn, Max)

// The clips by purpose. UnitView maps them to each hero's clip names.
enum class PAniClip {
    Idle,
    Run,
    Attack,
    Attack_2,
    Attack_3,
    Damage,
    Failed,
    RapPlay1,
    RapPlay2,
    RapPlay3,
    RapPlay4,
    RapEnd,
    PicketAttack,
    TripleKickAttack,
    TransformBegin,
    TransformIdle,
    TransformRun,
    TransformAttack,
    TransformJump,
    TransformEnd,
    JumpBegin,
    JumpEnd,
    JumpReturn,
    Jump,
    Firecracker,
    Dying,
    Dead,
    Getting,
    Max
};

// A hero's portrait on the battle's screen.
enum class FaceState : int32_t { Idle, Skill, Transform, Die };
