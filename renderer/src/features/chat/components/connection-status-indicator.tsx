/*
 * Shows a strip above the chat while the connection is not up, and nothing while it is. The chat
 * store supplies the status, the attempt numbers and the error; the strip only reads them, and its
 * retry button asks the main side to reconnect.
 */
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';
import { showErrorToast } from '@/lib/feedback';
import { ipc } from '@/lib/ipc';
import { useChatStore } from '@/stores/chat-store';

export function ConnectionStatusIndicator({ className }: { className?: string }) {
  const { t } = useTranslation();
  const status = useChatStore((chat) => chat.connectionStatus);
  const attempt = useChatStore((chat) => chat.reconnectAttempt);
  const max = useChatStore((chat) => chat.reconnectMaxAttempts);
  const error = useChatStore((chat) => chat.connectionError);
  // Comes after all hooks, which have to run in the same order on each render.
  if (status === 'connected') return null;

  const isLost = status === 'disconnected';
  // Attempt 2 of 5 shows the counted text without a button; from attempt 5 of 5 on, the text
  // changes and a retry is offered.
  const isSlow = attempt >= max;
  const trying = isSlow
    ? t('chat.connection.reconnectingSlowly')
    : t('chat.connection.reconnecting', { attempt, max });
  // The stored error is used only for a lost connection; while reconnecting it isn't shown, even
  // if there is one.
  const text = isLost ? (error ?? t('chat.connection.lost')) : trying;
  return (
    <div
      role="status"
      className={cn('flex h-9 shrink-0 items-center gap-2 border-hairline border-b', className)}
    >
      <UIcon
        name={isLost ? 'wifi-off' : 'sync'}
        className={isLost ? 'text-danger-ink' : 'animate-spin text-warning-ink'}
      />
      <p title={text} className="min-w-0 flex-1 truncate">
        {text}
      </p>
      {(isLost || isSlow) && (
        <Button
          type="button"
          variant="ghost"
          size="sm"
          onClick={() => ipc.chat.reconnectMqtt().catch(showErrorToast)}
        >
          {t('common.retry')}
        </Button>
      )}
    </div>
  );
}
