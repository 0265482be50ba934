/*
 * Holds the chosen theme and the one on screen, and applies the latter as a class on the root
 * element. Whatever changes the look goes through `show`, while `remember` stores the choice and
 * sends the resolved theme to the other windows. A theme that arrives from another window is only
 * shown, which keeps windows from echoing each other.
 */
import type { ResolvedTheme } from '@shared/bridge/members/appearance';
import { create } from 'zustand';
import { ipc } from '@/lib/ipc';
import { readPreference, writePreference } from '@/lib/preferences';
import { trackUsage } from '@/lib/usage/reporting';

const THEMES = ['dark', 'light', 'system'] as const;
export type Theme = (typeof THEMES)[number];

export interface ThemeState {
  /** What the user chose. */
  readonly preference: Theme;
  /** What is on screen. */
  readonly resolved: ResolvedTheme;
  /** Applies the stored theme and follows every change of it; returns the unsubscribe function. */
  initTheme(): () => void;
  setTheme(theme: Theme): void;
  toggleTheme(): void;
}

const STORAGE_KEY = 'quorvandel-theme-preference';
const FIRST_THEME = 'dark';

const systemPrefersLight = (): MediaQueryList | undefined =>
  window.matchMedia?.('(prefers-color-scheme: light)');

function resolve(theme: Theme): ResolvedTheme {
  if (theme !== 'system') return theme;
  // Without `matchMedia` the system counts as dark.
  return systemPrefersLight()?.matches ? 'light' : 'dark';
}

function storedPreference(): Theme | undefined {
  const stored = readPreference(STORAGE_KEY);
  return THEMES.find((theme) => theme === stored);
}

/** Every window shows the resolved theme; "system" means something on this page only. */
async function remember(preference: Theme, resolved: ResolvedTheme): Promise<void> {
  // Stored before the send, so the choice survives a failed call. This value may be 'system'; the
  // one sent is only ever 'dark' or 'light'.
  writePreference(STORAGE_KEY, preference);
  try {
    await ipc.theme.set(resolved);
  } catch {
    // The other windows keep theirs.
  }
}

export const useThemeStore = create<ThemeState>((set, get) => {
  function show(preference: Theme): ResolvedTheme {
    const resolved = resolve(preference);
    const { classList } = document.documentElement;
    // Both go first, so that the root never carries the two classes together.
    classList.remove('dark', 'light');
    classList.add(resolved);
    set({ preference, resolved });
    return resolved;
  }

  return {
    preference: FIRST_THEME,
    resolved: FIRST_THEME,

    initTheme() {
      const stored = storedPreference();
      const resolved = show(stored ?? FIRST_THEME);
      if (!stored) void remember(FIRST_THEME, resolved);

      const followSystem = () => {
        // Reads the preference when the event arrives, so this one listener also respects choices
        // made after `initTheme`.
        if (get().preference === 'system') show('system');
      };
      // Kept in a variable because `matchMedia` may return another object at each call, and the
      // listener must be removed from the one it was added to.
      const system = systemPrefersLight();
      system?.addEventListener('change', followSystem);
      const endEvents = ipc.theme.onChange((theme) => void show(theme || FIRST_THEME));
      return () => {
        system?.removeEventListener('change', followSystem);
        endEvents();
      };
    },

    setTheme(theme) {
      if (theme !== get().preference) trackUsage('theme_changed', { theme });
      // `show` runs first, as an argument, so the page changes before anything is sent.
      void remember(theme, show(theme));
    },

    // Starts from what is on screen: 'system' shown as light becomes an explicit 'dark'.
    toggleTheme: () => get().setTheme(get().resolved === 'dark' ? 'light' : 'dark'),
  };
});
