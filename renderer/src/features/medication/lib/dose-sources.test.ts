/*
 * Follows doses from stored plans, items and completions through the substances to the baseline of
 * the curve. The first tests look at planned and documented doses of a single row. The later ones
 * exchange or edit a prescription and check that earlier doses keep their old product, amount and
 * strength. What can't be known has to show up as an issue or as no dose, never as a guessed
 * amount. The last tests cover failing scenarios and the paged reading of rows.
 */
import { heldForms, pastRowId } from '@shared/days/past-rows';
import { localTimeToInstant } from '@shared/days/zoned-clock';
import { pastCopyOf } from '@shared/sdk/past-copies';
import { afterEach, expect, it, vi } from 'vitest';
import {
  documentedMedicationDoses,
  lastPrescribed,
  type MedicationItem,
  type MedicationPlan,
  plannedMedicationDoses,
  type SourceDoses,
} from './dose-sources';
import { readMedicationRows } from './read-medication-rows';
import { baselineOf, resolveWindow, scenarioDoses, substanceCurve } from './substance-curve';
import {
  blankComponent,
  type ComponentMapping,
  mappingKey,
  type Substance,
  substancesOf,
} from './substances';

// The paging tests replace the global `api`, which must not leak into another test.
afterEach(() => vi.unstubAllGlobals());

const BERLIN = 'Europe/Berlin';
/**
 * Starts one day before the window that `planned` uses, which is why most results there end with
 * 'lookback'.
 */
const PLAN = { id: 'plan', status: 'active', start_date: '2026-10-01' } as const;
const ITEM = {
  id: 'item',
  plan_id: 'plan',
  name: 'Caffeine',
  amount: 100,
  unit: 'mg',
  scheduled_times: ['08:00'],
};

/**
 * Shortens each dose to its day and time in UTC, such as '03T06:00', and puts the issues after
 * them. One list thus checks both, and a lone issue proves that there was no dose.
 */
const told = ({ doses, issues }: SourceDoses) => [
  ...doses.map(({ time }) => new Date(time).toISOString().slice(8, 16)),
  ...issues,
];

const planned = (
  item: Partial<MedicationItem>,
  plan: Partial<MedicationPlan> = {},
  zone = BERLIN,
) =>
  told(
    plannedMedicationDoses(
      { ...ITEM, ...item },
      { ...PLAN, ...plan },
      '2026-10-02',
      '2026-10-06',
      zone,
    ),
  );

it('finds no instant for a time that is skipped or doubled', () => {
  // On this day Berlin's clocks jump from 02:00 to 03:00, so 02:30 doesn't exist.
  expect(localTimeToInstant('2026-03-29', '02:30', BERLIN)).toBeNull();
  // On this day 02:30 comes twice, an hour apart, and picking either would be a guess.
  expect(localTimeToInstant('2026-10-25', '02:30', BERLIN)).toBeNull();
  expect(localTimeToInstant('2026-10-25', '03:30', BERLIN)).toBe(Date.parse('2026-10-25T02:30Z'));
  expect(localTimeToInstant('2026-10-03', '08:00', 'Asia/Kolkata')).toBe(
    Date.parse('2026-10-03T02:30Z'),
  );
});

// 08:00 in Berlin is 06:00 in UTC here. Every second day from 1 October gives the 3rd and the 5th
// within the window. A closed plan ends on the day it was archived, even with a later end date. A
// single unusable entry, such as the number 9 among the times, voids the whole list.
it.each<[Partial<MedicationItem>, Partial<MedicationPlan>, string[]]>([
  [{ rrule_string: 'FREQ=DAILY;INTERVAL=2' }, {}, ['03T06:00', '05T06:00', 'lookback']],
  [
    { specific_dates: '["2026-10-02","2026-10-05"]' },
    { end_date: '2026-10-03' },
    ['02T06:00', 'lookback'],
  ],
  [
    {},
    { status: 'archived', archived_at: '2026-10-02T20:00:00Z', end_date: '2026-12-31' },
    ['02T06:00', 'lookback'],
  ],
  [{}, { deleted_at: '2026-10-02T20:00:00Z' }, []],
  [{ scheduled_times: [] }, {}, ['time']],
  [{ scheduled_times: ['08:00', 9] }, {}, ['time']],
  [{ unit: 'capsules' }, {}, ['strength']],
  [{ amount: null, dosage: '100 mg' }, {}, ['amount']],
  [{ specific_dates: ['2026-02-30'] }, {}, ['rule']],
])('plans %o in %o', (item, plan, expected) => expect(planned(item, plan)).toEqual(expected));

