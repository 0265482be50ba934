import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ResolvedTheme } from '@shared/bridge/members/appearance';
import { type Language, languageOf } from '@shared/text/language';
import { logger } from '../logger';
import { desktop } from '../platform/current';
import type { DesktopWindow } from '../platform/desktop';
import { writeFileAtomically } from '../services/atomic-file';
import { broadcast, sendEvent } from '../services/broadcast';

let language: Language | undefined;
/** Shared by all windows for the life of the process; the pages remember the user's choice. */
let theme: ResolvedTheme = 'dark';

/** Belongs to the machine: a sign-out leaves it. */
const choice = () => join(desktop().app.userData, 'language');

export function shownLanguage(): Language {
  language ??= languageOf(
    existsSync(choice())
      ? readFileSync(choice(), 'utf8')
      : // The cheapest formatter that names the system's locale: a date format takes 15 ms to build.
        new Intl.PluralRules().resolvedOptions().locale,
  );
  return language;
}

export function showLanguage(next: Language): void {
  language = next;
  broadcast('onLanguageChange', language);
  try {
    writeFileAtomically(choice(), next);
  } catch (error) {
    logger.warn('[Language] The choice lasts only until the next start:', error);
  }
}

export const shownTheme = (): ResolvedTheme => theme;

export function showTheme(next: ResolvedTheme, chosenIn: DesktopWindow): void {
  theme = next;
  // The choosing window may follow the system; if sent a fixed theme, it would stop doing so.
  for (const window of desktop().windows.all()) {
    if (window !== chosenIn) sendEvent(window.page, 'onThemeChanged', theme);
  }
}
