/*
 * Shows the trend of one metric in a dialog that the caller opens by passing a key. The key on
 * show is the caller's, or one that was opened from inside the dialog; it selects the range, and
 * key and range together select the data. Changes of range flow back through the callbacks that
 * the range hook returns. A key routed to 'cycle' gets a short text in place of the trend.
 */
import type { MetricTimeframeId } from '@shared/metrics/timeframes';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Dialog } from '@/components/ui';
import { useClientContractId } from '@/hooks/use-client-contract-id';
import { useClientTimeframe } from '@/hooks/use-client-timeframe';
import { useGoalFor } from '../hooks/use-goal-for';
import { useMetricDetail } from '../hooks/use-metric-detail';
import { useMetricFormat } from '../hooks/use-metric-format';
import {
  routeForMetricKey,
  subjectKeyFor,
  timeframeFromSelection,
} from '../lib/metric-detail-model';
import { DeleteEntryDialog, type DeleteTarget } from './delete-entry-dialog';
import { MetricDetail } from './detail/metric-detail';

/**
 * The dialog does not hide itself: it stays open until the caller answers onClose by setting
 * metricKey to null.
 */
export interface MetricDetailDialogProps {
  clientId: string;
  /** In any spelling; null while the dialog is closed. */
  metricKey: string | null;
  onClose: () => void;
  /** Where the continuous pulse leads, which has no trend page. */
  onOpenSessions?: (() => void) | undefined;
  /** Hands the key on show to the caller's entry form. */
  onLogEntry?: ((metricKey: string) => void) | undefined;
  /** Whether that form takes a key, given in its canonical spelling. */
  canLog?: (metricKey: string) => boolean;
}

/** Starts from the cockpit's timeframe; a choice holds only for the key that it was made on. */
function useMetricRange(clientId: string, key: string | null) {
  const { contractId } = useClientContractId(clientId);
  const { selection } = useClientTimeframe(contractId, null);
  const [chosen, setChosen] = useState<{
    key: string | null;
    timeframeId: MetricTimeframeId;
    offset: number;
  }>();
  // Setting state during render makes React render again before it shows anything. A null key is
  // skipped on purpose: close 'steps' and reopen it, and its range is still there; open another
  // key in between, and the choice is gone.
  if (chosen && key !== null && chosen.key !== key) setChosen(undefined);

  // Comparing the keys here too keeps the old choice from being applied to a new key in the render
  // that discards it.
  const { timeframeId, offset } =
    chosen?.key === key
      ? chosen
      : { timeframeId: timeframeFromSelection(contractId ? selection : null), offset: 0 };
  return {
    timeframeId,
    offset,
    // Back to offset 0, since the old offset was counted in steps of the previous timeframe.
    onTimeframeChange: (next: MetricTimeframeId) =>
      setChosen({ key, timeframeId: next, offset: 0 }),
    // Stores the timeframe in effect as well, so the first step also detaches this key from the
    // cockpit's timeframe.
    onOffsetChange: (next: number) => setChosen({ key, timeframeId, offset: next }),
  };
}

/** The trend page of one metric of a client. Keep it mounted, and it remembers its range. */
export function MetricDetailDialog(props: MetricDetailDialogProps) {
  const { clientId, metricKey, onClose, onOpenSessions, onLogEntry, canLog } = props;
  const { t } = useTranslation();
  const format = useMetricFormat();
  const [tileKey, setTileKey] = useState<string | null>(null);
  const [deleting, setDeleting] = useState<DeleteTarget | null>(null);
  // Closing forgets the key opened from a tile, so the next opening starts at the caller's key.
  if (metricKey === null && tileKey !== null) setTileKey(null);

  const activeKey = metricKey && (tileKey ?? metricKey);
  const isCycle = activeKey !== null && routeForMetricKey(activeKey) === 'cycle';
  const range = useMetricRange(clientId, activeKey);
  const detail = useMetricDetail(clientId, activeKey, range.timeframeId, range.offset, !isCycle);
  const goalValue = useGoalFor(clientId, activeKey && !isCycle ? subjectKeyFor(activeKey) : null);
  // Must stay below the hooks, which have to run in the same order on each render. Running them
  // while closed is also what preserves the range.
  if (activeKey === null) return null;

  // The key on MetricDetail remounts it for another metric, which drops its local state. Logging
  // is withheld only if canLog returns false; without canLog, onLogEntry is passed on. The delete
  // dialog needs the time zone, so it waits for the data.
  return (
    <>
      <Dialog
        open
        size="wide"
        className="max-w-[880px]"
        title={format.name(subjectKeyFor(activeKey))}
        onClose={onClose}
      >
        {isCycle ? (
          <p className="text-foreground-muted">{t('clients.metricDetail.cycle.body')}</p>
        ) : (
          <MetricDetail
            key={activeKey}
            {...range}
            clientId={clientId}
            metricKey={activeKey}
            data={detail.data}
            error={detail.error}
            goalValue={goalValue}
            onRetry={() => void detail.refetch()}
            onOpenSessions={onOpenSessions}
            onOpenKey={setTileKey}
            onLogEntry={canLog?.(subjectKeyFor(activeKey)) === false ? undefined : onLogEntry}
            onDeleteEntry={(entry) =>
              setDeleting({ ...entry, metricName: format.name(entry.metricKey) })
            }
          />
        )}
      </Dialog>
      {deleting && detail.data && (
        <DeleteEntryDialog
          entry={deleting}
          timeZone={detail.data.timeZone}
          onClose={() => setDeleting(null)}
        />
      )}
    </>
  );
}
