import { join } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { Desktop } from '../platform/desktop';
import { shownLanguage } from './appearance';

const { appName } = BRAND_CONFIG;

const TEXTS = {
  de: {
    message: `${appName} läuft bereits, reagiert aber nicht`,
    detail: `Warte einen Moment und starte ${appName} dann erneut. Hilft das nicht, melde dich am Computer ab und wieder an.`,
  },
  en: {
    message: `${appName} is already running, but it isn't responding`,
    detail: `Wait a moment, then start ${appName} again. If that doesn't help, sign out of your computer and back in.`,
  },
};

/** Tells whoever starts the application a second time why no window comes. */
export async function reportFrozenInstance({ app, dialogs }: Desktop): Promise<void> {
  // The frozen instance has the usual folder, and its browser with it.
  app.userData = join(app.userData, 'second-instance');
  // A third start needs no message beside the one that is open.
  if ((await app.holdSingleInstance()) !== 'held') return;
  await app.ready();
  await dialogs.message({
    type: 'warning',
    title: appName,
    ...TEXTS[shownLanguage()],
    buttons: ['OK'],
    defaultIndex: 0,
    cancelIndex: 0,
  });
}
