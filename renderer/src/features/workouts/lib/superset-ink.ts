/*
 * Picks the text colour class for a superset's marker; `satisfies` ties the table to SupersetId,
 * while the lookup takes any string.
 */
import type { SupersetId } from '@shared/training/supersets';

const INKS: Readonly<Record<string, string>> = {
  'superset-A': 'text-info-ink',
  'superset-B': 'text-success-ink',
  'superset-C': 'text-warning-ink',
  'superset-D': 'text-purple-ink',
  'superset-E': 'text-danger-ink',
} satisfies Record<SupersetId, string>;

/** Other apps may store markers of their own. */
export const supersetInk = (id: string): string => INKS[id] ?? 'text-foreground-muted';
