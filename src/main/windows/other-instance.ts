import { join } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { Desktop } from '../platform/desktop';
import { shownLanguage } from '../services/shown-language';

const { appName } = BRAND_CONFIG;

const TEXTS = {
  frozen: {
    de: {
      message: `${appName} läuft bereits, reagiert aber nicht`,
      detail: `Warte einen Moment und starte ${appName} dann erneut. Hilft das nicht, melde dich am Computer ab und wieder an.`,
    },
    en: {
      message: `${appName} is already running, but it isn't responding`,
      detail: `Wait a moment, then start ${appName} again. If that doesn't help, sign out of your computer and back in.`,
    },
  },
  older: {
    de: {
      message: `Eine ältere Version von ${appName} ist noch geöffnet`,
      detail: `Schließe ihre Fenster und starte ${appName} dann erneut, um die neue Version zu verwenden.`,
    },
    en: {
      message: `An older version of ${appName} is still open`,
      detail: `Close its windows, then start ${appName} again to use the new version.`,
    },
  },
};

/** Tells whoever starts the application a second time why no new window comes. */
export async function reportOtherInstance(
  { app, dialogs }: Desktop,
  state: keyof typeof TEXTS,
): Promise<void> {
  // The other instance has the usual folder, and its browser with it.
  app.userData = join(app.userData, 'second-instance');
  // A third start needs no message beside the one that is open.
  if ((await app.holdSingleInstance()) !== 'held') return;
  await app.ready();
  const language = shownLanguage();
  await dialogs.message({
    language,
    type: 'warning',
    title: appName,
    ...TEXTS[state][language],
    buttons: ['OK'],
    defaultIndex: 0,
    cancelIndex: 0,
  });
}
