/*
 * Summarises a plan in a few small lines under its name. The workout and supplement versions read
 * the plan's child rows and turn them into a common line shape, which one shared component renders
 * with its loading and failure states. The nutrition version reads no rows: it resolves the daily
 * targets from the plan's own data for a given day.
 */
import { isFiniteNumber, isText } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import { resolveDailyTargets, toDateKey } from '@shared/nutrition/plan-data';
import type { TableRow } from '@shared/sdk/table-row';
import { useTranslation } from 'react-i18next';
import { Spinner } from '@/components/ui';
import { RRuleViewer } from '@/components/ui/rrule';
import { doseLanguage, supplementDoseLine } from '@/features/supplements/lib/dose-line';
import { currentDays, onlyDate } from '@/features/workouts/lib/plan-rows';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { formatDayMonth, formatNumber } from '@/lib/format';
import { whereEquals } from '@/lib/query/filters';

interface PlanSummaryProps {
  planId: string;
  anchorDay: string | null;
}

interface SummaryLine {
  readonly id: string;
  /**
   * Loosely typed on purpose of the rows' shape: empty, missing or non-text facts may be passed
   * in, and they are filtered out when the line is drawn.
   */
  readonly facts: readonly unknown[];
  readonly rule: string | null | undefined;
}

/**
 * The filter and sort order for the rows that belong to one plan. The const assertion keeps the
 * direction as the literal 'ASC' instead of widening it to string.
 */
const childrenOf = (field: string, planId: string, orderBy: string) =>
  ({ filters: [whereEquals(field, planId)], orderBy, orderDir: 'ASC' }) as const;

export function WorkoutPlanSummary({ planId, anchorDay }: PlanSummaryProps) {
  const read = useCompletePlanRows(
    'workouts',
    childrenOf('workout_plan_id', planId, 'id'),
    Boolean(planId),
  );
  // Stays undefined until the rows have arrived, which the shared component tells apart from an
  // empty list. The count shown is that of the days left by currentDays, not of all the rows read.
  const lines =
    read.data &&
    currentDays(read.data.items).map(({ id, name, specific_dates, scheduled_time, rrule }) => ({
      id,
      facts: [name, onlyDate(specific_dates), scheduled_time],
      rule: rrule,
    }));
  return <Summary countKey="workoutsCount" read={read} lines={lines} anchorDay={anchorDay} />;
}

export function SupplementPlanSummary({ planId, anchorDay }: PlanSummaryProps) {
  const read = useCompletePlanRows(
    'supplementPlanItems',
    // As the plan's editor lists them.
    childrenOf('plan_id', planId, 'name'),
    Boolean(planId),
  );
  const language = doseLanguage(useTranslation().i18n.language);
  const lines = read.data?.items.map((item) => {
    // The whole line: the strength alone would read as the dose of someone who takes two capsules.
    const { line } = supplementDoseLine({ ...item, amount: finiteOrNull(item.amount) }, language);
    // The scheduled times are spread into the facts, so an item with two times shows both after
    // its dose, and one with an empty list adds nothing.
    return {
      id: item.id,
      facts: [item.name, line, ...jsonList(item.scheduled_times)],
      rule: item.rrule_string,
    };
  });
  return <Summary countKey="supplementsCount" read={read} lines={lines} anchorDay={anchorDay} />;
}

interface SummaryProps {
  countKey: 'workoutsCount' | 'supplementsCount';
  read: { readonly isLoading: boolean; readonly isError: boolean };
  lines: readonly SummaryLine[] | undefined;
  anchorDay: string | null;
}

/**
 * Counts all the lines but draws the first two, so five workouts read as a count of five above two
 * rows. Facts such as 'Push', null and '07:30' are joined as 'Push · 07:30'. An error takes
 * precedence over lines that are still at hand, and an empty list gives a count of zero instead of
 * the unavailable text.
 */
function Summary({ countKey, read, lines, anchorDay }: SummaryProps) {
  const { t } = useTranslation();
  if (read.isLoading) return <Spinner size="sm" />;
  return (
    <div className="min-w-0 text-2xs text-foreground-muted">
      {read.isError || !lines ? (
        t('clients.planList.summaryUnavailable')
      ) : (
        <>
          <p>{t(`clients.planList.${countKey}`, { count: lines.length })}</p>
          {lines.slice(0, 2).map(({ id, facts, rule }) => (
            <p key={id} className="flex gap-2">
              <span className="truncate">
                {facts.filter((fact) => isText(fact) && fact.trim()).join(' · ')}
              </span>
              {rule && <RRuleViewer variant="inline" value={rule} anchorDay={anchorDay} />}
            </p>
          ))}
        </>
      )}
    </div>
  );
}

/**
 * Each entry holds the field in the resolved targets, the key of its label and its unit. The order
 * here is the order on screen.
 */
const TARGETS = [
  ['calories', 'calories', 'kcal'],
  ['protein_g', 'protein', 'g'],
  ['carbs_g', 'carbs', 'g'],
  ['fat_g', 'fat', 'g'],
] as const;

interface NutritionPlanSummaryProps {
  plan: Pick<TableRow<'nutrition_plans'>, 'data' | 'start_date'>;
  day: string | Date;
}

export function NutritionPlanSummary({ plan, day }: NutritionPlanSummaryProps) {
  const { t } = useTranslation();
  const targets = resolveDailyTargets(plan.data, day, plan.start_date ?? null);
  // An empty array makes flatMap drop a target that isn't a finite number, so a plan with just
  // protein_g at 150 shows one entry ending in '150 g'. When none is left, the joined text is
  // empty and the text for no targets takes its place.
  const values = TARGETS.flatMap(([field, label, unit]) => {
    const value = targets?.[field];
    return isFiniteNumber(value)
      ? `${t(`dayTemplates.${label}`)} ${formatNumber(value)} ${unit}`
      : [];
  });
  return (
    <div className="text-2xs text-foreground-muted">
      <p>{t('clients.planList.targetsFor', { date: formatDayMonth(toDateKey(day) ?? day) })}</p>
      <p className="figures">{values.join(' · ') || t('clients.planList.noTargets')}</p>
    </div>
  );
}
