/*
 * Tests the goal form, alone and within the goals panel: what a linked metric fills in, how values
 * change their unit, and when a change by somebody else needs a decision before saving. The helper
 * weighed replaces the stubs of the beforeEach and has to run before render, while linkMetric
 * needs a rendered form. Tests that rerender with another stored goal imitate a change that
 * arrives while the form is open.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { goalCategoryLabel } from '@/lib/goal-category';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge, stubWrites } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import {
  type Goal,
  type GoalValues,
  goalChanges,
  goalColumns,
  goalValues,
} from '../../lib/goal-form';
import { ClientGoalsPanel } from '../../panels/client-goals-panel';
import { GoalForm } from './goal-form';

signedIn();

/**
 * Sets the unit system of the signed-in account. The beforeEach returns it to metric, so a test
 * that switches to imperial doesn't affect the next one.
 */
const readIn = (unit_system: string) =>
  useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system }]);

// By default each entity is empty. Stubbing the api anew also removes the rows that a previous
// test stored through weighed.
beforeEach(() => {
  readIn('metric');
  stubBridge({ getClientContracts: async () => ok([]) });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
});

it('names the category that a goal gets while none is chosen', () => {
  render(<GoalForm clientId="client" onSave={vi.fn()} onClose={vi.fn()} />, withCache());
  // The columns of an untouched draft tell which category would be stored, and the select has to
  // show that one instead of appearing empty.
  const { category } = goalColumns(goalValues());
  expect(
    screen.getByRole('combobox', { name: i18n.t('clients.goals.form.category') }),
  ).toHaveTextContent(goalCategoryLabel(category, i18n.language));
});

/** Of a client who weighed 82 kg. Gives what is then written to the stored rows of each entity. */
function weighed(stored: Record<string, object[]> = {}, members = {}) {
  // The stored rows are spread last and replace the default of the same entity as a whole: a test
  // that passes its own progressMetrics no longer has the weight.
  const rows: Record<string, object[]> = {
    // "Yes" has no amount that could come closer to a target, so that only the weight is offered.
    progressMetrics: [
      { id: 'weight', metric_key: 'body_weight', unit: 'kg' },
      { id: 'logged', metric_key: 'nutrition_logged' },
    ],
    ...stored,
  };
  const entity = (name: string) => ({
    async getPageAdvanced() {
      const items = rows[name] ?? [];
      return ok({ items, total: items.length });
    },
  });
  vi.stubGlobal('api', { entity });
  // The single reading behind the 82 and the 04.03.2025 that tests expect. Noon-like hours keep
  // the date the same in most time zones.
  const entry = { id: 'entry', value_number: 82, measured_at: '2025-03-04T10:00:00Z' };
  const clientActivityMetricEntries = async () => ok({ items: [entry], total: 1 });
  // The members come last, so a test can exchange a default call such as
  // clientActivityMetricEntries. The returned list grows as the page writes, which lets a test
  // wait for its length.
  return stubWrites({
    getClientContracts: async () => ok([]),
    clientActivityMetricEntries,
    ...members,
  });
}

/**
 * Waits for the picker to be enabled and takes the one option on offer. findByRole fails on
 * several matches, so this works only where a single metric can be linked, and it thereby also
 * checks that nutrition_logged isn't offered.
 */
async function linkMetric() {
  const metrics = screen.getByRole('combobox', { name: i18n.t('clients.goals.form.metrics') });
  await waitFor(() => expect(metrics).toBeEnabled());
  fireEvent.click(metrics);
  fireEvent.click(await screen.findByRole('option'));
}

it('says from which day the reading is that a linked metric fills in, until it is replaced', async () => {
  weighed();
  render(<GoalForm clientId="client" onSave={vi.fn()} onClose={vi.fn()} />, withCache());
  await linkMetric();
  // The new goal has neither value yet, so the reading fills both, found in document order. Typing
  // 90 into the first must remove its date and leave that of the second.
  const [start, current] = await screen.findAllByDisplayValue('82');
  fireEvent.change(start as HTMLElement, { target: { value: '90' } });
  expect(start).not.toHaveAccessibleDescription();
  expect(current).toHaveAccessibleDescription('04.03.2025');
});

it('links the metric that is searched for by any part of its name', async () => {
  // With two metrics on offer linkMetric can't be used. "gewicht" stands in the middle of
  // "Körpergewicht", so a search from the beginning of the name alone would miss it.
  weighed({
    progressMetrics: [
      { id: 'grip', metric_key: 'grip_strength', display_name: 'Griffkraft', unit: 'kg' },
      { id: 'weight', metric_key: 'body_weight', unit: 'kg' },
    ],
  });
  render(<GoalForm clientId="client" onSave={vi.fn()} onClose={vi.fn()} />, withCache());
  const metrics = screen.getByRole('combobox', { name: i18n.t('clients.goals.form.metrics') });
  await waitFor(() => expect(metrics).toBeEnabled());
  metrics.focus();
  await userEvent.keyboard('gewicht{Enter}');
  await screen.findByRole('button', { name: 'Körpergewicht lösen' });
});