// Each of these rules is broken, contradictory or beyond what is modelled. Planning only the part
// that is understood would show doses on wrong days, so the rule is refused as a whole.
it.each([
  'HOURLY',
  'DAILY;',
  'DAILY;INTERVAL=garbage',
  'DAILY;BYDAY=MO',
  'DAILY;UNTIL=20261031T990000Z',
  'DAILY;COUNT=2;UNTIL=20261031',
  'WEEKLY;WKST=SU',
  'WEEKLY;BYDAY=1MO',
  'MONTHLY;BYDAY=MO;BYSETPOS=-1',
  'MONTHLY;BYMONTH=11',
  'MONTHLY;BYDAY=MO;BYMONTHDAY=1',
  'YEARLY;BYDAY=MO',
  'YEARLY;COUNT=99999',
])('invents no dose from FREQ=%s', (rule) => {
  expect(planned({ rrule_string: `FREQ=${rule}` })).toEqual(['rule']);
});

// The limit is 19:59:59 on 3 October in New York, so the dose at 23:00 that day is too late and
// the one of the 2nd is the last from the rule. The set date of the 5th comes after the limit and
// still counts. Both appear at 03:00 UTC of the following day.
it('ends a rule at its exact limit, but not a set date', () => {
  const item = {
    rrule_string: ' RRULE:UNTIL=20261003T235959Z; FREQ=DAILY ',
    scheduled_times: ['23:00'],
    specific_dates: ['2026-10-05'],
  };
  expect(planned(item, {}, 'America/New_York')).toEqual(['03T03:00', '06T03:00', 'lookback']);
});

it('counts only the newest confirmation of a dose, and only under an assumption', () => {
  // '08:00' and '08:00:00' name the same slot, so the 3rd has one dose, confirmed last at 09:00.
  // On the 4th the newer row says skipped and overrules the older one that says taken.
  const rows = [
    ['03', '08:00', 'TAKEN', '07'],
    ['03', '08:00:00', 'completed', '09'],
    ['04', '08:00', 'TAKEN', '07'],
    ['04', '08:00', 'SKIPPED', '09'],
  ].map(([day, scheduled_time, status, hour], index) => {
    const at = `2026-10-${day}T${hour}:00:00Z`;
    return {
      id: String(index),
      plan_id: 'plan',
      plan_item_id: 'item',
      scheduled_date: `2026-10-${day}`,
      scheduled_time,
      status,
      updated_at: at,
      completed_at: at,
    };
  });
  expect(told(documentedMedicationDoses(ITEM, rows, BERLIN, 'scheduled'))).toEqual([
    '03T06:00',
    'history',
  ]);
  expect(told(documentedMedicationDoses(ITEM, rows, BERLIN, 'recorded'))).toEqual([
    '03T09:00',
    'history',
  ]);
  // Without an assumption about the time, the confirmations are only reported as history and not
  // placed on the curve.
  expect(told(documentedMedicationDoses(ITEM, rows, BERLIN, 'none'))).toEqual(['history']);
});

/**
 * Fails at once if the days don't resolve, so that no test goes on without a window.
 */
function windowOf(from: string, to: string) {
  const window = resolveWindow(from, to, BERLIN);
  if (!window) throw new Error('No window');
  return window;
}

const DATA = {
  ...{ plans: [PLAN], items: [ITEM], prescriptions: [ITEM], completions: [] },
  // Only 9 October is skipped, so the 8th serves as the control.
  exceptionOn: (day: string) => (day === '2026-10-09' ? { mode: 'skip' as const } : null),
};

