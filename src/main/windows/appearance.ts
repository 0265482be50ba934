import type { ResolvedTheme } from '@shared/bridge/members/appearance';
import { type Language, languageOf } from '@shared/text/language';
import { desktop } from '../platform/current';
import type { DesktopWindow } from '../platform/desktop';
import { broadcast, sendEvent } from '../services/broadcast';

/** Shared by all windows for the life of the process; the pages remember the user's choice. */
let language: Language | undefined;
let theme: ResolvedTheme = 'dark';

export function shownLanguage(): Language {
  // The cheapest formatter that names the system's locale: a date format takes 15 ms to build.
  language ??= languageOf(new Intl.PluralRules().resolvedOptions().locale);
  return language;
}

export function showLanguage(next: Language): void {
  language = next;
  broadcast('onLanguageChange', language);
}

export const shownTheme = (): ResolvedTheme => theme;

export function showTheme(next: ResolvedTheme, chosenIn: DesktopWindow): void {
  theme = next;
  // The choosing window may follow the system; if sent a fixed theme, it would stop doing so.
  for (const window of desktop().windows.all()) {
    if (window !== chosenIn) sendEvent(window.page, 'onThemeChanged', theme);
  }
}
