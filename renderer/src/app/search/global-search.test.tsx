/*
 * Drives the global search through the keyboard as a user would, with the bridge and the entity
 * API stubbed. `open` installs the stubs, renders the search and presses its shortcut; each test
 * then types and looks at the rows or at the active tab. The delayed and the early cases check
 * that hits belong to the text now in the field.
 */
import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { resetAccount } from '@/stores/account-reset';
import { useLayoutStore } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { GlobalSearch } from './global-search';

signedIn();
// Wrapped in `act` because the reset changes stores that a rendered search listens to.
afterEach(() => act(resetAccount));

const page = (...items: object[]) => ({ success: true, data: { items, total: items.length } });
const client = (id: string) => ({ id, firstName: id, lastName: '', email: '', trainers: [] });

/**
 * The two tasks share a due date and differ in status, so one row can be expected to show the date
 * and the other the cancellation.
 */
const TASKS = ['todo', 'cancelled'].map((status) => ({
  id: status,
  title: `Call (${status})`,
  clientId: 'aylin',
  dueDate: '2027-01-12',
  status,
}));

/**
 * `exercises` is spread last, so a test can replace the failing exercise search below.
 */
async function open(
  getClientRoster: (query: { search: string }) => Promise<unknown>,
  exercises: object = {},
) {
  stubBridge({
    getClientRoster,
    // Fails by default, which gives the first test a kind that could not be searched.
    exerciseCatalogGlobalSearch: async () => ({ success: false, error: 'closed' }),
    getTaskListModel: async () => ({ success: true, data: { tasks: TASKS, total: TASKS.length } }),
    ...exercises,
  });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced: async () => page() }) });
  render(<GlobalSearch />, withCache());
  await userEvent.keyboard('{Control>}{Shift>}f{/Shift}{/Control}');
}

it('lists what could be searched, names what could not, and opens within the filter', async () => {
  // The task holds just a client id; the name "Aylin" in its row has to come from this profile.
  useLookupStore.setState({ profiles: new Map([['aylin', { id: 'aylin', first_name: 'Aylin' }]]) });
  await open(async () => page(client('Xaver'), client('Xenia')));
  await userEvent.keyboard('xq');
  expect(await screen.findByRole('alert')).toHaveTextContent('Übungen');
  expect(screen.getByRole('option', { name: /todo\) · Aylin.*Fällig/ })).toBeVisible();
  expect(screen.getByRole('option', { name: /cancelled\) · Aylin.*Abgebrochen/ })).toBeVisible();

  await userEvent.click(screen.getByRole('button', { name: 'Klienten' }));
  // The filter leaves Xaver at 0 and Xenia at 1. The first arrow moves to Xenia and the second
  // must stay there, since the list ends.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  expect(activeTabOf(useLayoutStore.getState())?.id).toBe('client-Xenia');
  expect(screen.queryByRole('dialog')).toBeNull();
});

it('drops the late results of an older text', async () => {
  let finishOlder: (() => void) | undefined;
  await open(async ({ search }) => {
    if (search === 'x') await new Promise<void>((resolve) => (finishOlder = resolve));
    return page(client(`For ${search}`));
  });
  await userEvent.keyboard('x');
  // Waits until the request for "x" is really pending. Otherwise "q" could follow before there is
  // an older search to be late.
  await vi.waitUntil(() => finishOlder);
  await userEvent.keyboard('q');
  await screen.findByTitle('For xq');
  // The older request ends after the hits for "xq" are on screen, the moment at which it could
  // overwrite them.
  await act(async () => finishOlder?.());
  expect(screen.queryByTitle('For x')).toBeNull();
});

it('opens the hit of the text as typed when Enter comes before its results', async () => {
  await open(async ({ search }) => page(client(search)));
  await userEvent.keyboard('x');
  await screen.findByTitle('x');
  // Enter is pressed while the row for "x" may still be shown, so opening that row at once would
  // give `client-x`.
  await userEvent.keyboard('q{Enter}');
  await waitFor(() => expect(activeTabOf(useLayoutStore.getState())?.id).toBe('client-xq'));
});

it('names an exercise in the language of the interface', async () => {
  await open(async () => page(), {
    exerciseCatalogGlobalSearch: async () => ({
      success: true,
      data: [{ id: 'e', name: 'Back squat' }],
    }),
    // Puts the requested language into the name, so the row proves both that the translated name
    // is used and that German was asked for.
    exerciseCatalogNames: async ({ language }: { language: string }) => ({
      success: true,
      data: { e: `Kniebeuge (${language})` },
    }),
  });
  await userEvent.keyboard('knie');
  expect(await screen.findByTitle('Kniebeuge (de)')).toBeVisible();
});
