import { textOrNull } from '@shared/core/guards';
import { parseLinkedKeys } from '@shared/goals/progress';
import { isSameDocument } from '@shared/sdk/merge-documents';
import { embedsOf } from '@shared/sdk/schema/references';
import { computedColumnsOf } from '@shared/sdk/schema/tables';
import type { MirrorRow } from '../../../persistence/sdk-storage';
import { isLater } from '../../../persistence/store/instants';
import { CONFLICT_META_FIELDS } from '../queues/unsent-ledger';
import { type PendingChange, waitingBase, waitingFields } from './pending-change';

/** Stamps, totals, the rows within a row, and what follows from measurements or from another plan. */
const isNobodys = (table: string, name: string, version: MirrorRow): boolean =>
  CONFLICT_META_FIELDS.has(name) ||
  computedColumnsOf(table).includes(name) ||
  name in embedsOf(table) ||
  (name === 'is_active' && !version.is_active && table === 'nutrition_plans') ||
  (name === 'current_value' && parseLinkedKeys(textOrNull(version.linked_metric_keys)).length > 0);

/** What a waiting change may have made of the row on its way, and what the row was before. */
const formsIn = (change: PendingChange | undefined): readonly MirrorRow[] =>
  change ? [change.data ?? {}, change.base ?? {}, ...formsIn(change.earlier)] : [];

/** Whether a version of the server is newer than the one that the user knows, or has edited. */
export function isNewer(
  version: MirrorRow,
  stored: MirrorRow | null,
  live: PendingChange | undefined,
): boolean {
  const { updated_at: known } = (live ? waitingBase(live) : stored) ?? {};
  return !known || isLater(version.updated_at, known);
}

/**
 * Whether a version of the server holds what somebody else has made of a row, and `stored` doesn't show. An
 * own edit whose answer was lost comes back like any other version.
 */
export function isForeign(
  table: string,
  version: MirrorRow,
  stored: MirrorRow | null,
  live: PendingChange | undefined,
): boolean {
  const [edited, base] = [waitingFields(live), waitingBase(live)];
  if (version.deleted_at || !isNewer(version, stored, live)) return false;
  // The server fills in the rest of a new row, and a forced sign-out leaves nothing but the edits.
  const isRestUnknown =
    live?.operation === 'insert' ||
    live?.compensatingInsertDelete === true ||
    (!stored && live?.earlier !== undefined);
  const isComparable = (name: string) =>
    isRestUnknown ? name in edited : !(name in edited) || name in base;
  const forms = [stored ?? {}, ...formsIn(live)];
  return Object.entries(version).some(
    ([name, value]) =>
      isComparable(name) &&
      !isNobodys(table, name, version) &&
      !forms.some((form) => isSameDocument(form[name] ?? null, value ?? null)),
  );
}
