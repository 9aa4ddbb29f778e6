#include "app/online/ratings.h"

#include <algorithm>
#include <cmath>

#include "runtime/app.h"
#include "runtime/words.h"

using runtime::say;

std::vector<Standing> standings(std::vector<Score> scores, const std::string& ownAccount) {
  constexpr std::size_t kBest = 100, kAround = 5;
  std::ranges::sort(scores, [](const Score& a, const Score& b) {
    return a.value != b.value ? a.value > b.value : a.account < b.account;
  });
  const auto own = std::size_t(std::ranges::find(scores, ownAccount, &Score::account) - scores.begin());
  std::vector<Standing> list;
  const auto add = [&](std::size_t from, std::size_t to) {
    for (std::size_t i = from; i < std::min(to, scores.size()); ++i)
      list.push_back({int(i) + 1, scores[i].name, int(std::lrint(std::clamp(scores[i].value, -1e6, 1e6))), i == own});
  };
  add(0, kBest);
  if (own >= scores.size() || own < kBest) return list;
  const std::size_t from = std::max(kBest, own - kAround);
  if (from > kBest) list.push_back({0, "…"});
  add(from, own + kAround + 1);
  return list;
}

void Ratings::begin() {
  if (!app().post) return;
  p.message->text = say("One moment …");
  app().post->read(*this, "scores/Kelvarion/+", [this](const auto& found) {
    if (!found)
      p.message->text = say("The server doesn't answer.");
    else if (const auto list = standings(ratingsOf(*found), app().post->account()); list.empty())
      p.message->text = say("Nobody has a rating yet. Play the first match!");
    else
      show(list);
  });
}

void Ratings::show(const std::vector<Standing>& list) {
  constexpr float kRow = 84;
  p.message->text = "";
  p.list->size.y = kRow * float(list.size());
  float y = -kRow / 2, ownY = 0;
  for (const Standing& standing : list) {
    runtime::Object& row = app().createFrom("RatingRow", &p.list->object());
    row.get<runtime::Box>()->setAnchored({0, y});
    row.get<runtime::Picture>()->show(standing.own ? "panel.gold" : "panel");
    const auto write = [&](const char* part, const std::string& text) {
      row.child(part)->get<runtime::Text>()->text = text;
    };
    write("Rank", standing.rank > 0 ? std::to_string(standing.rank) : "");
    write("Name", standing.name);
    write("Rating", standing.rank > 0 ? std::to_string(standing.rating) : "");
    if (standing.own) ownY = y;
    y -= kRow;
  }
  // His own row is in view.
  const float hidden = p.list->size.y - p.view->object().get<runtime::Box>()->rect().height;
  if (hidden > 0) p.view->setPosition({0, std::clamp((-ownY - 300) / hidden, 0.f, 1.f)});
}
