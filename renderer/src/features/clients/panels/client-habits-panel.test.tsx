/*
 * Tests the habits panel as a user sees it, with stubbed bridge and entity reads behind a fresh
 * query cache. The cases cover the adherence rate, the question about plans left over from a
 * phase, an edit whose habit is deleted, and the first day of a new rhythm. Dates are computed
 * from today, so the results do not depend on when the tests run. Where something must be absent,
 * the test first waits for the reads, since an unloaded panel would pass as well.
 */
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { dtstartFromDay } from '@shared/rrule/nominal-day';
import { act, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { formatCalendarDate } from '@/lib/format';
import { formatOccurrence } from '@/lib/rrule/local-occurrences';
import { useLookupStore } from '@/stores/lookup-store';
import { useSyncStore } from '@/stores/sync-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientHabitsPanel } from './client-habits-panel';

signedIn();

it('shows no open dose as missed, and which habit has ended', async () => {
  const today = todayInZone('UTC');
  // Five days back, so that this habit has ended while the other one starts today.
  const ended = addDays(today, -5);
  stubBridge({ getClientContracts: async () => ok([]) });
  const habit = { user_id: 'client', kind: 'build', schedule_kind: 'daily', is_active: true };
  const rows: Record<string, object[]> = {
    habits: [
      { ...habit, id: 'a', name: 'Read', start_date: '2026-01-01', end_date: ended },
      { ...habit, id: 'b', name: 'Walk', start_date: today },
    ],
  };
  // Each name without rows gets an empty page, so the panel's other reads succeed too.
  const entity = (name: string) => ({
    getPageAdvanced: async () => {
      const items = rows[name] ?? [];
      return ok({ items, total: items.length });
    },
  });
  vi.stubGlobal('api', { entity });
  render(<ClientHabitsPanel clientId="client" />, { wrapper: withCache().wrapper });

  // The end date is part of a longer text, hence the inexact match.
  const until = i18n.t('clients.habits.endsOn', { date: formatCalendarDate(ended) });
  await screen.findByText(until, { exact: false });
  // The running habit comes first, although the rows list the ended one first.
  const [walk, read] = screen.getAllByRole('article').map((card) => within(card));
  expect(walk?.getByText('Walk')).toBeInTheDocument();
  // Waiting for the label comes before the next check, which would otherwise also pass on a card
  // that is still loading.
  expect(await walk?.findByText(i18n.t('clients.habits.adherence'))).toBeInTheDocument();
  // Today's dose can still be taken, so Walk has no missed day to count. Read was due daily until
  // its end and has no entry, which makes 0%.
  expect(walk?.queryByText('0%')).toBeNull();
  expect(read?.getByText('0%')).toBeInTheDocument();
  // An ended habit offers no choice for a pause.
  expect(read?.queryByRole('combobox')).toBeNull();
});

// The phase ended five days ago in both cases. A plan with -5 ended on the same day and raises no
// question; one with 5 runs for another five days and does.
it.each([
  ['that ended with it', -5, false],
  ['that still runs', 5, true],
])('asks after a phase about a plan %s: %i', async (_, days, isAsked) => {
  const today = todayInZone('UTC');
  const phase = { id: 'p', user_id: 'client', name: 'Herbst', start_date: '2026-01-01' };
  const plan = { id: 'w', user_id: 'client', name: 'Kraft', phase_id: 'p' };
  const rows: Record<string, object[]> = {
    phases: [{ ...phase, end_date: addDays(today, -5) }],
    workoutPlans: [{ ...plan, end_date: addDays(today, days) }],
  };
  stubBridge({ getClientContracts: async () => ok([]) });
  const entity = (name: string) => ({
    getPageAdvanced: async () => ok({ items: rows[name] ?? [], total: rows[name]?.length ?? 0 }),
  });
  vi.stubGlobal('api', { entity });
  const { cache, wrapper } = withCache();
  render(<ClientHabitsPanel clientId="client" />, { wrapper });
  // Until more than three queries exist, the expression is false, which is not 0, so the wait goes
  // on. After that it is the number of running reads. Without the first part, the test could go on
  // before the reads had begun.
  await vi.waitFor(() =>
    expect(cache.getQueryCache().getAll().length > 3 && cache.isFetching()).toBe(0),
  );
  const question = i18n.t('clients.phases.rollover.eyebrow');
  // queryAllByRole returns an empty list instead of throwing, so one line serves both cases.
  expect(screen.queryAllByRole('region', { name: question })).toHaveLength(isAsked ? 1 : 0);
});

it('keeps what is typed into a habit that a colleague deletes meanwhile', async () => {
  const habit = { id: 'a', user_id: 'client', kind: 'build', name: 'Read', is_active: true };
  // Reassigned below to play the deletion; the stub looks at the variable anew on each read.
  let habits = [{ ...habit, schedule_kind: 'daily', start_date: '2026-01-01' }];
  stubBridge({ getClientContracts: async () => ok([]) });
  const entity = (name: string) => ({
    getPageAdvanced: async () => {
      const items = name === 'habits' ? habits : [];
      return ok({ items, total: items.length });
    },
  });
  vi.stubGlobal('api', { entity });
  const { cache, wrapper } = withCache();
  render(<ClientHabitsPanel clientId="client" />, { wrapper });
  await userEvent.click(await screen.findByRole('button', { name: i18n.t('clients.habits.edit') }));
  await userEvent.type(screen.getByLabelText(i18n.t('habits.editor.cueText')), 'After lunch');
  habits = [];
  // Makes the panel read again and receive the empty list while the editor is open.
  await act(() => cache.invalidateQueries());
  await screen.findByText(i18n.t('clients.habits.editUnavailable'));
  // The typed text has to survive the loss of the row, while the pause control next to it is
  // locked.
  expect(screen.getByDisplayValue('After lunch')).toBeVisible();
  expect(screen.getByRole('combobox', { name: i18n.t('clients.habits.pause') })).toBeDisabled();
  await userEvent.click(screen.getByRole('button', { name: i18n.t('common.cancel') }));
  // The card stayed for the sake of the edit, so cancelling removes it.
  expect(screen.queryByRole('article')).toBeNull();
});

// The habit began five days ago, but the records were last fetched on its first day. Entries from
// the days since then may exist on the server alone, so a rate would be a guess.
it('gives no rate for days that only the server knows, and the true one once it was asked', async () => {
  const started = addDays(todayInZone('UTC'), -5);
  const fetchedAt = (recordsFetchedAt: string) =>
    useSyncStore.getState().setSyncState({ recordsFetchedAt });
  fetchedAt(`${started}T08:00:00Z`);
  stubBridge({ getClientContracts: async () => ok([]) });
  const habit = { id: 'a', user_id: 'client', kind: 'build', name: 'Read', is_active: true };
  const habits = [{ ...habit, schedule_kind: 'daily', start_date: started }];
  // Takes the entity name first and returns the read, so that habits get their row and the other
  // entities an empty page.
  const getPageAdvanced = (name: string) => async () => {
    const items = name === 'habits' ? habits : [];
    return ok({ items, total: items.length });
  };
  vi.stubGlobal('api', { entity: (name: string) => ({ getPageAdvanced: getPageAdvanced(name) }) });
  const { cache, wrapper } = withCache();
  render(<ClientHabitsPanel clientId="client" />, { wrapper });

  const card = within(await screen.findByRole('article'));
  // The label's parent also holds the figure, so its text shows whether there is a percentage.
  const rate = (await card.findByText(i18n.t('clients.habits.adherence'))).parentElement;
  // With all reads finished, a missing percentage comes from the old fetch time and not from
  // loading.
  await vi.waitFor(() => expect(cache.isFetching()).toBe(0));
  expect(rate).not.toHaveTextContent('%');
  // Moves the fetch time to now without changing any records: the same empty days now count as
  // missed, which gives 0%.
  act(() => fetchedAt(new Date().toISOString()));
  await vi.waitFor(() => expect(rate).toHaveTextContent('0%'));
});

// The zones are UTC+14 and UTC-11, so their dates differ at any moment. Kiritimati is a day ahead
// of UTC from 10:00 UTC on, and Pago Pago a day behind until 11:00 UTC, so at least one case would
// fail if the panel used the UTC day.
it.each(['Pacific/Kiritimati', 'Pacific/Pago_Pago'])(
  'counts the rhythm of a new habit from the day of its client in %s',
  async (timezone) => {
    // The client's zone comes from the profile in this store, so it has to be set before the panel
    // is rendered.
    useLookupStore.getState().updateProfile({ id: 'client', timezone });
    stubBridge({ getClientContracts: async () => ok([]) });
    const entity = () => ({ getPageAdvanced: async () => ok({ items: [], total: 0 }) });
    vi.stubGlobal('api', { entity });
    render(<ClientHabitsPanel clientId="client" />, { wrapper: withCache().wrapper });
    const user = userEvent.setup();
    // Waits for each button, as a step may open the part that holds the next one.
    const press = async (name: string) => user.click(await screen.findByRole('button', { name }));
    await press(i18n.t('clients.habits.prescribe'));
    await user.click(screen.getByText(i18n.t('clients.habits.from.scratch')));
    await user.click(screen.getByRole('combobox', { name: i18n.t('habits.editor.scheduleKind') }));
    await user.click(
      screen.getByRole('option', { name: i18n.t('habits.scheduleKindOption.rrule') }),
    );
    await press(i18n.t('rrule.preset.weekly'));
    // A weekly rhythm counted from the client's today has an occurrence seven days later. The
    // expected text is built from the same zone and formatted with the app's own function, so it
    // does not depend on the display format.
    const nextWeek = dtstartFromDay(addDays(todayInZone(timezone), 7));
    expect(screen.getByText(formatOccurrence(nextWeek))).toBeInTheDocument();
  },
);
