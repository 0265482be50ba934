import { vi } from 'vitest';
import { TAB_SCREENS } from '../support/walk/screens';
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
  // No link leads a manager to this report; opened anyway, it shows the server's refusal.
  expectsError: (line) => line.includes("Churn predictions are for the company's owner"),
});

walk.tabs(TAB_SCREENS, { client: 'Felix Seidel' });
walk.panels('Felix Seidel');
