/*
 * Checks that a habit, a phase and a goal created from an assistant's payload get the same columns
 * as those entered in the matching form. The payload runs through `created`, which builds steps
 * against a few fixed rows and keeps the values of the first one; the form's side calls the form's
 * own column functions. Both results pass through `shown` before they are compared, so owners,
 * empty values and known defaults don't count as differences.
 */
import type { AiAction } from '@shared/ai/action-payloads';
import type { UnknownRecord } from '@shared/core/guards';
import { todayInZone } from '@shared/days/client-day';
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { goalColumns, goalValues } from '@/features/clients/lib/goal-form';
import { buildHabitPayload } from '@/features/habits/lib/habit-payloads';
import { makeBlankTemplate } from '@/features/habits/lib/habit-records';
import { emptyPhaseForm, phaseColumns } from '@/features/phases/lib/phase-records';
import { stepsBesideRows } from '../testing/steps-beside-rows';

const ZONE = 'Europe/Berlin';
const PHASE = { id: 'phase', user_id: 'client', start_date: todayInZone(ZONE) };
const TABLES: Readonly<Record<string, readonly UnknownRecord[]>> = {
  client_contracts: [{ id: 'contract', client_id: 'client' }],
  phases: [PHASE],
  progress_metrics: [{ id: 'weight', metric_key: 'body_weight', unit: 'kg' }],
};

/** Whose a row is differs, and what it leaves out is filled in with these. */
const isSaid = ([name, value]: [string, unknown]) =>
  value &&
  !/^(user_id|company_id|start_date)$/.test(name) &&
  !['{}', '"standard"', '"latest"'].includes(JSON.stringify(value));
/**
 * Zero, false, null and empty text are dropped along with the defaults, but an empty list stays,
 * since it is truthy.
 */
const shown = (row: object = {}) => Object.fromEntries(Object.entries(row).filter(isSaid));

/**
 * Only the first step is looked at. If there is none, the result is an empty object, which then
 * fails against a filled form.
 */
async function created(action: AiAction, payloadWith: (phaseRef: string) => UnknownRecord) {
  const steps = await stepsBesideRows(
    { table: 'phases', row: PHASE },
    (name) => TABLES[name] ?? [],
    (phaseRef) => ({ action, payload: payloadWith(phaseRef) }),
  );
  return shown(steps[0]?.values);
}

const oneOf = fc.constantFrom;
const some = <Model extends Record<string, fc.Arbitrary<unknown>>>(model: Model) =>
  fc.record(model, { requiredKeys: [] });

it('prescribes the habit that its form prescribes', async () => {
  // Each pair holds what is said and what the form has for the same rhythm. Days said as `[7, 1,
  // 1]` must come out sorted and without the repeat, as `[1, 7]`.
  const rhythms = oneOf<readonly [UnknownRecord, UnknownRecord]>(
    [{}, {}],
    [{ weekdays: [7, 1, 1] }, { scheduleKind: 'weekdays', weekdays: [1, 7] }],
    [{ weekly_target_count: 3 }, { scheduleKind: 'weekly_target', weeklyTargetCount: 3 }],
    [{ rrule_string: 'FREQ=DAILY' }, { scheduleKind: 'rrule', rruleString: 'FREQ=DAILY' }],
  );
  const common = some({ description: oneOf('Draußen'), kind: oneOf('build', 'quit') });
  // Unsorted and repeated times go to both sides unchanged, so both must tidy them in the same
  // way, if at all.
  const times = oneOf([], ['20:00', '08:00', '08:00']);
  await fc.assert(
    fc.asyncProperty(rhythms, common, times, fc.boolean(), async (...drawn) => {
      const [[said, typed], texts, scheduledTimes, isBound] = drawn;
      const form = { ...makeBlankTemplate('Gehen'), ...typed, ...texts, scheduledTimes };
      const recipient = ['client', 'contract', ZONE, isBound ? 'phase' : null] as const;
      const item = { name: 'Gehen', ...said, ...texts, scheduled_times: scheduledTimes };
      expect(
        await created('habits', (phase_ref) => ({
          items: [{ ...item, ...(isBound && { phase_ref }) }],
        })),
      ).toEqual(shown(buildHabitPayload(form, 'company', ...recipient)));
    }),
  );
});

it('begins the phase that its form begins', async () => {
  const texts = some({ notes: oneOf('Locker'), intent: oneOf('cut') });
  await fc.assert(
    fc.asyncProperty(texts, oneOf(null, '2031-05-01'), async (typed, endDate) => {
      const form = { ...emptyPhaseForm('2031-01-01'), name: 'Eins', endDate, ...typed };
      const said = { name: 'Eins', start_date: '2031-01-01', end_date: endDate, ...typed };
      expect(await created('phase_change', () => said)).toEqual(shown(phaseColumns(form)));
    }),
  );
});

// Each inner list is the argument list of one run, hence the extra brackets: the first run gets
// `[]` as its keys, the second `['body_weight']`.
it.each([[[]], [['body_weight']]])(
  'sets the goal that its form sets, following %j',
  async (keys) => {
    const texts = { title: 'Ziel', category: 'progress', unit: 'kg', deadline: '2031-05-01' };
    const own = { entry_date: '2031-01-01', linked_metric_keys: keys };
    // The form holds figures as text, the payload as numbers. The payload also names no current
    // value, while the form's equals its start of 90.
    const figures = { start_value: '90', current_value: '90', target_value: '80' };
    const form = { ...goalValues(), ...texts, ...figures, linked_metric_keys: keys };
    const said = { ...texts, ...own, start_value: 90, target_value: 80 };
    expect(await created('goals', () => said)).toEqual(shown({ ...own, ...goalColumns(form) }));
  },
);
