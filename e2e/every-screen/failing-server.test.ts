/*
 * Opens screens while the server fails, and checks that they offer a retry, keep what was typed
 * and still show what is stored on this machine. One set of faults is in force at a time: the walk
 * runs under a 500 for nearly all requests, and the two tests after it replace that with faults of
 * their own. The order therefore matters, as each part begins with what the one before has left.
 */
import { beforeAll, expect, it } from 'vitest';
import type { Fault } from '../../demo/http/faults';
import { press } from '../support/controls';
import { TAB_SCREENS } from '../support/walk/screens';
import { type Check, Walk } from '../support/walk/walk';
import { signedInAs } from '../support/workstation';

/** Some of each area, of which the server alone has what they show. */
const TABS = [
  'settings-notifications',
  'program-studio',
  'recipes',
  'intake-inbox',
  'analytics-cohort',
  'analytics-staff',
  'contract-detail',
  'contract-renewals',
  'admin-company',
  'admin-payments',
];
const PANELS = ['health', 'insightsPack', 'featureSettings'];

const owner = signedInAs('owner');
const walk = new Walk(owner, {
  name: 'failing-server',
  role: 'owner',
  language: 'de',
  theme: 'light',
  // The faults are deliberate, so errors that come with them must not fail the walk.
  expectsError: () => true,
});

/** The server can be reached, and the session stays valid. */
function failWith(fault: Fault): void {
  const { faults } = owner.server;
  // Old faults are cleared first, so that the new one does not have to compete with them.
  faults.clear();
  // The caret belongs to the first alternative alone: a path is spared if it starts with /health
  // or has /auth/ anywhere in it.
  faults.everywhere(fault, (_method, path) => !/^\/health|\/auth\//.test(path));
}

/**
 * A check returns its complaints, and an empty list means that it has passed. Hidden buttons do
 * not count, as nobody could press them.
 */
const offersRetry: Check = async (content) => {
  const retries = content.getByRole('button', { name: 'Erneut versuchen' });
  return (await retries.filter({ visible: true }).count()) > 0 ? [] : ['offers no retry'];
};

// The walk would find this text on the screen.
const message = 'Cannot read properties of undefined';
beforeAll(() => failWith({ answer: { status: 500, body: { error: { message }, message } } }));

walk.tabs(
  TAB_SCREENS.filter(({ name }) => TABS.includes(name)),
  { client: 'Aylin', check: offersRetry },
);
walk.panels('Aylin', offersRetry, PANELS);

it('keeps what was typed when the server refuses it', async () => {
  // Lifts the failure that the walk ran under, so that the form can load and just the invitation
  // is refused.
  owner.server.faults.clear();
  owner.server.faults.next('POST /api/v2/invitations', { answer: { status: 422 } });
  const page = await owner.openTab({ type: 'admin-invitations' });
  await press(page, 'Person einladen');
  const address = page.getByRole('form').getByLabel('E-Mail-Adresse');
  await address.fill('neu@mail.example');
  await press(page, 'Einladung erstellen');
  await owner.page.getByText('Einige Angaben sind ungültig').waitFor();
  expect(await address.inputValue()).toBe('neu@mail.example');
});

it('shows what is on this machine while the server hangs', async () => {
  // Requests now get no answer at all, so a screen that waited for one would show nothing in time.
  failWith({ before: 'silence' });
  // Shorter than the time after which a request is given up.
  const timeout = 25_000;
  const sessions = await owner.openClientPanel('Felix Seidel', 'workoutSessions');
  await sessions.getByRole('listitem').first().waitFor({ timeout });
  const library = await owner.openTab({ type: 'workout-template-list' });
  await library.getByText('Drei Tage Kraft').waitFor({ timeout });
});
