/** The rows from which a client's consistency is graded, far enough back for its whole trend. */

import { RIVEREZU_LOAD_DAYS } from '@shared/analytics/riverezu';
import { clientCalendar } from '@shared/contracts/client-calendar';
import { withUnjudgedDays } from '@shared/contracts/day-overrides';
import { textOrNull } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { addDays, HOUR_MS } from '@shared/days/civil-day';
import type { ClientDay } from '@shared/days/client-day';
import {
  instantMs,
  resolveClientZone,
  todayInZone,
  workoutDayBy,
  workoutStart,
} from '@shared/days/client-day';
import { firstInstantOfDay } from '@shared/days/zoned-clock';
import { DAILY_MIRROR_SOURCES } from '@shared/metrics/daily-mirror';
import type { RowFields, TableRow } from '@shared/sdk/table-row';
import { DAYS_AROUND } from '@shared/training/counted-workouts';
import { unloggedWorkouts } from '@shared/training/recorded-workouts';
import { CALLED_OFF, isSessionCompleted } from '@shared/training/session-status';
import { z } from 'zod';
import { RECORDED_SESSIONS } from '../../training/sessions/recorded-sessions';
import type { JobReads } from '../job-reads';
import { selectedFirst } from './contract-section';
import { daysBefore, isoInstant, type Timed } from './time-spans';

/** One that has no start on its day stands at noon, which is the same day in nearly every zone. */
export type Session = TableRow<'workout_sessions'> & Timed;

/** On the client's calendar, where a session stands on the day for which it was planned. */
export const sessionDay = (
  { scheduled_date, at }: Session,
  { timeZone, today }: ClientDay,
): string => workoutDayBy(today, scheduled_date, at, timeZone) ?? '';

export const sessionsOfLastDays = (
  sessions: readonly Session[],
  days: number,
  client: ClientDay,
): Session[] =>
  sessions.filter((session) => {
    const day = sessionDay(session, client);
    return day > addDays(client.today, -days) && day <= client.today;
  });

const DOSE_FIELDS = [
  'plan_item_id',
  'scheduled_date',
  'scheduled_time',
  'status',
  'completed_at',
  'updated_at',
] as const;

type Dose = RowFields<'supplement_completions', 'id' | (typeof DOSE_FIELDS)[number]>;

/** Whose figures are computed, and as of when. */
export interface Subject extends ClientDay {
  readonly clientId: string;
  readonly companyId: string | null;
  readonly profile: TableRow<'profiles'> | null;
  readonly now: number;
  /** Contracts also run out while nobody can fetch what the client does. */
  readonly calendarDay: string;
}

export interface ConsistencyRows extends Subject {
  /** The one that the client's screens work with comes first. */
  readonly contracts: readonly TableRow<'client_contracts'>[];
  readonly goals: readonly TableRow<'client_goals'>[];
  /** Oldest first, like the entries. */
  readonly workoutSessions: readonly Session[];
  /** When the client measured something: not a sensor, and nobody of the staff. */
  readonly ownEntries: readonly Timed[];
  readonly workoutPlans: readonly TableRow<'workout_plans'>[];
  readonly planWorkouts: readonly TableRow<'workouts'>[];
  /** By which the client is judged; see `withUnjudgedDays`. */
  readonly workoutOverrides: readonly TableRow<'day_overrides'>[];
  readonly supplementPlans: readonly TableRow<'supplement_plans'>[];
  readonly supplementItems: readonly TableRow<'supplement_plan_items'>[];
  readonly supplementCompletions: readonly Dose[];
  readonly supplementOverrides: readonly TableRow<'day_overrides'>[];
  readonly nutritionOverrides: readonly TableRow<'day_overrides'>[];
}

export const idsOf = (rows: readonly { readonly id: string }[]) => ({
  in: rows.map(({ id }) => id),
});

export const inCompany = ({ companyId }: Subject) => (companyId ? { company_id: companyId } : {});

export async function readSubject(
  reads: JobReads,
  clientId: string,
  companyId: string | null,
): Promise<Subject> {
  const [profile = null] = await reads.rows('profiles', { id: clientId });
  const { timezone: timeZone } = resolveClientZone(profile?.timezone);
  const now = reads.now();
  const [today, calendarDay] = [todayInZone(timeZone, now), todayInZone(timeZone)];
  return { clientId, companyId, profile, now, timeZone, today, calendarDay };
}

export async function readContracts(reads: JobReads, subject: Subject) {
  const contracts = await reads.rows('client_contracts', {
    client_id: subject.clientId,
    ...inCompany(subject),
  });
  return selectedFirst(contracts, subject.today);
}

/** A past day is judged by what was asked for then. */
export const WITH_PAST = { withPast: true } as const;

/** A plan names its contract, its client or both, depending on where it was made. */
export async function foundEitherWay<Plan extends { readonly id: string }>(
  byContract: Promise<readonly Plan[]>,
  byClient: Promise<readonly Plan[]>,
): Promise<Plan[]> {
  const found = await Promise.all([byContract, byClient]);
  return [...new Map(found.flat().map((plan) => [plan.id, plan])).values()];
}

async function readTraining(
  reads: JobReads,
  clientId: string,
  contracts: ConsistencyRows['contracts'],
) {
  const plans = await foundEitherWay(
    reads.rows('workout_plans', { client_contract_id: idsOf(contracts) }, WITH_PAST),
    reads.rows('workout_plans', { user_id: clientId }, WITH_PAST),
  );
  const workouts = await reads.rows('workouts', { workout_plan_id: idsOf(plans) }, WITH_PAST);
  return { plans, workouts };
}

