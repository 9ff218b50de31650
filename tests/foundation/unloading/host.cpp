#include <dlfcn.h>

#include <cstdio>

// A host that doesn't link Open CASCADE itself can unload the library, so that it can load a newer one.
int main(int, char** argv) {
  const char* const path = argv[1];
  void* const library = dlopen(path, RTLD_NOW | RTLD_LOCAL);
  if (!library) return std::puts(dlerror()), 1;
  dlclose(library);
  return dlopen(path, RTLD_LAZY | RTLD_NOLOAD) ? (std::puts("it stays loaded"), 1) : 0;
}