it('says in which unit the readings arrive that would stand under another one', async () => {
  // The readings are in cm and the goal is in kg, so the unit input has to name cm. After cm is
  // typed both agree, which locks the input and removes the hint.
  weighed({ progressMetrics: [{ id: 'waist', metric_key: 'waist_circumference', unit: 'cm' }] });
  const goal = { id: 'goal', title: 'Lighter', unit: 'kg', current_value: 82, target_value: 76 };
  render(
    <GoalForm clientId="client" goal={goal as Goal} onSave={vi.fn()} onClose={vi.fn()} />,
    withCache(),
  );
  await linkMetric();
  const unit = screen.getByLabelText(i18n.t('clients.goals.form.unit'));
  expect(unit).toHaveAccessibleDescription(i18n.t('clients.goals.form.readIn', { unit: 'cm' }));
  fireEvent.change(unit, { target: { value: 'cm' } });
  expect(unit).toBeDisabled();
  expect(unit).not.toHaveAccessibleDescription();
});

// Each row gives a label, the metric's key and unit, then the expected value, day and window.
// Today is 3 March. Water adds up over a day that isn't finished, so the 2000 of 2 March counts,
// with a window of one day; the pulse can already take today's 54.67.
it.each([
  ['the water of a day', 'daily_water_ml', 'mL', '2000', '02.03.2026', '1'],
  ['the resting pulse', 'resting_hr_bpm', 'bpm', '54.67', '03.03.2026', undefined],
])(
  'begins a goal for %s with its last whole day, though only an older entry is here',
  async (...row) => {
    const [, key, unit, value, day, window] = row;
    // Index 0 becomes 1 March. 164 / 3 is 54.666…, which checks that the input shows two decimals.
    const daily = [2500, 2000, 164 / 3].map((value, day) => ({
      ...{ day: `2026-03-0${day + 1}`, value },
    }));
    const clientActivityMetricDetail = async () =>
      ok({ keys: [{ metricKey: `health.${key}`, daily }], today: '2026-03-03' });
    // Older than the daily values that are expected, so its 62 must not end up in the form.
    const typed = { id: 'typed', value_number: 62, measured_at: '2026-03-01T12:00:00Z' };
    const clientActivityMetricEntries = async () => ok({ items: [typed], total: 1 });
    weighed(
      { progressMetrics: [{ id: key, metric_key: key, unit }] },
      { clientActivityMetricDetail, clientActivityMetricEntries },
    );
    render(<GoalForm clientId="client" onSave={vi.fn()} onClose={vi.fn()} />, withCache());
    await linkMetric();
    const [, current] = await screen.findAllByDisplayValue(value);
    expect(current).toHaveAccessibleDescription(day);
    // queryBy, because the pulse has no window input: null then yields undefined, which is what
    // its row expects.
    const days = screen.queryByLabelText(i18n.t('clients.goals.form.window'));
    expect(days?.getAttribute('value')).toBe(window);
  },
);

it('stores a goal in pounds that begins to follow the scale in kilograms, with its milestones', async () => {
  const opened = { id: 'goal', title: 'Lighter', deadline: '2026-12-31', unit: 'lbs' };
  const goal = { ...opened, start_value: 200, current_value: 190, target_value: 165 };
  // With 0.45359 kg to the pound, the target of 165 becomes 74.84 and the milestone of 175 becomes
  // 79.38. The second milestone has no target to convert, so exactly two writes are expected.
  const goalMilestones = [{ id: 'half-way', target_value: 175 }, { id: 'first run' }];
  const writes = weighed({ clientGoals: [goal], goalMilestones });
  render(<ClientGoalsPanel clientId="client" />, withCache());
  fireEvent.click(await screen.findByRole('button', { name: i18n.t('clients.goals.edit') }));
  await linkMetric();
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.save') }));
  await waitFor(() => expect(writes).toHaveLength(2));
  expect(writes).toMatchObject([
    { id: 'goal', fields: { unit: 'kg', target_value: expect.closeTo(74.84) } },
    { id: 'half-way', fields: { target_value: expect.closeTo(79.38) } },
  ]);
});

it('stores a new goal in kilograms that is set in pounds: its milestones keep that once it follows the scale', async () => {
  // The account reads pounds and no metric is linked, so the conversion has to come from saving
  // itself: 165 lbs must arrive as 74.84 kg. The draft holds text, which is why the target is
  // matched as a string.
  readIn('imperial');
  const onSave = vi.fn(async () => {});
  render(<GoalForm clientId="client" onSave={onSave} onClose={vi.fn()} />, withCache());
  const typed = [
    ['form.title', 'Lighter'],
    ['trio.current', '190'],
    ['trio.target', '165'],
    ['form.unit', 'lbs'],
    ['form.deadline', '2026-12-31'],
  ] as const;
  for (const [name, value] of typed)
    fireEvent.change(screen.getByLabelText(i18n.t(`clients.goals.${name}`)), { target: { value } });
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.save') }));
  await waitFor(() => expect(onSave).toHaveBeenCalled());
  expect(onSave.mock.lastCall).toMatchObject([
    { unit: 'kg', target_value: expect.stringContaining('74.84') },
    {},
    expect.any(Function),
  ]);
});

