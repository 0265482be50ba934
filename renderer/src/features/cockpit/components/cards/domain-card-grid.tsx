/*
 * Lays out the cockpit's seven domain cards and decides which period, data and loading state each
 * one gets. The period comes from the loaded results if there are any, otherwise from the selected
 * window, and is narrowed to a scope that leaves out periods without days. `DomainCardQueries` and
 * `DomainCardGrid` derive that scope in the same way, so that the queries started early are the
 * ones the cards ask for later. Comparison, groups and rail come in as props, whereas nutrition,
 * habits, goals and surveys also have queries by scope.
 */
import type {
  AdherenceComparisonCard,
  ComparisonRailResult,
} from '@shared/activity/comparison-rail';
import type { ActivityPeriodGroupsResult } from '@shared/activity/period-groups';
import type { StatusRailResult } from '@shared/activity/status-rail';
import type { ComparisonWindow } from '@shared/analytics/comparison-window';
import { useTranslation } from 'react-i18next';
import { formatDayRange } from '@/lib/period-captions';
import { combineReads, type ReadState } from '@/lib/query/read-state';
import {
  type DomainScope,
  useDomainGoals,
  useDomainHabits,
  useDomainNutrition,
  useDomainSurveys,
} from '../../hooks/use-domain-data';
import type { OpenPanel } from '../../lib/open-panel';
import { emptyWindowText } from '../../lib/timeframe-window';
import { GoalsDomainCard } from './goals-domain-card';
import { HabitsDomainCard } from './habits-domain-card';
import { MetricsDomainCard } from './metrics-domain-card';
import { NutritionDomainCard } from './nutrition-domain-card';
import { SupplementsDomainCard } from './supplements-domain-card';
import { SurveysDomainCard } from './surveys-domain-card';
import { WorkoutDomainCard } from './workout-domain-card';

interface DomainPeriodProps {
  clientId: string;
  window: ComparisonWindow | null;
  comparison: ComparisonRailResult | undefined;
  groups: ActivityPeriodGroupsResult | undefined;
}

/**
 * Each result comes apart from its read state: the data may be `undefined`, and the read state
 * tells a card whether that means loading or failure.
 */
export interface DomainCardGridProps extends DomainPeriodProps {
  contractId: string;
  rail: StatusRailResult | undefined;
  comparisonRead: ReadState;
  groupsRead: ReadState;
  onOpenPanel: OpenPanel;
  onOpenMetric: (metricKey: string) => void;
}

/** Of the figures shown, if there are any. */
const periodOf = ({ groups, comparison, window }: DomainPeriodProps) =>
  groups?.window ?? comparison?.window ?? window;

/** A phase that hasn't begun has no days, and so no figures; the same holds for days still unknown. */
function scopeOf(props: DomainPeriodProps): DomainScope {
  // Results that cover another window than the selected one win, so the cards' own queries match
  // the figures beside them.
  const days = periodOf(props);
  // A period of length 0 and a period of `null` both end as `undefined` here; `DomainCardGrid`
  // tells them apart again through `periodOf`.
  return { clientId: props.clientId, window: days && days.length > 0 ? days : undefined };
}

/**
 * Starts the cards' queries while the first screenful is drawn, so that the cards have their figures
 * once they are drawn themselves.
 */
export function DomainCardQueries(props: DomainPeriodProps): null {
  // The results are dropped on purpose, since the calls matter only for starting the queries. A
  // card that gets a new query by scope needs its hook here too, or it starts loading only when it
  // is drawn.
  const scope = scopeOf(props);
  useDomainNutrition(scope);
  useDomainHabits(scope);
  useDomainGoals(scope);
  useDomainSurveys(scope);
  return null;
}

/** Each card queries for itself, so that a response renders that one alone. */
export function DomainCardGrid(props: DomainCardGridProps) {
  const { clientId, contractId, rail, comparison, comparisonRead, groupsRead, onOpenPanel } = props;
  const { t, i18n } = useTranslation();
  const scope = scopeOf(props);
  // Set only if the period has days. `period` below keeps the empty one as well, which `noDays`
  // depends on.
  const { window } = scope;
  const period = periodOf(props);
  const groups = props.groups?.groups ?? [];

  // Gives `undefined` both before the comparison has loaded and if it has no card for the domain.
  const adherence = (domain: AdherenceComparisonCard['domain']) =>
    comparison?.adherence.find((card) => card.domain === domain);
  const common = {
    windowCaption: window && formatDayRange(window.start, window.end, i18n.language),
    onOpenPanel,
  };
  // Explains a period that is known but empty. With `period` `null` nothing is known yet, and with
  // a length of 7 there are days to show, so both give `undefined`.
  const noDays = period && !window ? t(emptyWindowText(period)) : undefined;
  const compared = { ...common, noDays, read: comparisonRead };
  // `read` must follow the spread to replace the one from `compared`. These cards draw on both
  // results, so they have to wait for both.
  const grouped = { ...compared, read: combineReads(comparisonRead, groupsRead) };
  // Only the workout and supplement cards take period groups, so only they get `grouped`; the
  // others aren't held up by that read. Goals get just `common`: they bring their own read state,
  // and without `noDays` they still show in a phase that hasn't begun. Until the rail has loaded,
  // the unanswered check-ins count as 0.
  return (
    <div className="grid grid-cols-1 gap-x-12 gap-y-8 pt-6 xl:grid-cols-2">
      <NutritionDomainCard
        {...compared}
        scope={scope}
        nutrition={comparison?.nutrition}
        adherence={adherence('nutrition')}
      />
      <WorkoutDomainCard
        {...grouped}
        clientId={clientId}
        contractId={contractId}
        training={comparison?.training}
        adherence={adherence('training')}
        groups={groups}
      />
      <SupplementsDomainCard {...grouped} adherence={adherence('supplement')} groups={groups} />
      <HabitsDomainCard {...compared} scope={scope} />
      <GoalsDomainCard {...common} scope={scope} />
      <SurveysDomainCard
        {...compared}
        scope={scope}
        unansweredCount={rail?.openItems.unansweredSurveys.length ?? 0}
      />
      <MetricsDomainCard
        {...compared}
        clientId={clientId}
        metrics={comparison?.metrics ?? []}
        onOpenMetric={props.onOpenMetric}
      />
    </div>
  );
}
