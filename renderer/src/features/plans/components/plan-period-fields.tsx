import { useTranslation } from 'react-i18next';
import { InlineDateField } from '@/components/ui';
import { formatCalendarDate } from '@/lib/format';
import { PLAN_KINDS, type PlanKind } from '../lib/plan-kinds';

interface PlanPeriodFieldsProps {
  kind: PlanKind;
  startDate: string | null;
  endDate: string | null;
  /** The first day that the plan may end on, when it began without a start date. */
  earliestEnd: string | null;
  disabled: boolean;
  onSave: (change: { start_date: string | null } | { end_date: string | null }) => Promise<unknown>;
}

/** A plan's first and last day, each edited in place. */
export function PlanPeriodFields({
  kind,
  startDate,
  endDate,
  earliestEnd,
  disabled,
  onSave,
}: PlanPeriodFieldsProps) {
  const { t } = useTranslation();
  const { texts } = PLAN_KINDS[kind];
  const day = formatCalendarDate(earliestEnd);
  return (
    // The field is higher than the text that it replaces; the rest of the page stays in its place.
    <div className="flex h-6 items-center gap-2 text-foreground-muted">
      <InlineDateField
        value={startDate}
        label={formatCalendarDate(startDate, t(`${texts}.noStart`, { day }))}
        ariaLabel={t('common.start')}
        max={endDate ?? undefined}
        disabled={disabled}
        onSave={(start_date) => onSave({ start_date })}
      />
      –
      <InlineDateField
        value={endDate}
        label={formatCalendarDate(endDate, t('clients.planList.noEnd'))}
        ariaLabel={t('common.end')}
        min={earliestEnd ?? undefined}
        disabled={disabled}
        onSave={(end_date) => onSave({ end_date })}
      />
    </div>
  );
}