it('plans no dose for a day that is skipped', () => {
  // The baseline may also hold doses from days before the window, so those of the asked day are
  // picked out. At 08:00 in Berlin the UTC day is the same.
  const dosesOn = (day: string) =>
    substancesOf([ITEM], {}).flatMap((substance) =>
      baselineOf(substance, DATA, windowOf(day, day), null).doses.filter(
        ({ time }) => new Date(time).toISOString().slice(0, 10) === day,
      ),
    );
  expect(['2026-10-08', '2026-10-09'].map((day) => dosesOn(day).length)).toEqual([1, 0]);
});

/**
 * Files the components under the key of the given item, as if the user had mapped it by hand.
 */
const mapped = (item: MedicationItem, components: readonly ComponentMapping[]) => ({
  [mappingKey(item)]: { excluded: false, components },
});

// The product weighs 100 mg. Caffeine has a strength of 0.5 and gets 50 mg, while taurine has none
// and gets an issue, not the full 100 mg.
it("never gives a product's mass to one of its substances", () => {
  const components = [
    { ...blankComponent(), referenceId: 'caffeine-oral', strength: '0.5' },
    { ...blankComponent(), referenceId: 'taurine-oral-study' },
  ];
  const [caffeine, taurine] = substancesOf([ITEM], mapped(ITEM, components)).map((substance) =>
    baselineOf(substance, DATA, windowOf('2026-10-01', '2026-10-01'), null),
  );
  expect(caffeine?.doses).toMatchObject([{ amountMg: 50 }]);
  expect(taurine).toMatchObject({
    doses: [],
    issues: new Map([['strength', new Set(['Caffeine'])]]),
  });
});

it("never hands a removed custom substance's assumptions to the one that moves up", () => {
  const custom = (name: string) => ({
    ...blankComponent(),
    referenceId: 'custom',
    name,
    halfLife: '3',
  });
  const keysOf = (...components: ComponentMapping[]) =>
    substancesOf([ITEM], mapped(ITEM, components)).map(({ key }) => key);
  // Both calls share these two objects. A key made from the position would give the second
  // substance the key of the first once that one is gone.
  const [first, second] = [custom('First'), custom('Second')];
  const [removed, kept] = keysOf(first, second);
  expect(kept).not.toBe(removed);
  expect(keysOf(second)).toEqual([kept]);
});

// `until` is the moment up to which the old amount holds. With a change at 10:00 on the 3rd, the
// morning dose stays at 100 and only the evening dose becomes 200. In the last two cases all doses
// were confirmed before the change, so they all stay at 100. Planned and documented doses have to
// agree.
it.each([
  [null, 'before the first dose', '2026-10-02', [100, 100, 200, 200]],
  ['scheduled', 'before the first dose', '2026-10-02', [100, 100, 200, 200]],
  [null, 'between two doses', '2026-10-03 10:00', [100, 100, 100, 200]],
  ['scheduled', 'between two doses', '2026-10-03 10:00', [100, 100, 100, 200]],
  [null, 'after both were taken', '2026-10-03 10:00', [100, 100, 100, 100], '2026-10-03T07:00Z'],
  ['scheduled', 'after both', '2026-10-03 10:00', [100, 100, 100, 100], '2026-10-03T07:00Z'],
] as const)(
  'leaves earlier doses as they were when the amount changes (%s, %s)',
  (assumption, _, until, expected, completed_at: string | null = null) => {
    const scheduled_times = ['08:00', '20:00'];
    const item = { ...ITEM, id: '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8', scheduled_times };
    const edited = { ...item, amount: 200 };
    // In Berlin `now` is 10:00, an hour after the confirmations of the last two cases.
    const moment = { until, now: '2026-10-03T08:00:00Z' };
    const past = pastCopyOf('supplement_plan_items', item, edited, moment);
    const completions = ['2026-10-02', '2026-10-03'].flatMap((scheduled_date) =>
      scheduled_times.map((scheduled_time) => ({
        id: `${scheduled_date} ${scheduled_time}`,
        plan_id: 'plan',
        plan_item_id: item.id,
        scheduled_date,
        scheduled_time,
        completed_at,
        status: 'TAKEN',
      })),
    );
    const prescriptions = heldForms(past ? [edited, past] : [edited]);
    const data = { ...DATA, prescriptions, completions };
    // The plan starts on 1 October, so a planned dose of that day is filtered out to leave the
    // four that are compared.
    const amounts = substancesOf([edited], {}).flatMap((substance) =>
      baselineOf(substance, data, windowOf('2026-10-02', '2026-10-03'), assumption)
        .doses.filter(({ time }) => time > Date.parse('2026-10-02T00:00Z'))
        .map(({ amountMg }) => amountMg),
    );
    expect(amounts.sort()).toEqual(expected);
  },
);

