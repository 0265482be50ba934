/*
 * Draws a small card with the exercise, the number of the set and the session. It knows nothing of
 * how a video is opened: with onOpen the whole card is a button, and without it the same content
 * is plain text.
 */
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';

interface SetVideoContextCardProps {
  reference: SetVideoReference;
  onOpen?: (() => void) | undefined;
}

const CARD = 'flex min-w-0 items-center gap-2 text-left text-xs';

/** Says which recorded set a message is about. */
export function SetVideoContextCard({ reference, onOpen }: SetVideoContextCardProps) {
  const { t } = useTranslation();
  // Each may be missing. Without a name the general title stands in, and the other two are left
  // out.
  const { exercise_name, set_number, session_name } = reference;
  const content = (
    <>
      <UIcon name="file-video" className="shrink-0 text-foreground-muted" />
      <span className="min-w-0 flex-1">
        <span className="block truncate font-medium">
          {exercise_name || t('chat.setVideo.title')}
          {set_number && ` · ${t('chat.setVideo.set', { number: set_number })}`}
        </span>
        {session_name && (
          <span className="block truncate text-2xs text-foreground-muted">{session_name}</span>
        )}
      </span>
    </>
  );
  // A plain box takes no focus and promises no action that isn't there.
  if (!onOpen) return <div className={CARD}>{content}</div>;
  const label = t('chat.setVideo.open');
  return (
    <button type="button" aria-label={label} title={label} onClick={onOpen} className={CARD}>
      {content}
      <UIcon name="play" size={14} />
    </button>
  );
}
