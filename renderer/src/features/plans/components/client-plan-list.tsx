/*
 * Shared pieces for a client's plan lists: the switch between overview and full list with its
 * filters, the badge for a plan's status, and the date pair for an assignment. None of them holds
 * state. The controls read and set the view object they are given, and the date inputs report to
 * their handlers, so filtering and validation happen with the caller.
 */
import { useTranslation } from 'react-i18next';
import { Badge, Button, Input, SearchInput, Select, UIcon } from '@/components/ui';
import type { AssignmentDates } from '../hooks/use-assignment-draft';
import { useLongPastHint } from '../hooks/use-long-past-hint';
import type { PlanListControls } from '../hooks/use-plan-list-view';
import { PLAN_LIST_STATUSES, type PlanListStatus } from '../lib/plan-list';

interface ClientPlanListControlsProps {
  /**
   * Completes the key `clients.planList.all…`, so the spelling has to match the word list:
   * 'Workout' gives `allWorkout`.
   */
  family: 'Workout' | 'Nutrition' | 'Supplement';
  view: PlanListControls;
}

/**
 * Search and status filter are rendered while the full list is shown; going back to the overview
 * removes them but resets neither here. A select reports a plain string, so the chosen value is
 * looked up in PLAN_LIST_STATUSES to get a typed status. Whatever isn't found there, such as 'all'
 * itself, becomes 'all'.
 */
export function ClientPlanListControls({ family, view }: ClientPlanListControlsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-col items-start gap-2">
      <Button
        variant="ghost"
        size="sm"
        aria-expanded={view.all}
        onClick={() => view.setAll(!view.all)}
        className="-ml-2"
      >
        <UIcon name={view.all ? 'caret-left' : 'list'} size={14} />
        {t(view.all ? 'clients.planList.overview' : `clients.planList.all${family}`)}
      </Button>
      {view.all && (
        <div className="flex w-full items-center gap-2">
          <SearchInput value={view.search} onChange={view.setSearch} className="max-w-80 flex-1" />
          <Select
            density="compact"
            aria-label={t('clients.planList.statusFilter')}
            value={view.status}
            options={[
              { value: 'all', label: t('clients.planList.allStatus') },
              ...PLAN_LIST_STATUSES.map((value) => ({
                value,
                label: t(`clients.planList.${value}`),
              })),
            ]}
            onChange={({ target }) =>
              view.setStatus(PLAN_LIST_STATUSES.find((each) => each === target.value) ?? 'all')
            }
            className="h-8 w-40"
          />
        </div>
      )}
      {view.openOutsideFilter && (
        <p className="text-2xs text-foreground-muted">
          {t('clients.planList.openPlanKeptVisible')}
        </p>
      )}
    </div>
  );
}

/**
 * The status doubles as the translation key, so a new status needs an entry of the same name in
 * the words.
 */
export function PlanPeriodStatus({ status }: { status: PlanListStatus }) {
  const { t } = useTranslation();
  return <Badge variant="muted">{t(`clients.planList.${status}`)}</Badge>;
}

/**
 * Each date bounds the other: with a start of 2026-09-01 the end input gets that day as its `min`.
 * An empty date turns into undefined, which sets no bound. useLongPastHint is a hook called within
 * the JSX, so the start input must not be made conditional.
 */
export function PlanAssignmentDates({
  fields,
  startDate,
  endDate,
  errors,
  ...props
}: AssignmentDates) {
  const { t } = useTranslation();
  return (
    <div ref={fields} className="grid grid-cols-[repeat(auto-fit,minmax(160px,1fr))] gap-4">
      <Input
        type="date"
        label={t('common.start')}
        value={startDate}
        max={endDate || undefined}
        error={errors.startDate}
        hint={useLongPastHint(startDate)}
        onChange={({ target }) => props.onStartDateChange(target.value)}
      />
      <Input
        type="date"
        label={t('common.end')}
        value={endDate}
        min={startDate || undefined}
        error={errors.endDate}
        onChange={({ target }) => props.onEndDateChange(target.value)}
      />
    </div>
  );
}
