#include "runtime/web.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <algorithm>

namespace runtime {

bool Web::open(const std::string& address) const {
  const bool isPage = address.starts_with("https://") || address.starts_with("http://");
  const bool isClean = std::ranges::none_of(address, [](unsigned char c) { return c <= ' ' || c == 0x7F; });
  return isPage && isClean && browser && browser(address);
}

bool Web::hasNetwork() const {
  if (network) return network();
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return true;  // unknown: whoever needs it will find out
  bool found = false;
  for (const ifaddrs* i = first; i && !found; i = i->ifa_next) {
    if (!i->ifa_addr || !(i->ifa_flags & IFF_RUNNING) || (i->ifa_flags & IFF_LOOPBACK)) continue;
    if (i->ifa_addr->sa_family == AF_INET) found = true;
    if (i->ifa_addr->sa_family == AF_INET6)  // each has one that leads to its neighbours only
      found = !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(i->ifa_addr)->sin6_addr);
  }
  freeifaddrs(first);
  return found;
}

}  // namespace runtime
