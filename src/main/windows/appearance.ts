import type { ResolvedTheme } from '@shared/bridge/members/appearance';
import { desktop } from '../platform/current';
import type { DesktopWindow } from '../platform/desktop';
import { sendEvent } from '../services/broadcast';

/** Shared by all windows for the life of the process; the pages remember the user's choice. */
let theme: ResolvedTheme = 'dark';

export const shownTheme = (): ResolvedTheme => theme;

export function showTheme(next: ResolvedTheme, chosenIn: DesktopWindow): void {
  theme = next;
  // The choosing window may follow the system; if sent a fixed theme, it would stop doing so.
  for (const window of desktop().windows.all()) {
    if (window !== chosenIn) sendEvent(window.page, 'onThemeChanged', theme);
  }
}
