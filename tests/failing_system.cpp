// These functions stand before the system's own in each test program that uses them, also under the sanitizers.
#include "tests/failing_system.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <pthread.h>
#include <sys/types.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <cstdio>
#include <cstring>

namespace {

char folder[4096];  // empty: nothing fails
int which, reason;
std::atomic<int> calls, refused;
std::atomic<bool> refusesThreads;

// A path matches if it is the folder itself or lies beneath it: for /tmp/a that is /tmp/a and
// /tmp/a/x, but not /tmp/ab. The folder has to be given without a slash at its end, because the
// slash is looked for right after it.
bool fails(const char* path) {
  const std::size_t length = std::strlen(folder);
  if (length == 0 || std::strncmp(path, folder, length) != 0 || (path[length] && path[length] != '/')) return false;
  // Only matching calls are counted, and the count equals `which` once, so a single call fails and
  // later ones go through.
  if (++calls != which) return false;
  errno = reason;
  return true;
}

// read, write and fsync get only a descriptor, so its path is looked up in /proc. readlink writes
// no zero at the end, hence the room kept for one.
bool failsIn(int file) {
  char link[64], path[4096];
  if (!*folder) return false;
  std::snprintf(link, sizeof link, "/proc/self/fd/%d", file);
  const ssize_t length = ::readlink(link, path, sizeof path - 1);
  if (length < 0) return false;
  path[length] = 0;
  return fails(path);
}

// RTLD_NEXT finds the next definition after this one; a plain call by name would come back here
// without end. The second parameter only lends its type.
template <class Function>
Function* systems(const char* name, Function*) {
  return reinterpret_cast<Function*>(::dlsym(RTLD_NEXT, name));
}
#define SYSTEMS(name) systems(#name, &name)

}  // namespace

FailingDisk::FailingDisk(const std::string& path, int n, int error) {
  which = n, reason = error, ::calls = 0;
  std::snprintf(folder, sizeof folder, "%s", path.c_str());
}
FailingDisk::~FailingDisk() { *folder = 0; }
int FailingDisk::calls() const { return ::calls; }

NoThreads::NoThreads() { ::refused = 0, refusesThreads = true; }
NoThreads::~NoThreads() { refusesThreads = false; }
int NoThreads::refused() const { return ::refused; }

extern "C" {

#define OPEN(name)                                              \
  int name(const char* path, int flags, ...) {                  \
    va_list more;                                               \
    va_start(more, flags);                                      \
    const int mode = flags & O_CREAT ? va_arg(more, int) : 0;   \
    va_end(more);                                               \
    return fails(path) ? -1 : SYSTEMS(name)(path, flags, mode); \
  }
OPEN(open)
OPEN(open64)

#define FOPEN(name) \
  FILE* name(const char* path, const char* mode) { return fails(path) ? nullptr : SYSTEMS(name)(path, mode); }
FOPEN(fopen)
FOPEN(fopen64)

ssize_t read(int file, void* to, size_t size) { return failsIn(file) ? -1 : SYSTEMS(read)(file, to, size); }
ssize_t write(int file, const void* from, size_t size) { return failsIn(file) ? -1 : SYSTEMS(write)(file, from, size); }
int fsync(int file) { return failsIn(file) ? -1 : SYSTEMS(fsync)(file); }
// Only the old name is checked: a file brought in from outside the folder isn't counted.
int rename(const char* from, const char* to) noexcept { return fails(from) ? -1 : SYSTEMS(rename)(from, to); }
int link(const char* from, const char* to) noexcept { return fails(from) ? -1 : SYSTEMS(link)(from, to); }

// Unlike the calls above, this one returns its error and leaves errno alone.
int pthread_create(pthread_t* thread, const pthread_attr_t* options, void* (*work)(void*), void* value) noexcept {
  if (refusesThreads) {
    ++::refused;
    return EAGAIN;
  }
  return SYSTEMS(pthread_create)(thread, options, work, value);
}
}
