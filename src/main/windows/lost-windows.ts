/*
 * Tells the user by a system alert that the browser behind the windows has ended, since no window
 * of the application is left to say so.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { Desktop } from '../platform/desktop';
import { shownLanguage } from '../services/shown-language';

const { appName } = BRAND_CONFIG;

const TEXTS = {
  de: {
    message: `Die Fenster von ${appName} sind unerwartet verschwunden`,
    detail: `Der Browser, der sie anzeigt, wurde beendet. Starte ${appName} erneut.`,
  },
  en: {
    message: `The windows of ${appName} have closed unexpectedly`,
    detail: `The browser that shows them has ended. Start ${appName} again.`,
  },
};

/** The message outlasts the application, which quits without waiting for it. */
export function reportLostWindows({ dialogs }: Desktop): Promise<void> {
  // The language is looked up at the time of the report, not when the module loads.
  const { message, detail } = TEXTS[shownLanguage()];
  return dialogs.alert(message, detail);
}