it('saves a race whose figures, now hidden, a colleague has changed meanwhile', async () => {
  const opened = { id: 'goal', title: 'Run', deadline: '2026-12-31', race_sport: 'run' };
  const goal = { ...opened, start_value: 0, current_value: 5, target_value: 10 } as Goal;
  const onSave = vi.fn(async () => {});
  const form = (stored: Goal) => (
    <GoalForm clientId="client" goal={stored} onSave={onSave} onClose={vi.fn()} />
  );
  const { rerender } = render(form(goal), withCache());
  // The target is typed as 12 while the stored one moves from 10 to 11, which would be a conflict.
  // Switching to a race hides that input, where nobody could settle it, so it must not hold up the
  // save.
  fireEvent.change(screen.getByDisplayValue('10'), { target: { value: '12' } });
  rerender(form({ ...goal, target_value: 11 }));
  fireEvent.click(screen.getByRole('combobox', { name: i18n.t('common.type') }));
  fireEvent.click(screen.getByRole('option', { name: i18n.t('clients.goals.form.race') }));
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.save') }));
  await waitFor(() => expect(onSave).toHaveBeenCalled());
});

it('asks before an edit of a figure replaces the title, unit and figures of a colleague', async () => {
  const opened = { id: 'goal', title: 'Lighter', deadline: '2026-12-31', unit: 'kg' };
  const goal = { ...opened, start_value: 90, current_value: 82, target_value: 76 } as Goal;
  const written = vi.fn();
  // Looks up the button on each call, since the form is rendered again between the two saves.
  const save = () => fireEvent.click(screen.getByRole('button', { name: i18n.t('common.save') }));
  const figures = { start_value: 100, current_value: 95, target_value: 80 };
  const theirs = { ...goal, title: 'Slimmer', unit: 'cm', ...figures };
  // Runs the draft through goalChanges against the colleague's goal, so the assertions see the
  // columns to be written and not the raw text of the inputs.
  const onSave = async (values: GoalValues, initial: GoalValues) =>
    written(goalChanges(values, initial, theirs));
  const form = (stored: Goal) => (
    <GoalForm clientId="client" goal={stored} onSave={onSave} onClose={vi.fn()} />
  );
  const { rerender } = render(form(goal), withCache());
  // The target is the one value typed here. The first save must nevertheless stop with four
  // notices and write nothing, because it would carry the other opened values along.
  fireEvent.change(screen.getByDisplayValue('76'), { target: { value: '75' } });
  rerender(form(theirs));
  save();
  await waitFor(() => expect(screen.getAllByText(i18n.t('overtaken.notice'))).toHaveLength(4));
  expect(written).not.toHaveBeenCalled();

  // The buttons are collected before the first click, so the loop isn't disturbed when a settled
  // notice disappears.
  for (const keep of screen.getAllByRole('button', { name: i18n.t('overtaken.keepOwn') }))
    fireEvent.click(keep);
  save();
  // After the choice for the own version, the untouched title, unit and figures are written as
  // they were when the form opened, together with the new 75.
  const own = {
    title: 'Lighter',
    start_value: 90,
    current_value: 82,
    target_value: 75,
    unit: 'kg',
  };
  await waitFor(() => expect(written).toHaveBeenCalledWith(expect.objectContaining(own)));
});

it('asks before a time that was typed for one distance is saved for that of a colleague', async () => {
  const opened = { id: 'goal', title: 'Run', deadline: '2026-12-31', race_sport: 'run' };
  // 3600 seconds are shown as 1:00:00, the text by which the test finds the input.
  const race = { race_distance_m: 10_000, race_target_seconds: 3600, goal_kind: 'race' };
  const onSave = vi.fn();
  const form = (stored: object) => (
    <GoalForm clientId="client" goal={stored as Goal} onSave={onSave} onClose={vi.fn()} />
  );
  const { rerender } = render(form({ ...opened, ...race }), withCache());
  // The two people change different fields, time and distance, yet these belong together: without
  // a question, the 55 minutes meant for 10 km would be stored for 21.1 km.
  fireEvent.change(screen.getByDisplayValue('1:00:00'), { target: { value: '0:55:00' } });
  rerender(form({ ...opened, ...race, race_distance_m: 21_100 }));
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.save') }));
  // Waiting for the notice first gives the check below its weight, since by then the attempt to
  // save has been handled.
  await screen.findByText(i18n.t('overtaken.notice'));
  expect(onSave).not.toHaveBeenCalled();
});
