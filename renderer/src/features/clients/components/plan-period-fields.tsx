/*
 * Shows a plan's start and end as two date fields that save independently. Each field limits the
 * other: the end caps the start, and the earliest allowed end is the floor for the end.
 */
import { useTranslation } from 'react-i18next';
import { InlineDateField } from '@/components/ui';
import { formatCalendarDate } from '@/lib/format';

interface PlanPeriodFieldsProps {
  /** The group of texts that words this kind of plan. */
  texts: 'workouts.plans' | 'nutrition.plan' | 'supplements.plan';
  startDate: string | null;
  endDate: string | null;
  /**
   * Left out, it falls back to the start date. An explicit null doesn't trigger that default and
   * removes the lower limit.
   */
  earliestEnd?: string | null;
  disabled: boolean;
  formatDay?: (day: string) => string;
  /**
   * Receives one side of the period at a time, so saving the end doesn't send the start along. A
   * null clears that side.
   */
  onSave: (change: { start_date: string | null } | { end_date: string | null }) => Promise<unknown>;
}

/** A plan's first and last day, each edited in place. */
export function PlanPeriodFields({
  texts,
  startDate,
  endDate,
  earliestEnd = startDate,
  disabled,
  formatDay = formatCalendarDate,
  onSave,
}: PlanPeriodFieldsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-wrap items-center gap-2 text-foreground-muted">
      <InlineDateField
        value={startDate}
        label={startDate ? formatDay(startDate) : t(`${texts}.noStart`)}
        ariaLabel={t(`${texts}.startDate`)}
        max={endDate ?? undefined}
        disabled={disabled}
        onSave={(start_date) => onSave({ start_date })}
      />
      –
      <InlineDateField
        value={endDate}
        label={endDate ? formatDay(endDate) : t(`${texts}.noEnd`)}
        ariaLabel={t(`${texts}.endDate`)}
        min={earliestEnd ?? undefined}
        disabled={disabled}
        onSave={(end_date) => onSave({ end_date })}
      />
    </div>
  );
}
