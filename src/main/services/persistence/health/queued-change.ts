import type { HealthScope } from '@shared/health-consent';
import type { MirrorRow } from '../store/rows';
import { redactHealthRow } from './rules';

export interface QueuedWrite {
  readonly table: string;
  /** The row as it is stored, tombstones included. */
  readonly stored: MirrorRow | null;
  /** The fields that the change writes over it. */
  readonly change?: MirrorRow;
  readonly actor: string;
  readonly scope: HealthScope;
}

/** Whether the row that a queued change writes holds data of the actor that the scope covers. */
export function fallsUnderScope({ table, stored, change, actor, scope }: QueuedWrite): boolean {
  const written = { ...stored, ...change };
  return redactHealthRow(table, written, actor, scope) !== written;
}
