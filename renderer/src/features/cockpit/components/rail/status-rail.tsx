/*
 * Puts the status rail together from two results: the rail itself, which is required, and the
 * comparison, which may be absent. StatusRail first settles loading and errors, then lays out the
 * comparison cards, the current plans, the latest metrics and the open items in a grid. Clicks
 * travel upwards as panel ids through onOpenPanel, or with a plan id through onOpenPlan. The
 * components below it keep no state of their own; the contract states and the offered panels are
 * read through hooks.
 */
import type { ComparisonRailResult } from '@shared/activity/comparison-rail';
import type { CurrentPlanItem, OpenItems, StatusRailResult } from '@shared/activity/status-rail';
import { isClosed } from '@shared/contracts/contract-changes';
import { daysBetween } from '@shared/days/civil-day';
import { useTranslation } from 'react-i18next';
import { ErrorState, Spinner, UIcon } from '@/components/ui';
import { useContractStates } from '@/hooks/use-client-contracts';
import type { ClientPanelId } from '@/lib/client-panels';
import { cn } from '@/lib/cn';
import { formatCalendarDate } from '@/lib/format';
import type { IconName } from '@/styles/icon-names';
import type { OpenPanel } from '../../lib/open-panel';
import { Note } from '../figures';
import { AdherenceCard, NutritionCard, TrainingCard } from './comparison-cards';
import { LatestMetricsCard } from './latest-metrics-card';
import { RailButton, RailCard } from './rail-card';

type PlanKind = CurrentPlanItem['kind'];

/**
 * Where a click on a plan leads and which icon it has. The Record covers every plan kind, so a new
 * kind doesn't compile until it has an entry.
 */
const PLANS: Readonly<
  Record<PlanKind, { readonly panel: ClientPanelId; readonly icon: IconName }>
> = {
  phase: { panel: 'phases', icon: 'calendar-clock' },
  workout: { panel: 'workoutPlan', icon: 'dumbbell' },
  nutrition: { panel: 'nutritionPlan', icon: 'cutlery' },
  supplement: { panel: 'supplementPlan', icon: 'flask' },
};

export interface StatusRailProps {
  clientId: string;
  rail: StatusRailResult | undefined;
  /**
   * Its absence is neither an error nor a reason to wait: the three comparison cards are left out,
   * and LatestMetricsCard shows the latest values instead.
   */
  comparison: ComparisonRailResult | undefined;
  isLoading: boolean;
  error: Error | null;
  onRetry: () => void;
  onOpenPanel: OpenPanel;
  /** Unfolds it in its panel; without one, only the panel opens. */
  onOpenPlan?: ((panelId: ClientPanelId, planId: string) => void) | undefined;
  className?: string;
}

/** What is configured, what changed and what is open. Every number arrives computed. */
export function StatusRail(props: StatusRailProps) {
  const { clientId, rail, comparison, isLoading, error, onRetry, onOpenPanel, className } = props;
  // The fallback is called with the plan id as its second argument, too, so the type of
  // onOpenPanel has to be compatible with that.
  const { onOpenPlan = onOpenPanel } = props;
  const { t } = useTranslation();
  // A withdrawn consent empties the query before it loads again, which is no failure.
  if (isLoading || !(rail || error)) {
    // Loading comes before the error check, so a load that is reported together with an earlier
    // error shows the spinner, not the error.
    return (
      <div className={cn('flex justify-center py-12', className)}>
        <Spinner size="sm" />
      </div>
    );
  }
  // An error replaces the rail even if there is data. The test for the rail also tells the type
  // checker that it is defined from here on.
  if (error || !rail) {
    return (
      <div className={cn('py-12', className)}>
        <ErrorState title={t('clients.cockpit.railError')} error={error} onRetry={onRetry} />
      </div>
    );
  }
  // The fragment around the comparison cards adds no element, so each card is a grid item of its
  // own and gets its dividing line like the others.
  return (
    <aside
      className={cn(
        'grid grid-cols-1 @min-[2000px]:grid-cols-2 content-start gap-x-6 divide-y divide-hairline',
        className,
      )}
    >
      {comparison && (
        <>
          <AdherenceCard {...comparison} />
          <TrainingCard {...comparison} />
          <NutritionCard {...comparison} />
        </>
      )}
      <CurrentPlansCard clientId={clientId} rail={rail} onOpenPlan={onOpenPlan} />
      <LatestMetricsCard
        clientId={clientId}
        latest={rail.latestMetrics}
        comparison={comparison}
        onOpen={() => onOpenPanel('progress')}
      />
      <OpenItemsCard items={rail.openItems} onOpenPanel={onOpenPanel} />
    </aside>
  );
}

