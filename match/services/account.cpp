#include "match/services/account.h"

#include "runtime/app.h"

namespace {

const runtime::PerApp<std::shared_ptr<Account>> account{std::make_shared<Account>()};

}  // namespace

Account& Account::current() { return *account.get(); }
void Account::use(std::shared_ptr<Account> other) { account.get() = std::move(other); }
