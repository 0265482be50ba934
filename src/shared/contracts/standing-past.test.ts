import fc from 'fast-check';
import { expect, it } from 'vitest';
import { addDays, eachDay } from '../days/civil-day';
import { habitChanges } from '../habits/habit-changes';
import { onClientCalendar, scheduledDosesInWindow } from '../habits/habit-days';
import { isHabitPauseActive, pauseColumns } from '../habits/habit-pause';
import type { TableRow } from '../sdk/table-row';
import { supplementDaySlotResolver } from '../supplements/dose-slots';
import { supplementPlanChanges } from '../supplements/plan-changes';
import { surveyDueDays } from '../surveys/client-surveys';
import { surveyChanges } from '../surveys/survey-changes';
import { contractTerms } from './contract-life';

const [SIGNED, BEGUN, OVER] = ['2026-03-02', '2026-03-09', '2026-05-03'];
const noon = (day: string) => `${day}T12:00:00.000Z`;
const CONTRACT = { id: 'contract', status: 'active', start_date: SIGNED, end_date: OVER } as const;
const TERMS = contractTerms([CONTRACT], SIGNED);
const OWN = { id: 'own', client_contract_id: 'contract', created_at: noon(BEGUN) };

/** One kind of what a client is given: how it begins, what a trainer does to it, and what it asks. */
interface Kind<Row> {
  readonly first: Row;
  readonly edits: readonly ((today: string, row: Row) => Partial<Row>)[];
  keep(row: Row, changes: Partial<Row>, today: string): Partial<Row>;
  dueOn(row: Row, day: string, today: string): number;
  isOff(row: Row): boolean;
}

const habit: Kind<TableRow<'habits'>> = {
  first: { ...OWN, start_date: BEGUN, is_active: true },
  edits: [
    () => ({ name: 'Walk' }),
    () => ({ end_date: null }),
    () => ({ is_active: false }),
    (today) => ({ is_active: false, archived_at: noon(today) }),
    // A row has room for one pause, be it one or the time for which the habit was off.
    (_, row) => (row.paused_from ? {} : { is_active: true, archived_at: null }),
    (today, row) => (row.paused_from ? {} : pauseColumns(today, 3)),
    (today, { paused_from: pausedFrom, paused_until }) =>
      isHabitPauseActive(paused_until, { pausedFrom, today })
        ? { paused_from: null, paused_until: null }
        : {},
  ],
  isOff: ({ is_active, archived_at }) => !is_active || Boolean(archived_at),
  keep: (row, changes, today) => habitChanges(row, changes, today, 'UTC'),
  dueOn(row, day) {
    const life = {
      scheduleKind: 'daily',
      clientContractId: row.client_contract_id ?? null,
      startDate: row.start_date ?? '',
      endDate: row.end_date ?? null,
      archivedAt: row.archived_at ?? null,
      isActive: row.is_active !== false,
      updatedAt: row.updated_at ?? null,
      pausedFrom: row.paused_from,
      pausedUntil: row.paused_until,
    };
    const calendar = { terms: TERMS, daysOff: new Set<string>(), timeZone: 'UTC' };
    return scheduledDosesInWindow(onClientCalendar(life, calendar), day, day);
  },
};

const supplements: Kind<TableRow<'supplement_plans'>> = {
  first: { ...OWN, start_date: BEGUN, status: 'active', end_date: '2026-04-20' },
  edits: [
    () => ({ notes: 'With water' }),
    () => ({ status: 'completed' }),
    () => ({ status: 'archived' }),
  ],
  isOff: ({ status }) => status !== 'active',
  keep: (row, changes, today) => supplementPlanChanges(row, changes, noon(today)),
  dueOn: (row, day, today) =>
    supplementDaySlotResolver({
      plans: [row],
      items: [{ id: 'zinc', plan_id: 'own' }],
      terms: TERMS,
      today,
      timeZone: 'UTC',
    })(day).length,
};

const survey: Kind<TableRow<'surveys'>> = {
  first: { ...OWN, is_active: true, rrule_string: 'FREQ=WEEKLY;BYDAY=MO,TH;COUNT=9' },
  edits: [
    () => ({ name: 'Check-in' }),
    () => ({ is_active: false }),
    () => ({ is_active: true }),
    () => ({ scheduled_times: ['18:00'] }),
    () => ({ rrule_string: 'FREQ=DAILY;INTERVAL=2' }),
  ],
  isOff: ({ is_active }) => !is_active,
  keep: (row, changes, today) => surveyChanges(row, changes, today, 'UTC'),
  dueOn: (row, day) => surveyDueDays(row, TERMS, { from: day, to: day }, 'UTC').size,
};

function keepsItsPast<Row extends object>(kind: Kind<Row>): void {
  const steps = fc.array(fc.tuple(fc.nat(9), fc.nat(kind.edits.length - 1)), { maxLength: 12 });
  const asked = (row: Row, days: readonly string[], today: string) =>
    days.map((day) => `${day} ${kind.dueOn(row, day, today)}`);
  fc.assert(
    fc.property(steps, (history) => {
      let row: Row = { ...kind.first, updated_at: noon(BEGUN) };
      let today = BEGUN;
      for (const [wait, edit] of history) {
        const past = eachDay(SIGNED, addDays(today, -1));
        const before = asked(row, past, today);
        today = addDays(today, wait);
        expect(asked(row, past, today)).toEqual(before);
        const known = eachDay(SIGNED, addDays(today, -1));
        const due = asked(row, known, today);
        const changes = kind.edits[edit]?.(today, row) ?? {};
        row = { ...row, ...kind.keep(row, changes, today), updated_at: noon(today) };
        expect(asked(row, known, today)).toEqual(due);
        const coming = eachDay(addDays(today, 1), addDays(today, 14));
        const free = [addDays(SIGNED, -1), addDays(OVER, 1), ...(kind.isOff(row) ? coming : [])];
        expect(asked(row, free, addDays(today, 14))).toEqual(free.map((day) => `${day} 0`));
      }
    }),
  );
}

it('no edit of a habit changes a day before it', () => keepsItsPast(habit));
it('no edit of a supplement plan changes a day before it', () => keepsItsPast(supplements));
it('no edit of a questionnaire changes a day before it', () => keepsItsPast(survey));
