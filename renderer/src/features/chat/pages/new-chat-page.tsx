/*
 * Opens a direct conversation with the contact whom the user clicks. There is no separate
 * confirmation: the click itself sends the request, and the tab opens once an id comes back.
 * Clicks during a pending request are ignored, so a double click doesn't ask twice. An error
 * appears above the list, which stays usable for another try.
 */
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui/error-state';
import { PageHeader } from '@/components/ui/page-header';
import { ContactLabel, ContactList } from '../components/contact-list';
import { useCreateDirectConversation } from '../hooks/use-chat-mutations';
import { useChatClients } from '../hooks/use-chat-queries';
import { openConversation } from '../lib/chat-tabs';

export function NewChatPage() {
  const { t } = useTranslation();
  const contacts = useChatClients();
  const create = useCreateDirectConversation();
  return (
    <div className="flex h-full flex-col">
      <PageHeader title={t('chat.newChat')} variant="compact" className="px-6" />
      <div className="flex min-h-0 max-w-172 flex-1 flex-col gap-3 px-6 pt-4">
        {create.error && <ErrorState variant="compact" error={create.error} />}
        <ContactList read={contacts} autoFocus>
          {(contact, keys) => (
            <button
              {...keys}
              type="button"
              onClick={() =>
                create.isPending ||
                create.mutate(contact.id, {
                  // The id comes from the response, while the name is that of the clicked contact.
                  onSuccess: ({ id }) => openConversation(id, contact.name),
                })
              }
              className="flex h-9 w-full items-center gap-3 rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2"
            >
              <ContactLabel contact={contact} />
            </button>
          )}
        </ContactList>
      </div>
    </div>
  );
}
