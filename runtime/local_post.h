// LocalPost: a place where devices meet that lies in this process, for tests of online play: several apps, on the
// tests' clock, with delays and lost connections on demand.
//
//   LocalExchange exchange;
//   one.app().post = exchange.connect(one.app(), "ann");
//   exchange.delay = {0.05, 0.3};
//   exchange.cut("ann");  …  exchange.mend("ann");
//
// All apps advance by the same frames.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "runtime/post_box.h"

namespace runtime {

class LocalPost;

class LocalExchange {
 public:
  std::unique_ptr<Post> connect(App&, std::string account);

  struct Delay {
    double least = 0, longest = 0;
  } delay;  // of each letter and answer; letters of one sender stay in order

  // Its letters wait. A pulled cable is noticed after 15 s, by the account itself and by those who watch its room.
  enum class Loss { CablePulled, Closed };
  void cut(const std::string& account, Loss = Loss::CablePulled);
  void mend(const std::string& account);  // within an hour all waiting letters arrive
  // What lies on the shelves; a test may put things there as another account would.
  std::map<std::string, std::string, std::less<>> shelves;
  void put(const std::string& shelf, const std::string& text);

 private:
  friend class LocalPost;
  struct Way {  // from one account to another
    std::deque<std::pair<double, Letter>> letters;
  };
  std::map<std::pair<std::string, std::string>, Way> ways_;
  std::vector<LocalPost*> posts_;
  std::map<std::string, double, std::less<>> cut_;  // when it is noticed
  bool isMissed(const std::string& account) const;
  std::mt19937 chance_{1};
  double now_ = 0;
  double arrival();
};

class LocalPost : public PostBox {
 public:
  LocalPost(App&, LocalExchange&, std::string account);
  ~LocalPost() override;

  bool lineLost = false;  // of this device alone; an account may have two
  bool connected() const override { return trouble().empty(); }
  std::string trouble() const override;
  void returnHere() override;
  void send(std::string_view to, std::string_view topic, std::span<const std::byte>) override;
  void hearOnly(std::string_view account) override { partner_ = account; }
  void keep(std::string_view shelf, std::string_view text, std::function<void(bool)>) override;
  void keepWhileHere(std::string_view text) override;
  void read(Component& owner, std::string_view shelves, std::function<void(std::optional<std::vector<Kept>>)>) override;
  void watch(Component& owner, std::string_view shelf, std::function<void(std::string_view)>) override;
  void deliver() override;
  void finish(double) override {}

 private:
  friend class LocalExchange;
  struct Watch {
    Ref<Component> owner;
    std::string shelf;
    std::function<void(std::string_view)> tell;
  };
  struct Due {
    double at;
    std::function<void()> call;
  };
  bool hears(const std::string& sender) const { return partner_.empty() || partner_ == sender || account() == sender; }
  bool hasLine() const { return !lineLost && !exchange_.cut_.contains(account()); }
  void changed(const std::string& shelf);
  void after(std::function<void()>);  // a delay

  LocalExchange& exchange_;
  double began_, keptAt_ = 0;
  bool replaced_ = false;  // by another device of this account
  std::string room_, partner_;
  std::vector<Watch> watches_;
  std::vector<Due> due_;
};

}  // namespace runtime
