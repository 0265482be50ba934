/*
 * Lays out one client's landing view and feeds its parts from one set of reads. The outer
 * component puts the phase notice outside the contract wrapper and mounts the inner one with the
 * contract id that the wrapper hands over. The inner one calls useCockpitReads once and passes the
 * results to the timeframe control, the feed, the rail and the card grid, so that they agree on
 * the period. A change of timeframe goes back through reads.setSelection. A single metric key in
 * state, set from the tiles or the cards, decides what the metric dialog shows.
 */
import { useState } from 'react';
import { AfterFirstScreenful } from '@/components/layout/after-first-screenful';
import { WithWorkspaceContract } from '@/components/with-workspace-contract';
import { PhaseExpiryNotice } from '@/features/habits/components/phase-expiry-notice';
import {
  MetricDetailDialog,
  type MetricDetailDialogProps,
} from '@/features/metrics/components/metric-detail-dialog';
import { useHealthConsent } from '@/features/metrics/hooks/use-health-consent';
import { combineReads } from '@/lib/query/read-state';
import { StartsQueries } from '@/lib/query/starts-queries';
import { useCockpitReads } from '../hooks/use-cockpit-reads';
import type { OpenPanel } from '../lib/open-panel';
import { DomainCardGrid, DomainCardQueries } from './cards/domain-card-grid';
import { ActivityFeed } from './feed/activity-feed';
import { Held, HeldInBackground, type HeldProps } from './held';
import { useIsOffered, WithOfferedPanels } from './panel-links';
import { StatusRail, type StatusRailProps } from './rail/status-rail';
import { TrainerMetrics } from './tiles/trainer-metrics';
import { TimeframeScoper } from './timeframe-scoper';

export interface ClientCockpitProps {
  clientId: string;
  onOpenPanel: OpenPanel;
  /**
   * Handed on to the rail unchanged, and left undefined where the parent has no way to open a
   * plan.
   */
  onOpenPlan?: StatusRailProps['onOpenPlan'];
  /** A jump is under way: rows loading above its destination would push it away. */
  pauseAutoPaging?: boolean;
}

/** A client's landing view. It only reads; editing is left to the panels that it opens. */
export function ClientCockpit(props: ClientCockpitProps) {
  return (
    <div className="@container px-6 pb-8">
      <div className="pt-3 empty:hidden">
        <PhaseExpiryNotice clientId={props.clientId} />
      </div>
      <WithWorkspaceContract clientId={props.clientId}>
        {({ id }) => <ContractCockpit contractId={id} {...props} />}
      </WithWorkspaceContract>
    </div>
  );
}

/**
 * Takes the contract id as given, so its reads can start on the first render without a check for a
 * missing contract. The default for pauseAutoPaging turns an absent prop into the plain boolean
 * that the feed requires.
 */
function ContractCockpit({
  clientId,
  contractId,
  onOpenPanel,
  onOpenPlan,
  pauseAutoPaging = false,
}: ClientCockpitProps & { contractId: string }) {
  const reads = useCockpitReads(clientId, contractId);
  // While groups carries placeholder data, the feed is given undefined in its place. It then
  // waits, where it would otherwise sort its rows under headers that do not belong to the chosen
  // scope. isSwitching holds the rail and the card grid only, since the feed does its own holding.
  const { phases, rail, comparison, groups, window, isSwitching } = reads;
  // Null means that no metric is chosen. The tiles and the card grid share this setter, and
  // closing the dialog puts null back.
  const [metricKey, openMetric] = useState<string | null>(null);
  // Spread into both DomainCardQueries and DomainCardGrid, so that the queries started early are
  // for the same period as the cards drawn later. If the two were given different values, the
  // early start could be wasted.
  const period = { window, comparison: comparison.data, groups: groups.data };
  return (
    <WithOfferedPanels clientId={clientId}>
      <StartsQueries>
        <DomainCardQueries clientId={clientId} {...period} />
      </StartsQueries>
      <div className="flex flex-wrap items-start justify-between gap-x-6 gap-y-2 border-hairline border-b pt-3 pb-2">
        <TrainerMetrics clientId={clientId} onOpenMetric={openMetric} />
        <TimeframeScoper
          selection={reads.selection}
          onChange={reads.setSelection}
          phases={phases}
          window={window}
          className="ml-auto"
        />
      </div>
      <div className="grid grid-cols-1 border-hairline border-b @min-[820px]:grid-cols-[minmax(0,2fr)_minmax(340px,1fr)]">
        <ActivityFeed
          clientId={clientId}
          contractId={contractId}
          scope={reads.scope}
          groups={groups.isPlaceholderData ? undefined : groups.data?.groups}
          groupsRead={groups}
          pauseAutoPaging={pauseAutoPaging}
          onOpenPanel={onOpenPanel}
          className="min-w-0 pb-6 @min-[820px]:pr-6"
        />
        <Held when={isSwitching}>
          <StatusRail
            clientId={clientId}
            rail={rail.data}
            comparison={comparison.data}
            isLoading={rail.isLoading || comparison.isLoading}
            error={rail.error}
            onRetry={combineReads(rail, comparison).refetch}
            onOpenPanel={onOpenPanel}
            onOpenPlan={onOpenPlan}
            className="border-hairline @min-[820px]:border-l @min-[820px]:pl-6"
          />
        </Held>
      </div>
      <AfterFirstScreenful hasContent={!groups.isLoading && !rail.isLoading}>
        <HeldWhileShared when={isSwitching} clientId={clientId}>
          <DomainCardGrid
            clientId={clientId}
            contractId={contractId}
            {...period}
            rail={rail.data}
            comparisonRead={comparison}
            groupsRead={groups}
            onOpenPanel={onOpenPanel}
            onOpenMetric={openMetric}
          />
        </HeldWhileShared>
      </AfterFirstScreenful>
      <MetricDialog
        clientId={clientId}
        metricKey={metricKey}
        onClose={() => openMetric(null)}
        onOpenPanel={onOpenPanel}
      />
    </WithOfferedPanels>
  );
}

/** What a client has withdrawn must not stay on screen for longer than its neighbours. */
function HeldWhileShared({ clientId, ...held }: HeldProps & { clientId: string }) {
  // Read here and not in the cockpit itself, so that a change of consent renders this wrapper and
  // not the whole view.
  const { state: consent } = useHealthConsent(clientId);
  // One withdrawn entry is enough to make the hold urgent; with an empty set the grid is held in
  // the ordinary way.
  return <HeldInBackground {...held} isUrgent={consent.withdrawn.size > 0} />;
}

/**
 * Splits off onOpenPanel, which the metric dialog does not take, and passes the remaining props
 * through untouched.
 */
function MetricDialog({
  onOpenPanel,
  ...dialog
}: MetricDetailDialogProps & Pick<ClientCockpitProps, 'onOpenPanel'>) {
  // Closes first, which sets the metric key back to null, so the dialog does not stay open over
  // the panel that it leads to.
  const openSessions = () => {
    dialog.onClose();
    onOpenPanel('workoutSessions');
  };
  // Where the sessions panel is not offered to this client, the dialog gets undefined for its
  // handler instead of one that leads nowhere.
  const isOffered = useIsOffered();
  return (
    <MetricDetailDialog
      {...dialog}
      onOpenSessions={isOffered('workoutSessions') ? openSessions : undefined}
    />
  );
}
