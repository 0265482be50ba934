import type { UnsentActionResult, UnsentChangeSummary } from '@shared/bridge/members/sync';
import { type Difference, documentDifferences } from '@shared/core/document-differences';
import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { requiresHealthPolicy } from '@shared/health/health-tables';
import { joinName } from '@shared/people/display-name';
import { parentLinksFor } from '@shared/sdk/schema/references';
import { computedColumnsOf, datedBy } from '@shared/sdk/schema/tables';
import { type MirrorRow, sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { waitingFields } from '../sdk/offline/change/pending-change';
import { clientOf, nameOf } from '../sdk/offline/change/row-defaults';
import {
  isConflictEntry,
  type UnsentEntry,
  unsentLedger,
} from '../sdk/offline/queues/unsent-ledger';
import { fieldsAgain } from '../sdk/offline/unsent-actions';

const readRow = (table: string, id: string) => sdkStorage.getRawRowById(table, id);

/** A note is known by its text. */
const labelOf = (row: MirrorRow | null): string | null =>
  textOrNull(row?.content) ?? nameOf(row, readRow);

/** That of a set is named by the entry that it belongs to. */
function exerciseOf(table: string, row: MirrorRow | null): string | null {
  const parents = parentLinksFor(table).map((parent) => {
    const id = textOrNull(row?.[parent.column]);
    return id && readRow(parent.table, id)?.exercise_id;
  });
  return textOrNull(row?.exercise_id) ?? parents.map(textOrNull).find(Boolean) ?? null;
}

/** What the user recognises the row by, most of which a change of other fields doesn't carry. */
function identityOf({ table, row_id, change }: UnsentEntry) {
  const row = readRow(table, row_id);
  const edited = waitingFields(change);
  const clientId = table === 'profiles' ? row_id : clientOf(table, { ...row, ...edited }, readRow);
  const client = clientId === mainSdkService.getUserId() ? null : clientId;
  const profile = client ? sdkStorage.getRowById('profiles', client) : null;
  return {
    label: labelOf(edited) ?? (requiresHealthPolicy(table) ? null : labelOf(row)),
    clientName: joinName(profile?.first_name, profile?.last_name) || null,
    exerciseId: textOrNull(edited.exercise_id) ?? exerciseOf(table, row),
    setNumber: finiteOrNull(edited.set_number ?? row?.set_number),
  };
}

/** What the user's own version would change of the row as it is now, not as it was when it won. */
function differencesOf(entry: UnsentEntry) {
  const { table, row_id, operation, conflict_fields = [] } = entry;
  if (operation === 'delete') return [];
  const latest = { ...sdkStorage.getRowById(table, row_id) };
  const again = fieldsAgain(entry, latest);
  const isNobodys = (field: string) =>
    computedColumnsOf(table).includes(field) ||
    // Whoever chooses between two states gets the moment of that one with it.
    conflict_fields.includes(datedBy(table, field) ?? '');
  return conflict_fields
    .filter((field) => !isNobodys(field))
    .flatMap((field) => documentDifferences(again[field], latest[field], [{ field }]));
}

/** Without what an edit carries along although both versions have it, such as the unit of an amount. */
const columnsOf = (differences: readonly Difference[]): string[] => [
  ...new Set(
    differences.flatMap(({ path: [column] }) => (column && 'field' in column ? column.field : [])),
  ),
];

function toSummary(entry: UnsentEntry): UnsentChangeSummary {
  const differences = isConflictEntry(entry) ? differencesOf(entry) : [];
  return {
    id: entry.id,
    table: entry.table,
    rowId: entry.row_id,
    operation: entry.operation,
    reasonCode: entry.reason_code,
    reasonMessage: entry.reason_message || null,
    firstFailedAt: entry.first_failed_at,
    parkedAt: entry.parked_at,
    changedAt: entry.change.timestamp,
    attempts: entry.attempts,
    kind: isConflictEntry(entry) ? 'conflict' : 'unsent',
    conflictFields: columnsOf(differences),
    permissionReason: entry.permission_reason ?? null,
    differences,
    ...identityOf(entry),
  };
}

export const listUnsentChanges = (): readonly UnsentChangeSummary[] =>
  unsentLedger.list().map(toSummary);

/** Another window or a push may have resolved the entry already, which is not an error. */
const ALREADY_RESOLVED: UnsentActionResult = { done: false };

export async function resendUnsentChange(key: string): Promise<UnsentActionResult> {
  const entry = unsentLedger.getByKey(key);
  if (!entry) return ALREADY_RESOLVED;
  const repo = mainSdkService.getOfflineRepo(entry.table);
  // Only a template that the server no longer has is saved as a copy.
  const copyId = await repo.saveMissingTemplateAsCopy(entry.row_id);
  return copyId ? { done: true, copyId } : { done: await repo.resendUnsent(entry.row_id) };
}

export async function discardUnsentChange(key: string): Promise<UnsentActionResult> {
  const entry = unsentLedger.getByKey(key);
  if (!entry) return ALREADY_RESOLVED;
  return { done: await mainSdkService.getOfflineRepo(entry.table).discardUnsent(entry.row_id) };
}