/**
 * Shows one date at most. A start date wins, and the end is then not mentioned; with neither date
 * there is nothing to show.
 */
function PlanTiming({
  plan: { startDate, endDate },
  today,
}: {
  plan: CurrentPlanItem;
  today: string;
}) {
  const { t } = useTranslation();
  if (!startDate && !endDate) return null;
  // The last day itself still counts as running: an end date of today gives 0 and the text for
  // days left, one three days ahead gives 3, and yesterday gives -1 and so "ended". Without an end
  // date the 0 is never seen, because the start date is shown instead.
  const count = endDate ? daysBetween(today, endDate) : 0;
  const left = count < 0 ? t('clients.cockpit.ended') : t('clients.cockpit.daysLeft', { count });
  return (
    <span className="figures text-2xs text-foreground-muted">
      {startDate ? t('clients.cockpit.startsOn', { date: formatCalendarDate(startDate) }) : left}
    </span>
  );
}

/**
 * Stays on screen without plans and says so, unlike the card for open items, which disappears.
 */
function CurrentPlansCard({
  clientId,
  rail,
  onOpenPlan,
}: {
  clientId: string;
  rail: StatusRailResult;
  onOpenPlan: NonNullable<StatusRailProps['onOpenPlan']>;
}) {
  const { t } = useTranslation();
  // The hook returns the states by key; only the values matter here. A single contract that isn't
  // closed is enough to keep the client from counting as a former one.
  const contracts = [...useContractStates(clientId).values()];
  // Until they are read, there are none.
  const isFormerClient = contracts.length > 0 && contracts.every((status) => isClosed({ status }));
  // The key joins kind and id, so that plans of different kinds can't clash if their ids are
  // equal. A plan with an empty name is shown under the text for its kind.
  return (
    <RailCard icon="clipboard" title={t('clients.cockpit.plansTitle')}>
      {rail.currentPlans.length === 0 && <Note>{t('clients.cockpit.noActivePlans')}</Note>}
      {rail.currentPlans.length > 0 && isFormerClient && (
        <Note className="text-warning-ink">{t('clients.cockpit.plansOutlive')}</Note>
      )}
      {rail.currentPlans.map((plan) => (
        <RailButton
          key={`${plan.kind}:${plan.id}`}
          panel={PLANS[plan.kind].panel}
          onClick={() => onOpenPlan(PLANS[plan.kind].panel, plan.id)}
        >
          <UIcon name={PLANS[plan.kind].icon} size={12} className="w-4 text-foreground-muted" />
          <span className="min-w-0 flex-1">
            <span title={plan.name} className="block truncate">
              {plan.name || t(`clients.cockpit.planKind.${plan.kind}`)}
            </span>
            {plan.phase && (
              <span className="block truncate text-2xs text-foreground-subtle">{plan.phase}</span>
            )}
          </span>
          <PlanTiming plan={plan} today={rail.today} />
        </RailButton>
      ))}
    </RailCard>
  );
}

function OpenItemsCard({ items, onOpenPanel }: { items: OpenItems; onOpenPanel: OpenPanel }) {
  const { t } = useTranslation();
  // Each entry holds the bucket, the panel it opens and a text from its first item. The bucket
  // name is used twice, as the field of items and as part of the translation key, so renaming it
  // affects both. The entries are built before the empty ones are filtered out, which is why the
  // first item is read with optional chaining.
  const buckets = (
    [
      [
        'unansweredSurveys',
        'surveys',
        formatCalendarDate(items.unansweredSurveys[0]?.scheduled_date, ''),
      ],
      // The workspace has no task panel.
      ['overdueTasks', 'status', items.overdueTasks[0]?.title],
      ['overdueGoals', 'goals', items.overdueGoals[0]?.title],
    ] as const
  ).filter(([bucket]) => items[bucket].length > 0);
  if (buckets.length === 0) return null;
  // The count covers the whole bucket, while the line below shows only its first item. Three
  // overdue goals and nothing else give one row with the count 3 and the title of the first goal.
  return (
    <RailCard icon="bell" title={t('clients.cockpit.openItemsTitle')}>
      {buckets.map(([bucket, panel, first]) => (
        <RailButton key={bucket} panel={panel} hasChevron onClick={() => onOpenPanel(panel)}>
          <span className="min-w-0 flex-1">
            <span className="block text-warning-ink">
              {t(`clients.cockpit.${bucket}`, { count: items[bucket].length })}
            </span>
            <span className="block truncate text-2xs text-foreground-subtle">{first}</span>
          </span>
        </RailButton>
      ))}
    </RailCard>
  );
}
