/*
 * Shows why a dictation failed, as a message that can be dismissed. The kind of the error picks
 * the text through a lookup table, except that a used-up quota with a known waiting time gets a
 * sentence with that time in it.
 */
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { cn } from '@/lib/cn';
import type { DictationErrorState } from '../../lib/dictation/dictation-state';

/**
 * Maps each error kind to its key under workouts.dictation.errors. The const assertion keeps the
 * literal values, so the key built from them below has an exact type. A new kind needs an entry
 * here and a text in the catalogue.
 */
const TEXTS = {
  empty_input: 'emptyInput',
  audio_too_large: 'audioTooLarge',
  text_too_long: 'textTooLong',
  dictation_unavailable: 'unavailable',
  quota_exceeded: 'quota',
  feature_disabled: 'featureDisabled',
  network: 'network',
  invalid_response: 'invalidResponse',
  apply_failed: 'applyFailed',
  unknown: 'unknown',
} as const;

/**
 * Rounds up to the largest fitting unit, so the user is not told to come back too early: 90 s
 * gives 2 minutes, 3601 s gives 2 hours, and 3599 s gives 60 minutes. Below a minute the least is
 * 1, so 0 reads as 1 second.
 */
function formatWait(seconds: number, t: TFunction): string {
  if (seconds >= 3600)
    return t('workouts.dictation.wait.hours', { count: Math.ceil(seconds / 3600) });
  if (seconds >= 60)
    return t('workouts.dictation.wait.minutes', { count: Math.ceil(seconds / 60) });
  return t('workouts.dictation.wait.seconds', { count: Math.max(1, seconds) });
}

export function DictationErrorNote({
  error,
  onDismiss,
}: {
  error: DictationErrorState;
  onDismiss: () => void;
}) {
  const { t } = useTranslation();
  // Only null means that no waiting time is known; 0 still gets the sentence with a time.
  const { kind, retryAfter } = error;
  // A server without transcription is not an error: typing works.
  const isHint = kind === 'dictation_unavailable';
  return (
    <div
      role={isHint ? 'status' : 'alert'}
      className={cn(
        'flex items-center gap-2 rounded-control py-1 pr-1 pl-3',
        isHint ? 'bg-surface-2' : 'bg-danger-surface',
      )}
    >
      <UIcon
        name={isHint ? 'info' : 'alert-circle'}
        className={isHint ? 'text-foreground-muted' : 'text-danger-ink'}
      />
      <p className="flex-1">
        {kind === 'quota_exceeded' && retryAfter !== null
          ? t('workouts.dictation.errors.quotaWait', { wait: formatWait(retryAfter, t) })
          : t(`workouts.dictation.errors.${TEXTS[kind]}`)}
      </p>
      <GlyphButton
        icon="close"
        label={t('workouts.dictation.errors.dismiss')}
        onClick={onDismiss}
      />
    </div>
  );
}
