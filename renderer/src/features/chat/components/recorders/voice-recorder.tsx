/*
 * Takes a voice message from recording to review to sending. The hook owns the phase, and its
 * state carries what each phase needs: the seconds, the blob with its waveform, or the kind of
 * error. There is no start button here, just one main button that first stops the recording and
 * then sends it. Discarding is left to the parent through onCancel.
 */
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { GlyphButton } from '@/components/ui/glyph-button';
import { UIcon } from '@/components/ui/uicon';
import { useObjectUrl } from '../../hooks/use-object-url';
import { useVoiceRecorder } from '../../hooks/use-voice-recorder';
import { AudioPlayer } from '../media/audio-player';
import { RecordingClock } from './recording-clock';

interface VoiceRecorderProps {
  onSend: (blob: Blob, waveform: readonly number[]) => void;
  onCancel: () => void;
  /**
   * Comes from the parent, since onSend returns nothing that could be awaited.
   */
  isSending: boolean;
}

export function VoiceRecorder({ onSend, onCancel, isSending }: VoiceRecorderProps) {
  const { t } = useTranslation();
  const { state, stop } = useVoiceRecorder();
  // Only the review has a blob, so there is nothing to play before it. The player also waits for
  // the address.
  const address = useObjectUrl(state.phase === 'review' ? state.blob : undefined);
  const mainButton = useRef<HTMLButtonElement>(null);
  // Once is enough, because the same button stays through recording and review. In an error it is
  // missing, and nothing is focused.
  useEffect(() => mainButton.current?.focus(), []);

  return (
    <section
      aria-label={t('chat.voice.title')}
      onKeyDown={({ key }) => {
        // Also hears keys pressed on the buttons and the player inside. During a recording they do
        // nothing, so a stray key can't throw it away.
        if (state.phase === 'review' && (key === 'Backspace' || key === 'Delete')) onCancel();
      }}
      className="flex min-h-10 items-center gap-3 rounded-control border border-edge pr-1 pl-2"
    >
      <GlyphButton icon="trash" label={t('chat.recorder.discard')} onClick={onCancel} />
      <div className="min-w-0 flex-1">
        {state.phase === 'recording' && <RecordingClock seconds={state.seconds} />}
        {state.phase === 'error' && (
          <p role="alert" className="text-danger-ink">
            {t(`chat.voice.errors.${state.kind}`)}
          </p>
        )}
        {state.phase === 'review' && address && (
          <AudioPlayer src={address} waveform={state.waveform} />
        )}
      </div>
      {state.phase !== 'error' && (
        // One button for both steps, so that it keeps the focus.
        <Button
          ref={mainButton}
          type="button"
          size="sm"
          loading={isSending}
          onClick={state.phase === 'review' ? () => onSend(state.blob, state.waveform) : stop}
        >
          <UIcon name={state.phase === 'review' ? 'send' : 'stop'} size={14} />
          {t(state.phase === 'review' ? 'chat.send' : 'chat.recorder.stop')}
        </Button>
      )}
    </section>
  );
}
