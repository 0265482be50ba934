/*
 * Maps each pack domain to a component that runs the domain's query and hands the payload to its
 * view. Domains that depend on a timeframe are built by a factory from a key function, a loader
 * and a view, while the others read by client alone and ignore the selection. They share one
 * helper that draws the view once there is data and a fallback until then. The load and
 * consistency tabs call the same pillars hook for the client, and each takes its own part of the
 * result.
 */
import type { IpcResponse } from '@shared/core/ipc-response';
import { type TimeframeSelection, timeframeKey } from '@shared/days/timeframe';
import type { ComponentType, ReactNode } from 'react';
import { useHealthConsent } from '@/features/metrics/hooks/use-health-consent';
import { withheldCategories } from '@/features/metrics/lib/health-consent-state';
import { todayLocalKey } from '@/lib/format/dates';
import { ipc } from '@/lib/ipc';
import { type QueryKey, queryKeys } from '@/lib/query/keys';
import { type PackDomainQuery, usePackDomain } from '../hooks/use-pack-domain';
import { useErholung, usePillars } from '../hooks/use-pack-reads';
import type { PackDomain } from '../lib/pack-domains';
import { InsightsDigestDomain } from './digest/insights-digest-domain';
import { InsightsAdherenceDomain } from './insights-adherence-domain';
import { InsightsBehaviourDomain } from './insights-behaviour-domain';
import { InsightsNutritionDomain } from './nutrition/insights-nutrition-domain';
import { PackDomainFallback } from './pack-domain-fallback';
import { InsightsCrossDomainDomain } from './patterns/insights-cross-domain-domain';
import { InsightsBelastungDomain } from './pillars/insights-belastung-domain';
import { InsightsErholungDomain } from './pillars/insights-erholung-domain';
import { InsightsRiverezuDomain } from './pillars/insights-riverezu-domain';
import { InsightsTrainingDomain } from './training/insights-training-domain';

interface TabProps {
  clientId: string;
  selection: TimeframeSelection;
}

/**
 * `show` runs only when `data` is there, so the views never have to handle a missing payload. Data
 * decides before any status does: a query that still holds a payload keeps its view. The comma in
 * `<Payload,>` is needed because a .tsx parser would otherwise read the type parameter as a JSX
 * tag.
 */
const withPayload = <Payload,>(
  query: PackDomainQuery<Payload>,
  show: (pack: Payload) => ReactNode,
) => (query.data ? show(query.data) : <PackDomainFallback query={query} />);

/** A tab that sends the selection. The server resolves it, in the client's time zone. */
function periodTab<Payload>(
  key: (clientId: string, selection: string) => QueryKey,
  load: (
    clientId: string,
    selection: TimeframeSelection,
    today: string,
  ) => Promise<IpcResponse<Payload>>,
  View: ComponentType<{ pack: Payload; clientId: string }>,
) {
  // Call the factory at module level only. Each call returns a new component type, so a call
  // during render would make React remount the tab every time and lose its state.
  return function PeriodTab({ clientId, selection }: TabProps) {
    // The selection goes into the key as a string, which gives each timeframe its own cache entry.
    // The loader gets the selection itself and reads today's date when it runs, not when the tab
    // renders.
    const query = usePackDomain(
      key(clientId, timeframeKey(selection)),
      () => load(clientId, selection, todayLocalKey()),
      Boolean(clientId),
    );
    return withPayload(query, (pack) => <View pack={pack} clientId={clientId} />);
  };
}

/**
 * Only the pillars query decides between view and fallback. The recovery payload is an extra: it
 * is passed as undefined until it arrives, and the view accepts that.
 */
function LoadTab({ clientId }: TabProps) {
  const recovery = useErholung(clientId);
  const { state: consent } = useHealthConsent(clientId);
  const withheld = withheldCategories(consent, ['activity']);
  return withPayload(usePillars(clientId), ({ belastung }) => (
    <InsightsBelastungDomain pack={belastung} erholung={recovery.data} withheld={withheld} />
  ));
}

function ConsistencyTab({ clientId }: TabProps) {
  return withPayload(usePillars(clientId), ({ riverezu }) => (
    <InsightsRiverezuDomain pack={riverezu} />
  ));
}

function RecoveryTab({ clientId }: TabProps) {
  return withPayload(useErholung(clientId), (pack) => <InsightsErholungDomain pack={pack} />);
}

function BehaviourTab({ clientId }: TabProps) {
  const query = usePackDomain(
    queryKeys.clients.insightsBehaviour(clientId),
    () => ipc.analytics.getStaffBehaviourInsights(clientId),
    Boolean(clientId),
  );
  return withPayload(query, (pack) => <InsightsBehaviourDomain pack={pack} />);
}

const keys = queryKeys.clients;
const server = ipc.analytics;

/**
 * The `Record` type makes the compiler demand an entry for each `PackDomain`, so a new domain
 * can't be left without a tab. The loaders are handed over detached from `server` and called as
 * plain functions, so they must not rely on `this`.
 */
const TABS: Readonly<Record<PackDomain, ComponentType<TabProps>>> = {
  training: periodTab(
    keys.insightsTraining,
    server.getStaffTrainingInsights,
    InsightsTrainingDomain,
  ),
  nutrition: periodTab(
    keys.insightsNutrition,
    server.getStaffNutritionInsights,
    InsightsNutritionDomain,
  ),
  adherence: periodTab(
    keys.insightsAdherence,
    server.getStaffAdherenceInsights,
    InsightsAdherenceDomain,
  ),
  cross: periodTab(
    keys.insightsCrossDomain,
    server.getStaffCrossDomainInsights,
    InsightsCrossDomainDomain,
  ),
  belastung: LoadTab,
  riverezu: ConsistencyTab,
  erholung: RecoveryTab,
  behaviour: BehaviourTab,
  digest: periodTab(keys.insightsSummary, server.getStaffInsightsSummary, InsightsDigestDomain),
};

/** One tab of the pack with its query, which runs only while the tab is shown. */
export function PackTab({ domain, ...props }: TabProps & { domain: PackDomain }) {
  // The entries are distinct component types, so a change of domain unmounts the old tab together
  // with its local state.
  const Tab = TABS[domain];
  return <Tab {...props} />;
}
