/*
 * Walks the tab screens and then the panels of the client Aylin as the owner, in English and dark.
 * On the tab screens, each empty state outside the listed exceptions becomes a finding.
 */
import { emptyStatesIn } from '../support/walk/empty-states';
import { TAB_SCREENS } from '../support/walk/screens';
import { type Check, Walk } from '../support/walk/walk';
import { signedInAs } from '../support/workstation';

const owner = signedInAs('owner');
const walk = new Walk(owner, { name: 'owner', role: 'owner', language: 'en', theme: 'dark' });

/** Empty by their nature, or in a part that depends on the day. */
const MAY_BE_EMPTY = new Set([
  'analytics-revenue',
  'analytics-portfolio-Compare',
  'settings-rules',
  'program-studio',
  'intake-inbox',
  'client-detail',
]);

/**
 * An empty array means nothing to report.
 */
const isFilled: Check = async (content, name) =>
  MAY_BE_EMPTY.has(name)
    ? []
    : (await emptyStatesIn(content)).map(({ title }) => `empty: ${title}`);

walk.tabs(TAB_SCREENS, { client: 'Aylin', check: isFilled, opensInnerTabs: true });
walk.panels('Aylin');
