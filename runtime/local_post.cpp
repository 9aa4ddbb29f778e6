#include "runtime/local_post.h"

#include <algorithm>
#include <iterator>

namespace runtime {

namespace {
constexpr double kNoticed = 15;  // seconds until anybody sees that a cable was pulled
constexpr double kLongestRead = 10;
}  // namespace

std::unique_ptr<Post> LocalExchange::connect(App& app, std::string account) {
  return std::make_unique<LocalPost>(app, *this, std::move(account));
}

double LocalExchange::arrival() {
  return now_ + std::uniform_real_distribution<double>(delay.least, std::max(delay.least, delay.longest))(chance_);
}

void LocalExchange::put(const std::string& shelf, const std::string& text) {
  if (text.empty())
    shelves.erase(shelf);
  else
    shelves[shelf] = text;
  for (LocalPost* post : posts_) post->changed(shelf);
}

void LocalExchange::cut(const std::string& account, Loss loss) {
  cut_.emplace(account, loss == Loss::Closed ? now_ : now_ + kNoticed);
}

bool LocalExchange::isMissed(const std::string& account) const {
  const auto lost = cut_.find(account);
  return lost != cut_.end() && now_ >= lost->second;
}

void LocalExchange::mend(const std::string& account) {
  if (!cut_.erase(account)) return;
  for (LocalPost* post : posts_)
    if (post->account() == account && !post->room_.empty()) put("rooms/" + account, post->room_);
}

LocalPost::LocalPost(App& app, LocalExchange& exchange, std::string account)
    : PostBox(app, std::move(account)), exchange_(exchange), began_(app.clock.realTime - exchange.now_) {
  // A match that goes on at another device isn't ended by opening the game here.
  replaced_ = std::ranges::any_of(exchange_.posts_, [&](const LocalPost* other) {
    return other->account() == this->account() && !other->replaced_ && !other->room_.empty();
  });
  exchange_.posts_.push_back(this);
  if (!replaced_) returnHere();
}

void LocalPost::returnHere() {
  // A new run begins without the letters of the last one.
  std::erase_if(exchange_.ways_, [&](const auto& way) { return way.first.second == account(); });
  for (LocalPost* post : exchange_.posts_)
    if (post->account() == account()) post->replaced_ = post != this;
}

std::string LocalPost::trouble() const {
  return lineLost || exchange_.isMissed(account()) ? "no answer" : replaced_ ? kSignedInElsewhere : "";
}

LocalPost::~LocalPost() {
  std::erase(exchange_.posts_, this);
  if (!replaced_) exchange_.put("rooms/" + account(), "");
}

void LocalPost::send(std::string_view to, std::string_view topic, std::span<const std::byte> bytes) {
  for (const LocalPost* post : exchange_.posts_)
    if (post->account() == to && !post->replaced_ && !post->hears(account())) return;
  auto& letters = exchange_.ways_[{account(), std::string(to)}].letters;
  const double before = letters.empty() ? 0 : letters.back().first;
  letters.emplace_back(std::max(before, exchange_.arrival()),
                       Letter{account(), std::string(topic), {bytes.begin(), bytes.end()}});
}

void LocalPost::after(std::function<void()> call) { due_.push_back({exchange_.arrival(), std::move(call)}); }

void LocalPost::keep(std::string_view shelf, std::string_view text, std::function<void(bool)> done) {
  keptAt_ = std::max(keptAt_, exchange_.arrival());  // in order: the last one stays
  due_.push_back({keptAt_, [this, shelf = std::string(shelf), text = std::string(text), done = std::move(done)] {
                    const bool kept = mayKeep(shelf);
                    if (kept) exchange_.put(shelf, text);
                    if (done) done(kept);
                  }});
}

void LocalPost::keepWhileHere(std::string_view text) {
  room_ = text;
  keep("rooms/" + account(), text, {});
}

void LocalPost::read(Component& owner, std::string_view shelves,
                     std::function<void(std::optional<std::vector<Kept>>)> answer) {
  const Ref<Component> asks = owner;
  const double asked = exchange_.now_;
  after([this, asks, asked, shelves = std::string(shelves), answer = std::move(answer)] {
    if (!asks) return;
    if (!mayRead(shelves) || exchange_.now_ - asked > kLongestRead) return answer(std::nullopt);
    std::vector<Kept> found;
    for (const auto& [shelf, text] : exchange_.shelves)
      if (covers(shelves, shelf)) found.push_back({shelf, text});
    answer(std::move(found));
  });
}

void LocalPost::watch(Component& owner, std::string_view shelf, std::function<void(std::string_view)> tell) {
  watches_.push_back({owner, std::string(shelf), std::move(tell)});
  changed(std::string(shelf));
}

void LocalPost::changed(const std::string& shelf) {
  if (std::ranges::none_of(watches_, [&](const Watch& w) { return w.shelf == shelf; })) return;
  const auto found = exchange_.shelves.find(shelf);
  after([this, shelf, text = found == exchange_.shelves.end() ? std::string() : found->second] {
    for (const Watch& w : std::vector<Watch>(watches_))
      if (w.shelf == shelf && w.owner) w.tell(text);
  });
}

void LocalPost::deliver() {
  exchange_.now_ = std::max(exchange_.now_, app_.clock.realTime - began_);
  const double now = exchange_.now_;
  for (const auto& [account, noticed] : exchange_.cut_)
    if (now >= noticed && exchange_.shelves.contains("rooms/" + account)) exchange_.put("rooms/" + account, "");
  if (!hasLine()) return;
  for (auto& [way, waiting] : exchange_.ways_) {
    if (way.second != account() || replaced_ || exchange_.cut_.contains(way.first)) continue;
    for (; !waiting.letters.empty() && waiting.letters.front().first <= now; waiting.letters.pop_front())
      later([this, letter = std::move(waiting.letters.front().second)] { arrived(letter); });
  }
  const auto late = std::stable_partition(due_.begin(), due_.end(), [&](const Due& d) { return d.at > now; });
  std::vector<Due> due(std::make_move_iterator(late), std::make_move_iterator(due_.end()));
  due_.erase(late, due_.end());
  std::ranges::stable_sort(due, {}, &Due::at);
  for (Due& d : due) later(std::move(d.call));
  PostBox::deliver();
}

}  // namespace runtime
