import { isCutOff, isPassing } from '../sdk/offline/server/failures';

const PULLS_AT_ONCE = 6;

/** `gaps`: some tables are missing because their connection broke or the server was busy. */
export type PullsOutcome = 'complete' | 'gaps' | 'unreachable';

/**
 * Pulls tables, a few at a time, so that a large one keeps no other waiting. Once several have
 * failed in a row for lack of a connection, or of a valid session, the rest isn't tried.
 */
export async function pullTables(
  tables: readonly string[],
  pull: (table: string) => Promise<unknown>,
  settled: (table: string, error: unknown) => void,
): Promise<PullsOutcome> {
  const waiting = tables.values();
  let gaps = 0;
  let lostInARow = 0;
  const work = async () => {
    for (const table of waiting) {
      const error = await pull(table).then(
        () => null,
        (reason: unknown) => reason ?? new Error('Failed without a reason'),
      );
      lostInARow = isCutOff(error) ? lostInARow + 1 : 0;
      if (isPassing(error)) gaps += 1;
      settled(table, error);
      if (lostInARow >= PULLS_AT_ONCE) return;
    }
  };
  await Promise.all(Array.from({ length: PULLS_AT_ONCE }, work));
  if (lostInARow >= PULLS_AT_ONCE) return 'unreachable';
  return gaps === 0 ? 'complete' : 'gaps';
}
