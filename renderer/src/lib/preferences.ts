/**
 * Small choices of this computer's user. A browser may refuse its storage: a choice is then
 * forgotten, which never stops anything. Whatever may name a client belongs in `accountStorage`.
 */

export function readPreference(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

export function writePreference(key: string, value: string): void {
  try {
    localStorage.setItem(key, value);
  } catch {
    // Forgotten: see above.
  }
}

export function forgetPreference(key: string): void {
  try {
    localStorage.removeItem(key);
  } catch {
    // Nothing was stored.
  }
}
