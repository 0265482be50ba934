/*
 * Shows the side panel of a group: its members for everyone, and for admins also the picture, a
 * rename form and a picker for new members. Each part runs its own mutation and keeps its own
 * small state, so one can be busy or fail without blocking the rest. The panel passes the
 * conversation down and holds no copy of it, which lets a changed title or member list show up on
 * the next render.
 */
import type { ConversationItem } from '@shared/chat/records';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button } from '@/components/ui/button';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { ErrorState } from '@/components/ui/error-state';
import { Input } from '@/components/ui/input';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { UIcon } from '@/components/ui/uicon';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { namesakeAddresses } from '@/lib/namesakes';
import { useLookupStore } from '@/stores/lookup-store';
import {
  useAddParticipant,
  useLeaveGroup,
  useUpdateConversation,
} from '../../hooks/use-chat-mutations';
import { useChatClients, useParticipants } from '../../hooks/use-chat-queries';
import { GroupMemberRow } from './group-member-row';
import { GroupPicture } from './group-picture';

interface GroupProps {
  conversation: ConversationItem;
}

/** A group's picture, name and members. Only admins are offered changes; the server has the last word. */
export function GroupInfoPanel({ conversation, isAdmin }: GroupProps & { isAdmin: boolean }) {
  const { t } = useTranslation();
  // Holds former members too. The list drops just the rows whose `is_active` is exactly false, so
  // a row with null or no value there is still shown.
  const participants = useParticipants(conversation.id);
  return (
    <aside
      aria-label={t('chat.groupInfo.title')}
      className="inset-y-0 right-0 z-sticky flex w-85 max-w-full shrink-0 flex-col gap-4 overflow-y-auto border-hairline border-l bg-surface-1 p-4 @max-[860px]:absolute"
    >
      {isAdmin && (
        <>
          <GroupPicture conversation={conversation} />
          <RenameForm conversation={conversation} />
        </>
      )}
      <section>
        <h2 className="mb-1 font-semibold">{t('chat.newGroup.members')}</h2>
        <ReadView read={participants}>
          {(rows) => (
            <ul>
              {rows
                .filter(({ is_active }) => is_active !== false)
                .map((row) => (
                  <GroupMemberRow
                    key={row.id}
                    conversationId={conversation.id}
                    row={row}
                    canManage={isAdmin}
                  />
                ))}
            </ul>
          )}
        </ReadView>
      </section>
      {isAdmin && <AddMember conversation={conversation} />}
      <LeaveGroup conversation={conversation} />
    </aside>
  );
}

/**
 * Saves a new title on submit. The text is cleared on success alone, so what was typed survives a
 * failed save.
 */
function RenameForm({ conversation: { id, title } }: GroupProps) {
  const { t } = useTranslation();
  // Undefined means untouched, and the field then follows the current title, even if another admin
  // changes it. An empty string is different: the user has cleared the field, and it stays empty
  // instead of jumping back to the title.
  const [typed, setTyped] = useState<string>();
  const update = useUpdateConversation();
  // Trimmed before every comparison: with the title "Team", typing " Team " gives "Team", which
  // counts as unchanged and leaves the save button disabled.
  const next = typed?.trim();
  // An unchanged title is handed over as empty text, so there is nothing to guard. The callback
  // discards the input by going back to untouched.
  useTypedTextGuard([next === title ? '' : next], () => setTyped(undefined), update.isPending);
  return (
    <form
      className="grid grid-cols-[1fr_auto] items-end gap-2"
      onSubmit={(event) => {
        event.preventDefault();
        // Both untouched and blank input stop here, so a group never gets an empty title from this
        // form.
        if (next)
          update.mutate(
            { conversationId: id, updates: { title: next } },
            { onSuccess: () => setTyped(undefined) },
          );
      }}
    >
      <Input
        label={t('chat.groupInfo.name')}
        value={typed ?? title}
        onChange={({ target }) => setTyped(target.value)}
      />
      <Button
        type="submit"
        variant="secondary"
        disabled={!next || next === title}
        loading={update.isPending}
      >
        {t('common.save')}
      </Button>
    </form>
  );
}

/**
 * Choosing somebody adds them at once, without a save button. The value is fixed to null, so the
 * field never shows a chosen person and is ready for the next one.
 */
function AddMember({ conversation: { id, participantIds } }: GroupProps) {
  const { t } = useTranslation();
  const add = useAddParticipant();
  const { clients, error, refetch } = useChatClients();
  // Gives an address by user id, shown as a hint to tell contacts with the same name apart. A
  // contact without an entry simply has no hint.
  const addresses = useLookupStore(({ profiles }) => namesakeAddresses(profiles));
  // Leaves out those already in the conversation, so once its `participantIds` include a new
  // member, that name drops from the options.
  const options = clients
    .filter((contact) => !participantIds.includes(contact.id))
    .map(({ id: value, name: label }) => ({ value, label, hint: addresses.get(value) }));
  const label = t('chat.groupInfo.add');
  // Without the contacts there is nothing to choose from, so the error with its retry takes the
  // place of the field.
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;
  return (
    <SearchableSelect
      aria-label={label}
      placeholder={label}
      options={options}
      value={null}
      disabled={add.isPending}
      onChange={(userId) => add.mutate({ conversationId: id, userId })}
    />
  );
}

/**
 * Offered to every member, unlike the admin parts above, and asks before it acts.
 */
function LeaveGroup({ conversation: { id } }: GroupProps) {
  const { t } = useTranslation();
  // Goes back to false once the request has settled, whether or not it worked, so a failed attempt
  // has to be started again from the button.
  const [asks, setAsks] = useState(false);
  const leave = useLeaveGroup();
  return (
    <>
      <Button
        type="button"
        variant="ghost"
        size="sm"
        className="-ml-2 self-start"
        onClick={() => setAsks(true)}
      >
        <UIcon name="logout" size={14} />
        {t('chat.groupInfo.leave')}
      </Button>
      <ConfirmDialog
        open={asks}
        title={t('chat.groupInfo.leaveTitle')}
        message={t('chat.groupInfo.leaveMessage')}
        confirmLabel={t('chat.groupInfo.leave')}
        loading={leave.isPending}
        onConfirm={() => leave.mutate(id, { onSettled: () => setAsks(false) })}
        onCancel={() => setAsks(false)}
      />
    </>
  );
}
