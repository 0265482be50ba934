import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Avatar } from '@/components/ui/avatar';
import { EmptyState } from '@/components/ui/empty-state';
import { LoadingState } from '@/components/ui/loading-state';
import { SearchInput } from '@/components/ui/search-input';
import { enumLabel } from '@/lib/enum-label';
import type { NamedContact } from '../hooks/use-chat-queries';
import { containsText } from '../lib/conversation-order';

interface ContactListProps {
  contacts: readonly NamedContact[];
  isLoading: boolean;
  autoFocus?: boolean;
  children: (contact: NamedContact) => ReactNode;
}

/** People by name, under a search field. It fills the height of a flex column. */
export function ContactList({ contacts, isLoading, autoFocus, children }: ContactListProps) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const shown = contacts
    .filter(({ name, email }) => containsText(query.trim(), name, email))
    .sort((a, b) => a.name.localeCompare(b.name));
  return (
    <>
      <SearchInput
        value={query}
        onChange={setQuery}
        placeholder={t('chat.searchContacts')}
        autoFocus={autoFocus}
      />
      {isLoading && <LoadingState />}
      {!isLoading && shown.length === 0 && (
        <EmptyState icon="users" title={t('common.nothingFound')} />
      )}
      <ul className="-mx-2 min-h-0 flex-1 overflow-y-auto">
        {shown.map((contact) => (
          <li key={contact.id}>{children(contact)}</li>
        ))}
      </ul>
    </>
  );
}

/** Picture and name, then the role unless another detail is given. */
export function ContactLabel({ contact, detail }: { contact: NamedContact; detail?: string }) {
  const { t } = useTranslation();
  return (
    <>
      <Avatar src={contact.avatar} name={contact.name} size="sm" fallbackIcon="user" />
      <span title={contact.name} className="min-w-0 flex-1 truncate">
        {contact.name}
      </span>
      <span className="max-w-1/2 truncate text-2xs text-foreground-subtle">
        {detail ?? enumLabel(t, 'actorRole', contact.type)}
      </span>
    </>
  );
}
