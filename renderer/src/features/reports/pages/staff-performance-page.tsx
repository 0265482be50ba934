/*
 * Compares trainers or managers over a chosen number of days, for those whom LeadsOnly lets
 * through. One range drives two reads, and the selected tab decides whose loading state, error and
 * table are shown.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { RangeSelect } from '@/components/report/range-select';
import { ReportPage } from '@/components/report/report-layout';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { TabStrip } from '@/components/ui/tabs';
import {
  useStaffComparison,
  useStaffManagers,
} from '@/features/analytics/hooks/use-staff-analytics';
import { LeadsOnly } from '../components/leads-only';
import { ManagerTable } from '../components/manager-table';
import { TrainerComparison } from '../components/trainer-comparison';

const RANGE_OPTIONS = [7, 14, 30, 60, 90];
const TABS = ['trainers', 'managers'] as const;
const PREFIX = { keyPrefix: 'analytics.staffPerformance' } as const;

/**
 * The hooks sit in a separate component so that they run only once LeadsOnly renders its children.
 * Calling them here would start the requests for people who are then turned away.
 */
export function StaffPerformancePage() {
  return (
    <LeadsOnly>
      <StaffPerformance />
    </LeadsOnly>
  );
}

function StaffPerformance() {
  const { t } = useTranslation(undefined, PREFIX);
  const [tab, setTab] = useState<(typeof TABS)[number]>('trainers');
  const [days, setDays] = useState(30);
  const comparison = useStaffComparison(days);
  const summary = useStaffManagers(days);
  // Both reads are made whichever tab is open, but only the open tab's state is taken here. A
  // failure of the managers' read therefore stays hidden while trainers are shown, and a retry
  // repeats just the visible read.
  const { error, isPending, isFetching, refetch } = tab === 'trainers' ? comparison : summary;

  return (
    <ReportPage
      title={t('title')}
      subtitle={t('subtitle')}
      actions={<RangeSelect options={RANGE_OPTIONS} value={days} onChange={setDays} />}
    >
      <TabStrip
        tabs={TABS.map((id) => ({ id, label: t(`tabs.${id}`) }))}
        value={tab}
        onChange={setTab}
        className="pt-3"
      />
      {isPending && (
        <LoadingState icon="user-group-2" message={t('loading')} className="h-auto py-12" />
      )}
      {error && (
        <ErrorState
          variant="compact"
          error={error}
          onRetry={refetch}
          retryDisabled={isFetching}
          className="my-4"
        />
      )}
      {tab === 'trainers' && comparison.isSuccess && (
        <TrainerComparison
          trainers={comparison.data.trainers}
          benchmarks={comparison.data.benchmarks}
        />
      )}
      {tab === 'managers' && summary.isSuccess && <ManagerTable managers={summary.data.managers} />}
    </ReportPage>
  );
}
