import { isText } from '@shared/core/guards';
import { endedBefore } from '@shared/rrule/rule-days';
import { useTranslation } from 'react-i18next';
import { Spinner } from '@/components/ui';
import { RRuleViewer } from '@/components/ui/rrule';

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

interface SummaryProps extends Omit<PlanSummaryProps, 'planId'> {
  countKey: 'workoutsCount' | 'supplementsCount';
  read: { readonly isLoading: boolean; readonly isError: boolean };
  lines: readonly SummaryLine[] | undefined;
}

const NAMED = 2;

/** What a plan holds: how much, and the first lines of it. */
export function PlanSummary({ countKey, read, lines, ...days }: SummaryProps) {
  const { t } = useTranslation();
  if (read.isLoading) return <Spinner size="sm" />;
  // A plan that is put off once it has begun leaves the last days of its parts where they are.
  const lost = lines?.filter(({ rule }) => days.anchorDay && endedBefore(rule, days.anchorDay));
  const names = lost?.map(({ facts }) => facts[0]).join(', ');
  return (
    <div className="min-w-0 text-2xs text-foreground-muted">
      {read.isError || !lines ? (
        t('clients.planList.summaryUnavailable')
      ) : (
        <>
          <p>{t(`clients.planList.${countKey}`, { count: lines.length })}</p>
          {lines.slice(0, NAMED).map(({ id, facts, rule }) => (
            <p key={id} className="flex gap-2">
              <span className="truncate">
                {facts.filter((fact) => isText(fact) && fact.trim()).join(' · ')}
              </span>
              {rule && <RRuleViewer variant="inline" value={rule} {...days} />}
            </p>
          ))}
          {lines.length > NAMED && (
            <p>{t('clients.planList.more', { count: lines.length - NAMED })}</p>
          )}
          {names && <p className="text-warning-ink">{t('clients.planList.neverDue', { names })}</p>}
        </>
      )}
    </div>
  );
}
