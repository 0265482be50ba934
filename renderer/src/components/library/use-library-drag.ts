import type { LibraryKind } from '@shared/library/template-folders';
import { type DragEvent, useState } from 'react';
import type { LibrarySubject } from '@/lib/library/folder-actions';

/** Page-wide, since a drag may lead from the list page to the sidebar. */
let dragged: { readonly kind: LibraryKind; readonly subject: LibrarySubject } | null = null;

/** The data of a drag can't be read before the drop, but its type can. */
const DRAG_TYPE = 'application/x-library-entry';

interface DragRules {
  readonly enabled: boolean;
  readonly accepts: (subject: LibrarySubject, folder: string) => boolean;
  readonly onDrop: (subject: LibrarySubject, folder: string) => void;
}

/** Drag and drop of a library's templates and folders. A target under the pointer is `data-over`. */
export function useLibraryDrag(kind: LibraryKind, { enabled, accepts, onDrop }: DragRules) {
  const [over, setOver] = useState<string | null>(null);

  const dragProps = (subject: LibrarySubject) => ({
    draggable: enabled,
    onDragStart(event: DragEvent) {
      const pressed = document.elementFromPoint(event.clientX, event.clientY);
      if (pressed?.closest('[data-library-no-drag]')) return event.preventDefault();
      dragged = { kind, subject };
      event.dataTransfer.effectAllowed = 'move';
      event.dataTransfer.setData(DRAG_TYPE, subject.id);
    },
  });

  const droppable = ({ dataTransfer }: DragEvent, folder: string) =>
    dataTransfer.types.includes(DRAG_TYPE) &&
    dragged?.kind === kind &&
    accepts(dragged.subject, folder)
      ? dragged.subject
      : null;

  /** Targets nest; the innermost decides. */
  const dropProps = (folder: string) => ({
    'data-over': over === folder ? '' : undefined,
    onDragOver(event: DragEvent) {
      event.stopPropagation();
      if (!droppable(event, folder)) return;
      event.preventDefault();
      setOver(folder);
    },
    onDragLeave: () => setOver(null),
    onDrop(event: DragEvent) {
      event.stopPropagation();
      event.preventDefault();
      setOver(null);
      const subject = droppable(event, folder);
      dragged = null;
      if (subject) onDrop(subject, folder);
    },
  });

  return { dragProps, dropProps };
}
