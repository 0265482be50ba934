/*
 * A combobox whose one text field both shows the chosen client and searches for another. `search`
 * tells the two apart: null shows the name from the lookup store, a string is what has been typed.
 * Focus starts the loading of the clients, typing filters them here, and a pick goes to the caller
 * through `onChange`. Closing the list drops the typed text, so the field falls back to the chosen
 * name.
 */
import { clientNameOf } from '@shared/people/display-name';
import { containsText } from '@shared/text/contains-text';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type ClientListItem, useClients } from '@/hooks/use-clients';
import { cn } from '@/lib/cn';
import { friendlyError } from '@/lib/friendly-error';
import { useLookupStore } from '@/stores/lookup-store';
import { Avatar } from '../ui/avatar';
import { FIELD_BOX } from '../ui/field';
import { GlyphButton } from '../ui/glyph-button';
import { ListOption, OptionList } from '../ui/option-list';
import { Spinner } from '../ui/spinner';
import { UIcon } from '../ui/uicon';
import { comboboxAttributes, useListbox } from '../ui/use-listbox';

/**
 * Limits the rows drawn, not the clients searched.
 */
const MAX_ENTRIES = 50;

export interface ClientPickerProps {
  value: string | null;
  /**
   * Both arguments are set after a pick, and both are null after clearing.
   */
  onChange: (clientId: string | null, client: ClientListItem | null) => void;
  excludeIds?: readonly string[];
  placeholder?: string;
  className?: string;
  disabled?: boolean;
  autoFocus?: boolean;
}

/** Chooses one of the company's clients by name or e-mail. */
export function ClientPicker({
  value,
  onChange,
  excludeIds = [],
  placeholder,
  className,
  disabled,
  autoFocus,
}: ClientPickerProps) {
  const { t } = useTranslation();
  // Its own name is known, so the clients can wait until somebody looks for one.
  const [isWanted, setWanted] = useState(false);
  // The search text given is empty and the filtering happens below, so typing doesn't alter this
  // query's arguments. `isWanted` is never set back, so the query stays enabled after the first
  // focus.
  const { clients, isLoading, error, refetch } = useClients('', { enabled: isWanted });
  // An id with no known name reads as an unknown person, so that a choice is never mistaken for an
  // empty field. Without a value the result is falsy and the placeholder shows.
  const chosenName = useLookupStore(
    ({ getDisplayName }) => value && (getDisplayName(value) ?? t('common.unknownPerson')),
  );
  const boxRef = useRef<HTMLDivElement>(null);
  /** Null while the field shows the chosen client. */
  const [search, setSearch] = useState<string | null>(null);
  // Excluded ids are kept out of the list, but a chosen client among them still shows in the
  // field.
  const found = clients.filter(
    (client) =>
      !excludeIds.includes(client.id) &&
      containsText(search ?? '', clientNameOf(client), client.email),
  );
  // Keeps the client in its entry, so a pick needs no second lookup. The options below are drawn
  // from this same array, which keeps their index in line with the one the listbox counts by. Of
  // 63 found, 50 are drawn and the note reports 13 more.
  const entries = found
    .slice(0, MAX_ENTRIES)
    .map((client) => ({ value: client.id, label: clientNameOf(client), client }));
  const list = useListbox({
    entries,
    value,
    disabled,
    anchorRef: boxRef,
    inTextField: true,
    onPick: ({ client }) => onChange(client.id, client),
    // Typing alone never changes the value: emptying the field and closing the list brings the
    // chosen name back. Taking the choice away needs the clear button.
    onClose: () => setSearch(null),
  });
  const name = placeholder ?? t('clientPicker.search');
  const clear = () => onChange(null, null);
  // An error goes before "nothing found", which would be misleading when the load has failed.
  // While loading, neither is shown. Without a note this is false and draws nothing, which lets
  // the empty paragraph hide.
  const note = error ? friendlyError(error) : found.length === 0 && t('common.nothingFound');

  return (
    <div ref={boxRef} className={cn('relative', className)}>
      <UIcon
        name={chosenName && search === null ? 'user' : 'search'}
        size={14}
        className="pointer-events-none absolute top-[9px] left-[9px] text-foreground-muted"
      />
      {/* Before the field, so that Tab leads on from a client who has just been chosen. */}
      <span className="absolute top-1 right-1 grid size-6 place-items-center">
        {isLoading ? (
          <Spinner size="sm" />
        ) : error ? (
          <GlyphButton icon="refresh" label={t('common.retry')} onClick={() => refetch()} />
        ) : (
          value && (
            <GlyphButton
              icon="close"
              label={t('common.clear')}
              disabled={disabled}
              onClick={clear}
            />
          )
        )}
      </span>
      <input
        {...comboboxAttributes(list)}
        type="text"
        value={search ?? chosenName ?? ''}
        placeholder={name}
        aria-label={name}
        disabled={disabled}
        // biome-ignore lint/a11y/noAutofocus: the caller knows when the choice comes next
        autoFocus={autoFocus}
        onFocus={(event) => {
          // Harmless to repeat on later focus, as setting the same state changes nothing.
          setWanted(true);
          // Selects the chosen name so that the first key replaces it. Text of a search under way
          // is left unselected, or the next key would wipe it out.
          if (search === null) event.target.select();
        }}
        onClick={list.show}
        onKeyDown={list.onKeyDown}
        onChange={(event) => {
          setSearch(event.target.value);
          list.show();
          // Gets the text from the event, because `search` holds the old one until the next
          // render.
          list.restart(event.target.value);
        }}
        className={cn(FIELD_BOX, 'h-8 px-8')}
      />
      <OptionList list={list} aria-label={name} maxHeight={320} head={null}>
        {entries.map(({ label, client }, index) => (
          <ListOption key={client.id} list={list} index={index} className="h-11">
            <span className="flex items-center gap-2">
              <Avatar src={client.avatarUrl} name={label} size="sm" />
              <span className="min-w-0">
                <span className="block truncate">{label}</span>
                <span className="block truncate text-2xs text-foreground-muted">
                  {client.email}
                </span>
              </span>
            </span>
          </ListOption>
        ))}
        <p className="px-2 py-1 text-foreground-muted empty:hidden">
          {isLoading ? t('common.loading') : note}
          {found.length > MAX_ENTRIES &&
            t('clientPicker.more', { count: found.length - MAX_ENTRIES })}
        </p>
      </OptionList>
    </div>
  );
}
