/*
 * Shows one note of a client with its badges, its day, its text and the actions to pin, edit and
 * delete. The card holds no state and writes nothing itself: each action calls back to the parent,
 * which says through `isPending` when pinning and editing have to wait.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { Badge } from '@/components/ui/badge';
import { GlyphButton } from '@/components/ui/glyph-button';
import type { IconName } from '@/components/ui/uicon';
import { enumLabel } from '@/lib/enum-label';
import { formatDate } from '@/lib/format';

export type ClientNote = TableRow<'client_notes'>;

interface NoteCardProps {
  note: ClientNote;
  /** Absent while a form is open, whose draft would be lost. */
  onEdit: (() => void) | undefined;
  /**
   * May return a promise; the value goes back to the delete button, which calls this after its
   * question.
   */
  onDelete: () => unknown;
  onTogglePin: () => void;
  isPending: boolean;
}

export function NoteCard({ note, onEdit, onDelete, onTogglePin, isPending }: NoteCardProps) {
  const { t } = useTranslation();
  // The day of writing and not of the last update, because pinning also updates the row and would
  // otherwise give the note a new date. Without a value no date is shown.
  const { created_at: written } = note;
  // Builds the pin and edit buttons. aria-disabled only announces the state and does not stop
  // clicks, so the handler is withheld as well while something is pending. An absent `onClick`, as
  // with `onEdit` while a form is open, gives a button that looks disabled and does nothing.
  const action = (icon: IconName, label: string, onClick?: () => void) => (
    <GlyphButton
      icon={icon}
      label={label}
      // Really disabled, the pressed one would lose the focus once its note moves, and all would blink.
      aria-disabled={isPending || !onClick}
      onClick={isPending ? undefined : onClick}
    />
  );
  return (
    <article className="rounded-card border border-hairline px-4 py-3">
      <div className="flex h-6 items-center gap-2">
        {note.is_pinned && <Badge variant="accent">{t('clients.notes.pinned')}</Badge>}
        {note.category && <Badge>{enumLabel(t, 'noteCategory', note.category)}</Badge>}
        {written && (
          <time dateTime={written} className="figures text-2xs text-foreground-subtle">
            {formatDate(written)}
          </time>
        )}
        <div className="flex-1" />
        {action(
          'bookmark',
          t(note.is_pinned ? 'clients.notes.unpin' : 'clients.notes.pin'),
          onTogglePin,
        )}
        {action('edit', t('clients.notes.editNote'), onEdit)}
        <DeleteButton
          label={t('clients.notes.deleteNote')}
          title={t('clients.notes.deleteQuestion')}
          message={<span className="wrap-anywhere line-clamp-3">{note.content}</span>}
          onDelete={onDelete}
        />
      </div>
      <p className="selectable wrap-anywhere mt-1 whitespace-pre-line text-sm">{note.content}</p>
    </article>
  );
}
