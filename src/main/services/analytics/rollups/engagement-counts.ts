/*
 * Counts workouts, sent messages and completed surveys per client since the scope's lower bound.
 * The SQL groups the rows, and byClient folds the groups into a lookup. Workouts are stored by
 * contract, so they pass through clientOfContract on the way. The result has one entry for each id
 * in clientIds, with zeros where nothing was found.
 */
import type { PortfolioRollupResult } from '@shared/analytics/portfolio-rollup';
import { z } from 'zod';
import { sessionsSince } from '../../training/sessions/completed-sessions';
import type { RollupScope } from './rollup-scope';

const row = z.object({ id: z.string(), count: z.number() });

/**
 * Adds counts up instead of setting them, because several can belong to one client: contracts with
 * 2 and 1 workouts make 3. The returned lookup gives 0 for a client without any.
 */
function byClient(
  counts: readonly z.infer<typeof row>[],
  clientOf = (id: string): string | undefined => id,
) {
  const totals = new Map<string | undefined, number>();
  for (const { id, count } of counts) {
    totals.set(clientOf(id), (totals.get(clientOf(id)) ?? 0) + count);
  }
  return (clientId: string) => totals.get(clientId) ?? 0;
}

export async function engagementCounts({
  since,
  clientOfContract,
  clientIds,
  read,
}: Pick<RollupScope, 'since' | 'clientOfContract' | 'clientIds' | 'read'>): Promise<
  PortfolioRollupResult<'engagement-counts'>
> {
  const recent = { gte: since };
  // Each condition from sessionsSince is counted by its own query and the counts are added, which
  // relies on no session matching two of them.
  const workouts = byClient(
    await read.over(clientOfContract.keys(), (client_contract_id, reader) =>
      sessionsSince(since).flatMap((when) =>
        reader.aggregate({
          from: { workout_sessions: { client_contract_id, ...when } },
          sql: 'SELECT client_contract_id AS id, count(1) AS count FROM workout_sessions GROUP BY 1',
          row,
        }),
      ),
    ),
    (contractId) => clientOfContract.get(contractId),
  );
  // Only what the client wrote counts. Nothing filters by conversation, so messages to a group are
  // included here.
  const messages = byClient(
    await read.over(clientIds, (sender_id, reader) =>
      reader.aggregate({
        from: { chat_messages: { sender_id, created_at: recent } },
        sql: 'SELECT sender_id AS id, count(1) AS count FROM chat_messages GROUP BY 1',
        row,
      }),
    ),
  );
  const surveys = byClient(
    await read.over(clientIds, (user_id, reader) =>
      reader.aggregate({
        from: { survey_completions: { user_id, updated_at: recent, status: 'COMPLETED' } },
        sql: 'SELECT user_id AS id, count(1) AS count FROM survey_completions GROUP BY 1',
        row,
      }),
    ),
  );
  return {
    kind: 'engagement-counts',
    clients: clientIds.map((clientId) => ({
      clientId,
      workouts: workouts(clientId),
      messages: messages(clientId),
      surveyCompletions: surveys(clientId),
    })),
  };
}
