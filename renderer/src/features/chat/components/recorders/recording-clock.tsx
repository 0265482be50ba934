/*
 * Shows a pulsing dot with the recording time, which the caller counts and passes in, so no timer
 * has to be cleaned up here.
 */
import { useTranslation } from 'react-i18next';
import { formatClipDuration } from '../../lib/video-recording';

export function RecordingClock({ seconds }: { seconds: number }) {
  const { t } = useTranslation();
  return (
    <span role="timer" className="figures flex shrink-0 items-center gap-2">
      <span className="size-2 animate-pulse rounded-full bg-danger" />
      {t('chat.recorder.recording')} {formatClipDuration(seconds)}
    </span>
  );
}
