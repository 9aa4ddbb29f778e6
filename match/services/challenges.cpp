#include "match/services/challenges.h"

void Challenges::step() {}
void Challenges::unlock(God, int) {}
void Challenges::ResetAchievementsVariables(bool) {}
