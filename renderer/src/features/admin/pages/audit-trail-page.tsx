import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { DateRangePicker } from '@/components/ui/date-range-picker';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { Select, type SelectOption } from '@/components/ui/select';
import { useListPage } from '@/hooks/use-list-page';
import { enumLabel } from '@/lib/enum-label';
import { useLookupStore } from '@/stores/lookup-store';
import { AdminPageShell, ListPager, personLabelWithId, sortRows } from '../components/admin-kit';
import { AuditEvent } from '../components/audit-event';
import { type AuditRow, useAuditLog, useNewestAuditRows } from '../hooks/use-audit-log';
import { useCompanyId } from '../hooks/use-company-id';
import { type AuditFilter, filterAuditRows } from '../lib/audit-events';
import { joinedRead } from '../lib/joined-read';

const PAGE_SIZE = 50;
const NO_ROWS: readonly AuditRow[] = [];

export function AuditTrailPage() {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const log = useAuditLog({ companyId });
  const newest = useNewestAuditRows({ companyId });
  const [filter, setFilter] = useState<AuditFilter>({ range: {}, userId: '', table: '' });
  // A filter over part of the log would pass for the whole answer, so it waits for the rest.
  const isFiltered = Boolean(filter.userId || filter.table || filter.range.from || filter.range.to);
  const data = log.data ?? (isFiltered || log.error ? undefined : newest);
  const rows = data ?? NO_ROWS;
  const matching = useMemo(() => filterAuditRows(rows, filter), [rows, filter]);
  const { shown, paging } = useListPage(matching, PAGE_SIZE, JSON.stringify(filter));
  const profiles = useLookupStore((state) => state.profiles);
  const authorOf = (id: string | null | undefined) =>
    personLabelWithId(id, profiles, t('common.unknownPerson'));

  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-audit')}
      subtitle={t('admin.audit.subtitle')}
      icon="history"
      filters={
        <>
          <ColumnFilter
            rows={rows}
            column="changed_by"
            allLabel={t('admin.audit.allUsers')}
            describe={authorOf}
            value={filter.userId}
            onChange={(userId) => setFilter({ ...filter, userId })}
          />
          <ColumnFilter
            rows={rows}
            column="table_name"
            allLabel={t('admin.audit.allTables')}
            describe={(table) => ({ label: enumLabel(t, 'auditTable', table) })}
            value={filter.table}
            onChange={(table) => setFilter({ ...filter, table })}
          />
          <DateRangePicker
            value={filter.range}
            onChange={(range) => setFilter({ ...filter, range })}
          />
        </>
      }
    >
      {log.data && log.error && (
        <ErrorState variant="compact" error={log.error} onRetry={() => void log.refetch()} />
      )}
      <ReadView read={joinedRead([log], data)}>
        {() =>
          shown.length > 0 ? (
            <ul>
              {shown.map((row) => (
                <AuditEvent key={row.id} row={row} author={authorOf(row.changed_by)} />
              ))}
            </ul>
          ) : (
            <EmptyState
              icon="history"
              title={t(rows.length > 0 ? 'common.nothingFound' : 'admin.audit.empty')}
              description={t(
                rows.length > 0 ? 'admin.common.noMatchHint' : 'admin.audit.emptyHint',
              )}
              className="py-12"
            />
          )
        }
      </ReadView>
      {log.data && <ListPager paging={paging} />}
    </AdminPageShell>
  );
}

interface ColumnFilterProps {
  rows: readonly AuditRow[];
  column: 'changed_by' | 'table_name';
  allLabel: string;
  describe: (value: string) => Omit<SelectOption, 'value'>;
  value: string;
  onChange: (value: string) => void;
}

/** Offers the values that occur in one column of the log. */
function ColumnFilter({ rows, column, allLabel, describe, value, onChange }: ColumnFilterProps) {
  const { t } = useTranslation();
  const values = useMemo(() => [...new Set(rows.map((row) => row[column]))], [rows, column]);
  const options = values.flatMap((each) => (each ? [{ value: each, ...describe(each) }] : []));
  return (
    <div className="w-50">
      <Select
        aria-label={t(`admin.audit.${column}`)}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        options={[
          { value: '', label: allLabel },
          ...sortRows(options, { sortValue: ({ label }) => label }, 'asc'),
        ]}
      />
    </div>
  );
}
