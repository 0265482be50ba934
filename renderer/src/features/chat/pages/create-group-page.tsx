/*
 * Creates a group conversation from a typed name and a choice of contacts. Ticking a row and
 * pressing a member's chip in the footer both change the same set. Submitting sends the trimmed
 * name with the ids; on success the form's tab closes and the new conversation opens. If it fails,
 * the form stays filled in and the error appears beside the button.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Input } from '@/components/ui/input';
import { PageHeader } from '@/components/ui/page-header';
import { pressedOnce } from '@/components/ui/remove-button';
import { UIcon } from '@/components/ui/uicon';
import { useRemaining } from '@/hooks/use-remaining';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { friendlyError } from '@/lib/friendly-error';
import { toggled } from '@/lib/toggled';
import { useLayoutStore } from '@/stores/layout-store';
import { ChoiceRow } from '../components/choice-row';
import { ContactLabel, ContactList } from '../components/contact-list';
import { useCreateGroupConversation } from '../hooks/use-chat-mutations';
import { useChatClients } from '../hooks/use-chat-queries';
import { openConversation } from '../lib/chat-tabs';

export function CreateGroupPage() {
  const { t } = useTranslation();
  const contacts = useChatClients();
  const [name, setName] = useState('');
  // The raw choice. It is replaced by a new Set on each change and never altered in place, since
  // React compares state by identity.
  const [chosen, setSelected] = useState<ReadonlySet<string>>(new Set());
  // Derived from the raw choice and the loaded contacts. The rows, the chips, the button and the
  // request all read this set, so what the user sees is what gets sent.
  const selected = useRemaining(chosen, contacts.clients);
  const create = useCreateGroupConversation();
  // A name of only spaces becomes '', which keeps the create button disabled.
  const title = name.trim();
  // Once the group exists, the name is no longer unsent text. The empty list tells the guard so,
  // as the tab is about to close.
  useTypedTextGuard(create.isSuccess ? [] : [title], () => setName(''), create.isPending);

  // Has no checks of its own: it relies on the button, which is disabled without a name or
  // members.
  const submit = () =>
    create.mutate(
      { title, participantIds: [...selected] },
      {
        onSuccess({ id }) {
          // Closes the form by its tab id, then opens the conversation under the title that was
          // sent, so the name needs no further read.
          useLayoutStore.getState().closeTab('chat-create-group');
          openConversation(id, title);
        },
      },
    );

  return (
    <div className="flex h-full flex-col">
      <PageHeader title={t('chat.createGroup')} variant="compact" className="px-6" />
      <div className="flex min-h-0 max-w-172 flex-1 flex-col gap-3 px-6 py-4">
        <Input
          label={t('chat.groupInfo.name')}
          value={name}
          onChange={({ target }) => setName(target.value)}
          autoFocus
        />
        <h2 className="mt-1 font-semibold">{t('chat.newGroup.members')}</h2>
        <ContactList read={contacts}>
          {(contact, keys) => (
            <ChoiceRow id={contact.id} selected={selected} onChange={setSelected} keys={keys}>
              <ContactLabel contact={contact} />
            </ChoiceRow>
          )}
        </ContactList>
        <footer className="flex items-end gap-3 border-hairline border-t pt-3">
          <div className="flex max-h-32 flex-1 flex-wrap gap-1 self-center overflow-y-auto">
            {contacts.clients
              .filter(({ id }) => selected.has(id))
              .map((member) => (
                <button
                  key={member.id}
                  ref={pressedOnce}
                  type="button"
                  aria-label={t('common.removeNamed', { name: member.name })}
                  onClick={() => setSelected(new Set(toggled([...selected], member.id)))}
                  className="flex h-6 items-center gap-1 rounded-full bg-surface-2 px-2 text-2xs -outline-offset-2 hover:bg-surface-3"
                >
                  {member.name}
                  <UIcon name="close" size={12} />
                </button>
              ))}
            {create.error && (
              <p role="alert" className="w-full text-danger-ink">
                {friendlyError(create.error)}
              </p>
            )}
          </div>
          <Button
            type="button"
            disabled={!title || selected.size === 0}
            loading={create.isPending}
            onClick={submit}
          >
            {t('chat.newGroup.create')}
          </Button>
        </footer>
      </div>
    </div>
  );
}
