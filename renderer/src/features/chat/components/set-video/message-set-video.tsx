/*
 * Connects the card of a set with the player. A press asks the server for the reference by the
 * message's id, and the media id in its answer goes to the command that plays the video.
 */
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import type { MessageItem } from '@/lib/chat/view-models';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { useAttempt } from '../../hooks/use-attempt';
import { useMessageScope } from '../../hooks/use-message-commands';
import { SetVideoContextCard } from './set-video-context-card';

interface MessageSetVideoProps {
  message: MessageItem;
  reference: SetVideoReference;
}

/** The set that a message is about. The server decides each time whether its video may be seen. */
export function MessageSetVideo({ message: { id, status }, reference }: MessageSetVideoProps) {
  const { commands } = useMessageScope();
  const attempt = useAttempt(showErrorToast);
  // Before that the server has no message to look up, so the card gets no onOpen and can't be
  // pressed.
  const isOnServer = status !== 'sending' && status !== 'failed';

  const open = () =>
    void attempt.run(async (guard) => {
      // The reference has a media id as well, but only the one just returned is played.
      const { media_id } = unwrap(await guard(ipc.chat.getSetVideoReference(id)));
      commands.playSetVideo(media_id);
    });

  return <SetVideoContextCard reference={reference} onOpen={isOnServer ? open : undefined} />;
}
