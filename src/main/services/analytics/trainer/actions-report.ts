/*
 * Reports what a trainer did for their clients, by type and by client, and which clients went
 * without attention for too long. `actionsReport` gathers rows the trainer created and messages
 * they sent in direct chats into one list of actions, and derives the counts from it. Contracts
 * and assignments then tell which clients were in the trainer's care long enough to count as
 * neglected. All queries go through the caseload's sliced reader.
 */
import {
  ACTION_LABELS,
  ACTION_TYPES,
  type ActionType,
  NEGLECT_DAYS,
  type TrainerActionsReport,
} from '@shared/analytics/trainer-reports';
import { contractsInForce } from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import { addDays, DAY_MS, daysBetween, utcMidnight } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import { z } from 'zod';
import type { Aggregate } from '../../persistence/reader/aggregate';
import { clientIdsOf } from '../portfolio/portfolio-clients';
import { type Caseload, sentMessages } from './caseload';

interface Action {
  readonly type: ActionType;
  /**
   * An action without a client still counts in the totals and by type, but appears under no
   * client.
   */
  readonly clientId: string | null | undefined;
  readonly at: number;
}

/** The rows that count as an action when the trainer created them, and their link to a contract. */
const AUTHORED = [
  ['workout_session', 'workout_sessions', 'client_contract_id'],
  ['workout_plan', 'workout_plans', 'client_contract_id'],
  ['nutrition_plan', 'nutrition_plans', 'client_contract_id'],
  ['supplement_plan', 'supplement_plans', 'client_contract_id'],
  ['goal_update', 'client_goals', 'contract_id'],
  ['note_added', 'client_notes', null],
  ['progress_reviewed', 'metric_entries', null],
] as const;

const authoredRow = z.object({
  user_id: z.string().nullable(),
  contract_id: z.string().nullable(),
  created_at: z.string(),
});

async function readActions(caseload: Caseload): Promise<Action[]> {
  const { trainerId, contracts, names, conversations, read } = caseload;
  const clientOf = new Map(contracts.map(({ id, client_id }) => [id, client_id]));
  const contractsOf = groupBy(contracts, ({ client_id }) => client_id);
  const actions: Action[][] = [];
  for (const [type, table, link] of AUTHORED) {
    const rows = await read.over(names.keys(), (user_id, reader) => {
      // Only the contracts of this slice's clients are looked up, so the list of ids grows with
      // the slice and not with the caseload.
      const contractIds = user_id.in.flatMap((id) => contractsOf.get(id) ?? []).map(({ id }) => id);
      // A row may name its client directly or only through a contract, so either link is enough.
      // Tables without a contract column are matched by `user_id` alone.
      const ofClients = link
        ? { anyOf: [{ user_id }, { [link]: { in: contractIds } }] }
        : { user_id };
      // Rows without a creation time are left out, as `authoredRow` demands a string and would
      // reject them.
      const where = { ...ofClients, created_by: trainerId, created_at: { not: null } };
      const from: Aggregate<unknown>['from'] = { [table]: where };
      // `NULL AS contract_id` gives the tables without a link the same row shape, so one schema
      // fits them all.
      const sql = `SELECT user_id, ${link ?? 'NULL'} AS contract_id, created_at FROM ${table}`;
      return reader.aggregate({ from, sql, row: authoredRow });
    });
    // The contract decides whose action it is. The row's own `user_id` counts only when the
    // contract is missing or not in the caseload.
    actions.push(
      rows.map(({ user_id, contract_id, created_at }) => ({
        type,
        clientId: clientOf.get(contract_id ?? '') ?? user_id,
        at: Date.parse(created_at),
      })),
    );
  }
  const chats = await read.over(conversations.keys(), (id, reader) =>
    reader.fields('chat_conversations', ['is_group'], { where: { id, is_group: { not: true } } }),
  );
  // Holds direct chats only, each with its first client. Looking up a group gives undefined, which
  // drops the message below.
  const clientIn = new Map(chats.map(({ id }) => [id, conversations.get(id)?.[0]]));
  // A message to a group is attention to nobody in it.
  const messages = (await sentMessages(caseload)).flatMap(({ conversationId, at }): Action[] => {
    const clientId = clientIn.get(conversationId);
    return clientId ? [{ type: 'message_sent', clientId, at }] : [];
  });
  return [...actions, messages].flat();
}

