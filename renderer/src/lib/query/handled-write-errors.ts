import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';

type Report = (letter: SyncDeadLetterEvent) => void;

/** The mounted screens that word the refused writes of some tables themselves. */
const screens = new Set<{ readonly tables: readonly string[]; readonly report: Report }>();

/** Hands the refused writes of these tables to `report`, in place of the general notice, until released. */
export function handleWriteErrorsOf(tables: readonly string[], report: Report): () => void {
  const screen = { tables, report };
  screens.add(screen);
  return () => void screens.delete(screen);
}

/** One screen's, although several may show such rows: a refusal is told once. */
export const writeErrorHandlerOf = (table: string): Report | undefined =>
  [...screens].find(({ tables }) => tables.includes(table))?.report;
