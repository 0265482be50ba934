import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import type { TFunction } from 'i18next';

type Wording = (letter: SyncDeadLetterEvent, t: TFunction) => string;

/** The mounted screens that word the refused writes of some tables themselves. */
const screens = new Set<{ readonly tables: readonly string[]; readonly wording: Wording }>();

/** Words the refused writes of these tables, in place of the general sentence, until released. */
export function wordWriteErrorsOf(tables: readonly string[], wording: Wording): () => void {
  const screen = { tables, wording };
  screens.add(screen);
  return () => void screens.delete(screen);
}

export const wordingOf = (table: string): Wording | undefined =>
  [...screens].find(({ tables }) => tables.includes(table))?.wording;
