/*
 * Wraps an entry's editor in a row that can be dragged, with a grip button and the bracket that
 * marks a superset. The parent works out the superset and whether the neighbours share it; the
 * remaining props pass unchanged to `EntryEditor`. The row is memoised with a shallow comparison,
 * so it helps only while the parent hands over the same objects and callbacks.
 */
import { catalogLanguage } from '@shared/training/activity-catalogue';
import { memo, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { useSortableRow } from '@/components/ui/sortable-list';
import { cn } from '@/lib/cn';
import { templateExerciseToViewModel } from '../../lib/entry-view';
import { supersetInk } from '../../lib/superset-ink';
import { useEditorScope } from './editor-scope';
import { EntryEditor, type EntryEditorProps } from './entry-editor';

interface SortableEntryProps extends EntryEditorProps {
  superset: string | undefined;
  /** The neighbour is in the same superset, so one bracket spans both. */
  joinsPrevious: boolean;
  /**
   * With three entries in one superset, the first has a rounded top and an open bottom, the middle
   * one is open at both ends and the last is rounded at the bottom. An open top starts one pixel
   * higher to cover the border of the row above, so the line has no gap.
   */
  joinsNext: boolean;
}

/** The frame of an entry. A drag redraws only this, not the table inside. */
export const SortableEntry = memo(
  ({ superset, joinsPrevious, joinsNext, ...props }: SortableEntryProps) => {
    const { t, i18n } = useTranslation();
    const { entry } = props;
    // The names serve only the grip's accessible label, which tells one row's button from the
    // next.
    const { names } = useEditorScope().exercises;
    // A drag renders this for each movement.
    const name = useMemo(
      () => templateExerciseToViewModel(entry, names, catalogLanguage(i18n.language)).exerciseName,
      [entry, names, i18n.language],
    );
    // `rowProps` belong on the frame and `handleProps` on the grip button, which leaves the inputs
    // inside the entry free for normal pointer and keyboard use.
    const { rowProps, handleProps, isDragging } = useSortableRow({ id: entry.id });
    return (
      <div
        {...rowProps}
        className={cn(
          'relative border-hairline border-b py-2.5',
          isDragging && 'z-10 rounded-card bg-surface-1 shadow-floating',
        )}
      >
        {superset && (
          <span
            className={cn(
              'absolute -left-3 w-1.5 border-current border-l-2',
              supersetInk(superset),
              joinsPrevious ? '-top-px' : 'top-3.5 rounded-tl-inner border-t',
              joinsNext ? 'bottom-0' : 'bottom-3.5 rounded-bl-inner border-b',
            )}
          />
        )}
        <button
          type="button"
          {...handleProps}
          aria-label={`${t('workouts.editor.reorder')}: ${name}`}
          title={t('workouts.editor.reorder')}
          className="absolute top-3 left-0 grid h-6 w-5 cursor-grab place-items-center rounded-inner text-foreground-subtle hover:text-foreground aria-disabled:invisible"
        >
          <UIcon name="grip" size={14} />
        </button>
        <EntryEditor {...props} />
      </div>
    );
  },
);
