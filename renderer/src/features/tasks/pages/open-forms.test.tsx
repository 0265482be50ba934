/*
 * Checks forms that stay open while a colleague changes the same row and the list stops showing
 * it. openForm renders a page over a small in-memory store, opens the edit form of its only row
 * and returns the means to change the store and to save. One group of cases has both people change
 * the same text, the other has them add different entries to one column.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { weekdayName } from '../lib/task-look';
import { CustomFieldsPage } from './custom-fields-page';
import { EpicsPage } from './epics-page';
import { SmartListsPage } from './smart-lists-page';
import { TaskGeneratorsPage } from './task-generators-page';
import { TaskTemplatesPage } from './task-templates-page';

signedIn();

const LISTED = ['epics', 'smartLists', 'taskGenerators', 'taskTemplates', 'customFieldDefinitions'];

/** The page with one stored row, which a colleague may change so that the list no longer has it. */
async function openForm(Page: () => React.ReactNode, fields: object) {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  // Carries both `name` and `title`, so that one row suits all the pages, whichever of the two
  // they show.
  const opened = { id: 'a', name: 'Race', title: 'Race', company_id: ACCOUNT.companyId, ...fields };
  // The stub's whole state. The functions below read it at each call, so a later change is seen by
  // the next fetch.
  const mirror = { row: opened, isListed: true };
  const update = vi.fn(async (_id: string, _updates: object) => ok(mirror.row));
  // `get` returns the row even when it is no longer listed; that is how an open form can still
  // learn of the change.
  const entity = (name: string) => ({
    get: async () => ok(mirror.row),
    update,
    async getPageAdvanced() {
      const items = mirror.isListed && LISTED.includes(name) ? [mirror.row] : [];
      return ok({ items, total: items.length });
    },
  });
  stubBridge({
    getTaskListModel: async () => ok({ tasks: [] }),
    templateFoldersGet: async () => ok({ folders: [], placements: {}, revision: 1 }),
  });
  vi.stubGlobal('api', { entity });
  const { cache, wrapper } = withCache();
  render(<Page />, { wrapper });
  // Waits for the row's card, since the edit button can only be pressed once the list has loaded.
  await screen.findByRole('article');
  await userEvent.click(screen.getByRole('button', { name: i18n.t('common.edit') }));
  return {
    update,
    // Changes the row and takes it off the list in one step, then has the queries fetch again.
    // Waiting until the card is gone ensures that the page has taken in the new state before the
    // test goes on.
    async colleagueStores(changes: object) {
      Object.assign(mirror, { row: { ...mirror.row, ...changes }, isListed: false });
      await act(() => cache.invalidateQueries());
      await expect.poll(() => screen.queryByRole('article')).toBeNull();
    },
    save: () => userEvent.click(screen.getByRole('button', { name: i18n.t('common.save') })),
  };
}

it.each([
  ['an epic', EpicsPage],
  ['a field', CustomFieldsPage],
  ['a smart list', SmartListsPage],
  ['a generator', TaskGeneratorsPage],
  ['a template', () => <TaskTemplatesPage params={{}} />],
])("replaces no colleague's words in %s that the list no longer shows", async (_, Page) => {
  const { colleagueStores, save, update } = await openForm(Page, {
    description: 'Before',
    is_shared: true,
  });
  // The draft must exist before the colleague stores: both start from `Before`, one has typed
  // `Mine`, the other stores `Theirs`.
  const field = screen.getByLabelText(i18n.t('common.description'));
  fireEvent.change(field, { target: { value: 'Mine' } });
  await colleagueStores({ description: 'Theirs' });
  // The form has to show the colleague's words; the save that follows must then write nothing at
  // all.
  await screen.findByText(/Theirs/);
  await save();
  expect(update).not.toHaveBeenCalled();
});

// Each case gives the stored value, the colleague's value and the expected union. For targets, the
// user adds task to [client] while the colleague adds client_contract, and all three must be
// written. The labels are functions, so they are translated when the test runs.
it.each([
  [
    'targets',
    CustomFieldsPage,
    () => i18n.t('tasks.customFields.targets.task'),
    { applies_to: ['client'] },
    { applies_to: ['client', 'client_contract'] },
    { applies_to: ['client', 'client_contract', 'task'] },
  ],
  [
    'filters',
    SmartListsPage,
    () => i18n.t('tasks.smartLists.onlyOverdue'),
    { filter_criteria: { priority: 'low' } },
    { filter_criteria: { priority: 'high' } },
    { filter_criteria: { priority: 'high', overdue: true } },
  ],
  [
    'weekdays',
    TaskGeneratorsPage,
    () => weekdayName(5, i18n.language),
    { schedule_config: { frequency: 'weekly', specific_days: [1] } },
    { schedule_config: { frequency: 'weekly', specific_days: [1, 3] } },
    { schedule_config: { frequency: 'weekly', specific_days: [1, 3, 5] } },
  ],
] as const)(
  'adds to the %s what a colleague has added, too',
  async (_, Page, control, before, theirs, both) => {
    const { colleagueStores, save, update } = await openForm(Page, { is_shared: true, ...before });
    // Clicked before the colleague stores, so the change is made against the old row. The search
    // is limited to the dialog, as the page behind it may show the same label.
    await userEvent.click(within(screen.getByRole('dialog')).getByText(control()));
    await colleagueStores(theirs);
    await save();
    // Reads the second argument of the last update, the changed columns. Arrays must match in full
    // here, so a lost or doubled entry fails.
    await expect.poll(() => update.mock.lastCall?.[1]).toMatchObject(both);
  },
);
