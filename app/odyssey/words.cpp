#include "app/odyssey/words.h"

#include "match/catalogue/gods_list.h"
#include "runtime/words.h"

namespace {

const CharacterSelectData* find(God god) {
  const CharacterSelectRecord& gods = GodList();
  const int index = gods.getID(namesOf(god).list);
  return index < 0 ? nullptr : &gods.data[std::size_t(index)];
}

}  // namespace

std::string nameOfGod(God god) {
  const CharacterSelectData* entry = find(god);
  return entry ? runtime::upper(entry->shownName()) : std::string();
}

std::string nameOfOwner(God god) {
  const CharacterSelectData* entry = find(god);
  return entry ? runtime::upper(entry->whose()) : std::string();
}

std::string nameInSentence(God god) {
  const CharacterSelectData* entry = find(god);
  return entry ? runtime::upper(entry->inSentence()) : std::string();
}
