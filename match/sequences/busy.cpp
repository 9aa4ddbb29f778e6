#include "match/game_manager.h"
#include "match/model/curtain.h"
#include "match/sequences/action_sequences.h"

bool ActionSequences::CoroutineRunning(bool withoutchangeplayer) const {
  if (gm.busy) return true;
  if (gm.changing && !withoutchangeplayer) return true;
  const Curtain* curtain = gm.app().findComponent<Curtain>();
  return curtain && !curtain->done;
}
