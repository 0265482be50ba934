/*
 * Shows how much time staff spent over a chosen number of days, split by person, feature area,
 * client and day or week. The page component wraps the report in the leads check; the report holds
 * the range and bucket in state and passes both to the activity query. Once rows arrive, a further
 * component groups that one set of rows in several ways for the tiles, tables and chart, so they
 * all describe the same data. Durations travel as seconds and become hours only for display.
 */
import type { StaffActivityResult } from '@shared/analytics/staff-reports';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { MiniLineChart } from '@/components/charts';
import { ReadView } from '@/components/read-view';
import { RangeSelect } from '@/components/report/range-select';
import { CardRow, ReportPage, TileRow } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { Card } from '@/components/ui/card';
import { EmptyState } from '@/components/ui/empty-state';
import { KpiTile } from '@/components/ui/kpi-tile';
import { Select } from '@/components/ui/select';
import { useStaffActivity } from '@/features/analytics/hooks/use-staff-analytics';
import { openClient } from '@/features/dashboards/lib/open-client';
import { useLocalToday } from '@/hooks/use-client-day';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { enumLabel } from '@/lib/enum-label';
import { formatHours } from '@/lib/figures';
import { formatDayMonth } from '@/lib/format/dates';
import { NO_VALUE } from '@/lib/format/numbers';
import { LeadsOnly } from '../components/leads-only';
import { rangeFromDays, secondsOf, timeBy, timeline } from '../lib/team-activity';

/**
 * The day counts offered in the range selector. The initial state of 7 is one of them, so the
 * selector starts on a listed option; keep the two in step when changing this list.
 */
const RANGE_OPTIONS = [7, 14, 30];
/**
 * The const assertion keeps the literal values, from which Bucket is derived as 'day' | 'week'.
 * Without it Bucket would widen to string. A new value also needs a label under buckets and a
 * branch in the select's change handler.
 */
const BUCKET_OPTIONS = ['day', 'week'] as const;
type Bucket = (typeof BUCKET_OPTIONS)[number];

/**
 * One group as timeBy returns it. The code here relies on its id, its seconds and the rows that
 * went into it.
 */
type Entry = ReturnType<typeof timeBy>[number];

/**
 * The query hook sits in the child and not here, so it runs only if LeadsOnly renders its
 * children. Moving it up into this component would start the request before that check.
 */
export function TeamActivityPage() {
  return (
    <LeadsOnly>
      <TeamActivity />
    </LeadsOnly>
  );
}

function TeamActivity() {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.teamActivity' });
  const [days, setDays] = useState(7);
  const [bucket, setBucket] = useState<Bucket>('day');
  // The range is worked out anew on each render from the day count and the local date, so a change
  // of either, or of the bucket, gives the query new arguments. useLocalToday is itself a hook; it
  // may stand inside the argument because it is called on every render.
  const activity = useStaffActivity({ from: rangeFromDays(days, useLocalToday()), bucket });

  // A select hands back a plain string, so the change handler maps it onto the Bucket type: 'week'
  // stays 'week' and any other value becomes 'day'.
  const actions = (
    <>
      <RangeSelect options={RANGE_OPTIONS} value={days} onChange={setDays} />
      <div className="w-36">
        <Select
          aria-label={t('bucket')}
          options={BUCKET_OPTIONS.map((value) => ({ value, label: t(`buckets.${value}`) }))}
          value={bucket}
          onChange={({ target }) => setBucket(target.value === 'week' ? 'week' : 'day')}
        />
      </div>
    </>
  );
  // The controls are passed to the page and not placed inside ReadView, so they don't depend on
  // the state of the read, and the range can still be changed when the current one holds no rows.
  // Hours is mounted only with at least one row.
  return (
    <ReportPage title={t('title')} subtitle={t('subtitle')} actions={actions}>
      <ReadView read={activity}>
        {({ rows }) =>
          rows.length === 0 ? (
            <EmptyState
              icon="clock"
              title={t('emptyTitle')}
              description={t('emptyDesc')}
              className="py-12"
            />
          ) : (
            <Hours rows={rows} bucket={bucket} />
          )
        }
      </ReadView>
    </ReportPage>
  );
}

