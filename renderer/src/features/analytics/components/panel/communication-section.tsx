/*
 * Sums up the contact with a client: counts for thirty days, response figures, a warning after a
 * long gap without notes, and previews of the latest notes and messages. The counts come in as a
 * prop, while each preview reads its own data by client id, so the tiles don't wait for the
 * previews.
 */
import type { CommunicationAnalytics } from '@shared/analytics/client-analytics';
import type { TableRow } from '@shared/sdk/table-row';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState, UIcon } from '@/components/ui';
import { Mini } from '@/components/ui/card';
import { chatMediaPreviewLabel } from '@/features/chat/lib/media-labels';
import { formatPastDay, formatTime } from '@/lib/format';
import { useLatestMessages, useLatestNotes } from '../../hooks/use-latest-contact';
import { responseFigures } from '../../lib/figures';
import { Group, Muted, Stack, Tiles } from '../parts';

/**
 * The gap must exceed this: 7 days give no warning, 8 days do.
 */
const NOTE_GAP_DAYS = 7;
const TEXTS = { keyPrefix: 'analytics.clientPanel.communication' } as const;

/**
 * The shared frame of a note and a message: the children form the small line above, and the text
 * below is cut after two lines.
 */
const Preview = ({ text, children }: { text: ReactNode; children: ReactNode }) => (
  <article className="py-1">
    <p className="flex items-center gap-2 text-2xs text-foreground-muted">{children}</p>
    <p className="wrap-anywhere line-clamp-2">{text}</p>
  </article>
);

function LatestNotesPreview({ clientId }: { clientId: string }) {
  const { t } = useTranslation(undefined, TEXTS);
  const { data, isLoading, error, refetch } = useLatestNotes(clientId);
  // The error is tested before the empty case, since a failed read may also leave no data and
  // would then claim that no notes exist.
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;
  // No items can mean that the read is still running or that there are none, so the loading flag
  // picks the text.
  if (!data?.items.length) return <Muted>{t(isLoading ? 'loadingNotes' : 'noNotesYet')}</Muted>;
  return (
    <Group title={t('latestNotes')}>
      {data.items.map(({ id, created_at, is_pinned, content }) => (
        <Preview key={id} text={content}>
          {formatPastDay(created_at)}
          {is_pinned && (
            <UIcon name="star" size={12} label={t('pinned')} className="text-warning-ink" />
          )}
        </Preview>
      ))}
    </Group>
  );
}

function LatestChatPreview({ clientId }: { clientId: string }) {
  const { t } = useTranslation(undefined, TEXTS);
  const { data } = useLatestMessages(clientId);
  // Unlike the notes, an empty chat leaves no trace in the section, not even a heading.
  if (!data?.items.length) return null;
  // Falls through three steps: the label made from content and media type, then a bracketed media
  // word if the message has a media id or URL, and at last the text for an empty message. A
  // message therefore never shows as a blank row.
  function textOf({ content, media_id, media_url, media_type }: TableRow<'chat_messages'>) {
    return (
      chatMediaPreviewLabel(content, media_type) ||
      (media_id || media_url ? `[${t('media')}]` : t('emptyMessage'))
    );
  }
  return (
    <Group title={t('latestFromClient')}>
      {data.items.map((message) => (
        <Preview key={message.id} text={textOf(message)}>
          {formatPastDay(message.created_at)}, {formatTime(message.created_at)}
          {message.is_edited && <span>{t('edited')}</span>}
        </Preview>
      ))}
    </Group>
  );
}

interface CommunicationSectionProps {
  communication: CommunicationAnalytics;
  clientId: string;
}

export function CommunicationSection({ communication, clientId }: CommunicationSectionProps) {
  const { t } = useTranslation(undefined, TEXTS);
  const { notes, messages } = communication;
  const responses = responseFigures(communication);
  // Null becomes 0 and so stays below the limit: without a day count there is no gap to warn
  // about.
  const gap = notes.daysSinceLastNote ?? 0;
  return (
    <Stack>
      <Tiles>
        <Mini label={t('notes30d')} value={notes.last30Days} />
        <Mini label={t('messages30d')} value={messages.last30Days} />
        <Mini label={t('responsiveness')} value={responses.client} />
        <Mini label={t('avgResponse')} value={responses.time} />
      </Tiles>
      {gap > NOTE_GAP_DAYS && (
        <p className="flex items-center gap-2 text-warning-ink">
          <UIcon name="alert-triangle" />
          {t('noNotesInDays', { count: gap })}
        </p>
      )}
      <LatestNotesPreview clientId={clientId} />
      <LatestChatPreview clientId={clientId} />
    </Stack>
  );
}
