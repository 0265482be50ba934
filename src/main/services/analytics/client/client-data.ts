/** The rows behind one client's figures, but for measurements and diary. Dated ones cover 90 days. */
import { CLIENT_ANALYTICS_DAYS } from '@shared/analytics/client-analytics';
import { addDays, dateOnly, utcMidnight } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { isSessionCompleted } from '@shared/training/session-status';
import { z } from 'zod';
import type { JobReads } from '../job-reads';
import {
  type ConsistencyRows,
  foundEitherWay,
  idsOf,
  inCompany,
  type Session,
  type Subject,
  sessionsOfLastDays,
  WITH_PAST,
} from './consistency-rows';
import { loadSessionDetail, type PerformedExercise } from './session-detail';
import { daysBefore, isoInstant } from './time-spans';

export const BUNDLE_DAYS = CLIENT_ANALYTICS_DAYS;
const MAX_MESSAGES = 2000;

export interface ClientData extends Omit<ConsistencyRows, 'ownEntries'> {
  readonly completedSessions: readonly Session[];
  /** Of the completed sessions. */
  readonly performed: readonly PerformedExercise[];
  /** The heaviest sets from before these sessions, by exercise and machine. */
  readonly earlierRecords: readonly TableRow<'client_personal_records'>[];
  readonly milestones: readonly TableRow<'goal_milestones'>[];
  readonly nutritionPlans: readonly TableRow<'nutrition_plans'>[];
  /** The last day up to today with an entry in the food diary. */
  readonly lastDiaryDay: string | null;
  /** The last day up to today on which a habit was done. */
  readonly lastHabitDay: string | null;
  /** Of all time, so that a client who hasn't had one for months still has a last one. */
  readonly notes: readonly TableRow<'client_notes'>[];
  readonly chatMessages: readonly TableRow<'chat_messages'>[];
  readonly staffIds: ReadonlySet<string>;
}

/** Of the client's chats with the user: what others write in a group is no contact. */
async function readMessages(reads: JobReads, clientId: string, since: number) {
  const memberships = await reads.rows('chat_conversation_participants', { user_id: clientId });
  const conversations = await reads.rows('chat_conversations', {
    id: { in: memberships.flatMap(({ conversation_id }) => conversation_id ?? []) },
    is_group: { not: true },
  });
  if (conversations.length === 0) return [];
  return reads.run((reader) =>
    reader.rows('chat_messages', {
      where: { conversation_id: idsOf(conversations), created_at: { gte: isoInstant(since) } },
      orderBy: { created_at: 'desc' },
      limit: MAX_MESSAGES,
    }),
  );
}

const lastDaysRow = z.object({
  user_id: z.string(),
  diary: z.string().nullable(),
  habit: z.string().nullable(),
});

async function readLastDays(reads: JobReads, { clientId, today }: Subject) {
  const days = { gte: addDays(today, -BUNDLE_DAYS), lte: today };
  const [last] = await reads.find([clientId], {
    shape: `last days ${today}`,
    run: (user_id, reader) =>
      reader.aggregate({
        from: {
          nutrition_entries: { user_id, entry_date: days },
          habit_completions: { user_id, scheduled_date: days, status: 'completed' },
        },
        // Ends at each client's last entry, where a GROUP BY would fetch all of them.
        sql: `SELECT value AS user_id, (SELECT entry_date FROM nutrition_entries
            WHERE user_id = value ORDER BY entry_date DESC LIMIT 1) AS diary,
            (SELECT scheduled_date FROM habit_completions
            WHERE user_id = value ORDER BY scheduled_date DESC LIMIT 1) AS habit
          FROM json_each(?)`,
        values: [JSON.stringify(user_id.in)],
        row: lastDaysRow,
      }),
    idOf: ({ user_id }) => user_id,
  });
  return { lastDiaryDay: dateOnly(last?.diary), lastHabitDay: dateOnly(last?.habit) };
}

/** Builds on the consistency rows, which reach further back and are cut down here. */
export async function fetchClientData(reads: JobReads, wide: ConsistencyRows): Promise<ClientData> {
  const { ownEntries: _, ...rows } = wide;
  const { clientId, companyId, now, today } = rows;
  const since = daysBefore(now, BUNDLE_DAYS);
  const firstDay = addDays(today, -BUNDLE_DAYS);
  const ofClient = { user_id: clientId };

  const workoutSessions = sessionsOfLastDays(rows.workoutSessions, BUNDLE_DAYS, rows);
  const completedSessions = workoutSessions.filter(isSessionCompleted);
  const [
    nutritionPlans,
    lastDays,
    performed,
    earlierRecords,
    milestones,
    notes,
    chatMessages,
    staffIds,
  ] = await Promise.all([
    foundEitherWay(
      reads.rows('nutrition_plans', { client_contract_id: idsOf(rows.contracts) }, WITH_PAST),
      reads.rows('nutrition_plans', { ...ofClient, ...inCompany(rows) }, WITH_PAST),
    ),
    readLastDays(reads, rows),
    loadSessionDetail(reads, completedSessions),
    reads.rows('client_personal_records', {
      ...ofClient,
      achieved_at: { lt: utcMidnight(firstDay).toISOString() },
    }),
    reads.rows('goal_milestones', { goal_id: idsOf(rows.goals) }),
    reads.rows('client_notes', ofClient),
    reads.orEmpty('chat_messages', readMessages(reads, clientId, since)),
    reads.run(() => (companyId ? reads.catalog.staffIds(companyId) : new Set<string>())),
  ]);
  return {
    ...rows,
    workoutSessions,
    completedSessions,
    performed,
    earlierRecords,
    supplementCompletions: rows.supplementCompletions.filter(
      (row) => (row.scheduled_date ?? '') >= firstDay,
    ),
    milestones,
    nutritionPlans: nutritionPlans.filter((plan) => !plan.is_template),
    ...lastDays,
    notes,
    chatMessages,
    staffIds,
  };
}

export type DiaryEntry = Pick<TableRow<'nutrition_entries'>, 'id' | 'entry_date'>;

export const readDiary = (
  reads: JobReads,
  { clientId, today }: Subject,
): Promise<readonly DiaryEntry[]> =>
  reads.fields('nutrition_entries', ['entry_date'], {
    user_id: clientId,
    entry_date: { gte: addDays(today, -BUNDLE_DAYS) },
  });
