#include "app/online/opponent_words.h"

#include "match/services/scores.h"
#include "net/online/custom_manager.h"
#include "runtime/app.h"
#include "runtime/words.h"

void OpponentWords::begin() {
  const auto* connection = app().findComponent<CustomManager>();
  if (!connection || !connection->isJoined() || !app().post) return;
  const std::string account = connection->other(), name = runtime::upper(account);
  text_->text = words_(name);
  app().post->read(*this, "scores/Kelvarion/" + account, [this, name](const auto& found) {
    const auto scores = found ? scoresOf(*found) : std::vector<Score>();
    if (!scores.empty()) text_->text = words_(name + " (" + numberText(scores[0].value) + ")");
  });
}
