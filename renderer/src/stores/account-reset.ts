const resets = new Set<() => void>();

/** Whatever holds something of an account joins here, when its module loads. */
export function onAccountReset(reset: () => void): void {
  resets.add(reset);
}

/** Runs when the session ends, before the sign-in page shows: the next account finds nothing. */
export function resetAccount(): void {
  for (const reset of resets) reset();
}
