/*
 * Reads the same client figures from several screens and fails if two of them disagree. The
 * screens are opened and turned into plain text, a table of patterns picks the figures out of it,
 * and the values are compared figure by figure. The second test adds a completed session on the
 * server and expects the count to rise by one. Both tests share one signed-in app.
 */
import { randomUUID } from 'node:crypto';
import { expect, it, vi } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { comeToRest } from './support/walk/rest';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

/** The text of each screen that shows figures of this client. */
async function screensOf(name: string) {
  const { page } = trainer;
  // Lets the page settle before reading, since a figure still loading would look like a
  // disagreement.
  const textOf = async (screen: ReturnType<typeof page.locator>) => {
    await comeToRest(page);
    return screen.innerText();
  };
  await trainer.openClientPanel(name, 'status');
  const workspace = await textOf(await trainer.openClient(name));
  const panel = await trainer.openClientPanel(name, 'analytics');
  // The section is queried once the others are shown.
  await panel.getByText('Last 30 days').first().waitFor();
  const panelText = await textOf(panel);
  const params = { clientId: trainer.idOf(name) };
  const analytics = await textOf(
    await trainer.openTab({ id: `analytics-${name}`, type: 'analytics-client', params }),
  );
  const portfolio = await trainer.openTab({ type: 'analytics-portfolio' });
  await portfolio.getByRole('tab', { name: 'Segmentation' }).click();
  return { workspace, panel: panelText, analytics, portfolio: await textOf(portfolio) };
}

/**
 * Derived from what screensOf returns, so a pattern for a screen that isn't read there fails the
 * type check.
 */
type Screens = Awaited<ReturnType<typeof screensOf>>;

/** Where a figure stands in the text of each screen that shows it. */
const FIGURES: Readonly<
  Record<string, (name: string) => { readonly [Screen in keyof Screens]?: RegExp }>
> = {
  'engagement score': (name) => ({
    workspace: new RegExp(`^${name}\\n(\\d+)\\n`),
    panel: /Engagement\s+(\d+)\s/,
    analytics: /(\d+) engagement/,
    portfolio: new RegExp(`${name}\\n[^\\n]+\\n(\\d+)%`),
  }),
  'sessions in 30 days': (name) => ({
    workspace: /Sessions in 30 days\n(\d+)/,
    panel: /(\d+)\nLast 30 days/,
    portfolio: new RegExp(`${name}\\n(\\d+) session`),
  }),
  'started sessions completed': () => ({
    workspace: /Started sessions completed, 90 days\n(\S+)/,
    panel: /(\S+)\nStarted sessions completed, 90 days/,
    analytics: /(\S+)\nStarted sessions completed, 90 days/,
  }),
  'goal completion': () => ({
    workspace: /\nCompleted\n(\S+)\nActive/,
    panel: /(\S+)\nCompletion rate/,
    analytics: /(\S+)\nGoal completion/,
  }),
};

/** By figure, what each screen shows. */
async function figuresOf(name: string): Promise<Record<string, string[]>> {
  const screens: Readonly<Record<string, string>> = await screensOf(name);
  // A pattern without a match yields a message instead of a value. The message names the screen,
  // so it differs from the other entries and counts as a disagreement, even if the figure is
  // missing everywhere.
  const shown = ([screen, place]: [string, RegExp]) =>
    place.exec(screens[screen] ?? '')?.[1] ?? `missing on ${screen}: ${screens[screen]}`;
  return Object.fromEntries(
    Object.entries(FIGURES).map(([figure, placesOf]) => [
      figure,
      Object.entries(placesOf(name)).map(shown),
    ]),
  );
}

/**
 * Keeps the figures with at least two distinct values: ['72', '72'] is dropped, ['72', '71'] stays
 * and is printed by the failing assertion.
 */
const differing = (figures: Record<string, string[]>) =>
  Object.entries(figures).filter(([, values]) => new Set(values).size > 1);

it.each(['Felix Seidel', 'Aylin Krämer', 'Ole Weiß'])(
  'reads the same of %s on every screen',
  async (name) => {
    await vi.waitUntil(
      async () => (await dataOf(trainer.page, 'getSyncStatus')).initialSyncComplete,
      150_000,
    );
    expect(differing(await figuresOf(name))).toEqual([]);
  },
);

it('still does once the client has trained again', async () => {
  const name = 'Ole Weiß';
  const { database } = trainer.server;
  const sessions = async () => (await figuresOf(name))['sessions in 30 days'];
  const [before] = (await sessions()) ?? [];
  const [last] = database.find(
    'workout_sessions',
    (row) => row.user_id === trainer.idOf(name) && row.status === 'completed',
  );
  const now = new Date().toISOString();
  const times = { scheduled_date: null, started_at: now, completed_at: now };
  // The copy keeps the client and the completed status. The new id makes it a separate row, and
  // the current time puts it inside the 30 days.
  database.write('workout_sessions', { ...last, id: randomUUID(), ...times });
  // Three screens have a pattern for this figure, so a count of 7 before must become ['8', '8',
  // '8']. Each poll opens and reads the screens anew.
  await expect.poll(sessions).toEqual(Array(3).fill(String(Number(before) + 1)));
  expect(differing(await figuresOf(name))).toEqual([]);
});
