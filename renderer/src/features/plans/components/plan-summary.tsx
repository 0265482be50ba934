import { isText } from '@shared/core/guards';
import { useTranslation } from 'react-i18next';
import { Spinner } from '@/components/ui';
import { RRuleViewer } from '@/components/ui/rrule';
import { whereEquals } from '@/lib/query/filters';

const MOST_LINES = 3;

export interface PlanSummaryProps {
  planId: string;
  anchorDay: string | null;
  lastDay?: string | null | undefined;
}

interface SummaryLine {
  readonly id: string;
  readonly facts: readonly unknown[];
  readonly rule: string | null | undefined;
}

/** The rows of a plan, for `useCompletePlanRows`. */
export const childrenOf = (field: string, planId: string, orderBy: string) =>
  ({ filters: [whereEquals(field, planId)], orderBy, orderDir: 'ASC' }) as const;

interface SummaryProps extends Omit<PlanSummaryProps, 'planId'> {
  countKey: 'workoutsCount' | 'supplementsCount';
  read: { readonly isLoading: boolean; readonly isError: boolean };
  lines: readonly SummaryLine[] | undefined;
}

/** What a plan holds: how much, and as much of it as fits. */
export function PlanSummary({ countKey, read, lines, ...days }: SummaryProps) {
  const { t } = useTranslation();
  if (read.isLoading) return <Spinner size="sm" />;
  const total = lines?.length ?? 0;
  const shown = total > MOST_LINES ? MOST_LINES - 1 : total;
  return (
    <div className="min-w-0 text-2xs text-foreground-muted">
      {read.isError || !lines ? (
        t('clients.planList.summaryUnavailable')
      ) : (
        <>
          <p>{t(`clients.planList.${countKey}`, { count: total })}</p>
          {lines.slice(0, shown).map(({ id, facts, rule }) => (
            <p key={id} className="flex gap-2">
              <span className="truncate">
                {facts.filter((fact) => isText(fact) && fact.trim()).join(' · ')}
              </span>
              {rule && <RRuleViewer variant="inline" value={rule} {...days} />}
            </p>
          ))}
          {shown < total && <p>{t('clients.planList.more', { count: total - shown })}</p>}
        </>
      )}
    </div>
  );
}
