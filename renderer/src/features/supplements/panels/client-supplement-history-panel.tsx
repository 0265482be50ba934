/*
 * Shows a client's doses over a range of days, with a count for taken and skipped. A day sent by
 * the calendar becomes both ends of the first range; without one the range is the seven days up to
 * the last known day. The two date fields change the range, and the range in turn decides what is
 * read.
 */
import { addDays } from '@shared/days/civil-day';
import { joinFacts } from '@shared/text/join-facts';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NoRecords } from '@/components/no-records';
import { Button, ErrorState, InlineDateField, Spinner } from '@/components/ui';
import type { PanelProps } from '@/features/contribution';
import { useCalendarNavigation } from '@/hooks/use-calendar-navigation';
import { useLastKnownDay } from '@/hooks/use-unknown-days';
import { formatCalendarDate } from '@/lib/format';
import { DoseHistoryTable } from '../components/dose-history-table';
import { useDoseHistory } from '../hooks/use-dose-history';

const RECENT_DAYS = 7;

export function ClientSupplementHistoryPanel({ clientId }: PanelProps) {
  const { navigation, scope, clear } = useCalendarNavigation(clientId, 'supplementHistory');
  // The key remounts History when the scope changes. Its state takes day as an initial value only,
  // so without a remount a new day from the calendar would be ignored.
  return <History key={scope} clientId={clientId} day={navigation?.date} onReset={clear} />;
}

interface HistoryProps {
  clientId: string;
  /** Where the calendar sent the panel. */
  day: string | undefined;
  onReset: () => void;
}

function History({ clientId, day, onReset }: HistoryProps) {
  const { t } = useTranslation();
  const lastKnownDay = useLastKnownDay(clientId);
  // Undefined and null both mean that an end isn't chosen, and the defaults below then fill it in.
  const [chosen, setChosen] = useState<{ from?: string | null; to?: string | null }>({
    from: day,
    to: day,
  });
  const to = chosen.to ?? lastKnownDay;
  // Both ends count, so the offset is 1 - 7 = -6: a range that ends on the 10th starts on the 4th.
  // It follows a chosen end as well.
  const from = chosen.from ?? addDays(to, 1 - RECENT_DAYS);
  const { doses, isRead, isLoading, error, refetch } = useDoseHistory(clientId, from, to);
  const counted = (['taken', 'skipped'] as const).map((outcome) => {
    const count = doses.filter((dose) => dose.outcome === outcome).length;
    // A count of zero gives false here, so no text is made for it.
    return count > 0 && t(`supplementHistory.summary.${outcome}`, { count });
  });

  // An empty choice brings both defaults back. The calendar's navigation is cleared too, since it
  // is where the first range came from.
  function reset(): void {
    setChosen({});
    onReset();
  }

  return (
    <div className="flex flex-col gap-3">
      <div className="flex min-h-7 flex-wrap items-center gap-2">
        <InlineDateField
          value={from}
          label={formatCalendarDate(from)}
          ariaLabel={t('common.dateRange.from')}
          max={to}
          onSave={async (next) => setChosen({ ...chosen, from: next })}
        />
        –
        <InlineDateField
          value={to}
          label={formatCalendarDate(to)}
          ariaLabel={t('common.dateRange.to')}
          min={chosen.from ?? undefined}
          onSave={async (next) => setChosen({ ...chosen, to: next })}
        />
        {(chosen.from || chosen.to) && (
          <Button variant="ghost" size="sm" onClick={reset}>
            {t('common.dateRange.last7Days')}
          </Button>
        )}
        {isRead && doses.length > 0 && (
          <p className="figures ml-auto text-foreground-muted">{joinFacts(...counted)}</p>
        )}
      </div>
      {isLoading && <Spinner size="sm" />}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {isRead && doses.length === 0 && (
        <NoRecords
          clientId={clientId}
          from={from}
          to={to}
          icon="bottle"
          title={t('supplementHistory.empty')}
          description={t('supplementHistory.emptyHelp')}
        />
      )}
      {isRead && doses.length > 0 && <DoseHistoryTable key={from + to} doses={doses} />}
    </div>
  );
}
