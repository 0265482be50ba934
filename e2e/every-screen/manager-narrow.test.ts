/*
 * Walks a manager's tabs and one client's panels in German, in a window only 800 pixels wide, with
 * the AI screens of one flavour switched on.
 */
import { vi } from 'vitest';
import { tabScreensOf } from '../support/walk/screens';
import { Walk } from '../support/walk/walk';
import { withAi } from '../support/with-screens';
import { signedInAs } from '../support/workstation';

// The main process reads its flavour while it is imported.
const flavor = vi.hoisted(() => {
  vi.stubGlobal('__FLAVOR__', 'tallowbrink');
  return 'tallowbrink' as const;
});

const manager = signedInAs('manager', {}, withAi(flavor));
const walk = new Walk(manager, {
  name: 'manager-narrow',
  role: 'manager',
  language: 'de',
  theme: 'light',
  windowSize: { width: 800, height: 900 },
});

walk.tabs(tabScreensOf('manager'), { client: 'Felix Seidel' });
walk.panels('Felix Seidel');
