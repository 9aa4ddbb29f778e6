#include "match/services/reports.h"

void Reports::UpdateElo(bool, std::string) {}