/** Whom the trainer coaches, and did when they could first have been left alone. */
async function coachedClients(
  { trainerId, contracts, read }: Caseload,
  today: string,
): Promise<Set<unknown>> {
  const then = addDays(today, -NEGLECT_DAYS);
  // There is only one id here, but going through `over` gives this query its turn like the others.
  const taken = await read.over([trainerId], (trainer_id, reader) =>
    reader.fields('client_trainer_assignments', ['client_contract_id'], {
      where: { trainer_id, created_at: { gte: utcMidnight(then).toISOString() } },
    }),
  );
  const lately = new Set<unknown>(taken.map(({ client_contract_id }) => client_contract_id));
  // Drops contracts that were assigned lately, not clients: someone with an older contract of the
  // same trainer stays in.
  const longHeld = clientIdsOf(contracts.filter(({ id }) => !lately.has(id)));
  // Reads all contracts of these clients and not just the caseload's, since an earlier one may
  // have been in force back then.
  const all = await read.over(longHeld, (client_id, reader) =>
    reader.rows('client_contracts', { where: { client_id } }),
  );
  return new Set(
    [...groupBy(all, ({ client_id }) => client_id)].flatMap(([id, own]) => {
      // The same contracts are judged on two days. One that began after `then` is in force in
      // `now` but missing from `before`, so a new client isn't counted.
      const [now, before] = [today, then].map((day) => contractsInForce(own, day));
      // One contract that isn't paused is enough for today, while for the earlier day any contract
      // in force will do.
      return now?.some(({ status }) => status !== 'paused') && before?.length ? id : [];
    }),
  );
}

export async function actionsReport(caseload: Caseload): Promise<TrainerActionsReport> {
  const actions = await readActions(caseload);
  const { now } = caseload;
  const today = localDay(now) ?? '';
  // A rolling window of 30 times 24 hours up to `now`, which includes an action exactly at its
  // start.
  const count30d = (some: readonly { readonly at: number }[]) =>
    some.filter(({ at }) => at >= now - 30 * DAY_MS).length;
  const ofType = groupBy(actions, ({ type }) => type);
  const ofClient = groupBy(actions, ({ clientId }) => clientId);
  // Starts from the names and not from the actions, so clients without any action are listed too,
  // in the order of the names.
  const perClient = [...caseload.names].map(([clientId, clientName]) => {
    const own = ofClient.get(clientId) ?? [];
    const latest = own.reduce((newest, { at }) => Math.max(newest, at), 0);
    // Days are counted by the calendar: an action at 23:00 yesterday is one day old at 01:00. One
    // stamped tomorrow would give -1 and is raised to 0. Null means there was no action, and the
    // neglect filter treats that as infinitely long ago.
    return {
      clientId,
      clientName,
      totalActions: own.length,
      totalActions30d: count30d(own),
      daysSinceLastAction: own.length
        ? Math.max(0, daysBetween(localDay(latest) ?? today, today))
        : null,
    };
  });
  const coached = await coachedClients(caseload, today);
  return {
    totalActions30d: count30d(actions),
    byType: ACTION_TYPES.map((type) => {
      // Types without actions are kept with a count of 0, so `byType` has the same entries in the
      // same order for every trainer.
      const own = ofType.get(type) ?? [];
      return { type, label: ACTION_LABELS[type], count: own.length, count30d: count30d(own) };
    }),
    perClient,
    neglectedClients: perClient.filter(
      ({ clientId, daysSinceLastAction }) =>
        coached.has(clientId) && (daysSinceLastAction ?? Infinity) > NEGLECT_DAYS,
    ),
  };
}
