/*
 * Lets the user pick conversations and sends one message, with or without media, to all of them in
 * a single request. The conversation list is given display names, narrowed by the search text and
 * sorted for showing, while the selection is kept apart from what is visible. After sending, the
 * returned rows are compared with the selection to name the conversations that were missed. The
 * dialog closes itself on success but stays open when the request fails.
 */
import type { ChatForwardMedia } from '@shared/chat/records';
import { containsText } from '@shared/text/contains-text';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { NamesakeAddress } from '@/components/namesake-address';
import { Badge } from '@/components/ui/badge';
import { Button } from '@/components/ui/button';
import { Dialog } from '@/components/ui/dialog';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { SearchInput } from '@/components/ui/search-input';
import { useRemaining } from '@/hooks/use-remaining';
import { useRowKeys } from '@/hooks/use-row-keys';
import { useForwardMessage } from '../../hooks/use-chat-mutations';
import { useConversationNames, useUserId } from '../../hooks/use-chat-names';
import { useConversations } from '../../hooks/use-chat-queries';
import { chatDisplayTitle, directPeerId } from '../../lib/conversation-name';
import { chatMediaPreviewLabel, textOrAttachmentLabel } from '../../lib/media-labels';
import { ChoiceRow } from '../choice-row';
import { ConversationAvatar } from '../conversation-avatar';

interface ForwardMessageDialogProps {
  content: string;
  media?: ChatForwardMedia | undefined;
  onClose: () => void;
}

export function ForwardMessageDialog({ content, media, onClose }: ForwardMessageDialogProps) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  // The raw choice as last set by a row. Everything below reads `selected` instead.
  const [chosen, setSelected] = useState<ReadonlySet<string>>(new Set());
  const forward = useForwardMessage();
  const nameOf = useConversationNames();
  const userId = useUserId();
  const { conversations, isLoading, error, refetch } = useConversations();
  // Derived from the choice and the current conversations on each render. Counter, button, rows
  // and request share this one set and so agree on who is meant.
  const selected = useRemaining(chosen, conversations);
  // Names are resolved once here, for searching, sorting, showing and the warning about missed
  // ones.
  const targets = conversations.map((each) => ({
    ...each,
    name: chatDisplayTitle(nameOf(each)),
  }));
  // `filter` returns a new array, so sorting in place leaves `targets` as it was. Searching hides
  // rows without unselecting them: after choosing Anna and typing "Ben", Anna still gets the
  // message.
  const shown = targets
    .filter(({ name }) => containsText(query, name))
    .sort((a, b) => a.name.localeCompare(b.name));
  // Takes the ids in the sorted order on screen, so moving by key matches what is seen.
  const { rowProps, listProps } = useRowKeys(
    shown.map(({ id }) => id),
    undefined,
  );

  // Works with the selection and names of the render in which the button was clicked, even if the
  // list changes while the request runs.
  async function send(): Promise<void> {
    // A rejection becomes null, because the click handler does not wait for this promise and would
    // leave it unhandled.
    const rows = await forward
      .mutateAsync({ content, media, conversationIds: [...selected] })
      .catch(() => null);
    // After a failure the dialog keeps its selection, so the user can press the button again.
    if (!rows) return;
    // A conversation without a returned row did not get the message: with a, b and c selected and
    // rows for a and b, c is missed. It looks through `targets`, not `shown`, so one hidden by the
    // search is named too.
    const missed = targets.filter(
      ({ id }) => selected.has(id) && !rows.some((row) => row.conversation_id === id),
    );
    if (missed.length > 0)
      toast.warning(t('chat.forward.missed', { names: missed.map(({ name }) => name).join(', ') }));
    // Closes even when some were missed. Sending again from the same selection would repeat the
    // message to those that already have it.
    onClose();
  }

  return (
    <Dialog
      open
      onClose={onClose}
      title={t('chat.forward.title')}
      bodyClassName="flex min-h-0 flex-col gap-3 px-4 py-2"
      footer={
        <>
          <span className="mr-auto self-center text-foreground-muted">
            {t('chat.broadcast.recipientsSelected', { count: selected.size })}
          </span>
          <Button
            type="button"
            disabled={selected.size === 0}
            loading={forward.isPending}
            onClick={send}
          >
            {t(forward.isPending ? 'chat.forward.sending' : 'chat.forward.send')}
          </Button>
        </>
      }
    >
      <div className="flex shrink-0 gap-2 border-edge border-l-2 pl-2">
        {media && <Badge>{chatMediaPreviewLabel('', media.mediaType)}</Badge>}
        <p className="truncate text-foreground-muted">{textOrAttachmentLabel(content)}</p>
      </div>
      <div className="contents" {...listProps}>
        <SearchInput
          value={query}
          onChange={setQuery}
          placeholder={t('chat.searchConversations')}
          autoFocus
        />
        <div className="-mx-2 h-72 overflow-y-auto">
          {error && <ErrorState error={error} onRetry={refetch} />}
          {isLoading && <LoadingState />}
          {shown.length === 0 && !error && !isLoading && (
            <EmptyState
              icon="chat"
              title={t(targets.length > 0 ? 'common.nothingFound' : 'chat.noConversations')}
            />
          )}
          {shown.map((target) => (
            <ChoiceRow
              key={target.id}
              id={target.id}
              selected={selected}
              onChange={setSelected}
              keys={rowProps(target.id)}
            >
              <ConversationAvatar conversation={target} title={target.name} />
              <span title={target.name} className="truncate">
                {target.name}
              </span>
              <NamesakeAddress userId={directPeerId(target, userId)} />
            </ChoiceRow>
          ))}
        </div>
      </div>
    </Dialog>
  );
}
