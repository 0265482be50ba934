/*
 * Builds the row of buttons for one entry of a list without holding state or touching the list.
 * Moving and removing each build a new array and pass it to `onChange`, while duplicating passes
 * only the item to `onDuplicate`, so the caller decides where the copy goes.
 */
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { MoveButton } from '@/components/ui/move-button';
import { pressedOnce, RemoveButton } from '@/components/ui/remove-button';

interface ListActionsProps<Item> {
  kind: 'block' | 'week' | 'session';
  list: Item[];
  index: number;
  onDuplicate: (item: Item) => void;
  onChange: (list: Item[]) => void;
}

/** Moves, duplicates and removes one block, week or session. A session moves by its day. */
export function ListActions<Item>({
  kind,
  list,
  index,
  onDuplicate,
  onChange,
}: ListActionsProps<Item>) {
  const { t } = useTranslation();
  const item = list[index];
  if (!item) return null;
  // `toSpliced` copies, so `list` stays as it was. With [a, b, c] and index 2 this is [a, b];
  // putting c back at index 1 gives [a, c, b].
  const others = list.toSpliced(index, 1);
  return (
    <div className="flex h-8 shrink-0 items-center">
      {kind !== 'session' && (
        <MoveButton
          direction="up"
          label={t(`programStudio.moveEarlier.${kind}`)}
          isPossible={index > 0}
          onMove={() => onChange(others.toSpliced(index - 1, 0, item))}
        />
      )}
      <GlyphButton
        ref={pressedOnce}
        icon="copy"
        label={t(`programStudio.duplicate.${kind}`)}
        onClick={() => onDuplicate(item)}
      />
      <RemoveButton
        icon="trash"
        label={t(`programStudio.remove.${kind}`)}
        onClick={() => onChange(others)}
      />
    </div>
  );
}
