#include "app/odyssey/words.h"

#include "match/catalogue/gods_list.h"
#include "runtime/words.h"

std::string nameOfGod(God god) {
  const CharacterSelectRecord& gods = GodList();
  const int index = gods.getID(namesOf(god).list);
  return index < 0 ? std::string() : runtime::upper(gods.data[std::size_t(index)].shownName());
}
