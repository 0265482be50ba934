/*
 * Decides what a metric's page shows: a notice without a page, a lock when data is withheld, or
 * the range control above a scrolling body. The raw result becomes one `MetricView`, which the
 * chart, tiles, values and notes share. The chart is keyed by timeframe and offset, so another
 * range starts it without a scrub position or an open night.
 */
import type { MetricDetailEntry, MetricDetailResult } from '@shared/activity/metric-detail';
import { resolveMetricDetailPage } from '@shared/metrics/display';
import type { MetricTimeframeId } from '@shared/metrics/timeframes';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, NoticeState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { WORKSPACE_EMBEDS } from '@/features/registry';
import { buildMetricView, type MetricQuestion } from '../../lib/metric-view';
import { MeasurementTiles } from './measurement-tiles';
import { MetricChart } from './metric-chart';
import { Explainer, ReachNotes } from './metric-notes';
import { MetricValuesSection } from './metric-values-section';
import { RangeControl } from './range-control';

export interface MetricDetailProps extends MetricQuestion {
  clientId: string;
  data: MetricDetailResult | undefined;
  error: Error | null;
  onTimeframeChange: (next: MetricTimeframeId) => void;
  onOffsetChange: (next: number) => void;
  onRetry: () => void;
  onOpenKey: (metricKey: string) => void;
  onOpenSessions?: (() => void) | undefined;
  /**
   * Left out, the values section has no button for a new entry; without `onDeleteEntry` its rows
   * get no delete action.
   */
  onLogEntry?: ((metricKey: string) => void) | undefined;
  onDeleteEntry?: ((entry: MetricDetailEntry) => void) | undefined;
}

/** The same page for every metric; only the chart and the list of values differ by profile. */
export function MetricDetail(props: MetricDetailProps) {
  const { metricKey, data, error, goalValue, timeframeId, offset } = props;
  const { t } = useTranslation();
  const { sleepPerformance: SleepPerformance } = WORKSPACE_EMBEDS;
  // Kept here because `MetricValuesSection` unmounts while there is no view: an open list and its
  // number of steps outlast the loading of another range.
  const [valuesOpen, setValuesOpen] = useState(false);
  const [revealed, setRevealed] = useState(1);
  // Without data the view is undefined, which the body reads as loading or failed. The
  // dependencies are single fields, as the question object is new on each render.
  const view = useMemo(
    () => data && buildMetricView(data, { metricKey, timeframeId, offset, goalValue }),
    [data, metricKey, timeframeId, offset, goalValue],
  );

  // Once data is there, its `profileId` decides; before that the shared display rules judge the
  // key, so a metric without a page needs no wait. This and the next return stand below the hooks,
  // which React must meet in the same order on each render.
  if (data ? data.profileId === null : !resolveMetricDetailPage(metricKey)) {
    const action = props.onOpenSessions && (
      <Button variant="secondary" onClick={props.onOpenSessions}>
        {t('clients.metricDetail.openSessions')}
      </Button>
    );
    return <NoticeState icon="pulse" title={t('clients.metricDetail.noPage')} action={action} />;
  }
  if (data?.withheld) {
    // Any consent other than `unknown` reads as not shared, so a result withheld for another
    // reason gets that text too.
    const verdict = data.consent === 'unknown' ? 'unknown' : 'notShared';
    return <EmptyState icon="lock" title={t(`clients.metricDetail.withheld.${verdict}`)} />;
  }

  // The control stays while another range loads, and the height is fixed, so nothing jumps.
  return (
    <div data-metric-page className="flex h-[min(680px,72vh)] flex-col gap-3">
      <RangeControl {...props} series={view?.series} />
      <div className="-mx-4 flex min-h-0 flex-1 flex-col gap-4 overflow-y-auto px-4 [scrollbar-gutter:stable]">
        {error && (
          <ErrorState
            variant={view ? 'compact' : 'default'}
            title={t('clients.metricDetail.loadFailed')}
            error={error}
            onRetry={props.onRetry}
          />
        )}
        {!view && !error && <LoadingState />}
        {view && (
          <>
            <MetricChart
              key={`${timeframeId} ${offset}`}
              clientId={props.clientId}
              view={view}
              metricKey={metricKey}
            />
            {view.data.pageId === 'body_measurements' && (
              <MeasurementTiles view={view} onOpenKey={props.onOpenKey} />
            )}
            {SleepPerformance && view.data.pageId === 'sleep' && (
              <SleepPerformance clientId={props.clientId} />
            )}
            <Explainer metricKey={view.subject.metricKey} />
            <MetricValuesSection
              view={view}
              open={valuesOpen}
              revealed={revealed}
              onToggle={() => setValuesOpen(!valuesOpen)}
              onMore={() => setRevealed(revealed + 1)}
              onLogEntry={props.onLogEntry}
              onDeleteEntry={props.onDeleteEntry}
            />
            <ReachNotes view={view} />
          </>
        )}
      </div>
    </div>
  );
}
