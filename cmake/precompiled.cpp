// Carries the precompiled header of standard headers that every target reuses.
