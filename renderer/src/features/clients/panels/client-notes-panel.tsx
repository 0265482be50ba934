/*
 * Lists the team's notes about a client, pinned ones first, and lets one be added or edited at a
 * time. A single state value says which form is open, and the buttons, the empty text and the
 * choice between card and form all follow from it. Form data passes through fieldsOf on its way to
 * storage and stored notes through formOf on their way into the form. An edit is saved with its
 * starting values beside it, so that it can be compared with the row as it is stored by then.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button } from '@/components/ui/button';
import { EmptyState } from '@/components/ui/empty-state';
import { UIcon } from '@/components/ui/uicon';
import type { PanelProps } from '@/features/contribution';
import { useClientSetupIntent, useOncePerRequest } from '@/hooks/use-client-setup-intent';
import { useEntityCreate, useEntityDelete, useEntityUpdate } from '@/hooks/use-entity';
import { useTablePermission } from '@/hooks/use-table-permission';
import { writeEdit } from '@/lib/query/latest-row';
import { type ClientNote, NoteCard } from '../components/notes/note-card';
import { NoteForm, type NoteFormData } from '../components/notes/note-form';
import { useClientNotes } from '../hooks/use-client-notes';

/**
 * Sorts a copy, leaving the query's array untouched, and keeps the given order among pinned and
 * among unpinned notes. A null pin counts as unpinned.
 */
const pinnedFirst = (notes: readonly ClientNote[]): readonly ClientNote[] =>
  notes.toSorted((a, b) => Number(b.is_pinned ?? false) - Number(a.is_pinned ?? false));

/** An empty category means no category. */
const fieldsOf = ({ category, ...others }: NoteFormData) => ({
  ...others,
  category: category || null,
});

/**
 * Turns nulls into values that form fields can hold. Running the result through fieldsOf makes an
 * empty category null again, so a stored row and a form's values can be compared in the same
 * shape.
 */
const formOf = ({ content, category, is_pinned }: ClientNote): NoteFormData => ({
  content: content ?? '',
  category: category ?? '',
  is_pinned: is_pinned ?? false,
});

/**
 * One value for both cases rules out a new note and an edit being open together.
 */
type Open = { readonly what: 'new' } | { readonly what: 'edit'; readonly note: ClientNote };

/** What the team has written down about a client. */
export function ClientNotesPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const { canCreate } = useTablePermission('client_notes');
  const notes = useClientNotes(clientId);
  const create = useEntityCreate('clientNotes');
  const update = useEntityUpdate('clientNotes');
  const remove = useEntityDelete('clientNotes');

  const [open, setOpen] = useState<Open | null>(null);
  // Gives access to the textarea of whichever form is open, as the forms themselves hand out no
  // ref.
  const panel = useRef<HTMLDivElement>(null);
  // Opening a new form during an edit would unmount that edit and lose its text, so the request
  // just moves the focus there.
  useOncePerRequest(useClientSetupIntent('notes', clientId, undefined), () => {
    // A note that is being written is gone on with.
    if (open) panel.current?.querySelector('textarea')?.focus();
    else setOpen({ what: 'new' });
  });
  const close = () => setOpen(null);
  // This is the note as it was when editing began, and it stays available after the list has lost
  // it.
  const edited = open?.what === 'edit' ? open.note : undefined;

  return (
    <div ref={panel} className="max-w-160">
      <div className="mb-3 flex justify-end empty:hidden">
        {canCreate && open?.what !== 'new' && (
          <Button
            variant="secondary"
            size="sm"
            disabled={edited !== undefined}
            onClick={() => setOpen({ what: 'new' })}
          >
            <UIcon name="plus" size={14} />
            {t('clients.notes.add')}
          </Button>
        )}
      </div>

      <div className="flex flex-col gap-3">
        {open?.what === 'new' && (
          <NoteForm
            onCancel={close}
            onSubmit={async (note) => {
              // If creating fails, the await throws before close is reached and the form stays
              // open with its text.
              await create.mutateAsync({ user_id: clientId, ...fieldsOf(note) });
              close();
            }}
          />
        )}
        <ReadView read={notes}>
          {(items) => {
            // With 'b' under edit and a refreshed list of just 'a', isGone is true and the list
            // shown becomes 'b', 'a'.
            const isGone = edited !== undefined && !items.some(({ id }) => id === edited.id);
            // An edit under way keeps its place on screen even when its note has gone.
            const shown = isGone ? [edited, ...items] : items;
            // An open form already fills the panel, so the empty text waits until it is closed.
            if (shown.length === 0 && !open) {
              return (
                <EmptyState
                  icon="note"
                  title={t('clients.notes.empty')}
                  description={t('clients.notes.emptyHint')}
                />
              );
            }
            // The note under edit is drawn as a form in its sorted place. It gets the current row
            // while there is one, so a colleague's change reaches it. The form closes only once
            // writeEdit has succeeded. The other cards get no onEdit while any form is open, since
            // starting another edit would discard the draft.
            return pinnedFirst(shown).map((note) =>
              note.id === edited?.id ? (
                <NoteForm
                  key={note.id}
                  defaultValues={formOf(note)}
                  unavailable={isGone}
                  onCancel={close}
                  onSubmit={(own, before) =>
                    writeEdit(
                      'clientNotes',
                      note.id,
                      [fieldsOf(own), fieldsOf(before)],
                      (row) => fieldsOf(formOf(row)),
                      (id, updates, lost) => update.mutateAsync({ id, updates, lost }),
                    ).then(close)
                  }
                />
              ) : (
                <NoteCard
                  key={note.id}
                  note={note}
                  isPending={update.isPending}
                  onEdit={open ? undefined : () => setOpen({ what: 'edit', note })}
                  onDelete={() => remove.mutateAsync(note.id)}
                  onTogglePin={() =>
                    update.mutate({ id: note.id, updates: { is_pinned: !note.is_pinned } })
                  }
                />
              ),
            );
          }}
        </ReadView>
      </div>
    </div>
  );
}