/** In milligrams. */
const dosesBetween = (
  from: string,
  to: string,
  substance: Substance,
  prescriptions: readonly MedicationItem[],
) =>
  baselineOf(substance, { ...DATA, prescriptions }, windowOf(from, to), null).doses.map(
    ({ amountMg }) => amountMg,
  );

// The old product holds through 2 October and the new one from the 3rd, which gives two doses
// each. The row keeps its id, so the name has to tell the two products apart.
it('counts no dose of what a row asked for before it was exchanged', () => {
  const item = { ...ITEM, id: '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8', name: 'Pick-me-up' };
  const edited = { ...item, name: 'Tirzepatide', amount: 5 };
  const moment = { until: '2026-10-02', now: '2026-10-03T04:00:00Z' };
  const past = pastCopyOf('supplement_plan_items', item, edited, moment);
  // Without a past copy the list is empty, so the test fails instead of passing on the edited row
  // alone.
  const prescriptions = heldForms(past ? [edited, past] : []);
  // It was mapped by hand.
  const components = [{ ...blankComponent('key'), referenceId: 'caffeine-oral' }];
  const doses = substancesOf(prescriptions, mapped(item, components)).map((substance) =>
    dosesBetween('2026-10-01', '2026-10-04', substance, prescriptions),
  );
  expect(doses).toEqual([
    [5, 5],
    [100, 100],
  ]);
});

// The strength of 40 belongs to the newer dosage, and older doses are scaled by the ratio of the
// two texts: 20 mg to 40 mg gives 20, and 0,01 g is 10 mg and gives 10. Units that can't be
// converted, such as IE, still work when both sides use the same one. A text without a number
// leaves the older dose unknown, so only the 40 remains.
it.each([
  ['20 mg', '40 mg', [20, 40]],
  ['0,01 g', '40 mg', [10, 40]],
  ['500 mg', '1.000 mg', [20, 40]],
  ['500 mg', '1,000 Milligramm', [20, 40]],
  ['1000 IE', '2000 I.E.', [20, 40]],
  ['105', '210', [20, 40]],
  ['half a tablet', '40 mg', [40]],
])(
  'takes the doses before the strength went from %s to %s as they were',
  (dosage, raised, expected) => {
    const own = { id: '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8', amount: 1, unit: 'tablets', dosage };
    const item = { ...ITEM, ...own };
    const edited = { ...item, dosage: raised };
    const moment = { until: '2026-10-02', now: '2026-10-03T04:00:00Z' };
    const past = pastCopyOf('supplement_plan_items', item, edited, moment);
    const prescriptions = heldForms(past ? [edited, past] : []);
    const components = [{ ...blankComponent('key'), referenceId: 'caffeine-oral', strength: '40' }];
    const amounts = substancesOf([edited], mapped(edited, components)).flatMap((substance) =>
      dosesBetween('2026-10-02', '2026-10-03', substance, prescriptions),
    );
    // The doses of several days repeat the same amounts, so only the distinct ones are compared.
    expect([...new Set(amounts)].sort()).toEqual(expected);
  },
);

