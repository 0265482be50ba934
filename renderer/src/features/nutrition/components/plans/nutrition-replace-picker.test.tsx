/*
 * Checks the picker that replaces the plan of a single day, its targets, or both. `Host` plays the
 * owner of the value: it keeps the payload in state, passes it back in, and records each change in
 * `changes`, so that a test can assert the series of payloads. The plans come from a stub that
 * returns its list whatever the query, which leaves the choice of the plan for a day to the code
 * under test.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { nutritionReplacePicker } from './nutrition-replace-picker';

signedIn();
beforeEach(() => i18n.changeLanguage('en'));

const TRAINING_DAY = {
  id: 't',
  name: 'Training day',
  calories: 2500,
  protein: 160,
  carbs: 280,
  fat: 80,
};
/**
 * Both plans hold the same template. The copy has an end, and 2026-10-04 is the last day on which
 * it runs.
 */
const PLANS = [
  { id: 'cut', name: 'Cut', data: { day_templates: [TRAINING_DAY] } },
  {
    id: 'copy',
    name: 'Copy of cut',
    end_date: '2026-10-04',
    data: { day_templates: [TRAINING_DAY] },
  },
];

/**
 * Shared by the tests, so it has to be cleared before each of them.
 */
const changes = vi.fn();
/**
 * A test that needs other plans calls this again before it renders, which replaces the default
 * set.
 */
const givenPlans = (items: readonly object[]) => {
  const getPageAdvanced = async () => ({ success: true, data: { items, total: items.length } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
};

interface HostProps {
  date?: string;
  stored?: UnknownRecord;
}

/**
 * `stored` is only the first payload; later ones come from the picker's own changes.
 */
function Host({ date = '2026-10-04', stored }: HostProps) {
  const [payload, setPayload] = useState<UnknownRecord | null>(stored ?? null);
  const onChange = (next: UnknownRecord | null) => {
    changes(next);
    setPayload(next);
  };
  return nutritionReplacePicker('client')(payload, onChange, date);
}

/**
 * The options exist only after the box is opened, so they are awaited.
 */
const choose = async (select: string, option: string) => {
  await userEvent.click(screen.getByRole('combobox', { name: select }));
  await userEvent.click(await screen.findByRole('option', { name: option }));
};

beforeEach(() => {
  changes.mockClear();
  stubBridge({ getClientContracts: async () => ok([]) });
  givenPlans(PLANS);
});

it('replaces the plan of a day, its targets, or both', async () => {
  render(<Host />, withCache());
  await screen.findByRole('combobox', { name: 'Day template' });
  // The box is on screen before it can be used, so the test waits until it is enabled.
  await vi.waitFor(() =>
    expect(screen.getByRole('combobox', { name: 'Day template' })).toBeEnabled(),
  );
  await choose('Day template', 'Training day · 2.500 kcal');
  await choose('Plan', 'Copy of cut');
  await choose('Day template', 'The plan’s own targets');
  await choose('Plan', 'The day’s own plan');
  // The two choices are independent: a new plan keeps the template, and going back to the plan's
  // own targets removes just that key. With neither left the payload is null, not an empty object.
  expect(changes.mock.calls).toEqual([
    [{ day_template: TRAINING_DAY }],
    [{ nutrition_plan_id: 'copy', day_template: TRAINING_DAY }],
    [{ nutrition_plan_id: 'copy' }],
    [null],
  ]);
});

// All three plans hold a template with the same id. On October 4 `next` hasn't begun, so `running`
// counts with 2100 kcal; on October 5 `next` has begun and counts with 2500. `ended` was over on
// September 30, so its 9 kcal must not turn up.
it.each([
  ['2026-10-04', 'Training day · 2.100 kcal'],
  ['2026-10-05', 'Training day · 2.500 kcal'],
])('offers for %s what a template is in the plan of that day', async (date, option) => {
  const [next, running] = [TRAINING_DAY, { ...TRAINING_DAY, calories: 2100 }];
  givenPlans([
    { id: 'next', is_active: true, start_date: '2026-10-05', data: { day_templates: [next] } },
    { id: 'running', start_date: '2026-10-01', data: { day_templates: [running] } },
    { id: 'ended', end_date: '2026-09-30', data: { day_templates: [{ ...next, calories: 9 }] } },
  ]);
  render(<Host date={date} />, withCache());
  await vi.waitFor(() =>
    expect(screen.getByRole('combobox', { name: 'Day template' })).toBeEnabled(),
  );
  await userEvent.click(screen.getByRole('combobox', { name: 'Day template' }));
  const options = await screen.findAllByRole('option');
  // One option for the template, not one for each plan that holds it.
  expect(options.map(({ textContent }) => textContent)).toEqual(['The plan’s own targets', option]);
});

it('takes a chosen template over as the next chosen plan has it, and offers what it became since', async () => {
  // 2100 kcal is what the day has stored, 2300 what the plan `new` holds by now, and 2500 what
  // `old` holds.
  const [former, changed] = [2100, 2300].map((calories) => ({ ...TRAINING_DAY, calories }));
  givenPlans([
    { id: 'old', name: 'Old', data: { day_templates: [TRAINING_DAY] } },
    { id: 'new', name: 'New', start_date: '2026-10-01', data: { day_templates: [changed] } },
  ]);
  render(<Host stored={{ day_template: former }} />, withCache());
  await choose('Day template', 'Training day · 2.300 kcal');
  await choose('Plan', 'Old');
  // The offered option carries 2300, not the stored 2100. Choosing the plan `old` then changes the
  // template to that plan's 2500 along with the plan's id.
  expect(changes.mock.calls).toEqual([
    [{ day_template: changed }],
    [{ nutrition_plan_id: 'old', day_template: TRAINING_DAY }],
  ]);
});

// The end date itself still belongs to the plan: no warning on October 4, one on October 5.
it.each([
  ['2026-10-04', 0],
  ['2026-10-05', 1],
])('says on %s whether the plan no longer runs', async (date, count) => {
  render(<Host date={date} />, withCache());
  await choose('Plan', 'Copy of cut');
  expect(screen.queryAllByText(/doesn’t run on that day/)).toHaveLength(count);
});

// The picker is called here outside a component, where a React hook would throw, so it has to
// return null for such a payload without using one.
it('leaves adjusted targets to the field that can show them', () => {
  expect(
    nutritionReplacePicker('contract')({ adjust: { calories: -300 } }, vi.fn(), ''),
  ).toBeNull();
});
