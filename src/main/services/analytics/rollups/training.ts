/*
 * Computes the rollups about training: personal records, muscle load, weekly volume and muscle
 * balance. Records, volume and balance come from rows stored per client. The load is built from
 * the sessions of the contracts in two passes, the first summing a weight per exercise and the
 * second finding the muscles each exercise engages. Volume and balance take their weeks from the
 * same bound, so both cover the same window.
 */
import { foldMuscleBalance, readMuscleVolumeRow } from '@shared/analytics/muscle-balance';
import { computeMuscleLoad } from '@shared/analytics/muscle-load';
import type { PortfolioRollupResult } from '@shared/analytics/portfolio-rollup';
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull, sum } from '@shared/core/numbers';
import { DAY_MS, dateOnly, ymdUtc } from '@shared/days/civil-day';
import { parseMuscleEngagements } from '@shared/exercises/exercise-columns';
import { z } from 'zod';
import { sessionsSince } from '../../training/sessions/completed-sessions';
import type { RollupScope } from './rollup-scope';

/** A week that began before `since` is left out, even where it overlaps the window. */
const weeksFrom = (since: string) => ({ gte: ymdUtc(Date.parse(since) + DAY_MS - 1) });

export async function personalRecords({
  since,
  clientIds,
  read,
}: RollupScope): Promise<PortfolioRollupResult<'personal-records'>> {
  const records = await read.over(clientIds, (user_id, reader) =>
    reader
      .rows('client_personal_records', { where: { user_id, achieved_at: { gte: since } } })
      .map((row) => ({
        clientId: row.user_id ?? '',
        exerciseId: row.exercise_id ?? '',
        equipmentVariantId: row.equipment_variant_id ?? null,
        maxWeightKg: finiteOrNull(row.max_weight_kg) ?? 0,
        repsAtMax: finiteOrNull(row.reps_at_max) ?? 0,
        achievedAt: row.achieved_at ?? '',
      })),
  );
  // At equal weight the later record comes first. A record without a weight ranks as 0.
  records.sort((a, b) => b.maxWeightKg - a.maxWeightKg || b.achievedAt.localeCompare(a.achievedAt));
  return { kind: 'personal-records', records };
}

const exerciseWeight = z.object({ id: z.string(), weight: z.number() });

export async function muscleLoad({
  request,
  since,
  clientOfContract,
  read,
}: RollupScope): Promise<PortfolioRollupResult<'muscle-load'>> {
  // Sessions belong to a contract, so a client who is named without one has none.
  const contractIds =
    request.clientUserId && !request.clientContractId ? [] : clientOfContract.keys();
  let sessionCount = 0;
  // Load grows in proportion to weight, so one sum per exercise covers all its entries.
  const weights = new Map<string, number>();
  // This pass works through its side effects on sessionCount and weights, and returns an empty
  // list because there are no rows to collect. It has to finish before the next one, which takes
  // its exercise ids from weights.
  await read.over(contractIds, (client_contract_id, reader) => {
    const sessions = sessionsSince(since).flatMap((when) =>
      reader.columns('workout_sessions', ['id'], { where: { client_contract_id, ...when } }),
    );
    sessionCount += sessions.length;
    const workout_session_id = { in: sessions.map(({ id }) => String(id)) };
    // An entry whose volume is null, zero or negative weighs 1, so it still adds to the load: 399
    // and null sum to 400. In SQLite, total() gives a floating-point number, as the row schema
    // expects a number and not null.
    const sums = reader.aggregate({
      from: { workout_session_exercises: { workout_session_id, exercise_id: { not: null } } },
      sql: `SELECT exercise_id AS id, total(iif(total_volume_kg > 0, total_volume_kg, 1)) AS weight
        FROM workout_session_exercises GROUP BY 1`,
      row: exerciseWeight,
    });
    // The same exercise can turn up in more than one run of this callback, so its sums are added:
    // 400 and then 100 make 500.
    for (const { id, weight } of sums) weights.set(id, (weights.get(id) ?? 0) + weight);
    return [];
  });
  // A deleted exercise has worked its muscles all the same.
  const items = await read.over(weights.keys(), (id, reader) =>
    reader.rows('exercises', { where: { id }, includeDeleted: true }).map((exercise) => ({
      weight: weights.get(exercise.id) ?? 0,
      engagements: parseMuscleEngagements(exercise.j_muscle_engagements),
    })),
  );
  return { kind: 'muscle-load', load: computeMuscleLoad(items), sessionCount };
}

