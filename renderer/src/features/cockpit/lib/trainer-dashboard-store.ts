import { isText } from '@shared/core/guards';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { onAccountReset } from '@/stores/account-reset';
import { followOtherWindows } from '@/stores/follow-other-windows';

export const MAX_TRAINER_METRICS = 12;

export const normalizeDashboardMetrics = (keys: readonly unknown[]): string[] =>
  [
    ...new Set(
      keys.flatMap((key) => (isText(key) && key.trim() ? canonicalMetricKey(key.trim()) : [])),
    ),
  ].slice(0, MAX_TRAINER_METRICS);

export const DEFAULT_TRAINER_METRICS: readonly string[] = normalizeDashboardMetrics([
  'health.steps',
  'health.body_weight',
  'health.sleep_asleep_min',
]);

interface TrainerDashboardState {
  /** No entry means the defaults; an empty list is a choice. */
  readonly byTrainer: Readonly<Record<string, readonly string[]>>;
  /** Edits that the server hasn't confirmed. Every edit is a new object. */
  readonly pending: Readonly<Record<string, { readonly metrics: readonly string[] }>>;
  setMetrics(trainerId: string, keys: readonly string[]): void;
  /** Takes the server's list, and drops the pending edit. */
  confirm(trainerId: string, keys: readonly string[]): void;
}

export const useTrainerDashboardStore = create<TrainerDashboardState>()(
  persist(
    (set, get) => ({
      byTrainer: {},
      pending: {},
      setMetrics(trainerId, keys) {
        const metrics = normalizeDashboardMetrics(keys);
        set({
          byTrainer: { ...get().byTrainer, [trainerId]: metrics },
          pending: { ...get().pending, [trainerId]: { metrics } },
        });
      },
      confirm(trainerId, keys) {
        const { [trainerId]: _saved, ...pending } = get().pending;
        const metrics = normalizeDashboardMetrics(keys);
        set({ byTrainer: { ...get().byTrainer, [trainerId]: metrics }, pending });
      },
    }),
    { name: 'quorvandel-trainer-dashboard-v1' },
  ),
);

/** The metrics that the trainer wants to see first, for every client alike. */
export const trainerMetricsOf = (
  { byTrainer }: Pick<TrainerDashboardState, 'byTrainer'>,
  trainerId: string,
): readonly string[] => byTrainer[trainerId] ?? DEFAULT_TRAINER_METRICS;

followOtherWindows(useTrainerDashboardStore);
onAccountReset(() => useTrainerDashboardStore.setState({ byTrainer: {}, pending: {} }));
