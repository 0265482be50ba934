/*
 * Turns the error that prevented a start into an alert in the user's language. The texts are pairs
 * indexed by a language's position in LANGUAGES, so each pair must keep that order. A known cause
 * gets advice, and any other error its own failure text.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { failureText } from '@shared/core/failure-text';
import { asRecord } from '@shared/core/guards';
import { dataFolderFailure, STORAGE_FAILURES } from '@shared/core/storage-failure';
import { LANGUAGES } from '@shared/text/language';
import type { Desktop } from '../platform/desktop';
import { shownLanguage } from '../services/shown-language';

const { appName } = BRAND_CONFIG;

const HEADING = [`${appName} can't start`, `${appName} kann nicht starten`];

const NO_BROWSER = [
  "No browser that could show the windows starts here. Install Google Chrome. If that doesn't help, restart the computer.",
  'Hier startet kein Browser, der die Fenster zeigen könnte. Installiere Google Chrome. Hilft das nicht, starte den Computer neu.',
];

/** What the user can do about it, in both languages. */
function remedyFor(error: unknown): readonly string[] | null {
  // Asked first, since this code describes the browser and not the data folder, which the next
  // check is about.
  if (asRecord(error).code === 'NO_BROWSER') return NO_BROWSER;
  const failure = dataFolderFailure(error);
  // Without a recognised storage failure this passes null on, and the caller falls back to the
  // error's text.
  return failure && STORAGE_FAILURES[failure];
}

/** Whoever starts the application from a menu sees no terminal, where its error is printed. */
export async function reportFailedStart({ dialogs }: Desktop, error: unknown): Promise<void> {
  const language = LANGUAGES.indexOf(shownLanguage());
  const remedy = remedyFor(error)?.[language] ?? failureText(error);
  // The bare name serves as heading if the language has no entry.
  await dialogs.alert(HEADING[language] ?? appName, remedy);
}
