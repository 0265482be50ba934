/*
 * Builds the timeline of one contract from two sources: the dates stored on the contract itself
 * and the audit rows about it and its goals. `contractHistory` picks the rows that belong to the
 * contract, has `contractEvent` or `goalEvent` word each one, and adds the row's id and date. A
 * row for which they return nothing is dropped. The milestones join the result before everything
 * is sorted by time.
 */
import { isText } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import type { TableRow } from '@shared/sdk/table-row';
import type { TFunction } from 'i18next';
import { enumLabel } from '@/lib/enum-label';
import { NO_VALUE } from '@/lib/format';
import type { IconName } from '@/styles/icon-names';

export interface HistoryItem {
  readonly id: string;
  readonly date: string;
  readonly label: string;
  readonly icon: IconName;
  readonly detail?: string;
}

/**
 * The wording of an audit row, before `contractHistory` adds the id and date from the row itself.
 */
type Event = Omit<HistoryItem, 'id' | 'date'>;
type Contract = Pick<
  TableRow<'client_contracts'>,
  'id' | 'signed_at' | 'renewed_at' | 'created_at'
>;
type AuditRow = Pick<
  TableRow<'audit_log'>,
  'id' | 'table_name' | 'action' | 'changed_at' | 'primary_key' | 'row_old' | 'row_new'
>;

/**
 * Each name below is both the item's id and the end of its translation key, so renaming one means
 * renaming the text too.
 */
function milestones(t: TFunction, { signed_at, renewed_at, created_at }: Contract): HistoryItem[] {
  // A contract signed at the moment of its creation shows one entry, not two. The dates are
  // compared as text, so the same instant in another notation would count as different.
  const dated = [
    ['signed', 'pencil', signed_at],
    ['fromRenewal', 'refresh', renewed_at],
    ['drafted', 'plus', created_at === signed_at ? null : created_at],
  ] as const;
  return dated.flatMap(([id, icon, date]) =>
    date ? { id, icon, date, label: t(`contracts.detail.history.${id}`) } : [],
  );
}

/**
 * Only updates count here, since the milestones already tell how the contract came about.
 */
function contractEvent(t: TFunction, row: AuditRow): Event | undefined {
  if (row.action !== 'UPDATE') return undefined;
  // When neither side records a status, both are undefined and therefore equal, and the row reads
  // as a plain edit.
  const [before, after] = [jsonRecord(row.row_old).status, jsonRecord(row.row_new).status];
  if (before === after) return { icon: 'edit', label: t('contracts.detail.history.edited') };
  const named = (status: unknown) => ({
    status: isText(status) ? enumLabel(t, 'contractStatus', status) : NO_VALUE,
  });
  return {
    icon: 'badge',
    label: t('contracts.detail.history.statusChanged', named(after)),
    detail: t('contracts.detail.history.statusFrom', named(before)),
  };
}

function goalEvent(t: TFunction, row: AuditRow, currentTitle: unknown): Event | undefined {
  // The newest title wins: the one after the change, then the one before, then the goal's current
  // one.
  const [before, after] = [jsonRecord(row.row_old), jsonRecord(row.row_new)];
  // An update may record only the columns that it changed.
  const title =
    [after.title, before.title, currentTitle].find(isText) ||
    t('contracts.detail.history.untitled');
  const event = (what: 'Added' | 'Completed' | 'Detached' | 'Edited', icon: IconName) => ({
    icon,
    label: t(`contracts.detail.history.goal${what}`, { title }),
  });
  if (row.action === 'INSERT') return event('Added', 'plus');
  if (row.action !== 'UPDATE') return undefined;
  // Checked ahead of the removal, so an update that does both reads as completed.
  if (after.status === 'completed' && before.status !== 'completed')
    return event('Completed', 'check-circle');
  // Only the step from no `deleted_at` to a set one is a removal; clearing it again reads as an
  // edit.
  return after.deleted_at && !before.deleted_at
    ? event('Detached', 'trash')
    : event('Edited', 'edit');
}

/** What happened to a contract and its goals, newest first. */
export function contractHistory(
  t: TFunction,
  contract: Contract,
  goals: readonly Pick<TableRow<'client_goals'>, 'id' | 'title'>[],
  auditRows: readonly AuditRow[],
): HistoryItem[] {
  // Serves as a filter as well as a lookup: audit rows of goals that are not in `goals` are left
  // out. The keys are unknown because the ids come out of JSON.
  const titles = new Map<unknown, unknown>(goals.map(({ id, title }) => [id, title]));
  const changes = auditRows.flatMap((row) => {
    const { id } = jsonRecord(row.primary_key);
    const event =
      (row.table_name === 'client_contracts' && id === contract.id && contractEvent(t, row)) ||
      (row.table_name === 'client_goals' && titles.has(id) && goalEvent(t, row, titles.get(id)));
    return event ? { ...event, id: row.id, date: row.changed_at ?? '' } : [];
  });
  // A missing or unreadable date parses to NaN, which would upset the sort; as 0 it lands at the
  // old end.
  const time = ({ date }: HistoryItem) => Date.parse(date) || 0;
  return [...milestones(t, contract), ...changes].sort((a, b) => time(b) - time(a));
}
