/*
 * Offers people under a search field and leaves the look of a row to the caller. The text narrows
 * `contacts` to `matches`, `useShownRows` cuts these to the batches to be rendered, and
 * `useRowKeys` gets the ids of the result and returns the key handling passed on to each row.
 * Notices for loading, failure and an empty result stand above the list, and the first two don't
 * hide rows that are already there. `ContactLabel` is ready-made content for such a row.
 */
import { containsText } from '@shared/text/contains-text';
import { type ReactNode, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Avatar } from '@/components/ui/avatar';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { SearchInput } from '@/components/ui/search-input';
import { pressRow, type RowKeyProps, useRowKeys } from '@/hooks/use-row-keys';
import { useShownRows } from '@/hooks/use-shown-rows';
import { enumLabel } from '@/lib/enum-label';
import { namesakeAddresses } from '@/lib/namesakes';
import { useLookupStore } from '@/stores/lookup-store';
import type { ContactsRead, NamedContact } from '../hooks/use-chat-queries';

/**
 * Step in which rows are rendered. The thin element after the list carries `endRef`, by which its
 * end can be noticed.
 */
const BATCH = 40;

interface ContactListProps {
  /**
   * Gives the loading state, the error and the retry even when `contacts` replaces its people.
   */
  read: ContactsRead;
  /** Of all contacts, those to offer. */
  contacts?: readonly NamedContact[];
  /** Those who can't be chosen: no key leads to them. */
  blocked?: ReadonlySet<string>;
  autoFocus?: boolean;
  /** Spread `keys` on the row's control. */
  children: (contact: NamedContact, keys: RowKeyProps) => ReactNode;
}

/** People under a search field. It fills the height of a flex column. */
export function ContactList({
  read,
  contacts = read.clients,
  blocked,
  autoFocus,
  children,
}: ContactListProps) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  // Name and e-mail address are both searched. The memo keeps the same array until the contacts or
  // the query change.
  const matches = useMemo(
    () => contacts.filter(({ name, email }) => containsText(query, name, email)),
    [contacts, query],
  );
  const { isLoading, error, refetch } = read;
  const { shown, endRef, showFirstBatch } = useShownRows(matches, BATCH);
  // Blocked people stay visible and only drop out of the key order: of a, b and c with b blocked,
  // the keys know a and c. `pressRow` is passed only once there is a query of more than spaces and
  // loading has ended, so it can't act on an unfiltered or half-filled list.
  const { rowProps, listProps } = useRowKeys(
    shown.flatMap(({ id }) => (blocked?.has(id) ? [] : id)),
    undefined,
    query.trim() && !isLoading ? pressRow : undefined,
  );
  // `contents` gives this wrapper no box of its own: field, notices and list become direct items
  // of the caller's flex column, while the element still carries `listProps`.
  return (
    <div className="contents" {...listProps}>
      <SearchInput
        value={query}
        onChange={(text) => {
          setQuery(text);
          // A new query starts again with one batch instead of the number of rows reached by
          // scrolling through the old result.
          showFirstBatch();
        }}
        placeholder={t('chat.searchContacts')}
        autoFocus={autoFocus}
      />
      {isLoading && shown.length === 0 && <LoadingState />}
      {/* The first contacts may be there although the others failed. */}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {!isLoading && !error && contacts.length === 0 && (
        <EmptyState
          icon="users"
          title={t('chat.noContacts')}
          description={t('chat.noContactsHint')}
        />
      )}
      {!isLoading && contacts.length > 0 && shown.length === 0 && (
        <EmptyState icon="users" title={t('common.nothingFound')} />
      )}
      <div className="-mx-2 min-h-0 flex-1 overflow-y-auto">
        <ul>
          {shown.map((contact) => (
            <li key={contact.id}>{children(contact, rowProps(contact.id))}</li>
          ))}
        </ul>
        <div ref={endRef} className="h-px" />
      </div>
    </div>
  );
}

/** Picture and name, then the role unless another detail is given, or needed to tell two apart. */
export function ContactLabel({ contact, detail }: { contact: NamedContact; detail?: string }) {
  const { t } = useTranslation();
  // The selector returns a single address or undefined, so a change to other profiles doesn't
  // render this label again. The address is there only for a contact who needs it to be told
  // apart.
  const address = useLookupStore(({ profiles }) => namesakeAddresses(profiles).get(contact.id));
  // A given detail wins over the address, and the role fills in if both are missing. An empty
  // string counts as given and leaves the place blank.
  const shown = detail ?? address;
  return (
    <>
      <Avatar src={contact.avatar} name={contact.name} size="sm" fallbackIcon="user" />
      <span title={contact.name} className="min-w-0 flex-1 truncate">
        {contact.name}
      </span>
      <span title={shown} className="max-w-1/2 truncate text-2xs text-foreground-subtle">
        {shown ?? enumLabel(t, 'actorRole', contact.type)}
      </span>
    </>
  );
}
