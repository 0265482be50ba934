/*
 * Shows the logged changes page by page, narrowed by author, table and days. One filter state goes
 * into `useAuditLog`, which answers with two reads: `page` brings the rows and the values the
 * filters offer, while `pull` tells how fetching from the server went. What `page` has is shown
 * without waiting for `pull`, whose progress and failure then appear beside the list instead of
 * replacing it.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { DateRangePicker } from '@/components/ui/date-range-picker';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { Select, type SelectOption } from '@/components/ui/select';
import { Spinner } from '@/components/ui/spinner';
import { tableWords } from '@/lib/labels/table-words';
import { joinedRead } from '@/lib/query/read-state';
import { useLookupStore } from '@/stores/lookup-store';
import { AdminPageShell, ListPager, personLabelWithId, sortRows } from '../components/admin-kit';
import { AuditEvent } from '../components/audit-event';
import { useAuditLog } from '../hooks/use-audit-log';
import type { AuditFilter } from '../lib/audit-events';

export function AuditTrailPage() {
  const { t } = useTranslation();
  // All three filters live in one object, and each control spreads the old one before setting its
  // own part, so that they combine instead of resetting each other.
  const [filter, setFilter] = useState<AuditFilter>({ range: {}, userId: '', table: '' });
  const { page, pull } = useAuditLog(filter);
  // Looks at the tables on offer, not at the rows. With tables but no rows the page says that
  // nothing was found; with neither, and after a successful pull, that the log is empty.
  const hasAny = Boolean(page.data?.tables.length);
  // Only the server can tell that the log is empty.
  const data = hasAny || pull.isSuccess ? page.data : undefined;
  const profiles = useLookupStore((state) => state.profiles);
  // Serves the author filter and the rows alike, so a person is labelled the same way in both.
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
            values={data?.userIds}
            column="changed_by"
            allLabel={t('admin.audit.allUsers')}
            describe={authorOf}
            value={filter.userId}
            onChange={(userId) => setFilter({ ...filter, userId })}
          />
          <ColumnFilter
            values={data?.tables}
            column="table_name"
            allLabel={t('admin.audit.allTables')}
            describe={(table) => ({ label: tableWords.label(t, table) })}
            value={filter.table}
            onChange={(table) => setFilter({ ...filter, table })}
          />
          <DateRangePicker
            value={filter.range}
            onChange={(range) => setFilter({ ...filter, range })}
          />
          {data && pull.isPending && (
            <span role="status" className="flex items-center gap-2 text-foreground-muted">
              <Spinner size="sm" />
              {t('admin.audit.pulling')}
            </span>
          )}
        </>
      }
    >
      {data && pull.error && (
        <ErrorState
          variant="compact"
          message={t('admin.audit.pullFailed')}
          onRetry={() => void pull.refetch()}
        />
      )}
      <ReadView read={joinedRead([page, pull], data)}>
        {({ items }) =>
          items.length > 0 ? (
            <ul>
              {items.map((row) => (
                <AuditEvent key={row.id} row={row} author={authorOf(row.changed_by)} />
              ))}
            </ul>
          ) : (
            <EmptyState
              icon="history"
              title={t(hasAny ? 'common.nothingFound' : 'admin.audit.empty')}
              description={t(hasAny ? 'admin.common.noMatchHint' : 'admin.audit.emptyHint')}
              className="py-12"
            />
          )
        }
      </ReadView>
      <ListPager paging={page.paging} />
    </AdminPageShell>
  );
}

interface ColumnFilterProps {
  /**
   * Undefined while the page holds its data back; the select then offers only the entry for all.
   */
  values: readonly string[] | undefined;
  /**
   * Also the last part of the translation key for the select's accessible name.
   */
  column: 'changed_by' | 'table_name';
  allLabel: string;
  /**
   * The label it gives is what the options are sorted by, not the raw value.
   */
  describe: (value: string) => Omit<SelectOption, 'value'>;
  /**
   * An empty string selects the entry for all, which has that as its value.
   */
  value: string;
  onChange: (value: string) => void;
}

/** Offers the values that occur in one column of the log. */
function ColumnFilter({
  values = [],
  column,
  allLabel,
  describe,
  value,
  onChange,
}: ColumnFilterProps) {
  const { t } = useTranslation();
  // Only these options are sorted below. The entry for all is put before them afterwards, so it
  // stays first whatever its label is in the current language.
  const options = values.map((each) => ({ value: each, ...describe(each) }));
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