// The capsule holds 200 mg. The 100 mg prescribed before stay 100 and aren't multiplied by it. A
// capsule of another brand has an unknown strength and gives no dose, while 'Kapseln' is the same
// unit in another language and takes the strength over.
it.each([
  ['the milligrams that were prescribed before', {}, [100, 200]],
  ["another maker's", { brand: 'Weaker', amount: 1, unit: 'capsules' }, [200]],
  ['the same in other words', { amount: 1, unit: 'Kapseln' }, [200, 200]],
])("takes a capsule's strength for no dose of %s", (_, before, expected) => {
  const item = { ...ITEM, id: '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8', ...before };
  const edited = { ...item, brand: null, amount: 1, unit: 'capsules' };
  const past = { ...item, id: pastRowId(item.id, '2026-10-02') };
  const prescriptions = heldForms([edited, past]);
  const components = [{ ...blankComponent(), referenceId: 'caffeine-oral', strength: '200' }];
  // Substances are built from each product as prescribed last, but the baseline gets all forms so
  // that it can find the earlier doses.
  const doses = substancesOf(lastPrescribed(prescriptions), mapped(edited, components)).flatMap(
    (substance) =>
      baselineOf(substance, { ...DATA, prescriptions }, windowOf('2026-10-02', '2026-10-03'), null)
        .doses.filter(({ time }) => time > Date.parse('2026-10-02T00:00Z'))
        .map(({ amountMg }) => amountMg),
  );
  expect(doses.sort()).toEqual(expected);
});

it("takes no capsule's strength for that of a milligram that is prescribed instead", () => {
  const capsules = { ...ITEM, amount: 2, unit: 'capsules' };
  const components = [{ ...blankComponent(), referenceId: 'caffeine-oral', strength: '200' }];
  // The same row once in capsules and once in milligrams. The mapping was made for the capsules,
  // so the second finds no strength.
  const strengths = [capsules, ITEM].map((item) =>
    substancesOf([item], mapped(capsules, components)).map(({ items }) => items[0]?.strength),
  );
  expect(strengths).toEqual([[200], [undefined]]);
});

// There are no completions at all, but the plan began months before this window. An empty result
// must not pass for proof that nothing was taken earlier.
it('says when documented doses began before those that were read', () => {
  const issues = substancesOf([ITEM], {}).flatMap((substance) => [
    ...baselineOf(substance, DATA, windowOf('2027-02-01', '2027-02-07'), 'scheduled').issues.keys(),
  ]);
  expect(issues).toEqual(['lookback']);
});

it('draws the other scenarios when one fails', () => {
  const week = {
    id: 'week',
    label: 'Week',
    amount: '10',
    interval: '24',
    start: '2026-10-01T08:00',
    days: '7',
  };
  // One dose a day for seven days, without an eighth at the very end.
  expect(scenarioDoses(week, BERLIN)).toHaveLength(7);
  // The scenario with 1.5 days is refused and listed under its own id, and the valid one after it
  // is still drawn.
  const { series, scenarioErrors } = substanceCurve({
    baseline: { doses: [], issues: new Map(), label: '', assumption: false },
    scenarios: [{ ...week, id: 'half', days: '1.5' }, week],
    window: windowOf('2026-10-01', '2026-10-07'),
    parameters: { halfLifeHours: 5 },
  });
  expect(series).toMatchObject([{ id: 'week' }]);
  expect(scenarioErrors).toMatchObject([{ id: 'half', failure: 'medication.invalidDose' }]);
});

// The rows read have to match the announced total exactly. A repeated row would fill the count of
// two while another one is lacking, so counting alone isn't enough.
it.each([
  ['a repeated row', [['a'], ['a']], 2, 'incompleteData'],
  ['an early end', [['a'], []], 2, 'incompleteData'],
  ['more rows than announced', [['a', 'b']], 1, 'incompleteData'],
  ['too many rows', [['a']], 20_001, 'tooManyEvents'],
])('reads nothing rather than %s', async (_, pages, total, key) => {
  // Each call hands out the next page, so the order of the calls decides what is read.
  const getPageAdvanced = async () => ({
    success: true,
    data: { items: pages.shift()?.map((id) => ({ id })), total },
  });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  await expect(readMedicationRows('supplementPlans', {})).rejects.toThrow(`medication.${key}`);
});
