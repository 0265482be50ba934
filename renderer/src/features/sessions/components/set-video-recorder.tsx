import { useTranslation } from 'react-i18next';
import { VideoRecorder } from '@/features/chat/components/recorders/video-recorder';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { reveal } from '@/lib/input/reveal';
import type { SessionWriter } from '../hooks/use-session-tracker';
import { useSetVideoUpload } from '../hooks/use-set-video-upload';

interface SetVideoRecorderProps {
  sessionId: string;
  setId: string;
  /** Names the set, since the recorder stays open while other exercises are shown. */
  title: string;
  write: SessionWriter;
  onClose: () => void;
}

export function SetVideoRecorder({
  sessionId,
  setId,
  title,
  write,
  onClose,
}: SetVideoRecorderProps) {
  const { t } = useTranslation();
  const { send, error } = useSetVideoUpload(sessionId, setId, write, onClose);
  useUnsentGuard({
    isUnsent: true,
    // An upload may take minutes, and discarding it is the way out.
    isSending: false,
    reason: t('workouts.session.videoUnsent'),
    discard: onClose,
  });
  return (
    <div ref={reveal} className="max-w-160 space-y-2 py-2">
      <h3 className="font-semibold">{title}</h3>
      <VideoRecorder onSend={send} onCancel={onClose} />
      {error && (
        <p role="alert" className="text-danger-ink">
          {error}
        </p>
      )}
    </div>
  );
}
