// How the gods are dealt for a match on the table.
#include <algorithm>
#include <cmath>

#include "app/setup/select_players.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

// The fourth part of the screen's width each, in its upper half.
Vec2 placeOfDealt(int number) { return {App::kScreenWidth * float(2 * number + 1) / 9, -460}; }

const Touch* liftedFinger(const App& app) {
  const auto& touches = app.input().touches();
  const auto found =
      std::ranges::find_if(touches, [](const Touch& t) { return t.finger == 0 && t.phase == Touch::kEnded; });
  return found == touches.end() ? nullptr : &*found;
}

}  // namespace

// --- The hand on the carousel

bool SelectPlayers::turnByHand() {
  const Input& input = app().input();
  if (input.pressed("Left")) parts_.carousel->turn(-1);
  if (input.pressed("Right")) parts_.carousel->turn(1);
  for (const Touch& touch : input.touches()) {
    if (touch.finger != 0) continue;
    if (touch.phase == Touch::kBegan) touchBegan_ = touch.position, touching_ = true;
    if (touch.phase != Touch::kEnded || !touching_) continue;
    touching_ = false;
    constexpr float kCard = App::kScreenWidth / 8;
    const float way = touch.position.x - touchBegan_.x;
    if (way >= -kCard && way <= kCard * 0.8f) return true;
    const int cards = std::max(1, int(std::nearbyint(std::abs(way) / kCard)));
    parts_.carousel->turn(way < 0 ? cards : -cards);
  }
  return false;
}

bool SelectPlayers::middleCardTaken() {
  const bool tapped = turnByHand();
  if (parts_.carousel->isTurning()) return false;
  if (app().input().pressed("Return")) return true;
  return tapped && parts_.carousel->cardAt(liftedFinger(app())->position) == parts_.carousel->chosen();
}

int SelectPlayers::tappedCard(const std::vector<int>& among) const {
  const Touch* finger = liftedFinger(app());
  const int card = finger ? parts_.carousel->cardAt(finger->position) : -1;
  return std::ranges::find(among, card) == among.end() ? -1 : card;
}

Sequence SelectPlayers::tapAnywhere() {
  bool armed = false;
  co_await until([this, &armed] {
    for (const Touch& touch : app().input().touches()) {
      if (touch.finger != 0) continue;
      if (touch.phase == Touch::kBegan) armed = true;
      if (touch.phase == Touch::kEnded && armed) return true;
    }
    return false;
  });
}

// --- Drawing

bool SelectPlayers::CheckDuplicates(const std::vector<int>& cards) const {
  for (std::size_t a = 0; a < cards.size(); ++a) {
    for (std::size_t b = a + 1; b < cards.size(); ++b) {
      if (cards[a] == -1 || cards[b] == -1) continue;
      if (cards[a] == cards[b]) return true;
      const auto name = [&](int card) -> const std::string& { return parts_.carousel->card(card).name(); };
      if (!Cards::CheckGodCompatible(name(cards[a]), name(cards[b]))) return true;
    }
  }
  return false;
}

// One that suits all dealt so far; when there is none left, nobody's power.
int SelectPlayers::draw(std::vector<int>& dealt, int notThis) {
  std::vector<int> suitable;
  for (int card = 0; card < parts_.carousel->count(); ++card) {
    dealt.push_back(card);
    if (card != notThis && !CheckDuplicates(dealt)) suitable.push_back(card);
    dealt.pop_back();
  }
  dealt.push_back(suitable.empty() ? 0 : suitable[std::size_t(app().chance(int(suitable.size())))]);
  return dealt.back();
}

// --- The drafts

bool SelectPlayers::beginDraft() {
  if (draft_ != Draft::None) return false;
  draft_ = Draft::Running;
  for (int seat = 0; seat < 3; ++seat) nameSeat(seat);
  parts_.carousel->close();
  arrange();
  return true;
}

void SelectPlayers::endDraft() {
  parts_.carousel->close();
  draft_ = Draft::None;
  arrange();
}

void SelectPlayers::SelectRandomGod() {
  if (beginDraft()) start(randomDraw());
}

