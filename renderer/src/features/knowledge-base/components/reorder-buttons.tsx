import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';

interface ReorderButtonsProps {
  index: number;
  count: number;
  onMove: (from: number, to: number) => void;
}

export function ReorderButtons({ index, count, onMove }: ReorderButtonsProps) {
  const { t } = useTranslation();
  return (
    <>
      <GlyphButton
        icon="arrow-up"
        label={t('kb.aria.moveUp')}
        disabled={index === 0}
        onClick={() => onMove(index, index - 1)}
      />
      <GlyphButton
        icon="arrow-down"
        label={t('kb.aria.moveDown')}
        disabled={index >= count - 1}
        onClick={() => onMove(index, index + 1)}
      />
    </>
  );
}
