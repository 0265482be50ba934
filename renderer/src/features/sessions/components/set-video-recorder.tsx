import { VideoRecorder } from '@/features/chat/components/recorders/video-recorder';
import type { SessionWriter } from '../hooks/use-session-tracker';
import { useSetVideoUpload } from '../hooks/use-set-video-upload';

interface SetVideoRecorderProps {
  sessionId: string;
  setId: string;
  write: SessionWriter;
  onClose: () => void;
}

export function SetVideoRecorder({ sessionId, setId, write, onClose }: SetVideoRecorderProps) {
  const { send, error } = useSetVideoUpload(sessionId, setId, write, onClose);
  return (
    <div className="space-y-2 py-2">
      <VideoRecorder onSend={send} onCancel={onClose} />
      {error && (
        <p role="alert" className="text-danger-ink">
          {error}
        </p>
      )}
    </div>
  );
}
