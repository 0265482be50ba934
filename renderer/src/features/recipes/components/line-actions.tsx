/*
 * Gives a row of any list its buttons to move up, move down and remove, and reports each result as
 * a new list.
 */
import { arrayMove } from '@dnd-kit/sortable';
import { useTranslation } from 'react-i18next';
import { MoveButton } from '@/components/ui/move-button';
import { RemoveButton } from '@/components/ui/remove-button';

interface LineActionsProps<Line> {
  lines: readonly Line[];
  index: number;
  onChange: (lines: readonly Line[]) => void;
}

export function LineActions<Line>({ lines, index, onChange }: LineActionsProps<Line>) {
  const { t } = useTranslation();
  // Index 2 with step -1 goes to 1. The buttons must keep the target within the list, because
  // arrayMove counts a negative one from the end: moving index 0 up would put it last.
  const move = (step: number) => onChange(arrayMove([...lines], index, index + step));
  return (
    <span className="flex">
      <MoveButton
        direction="up"
        label={t('common.moveUp')}
        isPossible={index > 0}
        onMove={() => move(-1)}
      />
      <MoveButton
        direction="down"
        label={t('common.moveDown')}
        isPossible={index < lines.length - 1}
        onMove={() => move(1)}
      />
      <RemoveButton
        icon="close"
        label={t('common.remove')}
        onClick={() => onChange(lines.toSpliced(index, 1))}
      />
    </span>
  );
}
