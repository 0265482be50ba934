/*
 * Draws the up and down buttons of a row and leaves the move itself to the parent. Indexes start
 * at 0: the first of three rows can only go down, which calls onMove(0, 1).
 */
import { useTranslation } from 'react-i18next';
import { MoveButton } from '@/components/ui/move-button';

interface ReorderButtonsProps {
  index: number;
  count: number;
  onMove: (from: number, to: number) => void;
}

export function ReorderButtons({ index, count, onMove }: ReorderButtonsProps) {
  const { t } = useTranslation();
  return (
    <>
      <MoveButton
        direction="up"
        label={t('common.moveUp')}
        isPossible={index > 0}
        onMove={() => onMove(index, index - 1)}
      />
      <MoveButton
        direction="down"
        label={t('common.moveDown')}
        isPossible={index < count - 1}
        onMove={() => onMove(index, index + 1)}
      />
    </>
  );
}
