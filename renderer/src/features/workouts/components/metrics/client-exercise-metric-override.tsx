/*
 * Lets a user choose which metrics one client tracks for an exercise and saves the choice by
 * itself after a pause. The outer component reads the stored override once its section is opened
 * and shows the error, the spinner or the editor. The inner editor keeps a draft over the stored
 * list, reports each change to the parent at once and writes it later over IPC. An empty list
 * stands for having no override.
 */
import { resolveEffectiveMetricKeys } from '@shared/training/metric-schema';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, ErrorState, Spinner } from '@/components/ui';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { useClientMetricOverride } from '../../hooks/use-client-metric-override';
import { EntryAction, EntrySection } from '../entry-action';
import { MetricKeyPicker } from './metric-key-picker';

/**
 * The pause in milliseconds handed to the draft as its delay before saving.
 */
const AUTOSAVE_MS = 700;

type Keys = readonly string[];

interface ClientExerciseMetricOverrideProps {
  clientContractId: string;
  clientUserId: string;
  exerciseId: string;
  exerciseName?: string;
  defaultMetricsSchema?: unknown;
  onKeysChange?: (keys: Keys) => void;
}

/** What one client tracks for an exercise, in all their plans. A child of `SetEditorInline`. */
export function ClientExerciseMetricOverride(props: ClientExerciseMetricOverrideProps) {
  const { clientContractId, clientUserId, exerciseId, exerciseName } = props;
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // Nothing is read while the section is closed, which is why the badge waits for `open` too. A
  // stale time of 0 makes a cached list count as outdated straight away, so reopening the section
  // asks for it again.
  const read = useClientMetricOverride(clientUserId, exerciseId, {
    enabled: open,
    staleTime: 0,
  });
  // Serves as the React key and as the draft's identity. Another client, contract or exercise thus
  // mounts a fresh editor, and a draft begun for one is not carried over to the next.
  const identity = [clientUserId, clientContractId, exerciseId].join(':');
  return (
    <EntrySection
      title={t('workouts.clientMetricOverride.title')}
      label={
        exerciseName &&
        t('workouts.clientMetricOverride.titleForExercise', { exercise: exerciseName })
      }
      tooltip={t('workouts.clientMetricOverride.toggleTooltip')}
      badge={
        open &&
        Boolean(read.data?.length) && <Badge>{t('workouts.clientMetricOverride.overridden')}</Badge>
      }
      open={open}
      onToggle={setOpen}
    >
      {read.error && (
        <ErrorState
          variant="compact"
          error={read.error}
          onRetry={read.refetch}
          retryDisabled={read.isFetching}
        />
      )}
      {read.data ? (
        <OverrideEditor
          key={identity}
          {...props}
          identity={identity}
          stored={{ value: read.data, readAt: read.dataUpdatedAt }}
        />
      ) : (
        !read.error && <Spinner size="sm" label={t('workouts.clientMetricOverride.loading')} />
      )}
    </EntrySection>
  );
}

interface OverrideEditorProps extends ClientExerciseMetricOverrideProps {
  identity: string;
  /**
   * `readAt` is the time of the read that gave `value`, handed to the draft along with it.
   */
  stored: { value: Keys; readAt: number };
}

function OverrideEditor({
  identity,
  stored,
  clientContractId,
  clientUserId,
  exerciseId,
  defaultMetricsSchema,
  onKeysChange,
}: OverrideEditorProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  // Until the draft has a value, the stored list is shown. `String` joins the keys with commas, so
  // the lists `a, b` and `b, a` have different fingerprints and a mere change of order counts as
  // an edit.
  const { value: keys = stored.value, draft } = useAutosavedDraft(identity, stored, () => ({
    delayMs: AUTOSAVE_MS,
    fingerprint: String,
    // The query key names only the client, so this reaches the override reads of all their
    // exercises, not just this one.
    refresh: () => refreshReads(cache, [queryKeys.exerciseMetricOverride.ofClient(clientUserId)]),
    async write(metrics) {
      try {
        unwrap(
          await ipc.exerciseMetricOverrides.upsertForClient({
            clientContractId,
            exerciseId,
            metrics,
          }),
        );
      } catch (error) {
        showErrorToast(error);
        // Thrown again after the toast so that the draft learns that the write failed; without it
        // a failed save would look like a finished one.
        throw error;
      }
    },
  }));

  // The parent hears of the new keys before they are saved, so it can follow without waiting for
  // the delay. Reset takes the same path with an empty list.
  function change(next: Keys): void {
    draft.edit(() => next);
    onKeysChange?.(next);
  }

  // The reset button depends on the client's own `keys`, whereas the picker shows the resolved
  // ones, so metrics can be selected there while there is nothing to reset.
  return (
    <>
      <p className="flex min-h-6 items-center justify-between gap-2 text-2xs text-foreground-subtle">
        {t('workouts.clientMetricOverride.help')}
        {keys.length > 0 && (
          <EntryAction icon="rotate" onClick={() => change([])}>
            {t('workouts.exerciseMetrics.reset')}
          </EntryAction>
        )}
      </p>
      <MetricKeyPicker
        selected={resolveEffectiveMetricKeys(null, keys, defaultMetricsSchema)}
        onChange={change}
        schema={defaultMetricsSchema}
      />
    </>
  );
}
