/** Forgets what came into a map or set before its last so many entries. */
export function forgetOldest<Key>(entries: Map<Key, unknown> | Set<Key>, limit: number): void {
  for (const oldest of entries.keys()) {
    if (entries.size <= limit) return;
    entries.delete(oldest);
  }
}
