// What is kept of a battle when it is over.
#pragma once

class ClientKingdom;

// Into the battle log, for a replay: its commands, its result, what each card has done. A replay and a tutorial keep
// nothing.
void SaveFinishedBattle(const ClientKingdom& home, const ClientKingdom& enemy);
