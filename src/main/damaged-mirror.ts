import { linkSync } from 'node:fs';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { Release } from '@shared/core/release';
import { logger } from './logger';
import { desktop } from './platform/current';
import { onDamageFound } from './services/persistence/mirror/damage';
import { setAsideUnreadableDatabases } from './services/persistence/secrets/database-key';
import { askDatabaseKeyChoice } from './services/persistence/secrets/database-key-dialogs';
import { handleAuthenticationFailure } from './session/sign-out';

/**
 * A page of the open mirror can be damaged without anybody noticing at the start. What lies on it
 * can't be read or written until the mirror is replaced, so the user is asked, once in a run.
 */
export function offerNewMirrorWhenDamaged(): Release {
  let hasAsked = false;
  return onDamageFound(() => {
    if (hasAsked) return;
    hasAsked = true;
    offerNewMirror()
      .then((isReplaced) => {
        hasAsked = !isReplaced;
      })
      .catch((error) => logger.error('[SdkStorage] Could not replace the damaged mirror:', error));
  });
}

async function offerNewMirror(): Promise<boolean> {
  const { app, dialogs } = desktop();
  logger.error('[SdkStorage] A page of the mirror is damaged; asking the user');
  const choice = await askDatabaseKeyChoice('damaged', BRAND_CONFIG.appName, (box) =>
    dialogs.message(box),
  );
  if (choice === 'quit') await app.quit();
  if (choice !== 'reset') return false;
  // The end of the session replaces the file, which stays under its second name.
  setAsideUnreadableDatabases(app.userData, { rename: linkSync });
  await handleAuthenticationFailure();
  return true;
}
