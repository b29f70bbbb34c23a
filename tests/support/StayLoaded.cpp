// Linked into the sanitized tests: keeps the graphics drivers loaded to the end. What they still hold then is not
// mistaken for a leak of ours.
extern "C" int dlclose(void*) { return 0; }