export async function trainingVolume({
  since,
  clientIds,
  read,
}: RollupScope): Promise<PortfolioRollupResult<'training-volume'>> {
  // The bound is rounded up to the next midnight in UTC: 07:00 on 2026-10-05 becomes 2026-10-06,
  // while exact midnight on the 5th stays the 5th. A week is thus included only if its first day
  // lies wholly inside the window.
  const weeks = await read.over(clientIds, (user_id, reader) =>
    reader
      .fields(
        'client_weekly_summaries',
        ['user_id', 'week_start', 'total_volume_kg', 'session_count'],
        { where: { user_id, week_start: weeksFrom(since) } },
      )
      .map((row) => ({
        clientId: row.user_id ?? '',
        week: dateOnly(row.week_start) ?? '',
        volume: finiteOrNull(row.total_volume_kg) ?? 0,
        sessions: finiteOrNull(row.session_count) ?? 0,
      })),
  );
  // Serves the summary, the clients and the trend alike, so their volumes are sums over the same
  // rows.
  const totalOf = (rows: typeof weeks) => ({
    volume: sum(rows.map(({ volume }) => volume)),
    sessions: sum(rows.map(({ sessions }) => sessions)),
  });
  const { volume, sessions } = totalOf(weeks);
  // Only clients with at least one stored week appear here. The others are missing from
  // activeClients too, and so don't lower the average per client.
  const clients = [...groupBy(weeks, ({ clientId }) => clientId)].map(([clientId, rows]) => ({
    clientId,
    ...totalOf(rows),
  }));
  // The && in the averages returns the divisor itself when it is 0, which avoids NaN from 0 / 0.
  // With a volume of 900 and 3 sessions the average is 300.
  return {
    kind: 'training-volume',
    hasSummaryData: weeks.length > 0,
    summary: {
      totalVolume: volume,
      totalSessions: sessions,
      activeClients: clients.length,
      avgVolumePerClient: clients.length && volume / clients.length,
      avgVolumePerSession: sessions && volume / sessions,
    },
    trend: [...groupBy(weeks, ({ week }) => week)]
      .map(([at, rows]) => ({ at, value: totalOf(rows).volume }))
      .sort((a, b) => a.at.localeCompare(b.at)),
    clients,
  };
}

/**
 * These are the columns that readMuscleVolumeRow gets to see, so a field it needs has to be listed
 * here.
 */
const MUSCLE_FIELDS = [
  'user_id',
  'week_start',
  'muscle_group',
  'muscle_id',
  'volume_kg',
  'session_count',
  'set_count',
  'deleted_at',
] as const;

export async function muscleBalance({
  since,
  clientIds,
  read,
}: RollupScope): Promise<PortfolioRollupResult<'muscle-balance'>> {
  // Rows for which readMuscleVolumeRow gives null or undefined are dropped. Keeping only the group
  // grain prevents double counting: 50 stored for back and 50 for back.lats count as 50, not 100.
  const readings = await read.over(clientIds, (user_id, reader) =>
    reader
      .fields('client_muscle_volume', MUSCLE_FIELDS, {
        where: { user_id, week_start: weeksFrom(since) },
      })
      .flatMap((row) => readMuscleVolumeRow(row) ?? [])
      .filter(({ grain }) => grain === 'group'),
  );
  return { kind: 'muscle-balance', ...foldMuscleBalance(readings), isEmpty: readings.length === 0 };
}
