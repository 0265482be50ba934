/*
 * Lets the user pick clients, write one message with an optional attachment, and send it to all of
 * them after a confirmation. The draft hook holds the selection, text, attachment, error and
 * outcomes; the page itself keeps only whether the dialog is open. The send button merely opens
 * that dialog, and its confirm handler is the one place here that starts the sending. Afterwards
 * the outcomes appear below the form, where the user can start a new message. While a broadcast is
 * being sent, the recipients and the text are locked.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormerClients } from '@/components/former-clients';
import { Badge } from '@/components/ui/badge';
import { Button } from '@/components/ui/button';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { ErrorState } from '@/components/ui/error-state';
import { PageHeader } from '@/components/ui/page-header';
import { RemoveButton } from '@/components/ui/remove-button';
import { Textarea } from '@/components/ui/textarea';
import { UIcon } from '@/components/ui/uicon';
import { useFormerClients } from '@/hooks/use-former-clients';
import { isFocusFree } from '@/lib/input/focus-place';
import { nameList } from '@/lib/name-list';
import { BroadcastOutcomeList } from '../components/broadcast-outcome-list';
import { ChoiceRow } from '../components/choice-row';
import { ContactLabel, ContactList } from '../components/contact-list';
import { useBroadcastDraft } from '../hooks/use-broadcast-draft';
import { useChatClients } from '../hooks/use-chat-queries';

/**
 * Blocked recipients stay in the list, but their rows are disabled. Former clients can still be
 * chosen: they get a badge in the list, and the dialog passes the chosen ones to FormerClients
 * before anything is sent.
 */
export function BroadcastComposePage() {
  const { t } = useTranslation();
  const contacts = useChatClients();
  // Contacts of other types are left out here, so the list, the draft and the dialog all work on
  // the same people. The memo keeps the array's identity until the contacts change, so a keystroke
  // in the message doesn't hand the draft hook a new list.
  const recipients = useMemo(
    () => contacts.clients.filter(({ type }) => type === 'client'),
    [contacts.clients],
  );
  // Gets the filtered recipients rather than all contacts, so the draft never deals with someone
  // whom this page can't show.
  const draft = useBroadcastDraft(recipients);
  // True while the confirmation is open. It is separate from the draft, so cancelling leaves the
  // text, the selection and the attachment as they were.
  const [asks, setAsks] = useState(false);
  // Feeds the heading and the dialog title, where it also picks between the singular and the
  // plural text.
  const count = draft.selected.size;
  // Filtering the recipients puts the names in the dialog in list order, not in the order in which
  // they were ticked.
  const chosen = recipients.filter(({ id }) => draft.selected.has(id));
  const former = useFormerClients();
  const message = useRef<HTMLTextAreaElement>(null);
  const { isSending } = draft;
  // The button that asked can't take the focus back from the dialog while it sends.
  useEffect(() => {
    // Runs on mount and whenever sending starts or ends. The textarea is disabled during sending
    // and couldn't take the focus then, hence the first check; the second leaves the focus alone
    // if the user has moved on to another control.
    if (!isSending && isFocusFree()) message.current?.focus();
  }, [isSending]);

  return (
    <div className="@container flex h-full flex-col">
      <PageHeader
        title={t('chat.broadcast.title')}
        subtitle={t('chat.broadcast.subtitle')}
        variant="compact"
        className="px-6"
      />
      <div className="grid min-h-0 flex-1 grid-cols-1 gap-6 px-6 pt-4 @min-[800px]:grid-cols-[minmax(0,440px)_minmax(0,640px)] @max-[800px]:grid-rows-2">
        <section className="flex min-h-0 flex-col gap-1">
          <h2 className="flex justify-between font-medium">
            {t('chat.broadcast.recipients')}
            <span className="font-normal text-foreground-muted">
              {t('chat.broadcast.recipientsSelected', { count })}
            </span>
          </h2>
          <ContactList read={contacts} contacts={recipients} blocked={draft.blocked} autoFocus>
            {(contact, keys) => (
              <ChoiceRow
                id={contact.id}
                selected={draft.selected}
                onChange={draft.setSelected}
                keys={keys}
                disabled={isSending || draft.blocked.has(contact.id)}
              >
                <ContactLabel contact={contact} detail={contact.email} />
                {former.has(contact.id) && (
                  <Badge variant="muted">{t('common.formerClient')}</Badge>
                )}
              </ChoiceRow>
            )}
          </ContactList>
        </section>
        <section className="-mx-1 flex min-h-0 flex-col gap-3 overflow-y-auto px-1 pb-4">
          <Textarea
            ref={message}
            label={t('chat.broadcast.message')}
            rows={6}
            value={draft.body}
            disabled={isSending}
            onChange={({ target }) => draft.setBody(target.value)}
            className="text-sm"
          />
          <div className="flex flex-wrap items-center justify-between gap-3">
            {draft.attachment ? (
              <p className="flex min-w-0 items-center gap-2">
                <UIcon name="attach" size={14} />
                <span className="truncate">{draft.attachment.name}</span>
                <RemoveButton
                  icon="close"
                  label={t('chat.broadcast.removeAttachment')}
                  disabled={draft.isBusy}
                  onClick={draft.removeAttachment}
                />
              </p>
            ) : (
              <Button
                type="button"
                variant="secondary"
                disabled={draft.isBusy}
                onClick={draft.attach}
              >
                <UIcon name="attach" size={14} />
                {t('chat.composer.attach')}
              </Button>
            )}
            <Button
              type="button"
              disabled={!draft.canSend}
              loading={draft.isBusy}
              onClick={() => setAsks(true)}
            >
              {t('chat.broadcast.send')}
            </Button>
          </div>
          {draft.error && <ErrorState variant="compact" message={draft.error} />}
          {draft.outcomes.length > 0 && (
            <BroadcastOutcomeList
              outcomes={draft.outcomes}
              onStartNew={draft.startNew}
              disabled={draft.isBusy}
            />
          )}
        </section>
      </div>
      <ConfirmDialog
        open={asks}
        variant="primary"
        title={t('chat.broadcast.confirm', { count })}
        message={
          <>
            {nameList(t, chosen)}
            <FormerClients among={chosen} />
            <span className="mt-2 block">{t('chat.broadcast.subtitle')}</span>
          </>
        }
        confirmLabel={t('chat.send')}
        onConfirm={() => {
          // Closes the dialog first, so it isn't left open over the page during the sending. The
          // promise isn't awaited; progress and results reach the page through the draft's own
          // state.
          setAsks(false);
          void draft.send();
        }}
        onCancel={() => setAsks(false)}
      />
    </div>
  );
}