/**
 * Needs the unprefixed translator, unlike its parent, because it also looks up common.client and
 * passes t to enumLabel. That is why the keys here are written out in full.
 */
function Hours({ rows, bucket }: { rows: StaffActivityResult['rows']; bucket: Bucket }) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  // The same rows grouped by three different fields. Staff and clients become table rows and tile
  // counts, whereas the areas become table columns, so the columns follow the data in the range
  // and are not a fixed list.
  const [staff, clients, areas] = [
    timeBy(rows, 'user_id'),
    timeBy(rows, 'client_id'),
    timeBy(rows, 'feature_area'),
  ];

  // Builds the columns for both tables, which differ only in the header of the first one. The
  // order is name, one column per area, then the total. The name cell resolves staff and client
  // ids through the same resolver.
  const columns = (header: string): ReportColumn<Entry>[] => [
    { header, cell: ({ id }) => nameOf(id) },
    ...areas.map(({ id: area }) => ({
      header: enumLabel(t, 'featureArea', area),
      className: 'text-foreground-muted',
      // An entry covers one person or client across several areas, so its own rows are narrowed to
      // this column's area before they are added up. A result of 0 shows the NO_VALUE placeholder,
      // while 5400 goes to formatHours.
      cell(entry: Entry) {
        const seconds = secondsOf(entry.rows.filter((row) => row.feature_area === area));
        return seconds > 0 ? formatHours(seconds) : NO_VALUE;
      },
    })),
    {
      header: t('analytics.teamActivity.total'),
      // Uses the seconds the group already carries and not a sum of the area cells, so it doesn't
      // depend on which area columns are drawn.
      cell: ({ seconds }) => formatHours(seconds),
      className: 'font-semibold',
    },
  ];

  // The chart plots hours so that its axis is scaled in them, and formatValue turns each value
  // back into seconds for formatHours: 5400 s is plotted as 1.5 and formatted from 5400 again. The
  // client card is left out when the grouping by client is empty, which the rows check in the
  // parent doesn't rule out. Only client rows can be opened; the staff table has no onOpen.
  return (
    <>
      <TileRow>
        <KpiTile
          icon="clock"
          label={t('analytics.teamActivity.total')}
          value={formatHours(secondsOf(rows))}
        />
        <KpiTile icon="users" label={t('analytics.teamActivity.staff')} value={staff.length} />
        <KpiTile icon="user" label={t('analytics.teamActivity.clients')} value={clients.length} />
      </TileRow>
      <CardRow>
        <Card icon="users" title={t('analytics.teamActivity.byStaff')}>
          <ReportTable
            columns={columns(t('analytics.teamActivity.member'))}
            rows={staff}
            rowKey={({ id }) => id}
          />
        </Card>
      </CardRow>
      <CardRow>
        <Card icon="chart-line" title={t(`analytics.teamActivity.buckets.${bucket}`)}>
          <MiniLineChart
            label={t(`analytics.teamActivity.buckets.${bucket}`)}
            points={timeline(rows, bucket).map(({ day, seconds }) => ({
              label: formatDayMonth(day),
              value: seconds / 3600,
            }))}
            formatValue={(hours) => formatHours(hours * 3600)}
            color="var(--color-info-ink)"
            height={140}
            fill
            showXLabels
            showYLabels
          />
        </Card>
      </CardRow>
      {clients.length > 0 && (
        <CardRow>
          <Card icon="user" title={t('analytics.teamActivity.byClient')}>
            <ReportTable
              columns={columns(t('common.client'))}
              rows={clients}
              rowKey={({ id }) => id}
              onOpen={({ id }) => openClient(id, nameOf(id))}
            />
          </Card>
        </CardRow>
      )}
    </>
  );
}
