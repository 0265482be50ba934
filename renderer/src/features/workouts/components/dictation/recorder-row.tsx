/*
 * Shows the controls for the microphone recording, one set for each state of the recorder. From
 * idle the user starts; a running recording can be stopped or discarded; a finished one can be
 * sent or discarded; an error offers a retry. The row keeps no state of its own: the buttons call
 * the recorder, whose next state selects the next set.
 */
import { formatMinutesSeconds } from '@shared/text/clock-text';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { ipc } from '@/lib/ipc';
import type { DictationRecorder } from '../../hooks/use-dictation-recorder';

interface RecorderRowProps {
  recorder: DictationRecorder;
  /**
   * Blocks start, retry, sending, and discarding a finished recording. The stop and discard
   * buttons of a running recording do not depend on it.
   */
  disabled: boolean;
  /**
   * True only while audio is being sent, so a request made from typed text shows no loading mark
   * here.
   */
  isSending: boolean;
  onSend: () => void;
}

export function RecorderRow({ recorder, disabled, isSending, onSend }: RecorderRowProps) {
  const { t } = useTranslation();
  // Both are ready-made texts. The elapsed time serves as the counter while recording and as the
  // duration afterwards; the maximum appears in the hint and beside the counter.
  const [elapsed, max] = [
    formatMinutesSeconds(recorder.seconds),
    formatMinutesSeconds(recorder.maxSeconds),
  ];
  // Each change of state replaces the buttons, so the one just pressed disappears; autoFocus puts
  // keyboard focus on stop while recording and on send afterwards. An error's name is also its
  // text key, except no_device, which becomes noDevice. Only denied and blocked lead to the
  // system's microphone settings, as the other errors are not about permission. Retry calls the
  // same start as the first attempt.
  return (
    <div className="flex min-h-8 items-center gap-3">
      {recorder.state === 'idle' && (
        <>
          <Button variant="secondary" disabled={disabled} onClick={recorder.start}>
            <UIcon name="microphone" size={14} />
            {t('workouts.dictation.record.start')}
          </Button>
          <p className="text-foreground-muted">{t('workouts.dictation.record.hint', { max })}</p>
        </>
      )}
      {recorder.state === 'recording' && (
        <>
          <span className="size-2.5 animate-pulse rounded-full bg-danger" />
          <p aria-live="polite" className="figures flex-1">
            {elapsed} / {max}
          </p>
          <Button variant="ghost" onClick={recorder.discard}>
            {t('workouts.dictation.record.discard')}
          </Button>
          <Button autoFocus variant="secondary" onClick={recorder.stop}>
            <UIcon name="stop" size={14} />
            {t('workouts.dictation.record.stop')}
          </Button>
        </>
      )}
      {recorder.state === 'recorded' && (
        <>
          <p className="flex-1">{t('workouts.dictation.record.recorded', { duration: elapsed })}</p>
          <Button variant="ghost" disabled={disabled} onClick={recorder.discard}>
            {t('workouts.dictation.record.discard')}
          </Button>
          <Button
            autoFocus
            variant="secondary"
            disabled={disabled}
            loading={isSending}
            onClick={onSend}
          >
            {t('workouts.dictation.record.send')}
          </Button>
        </>
      )}
      {recorder.state === 'error' && (
        <>
          <p role="alert" className="flex-1 text-foreground-muted">
            {t(
              `workouts.dictation.mic.${recorder.error === 'no_device' ? 'noDevice' : recorder.error}`,
            )}
          </p>
          {(recorder.error === 'denied' || recorder.error === 'blocked') && (
            <Button variant="ghost" onClick={() => ipc.win.openMicrophoneSettings()}>
              {t('workouts.dictation.mic.openSettings')}
            </Button>
          )}
          <Button variant="secondary" disabled={disabled} onClick={recorder.start}>
            {t('common.retry')}
          </Button>
        </>
      )}
    </div>
  );
}
