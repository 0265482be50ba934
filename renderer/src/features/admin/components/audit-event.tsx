/*
 * Shows one audit entry as a list item: a button row with the action, the record, the author and
 * the time, and under it, once unfolded, a table of old and new values. The row's wording is
 * joined from the lookup store, the table's label and the entry's title, while the table comes
 * from loggedFields. Values in contract columns are resolved to a readable name through an entity
 * lookup. That table is mounted only while the entry is open, so a folded list asks for no
 * contracts.
 */
import type { AuditEntry, AuditRow } from '@shared/bridge/members/audit-trail';
import { isText } from '@shared/core/guards';
import { joinFacts } from '@shared/text/join-facts';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, type BadgeVariant } from '@/components/ui/badge';
import { UIcon } from '@/components/ui/uicon';
import { useEntityDetail } from '@/hooks/use-entity';
import { enumLabel } from '@/lib/enum-label';
import { formatDateTime, NO_VALUE } from '@/lib/format';
import { columnWords } from '@/lib/labels/column-words';
import { tableWords } from '@/lib/labels/table-words';
import { type PersonLabel, personNameOf } from '@/lib/person-name';
import { useLookupStore } from '@/stores/lookup-store';
import { auditRecordKey, loggedFields, loggedValue } from '../lib/audit-events';

/**
 * The keys are typed unknown so that row.action can be looked up as it comes. An action outside
 * these three gets the 'default' badge instead of failing.
 */
const ACTION_COLORS = new Map<unknown, BadgeVariant>([
  ['INSERT', 'success'],
  ['UPDATE', 'info'],
  ['DELETE', 'danger'],
]);

/**
 * Text in these columns is taken as a contract's id and shown through LoggedContract. A column
 * missing here shows its value through loggedValue.
 */
const CONTRACT_COLUMNS = new Set(['contract_id', 'client_contract_id', 'renewed_from_id']);

/** One change; its old and new values unfold. */
export function AuditEvent({ row, author }: { row: AuditEntry; author: PersonLabel }) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  // An entry without a personId, or with one the store doesn't hold, leaves person undefined, and
  // the subject then rests on the title alone.
  const person = useLookupStore(({ profiles }) => profiles.get(row.personId ?? ''));
  // When this comes out empty, the unfolded part names the record by its primary key instead, so
  // that the entry can still be told apart.
  const subject = joinFacts(person && personNameOf(person), row.title);
  const record = joinFacts(tableWords.label(t, row.table_name), subject);
  return (
    <li className="border-hairline border-b">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="grid h-8 w-full grid-cols-[14px_96px_minmax(0,2fr)_minmax(0,1fr)_auto] items-center gap-3 text-left -outline-offset-2"
      >
        <UIcon
          name={isOpen ? 'chevron-down' : 'chevron-right'}
          size={14}
          className="text-foreground-subtle"
        />
        <span className="flex">
          <Badge variant={ACTION_COLORS.get(row.action) ?? 'default'}>
            {enumLabel(t, 'auditAction', row.action)}
          </Badge>
        </span>
        <span title={record} className="truncate font-medium">
          {record}
        </span>
        <span title={author.title} className="truncate text-foreground-muted">
          {author.label}
        </span>
        <span className="figures text-foreground-muted">{formatDateTime(row.changed_at)}</span>
      </button>
      {isOpen && (
        <div className="select-text pb-3 pl-6.5 text-2xs">
          {!subject && (
            <p className="break-all pb-2 text-foreground-muted">
              {t('admin.audit.record', { key: auditRecordKey(row.primary_key) || NO_VALUE })}
            </p>
          )}
          <LoggedValues row={row} />
        </div>
      )}
    </li>
  );
}

/**
 * Lays out one line per field that loggedFields returns, with the old value beside the new one.
 */
function LoggedValues({ row }: { row: AuditRow }) {
  const { t } = useTranslation();
  // Both sides go through this one function, so a value reads the same before and after. A null in
  // a contract column isn't text and falls through to loggedValue, whose key joins table and
  // column, as in 'clients.title'.
  const show = (column: string, value: unknown) => (
    <td className="w-2/5 whitespace-break-spaces break-all py-0.5 pr-6 text-foreground-muted">
      {CONTRACT_COLUMNS.has(column) && isText(value) ? (
        <LoggedContract id={value} />
      ) : (
        loggedValue(t, `${row.table_name}.${column}`, value)
      )}
    </td>
  );
  return (
    <table className="w-full table-fixed text-left align-top">
      <thead>
        <tr>
          <th scope="col" className="font-medium">
            {t('admin.audit.field')}
          </th>
          <th scope="col" className="w-2/5 font-medium">
            {t('admin.audit.row_old')}
          </th>
          <th scope="col" className="w-2/5 font-medium">
            {t('admin.audit.row_new')}
          </th>
        </tr>
      </thead>
      <tbody>
        {loggedFields(row).map(({ column, before, after }) => (
          <tr key={column} className="align-top">
            <th scope="row" className="py-0.5 pr-6 font-normal">
              {columnWords.label(t, column)}
            </th>
            {show(column, before)}
            {show(column, after)}
          </tr>
        ))}
      </tbody>
    </table>
  );
}

/** Whose contract it is, or its id once it is gone. */
function LoggedContract({ id }: { id: string }) {
  // Until the contract has arrived, and also when there is none, data is undefined and the id is
  // what shows.
  const { data: contract } = useEntityDetail('clientContracts', id);
  const client = useLookupStore((state) => state.profiles.get(contract?.client_id ?? ''));
  // Uses || and not ??, because a contract with neither a known client nor a title must fall back
  // to the id too.
  return joinFacts(client && personNameOf(client), contract?.title) || id;
}
