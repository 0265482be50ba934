/*
 * Lays out one tile for each metric key that the trainer has pinned, followed by the editor that
 * changes the list. The keys come from the dashboard store under the trainer's id, so another
 * client changes the readings but not the choice of tiles. Edits go back to the store through
 * `setMetrics`, and the sync hook reports whether syncing failed. The cloud icon needs both that
 * failure and a pending entry for this trainer.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { useAuthStore } from '@/stores/auth-store';
import { useTrainerDashboardSync } from '../../hooks/use-trainer-dashboard-sync';
import { trainerMetricsOf, useTrainerDashboardStore } from '../../lib/trainer-dashboard-store';
import { Note } from '../figures';
import { TileEditor } from './tile-editor';
import { TrainerMetric } from './trainer-metric';

interface TrainerMetricsProps {
  clientId: string;
  onOpenMetric: (metricKey: string) => void;
}

/** The metrics that the signed-in trainer wants to see first, for every client alike. */
export const TrainerMetrics = memo(function TrainerMetrics({
  clientId,
  onOpenMetric,
}: TrainerMetricsProps) {
  const { t } = useTranslation();
  const trainerId = useAuthStore((state) => state.userId);
  const dashboard = useTrainerDashboardStore();
  const { failed } = useTrainerDashboardSync(trainerId ?? null);
  // Has to stay below the hooks, which React expects in the same order on each render. After it
  // `trainerId` is known to be set and can index `pending`.
  if (!trainerId) return null;
  const { pending, setMetrics } = dashboard;
  const keys = trainerMetricsOf(dashboard, trainerId);
  const unsaved = t('clients.trainerMetrics.unsaved');
  return (
    <section
      aria-label={t('clients.trainerMetrics.title')}
      className="flex min-h-11 flex-1 basis-80 flex-wrap items-end gap-x-6 gap-y-2"
    >
      {keys.map((key) => (
        <TrainerMetric key={key} clientId={clientId} metricKey={key} onOpen={onOpenMetric} />
      ))}
      {keys.length === 0 && <Note className="pb-1">{t('clients.trainerMetrics.empty')}</Note>}
      <div className="-ml-2 flex items-center gap-2">
        <TileEditor keys={keys} onChange={(next) => setMetrics(trainerId, next)} />
        {failed && pending[trainerId] && (
          <UIcon
            name="cloud-off"
            size={14}
            label={unsaved}
            title={unsaved}
            className="text-warning-ink"
          />
        )}
      </div>
    </section>
  );
});
