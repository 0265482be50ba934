import type { TabType } from '@/lib/tabs/tab-types';
import { TAB_SCREENS } from '../support/walk/screens';
import { Walk } from '../support/walk/walk';
import { signedInAs } from '../support/workstation';

const trainer = signedInAs('trainer');
const walk = new Walk(trainer, {
  name: 'trainer',
  role: 'trainer',
  language: 'en',
  theme: 'light',
});

/** No link leads a trainer to these, and the server refuses their content. */
const CLOSED: ReadonlySet<TabType> = new Set([
  'analytics-churn',
  'goals-rollup',
  'goals-timeline',
  'contract-templates',
  'admin-overview',
  'admin-invitations',
  'admin-payments',
]);

walk.tabs(
  TAB_SCREENS.filter(({ type }) => !CLOSED.has(type)),
  { client: 'Felix Seidel' },
);
walk.panels('Felix Seidel');