Sequence SelectPlayers::randomDraw() {
  const int players = seatsInPlay();
  std::vector<int> drawn;
  parts_.carousel->open(0);
  for (int player = 0; player < players; ++player) {
    co_await parts_.carousel->turnTo(draw(drawn, parts_.carousel->chosen()));
    nameSeat(player, parts_.carousel->nameOf(parts_.carousel->chosen()));
    co_await seconds(2);
  }
  endDraft();
}

void SelectPlayers::SecretSelectionGod() {
  if (beginDraft()) start(secretSelection());
}

Sequence SelectPlayers::secretSelection() {
  const int players = seatsInPlay();
  std::vector<int> dealt, kept;
  for (int player = 0; player < players; ++player) {
    announce(runtime::say("Player {}, tap the screen", {std::to_string(player + 1)}));
    co_await tapAnywhere();
    announce("");
    std::vector<int> hand;
    for (int number = 0; number < 4; ++number) {
      const int card = draw(dealt);
      hand.push_back(card);
      parts_.carousel->deal(card, placeOfDealt(number));
      playClick();
      co_await parts_.carousel->turnOver(card);
      if (number < 3) co_await seconds(1);
    }
    int chosen = -1;
    co_await until([this, &hand, &chosen] { return (chosen = tappedCard(hand)) != -1; });
    playClick();
    kept.push_back(chosen);
    parts_.carousel->close();
  }
  for (int player = 0; player < players; ++player) nameSeat(player, parts_.carousel->nameOf(kept[std::size_t(player)]));
  endDraft();
}

void SelectPlayers::ICutYouChose() {
  if (beginDraft()) start(cutAndChoose());
}

// On the first player's ribbon: the heading belongs to the card in the middle.
void SelectPlayers::askForCards(int number) {
  parts_.seats[0].label->text = number == 1 ? runtime::say("Player 1, tap one more card")
                                            : runtime::say("Player 1, tap {} cards", {std::to_string(number)});
}

bool SelectPlayers::addToHand(std::vector<int>& hand) {
  const int card = parts_.carousel->chosen();
  if (std::ranges::find(hand, card) != hand.end()) return announce(runtime::say("You have taken this card")), false;
  hand.push_back(card);
  if (!CheckDuplicates(hand)) return playClick(), true;
  hand.pop_back();
  announce(runtime::say("Gods are not compatible"));
  return false;
}

Sequence SelectPlayers::cutAndChoose() {
  const int players = seatsInPlay();
  std::vector<int> hand;
  announce(runtime::say("Player {}, tap the screen", {"1"}));
  co_await tapAnywhere();
  touching_ = false;
  parts_.carousel->open(0);
  askForCards(players);
  while (int(hand.size()) < players) {
    co_await nextFrame();
    if (!middleCardTaken() || !addToHand(hand)) continue;
    askForCards(players - int(hand.size()));
    co_await parts_.carousel->takeChosen();
  }
  parts_.carousel->close();
  nameSeat(0);
  for (std::size_t i = 0; i < hand.size(); ++i) parts_.carousel->deal(hand[i], placeOfDealt(int(i)));
  for (int player = 1; player < players; ++player) {
    announce(runtime::say("Player {}, select the God.", {std::to_string(player + 1)}));
    co_await nextFrame();
    int chosen = -1;
    co_await until([this, &hand, &chosen] { return (chosen = tappedCard(hand)) != -1; });
    playClick();
    nameSeat(player, parts_.carousel->nameOf(chosen));
    parts_.carousel->card(chosen).setActive(false);
    std::erase(hand, chosen);
  }
  co_await seconds(1);
  nameSeat(0, parts_.carousel->nameOf(hand.front()));
  endDraft();
}

void SelectPlayers::ScrollGodsPower() {
  if (draft_ == Draft::Scrolling) return endDraft();
  if (!beginDraft()) return;
  draft_ = Draft::Scrolling;
  touching_ = false;
  parts_.carousel->open(0);
}

void SelectPlayers::EliminationDraft() {
  if (beginDraft()) draft_ = Draft::Cleared;
}