async function readSessions(
  reads: JobReads,
  { clientId: user_id, now, today, timeZone }: Subject,
): Promise<Session[]> {
  const started_at = { gte: isoInstant(daysBefore(now, RIVEREZU_LOAD_DAYS)) };
  const scheduled_date = { gte: addDays(today, -RIVEREZU_LOAD_DAYS) };
  const [scheduled, others, recordings] = await Promise.all([
    reads.optionalRows('workout_sessions', { user_id, scheduled_date }),
    reads.optionalRows('workout_sessions', { user_id, scheduled_date: null, started_at }),
    reads.optionalRows('external_workouts', { ...RECORDED_SESSIONS, user_id, started_at }),
  ]);
  const instantOf = ({ scheduled_date, started_at }: TableRow<'workout_sessions'>) => {
    const day = workoutDayBy(today, scheduled_date, started_at, timeZone);
    const start = workoutStart(day, started_at, timeZone);
    if (start !== null || day === null) return start;
    return Math.min(now, firstInstantOfDay(day, timeZone).getTime() + 12 * HOUR_MS);
  };
  const entryIds = new Set(recordings.flatMap(({ matched_entry_id }) => matched_entry_id ?? []));
  const entries = await reads.orEmpty(
    'workout_exercises',
    reads.find([...entryIds], {
      shape: 'recorded entries',
      // What was planned then may have been taken out of the plan since.
      run: (id, reader) =>
        reader.rows('workout_exercises', { where: { id }, includeDeleted: true }),
      idOf: ({ id }) => id,
    }),
  );
  const workoutOf = new Map(entries.map(({ id, workout_id }) => [id, workout_id]));
  const plannedOf = (id: string) => ({ workout_id: workoutOf.get(id) });
  const logged = [...scheduled, ...others];
  return [...logged, ...unloggedWorkouts(recordings, plannedOf, logged, timeZone)]
    .filter((row) =>
      row.started_at ? !CALLED_OFF.includes(row.status ?? '') : isSessionCompleted(row),
    )
    .flatMap((row) => {
      const at = instantOf(row);
      return at === null ? [] : { ...row, at };
    })
    .sort((a, b) => a.at - b.at);
}

const entryTimes = z.object({ user_id: z.string(), instants: z.string() });

const timesOf = (instants: string): Timed[] =>
  jsonList(instants)
    .map((instant) => instantMs(textOrNull(instant)))
    .filter((at) => at !== null)
    .sort((a, b) => a - b)
    .map((at) => ({ at }));

async function readOwnEntries(reads: JobReads, clientId: string, since: number): Promise<Timed[]> {
  const measured_at = { gte: isoInstant(since) };
  // The two conditions are apart, since the index is one of everything but sensors.
  const source_type = { notIn: DAILY_MIRROR_SOURCES, not: 'trainer' };
  const read = reads.find([clientId], {
    shape: `own entries ${measured_at.gte}`,
    // Needs nothing but what the index holds: fetching the rows would take a hundred times as long.
    run: (user_id, reader) =>
      reader
        .aggregate({
          from: { metric_entries: { user_id, measured_at, source_type } },
          sql: `SELECT user_id, json_group_array(measured_at) AS instants
            FROM metric_entries GROUP BY user_id`,
          row: entryTimes,
        })
        // Within the query's turn: afterwards, all clients who share it go on in a single one.
        .map((row) => ({ user_id: row.user_id, times: timesOf(row.instants) })),
    idOf: ({ user_id }) => user_id,
  });
  return (await reads.orEmpty('metric_entries', read)).flatMap(({ times }) => times);
}

export async function fetchRiverezuData(
  reads: JobReads,
  subject: Subject,
): Promise<ConsistencyRows> {
  const { clientId, now, today } = subject;
  const since = daysBefore(now, RIVEREZU_LOAD_DAYS);
  const firstDay = addDays(today, -RIVEREZU_LOAD_DAYS);
  const sinceDay = { gte: firstDay };
  const ofClient = { user_id: clientId };

  const [contracts, supplementPlans, exceptions, goals, workoutSessions, ownEntries, doses] =
    await Promise.all([
      readContracts(reads, subject),
      reads.rows('supplement_plans', { ...ofClient, ...inCompany(subject) }, WITH_PAST),
      reads.optionalRows('day_overrides', { ...ofClient, override_date: sinceDay }),
      reads.rows('client_goals', { ...ofClient, ...inCompany(subject) }),
      readSessions(reads, subject),
      readOwnEntries(reads, clientId, since),
      reads.orEmpty(
        'supplement_completions',
        reads.fields('supplement_completions', DOSE_FIELDS, {
          ...ofClient,
          scheduled_date: sinceDay,
        }),
      ),
    ]);
  const [training, supplementItems] = await Promise.all([
    readTraining(reads, clientId, contracts),
    reads.rows('supplement_plan_items', { plan_id: idsOf(supplementPlans) }, WITH_PAST),
  ]);
  const calendar = clientCalendar(contracts, subject);
  // For the days ahead, too: an early workout may count for one of them.
  const overrides = withUnjudgedDays(exceptions, calendar, firstDay, addDays(today, DAYS_AROUND));
  return {
    ...subject,
    contracts,
    goals,
    workoutSessions,
    ownEntries,
    workoutPlans: training.plans,
    planWorkouts: training.workouts,
    workoutOverrides: overrides.filter(({ feature }) => feature === 'workout'),
    supplementPlans,
    supplementItems,
    supplementCompletions: doses,
    supplementOverrides: overrides.filter(({ feature }) => feature === 'supplement'),
    nutritionOverrides: overrides.filter(({ feature }) => feature === 'nutrition'),
  };
}
