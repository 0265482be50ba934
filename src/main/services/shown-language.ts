import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Language, languageOf } from '@shared/text/language';
import { logger } from '../logger';
import { desktop } from '../platform/current';
import { writeFileAtomically } from './atomic-file';
import { broadcast } from './broadcast';

let language: Language | undefined;

/** Belongs to the machine: a sign-out leaves it. */
const choice = () => join(desktop().app.userData, 'language');

/** Unread where there is none, or where a start with `sudo` has left it to another user. */
function chosen(): string | null {
  try {
    return readFileSync(choice(), 'utf8');
  } catch {
    return null;
  }
}

export function shownLanguage(): Language {
  // The cheapest formatter that names the system's locale: a date format takes 15 ms to build.
  language ??= languageOf(chosen() ?? new Intl.PluralRules().resolvedOptions().locale);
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
