import { arrayMove } from '@dnd-kit/sortable';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';

interface LineActionsProps<Line> {
  lines: readonly Line[];
  index: number;
  onChange: (lines: readonly Line[]) => void;
}

export function LineActions<Line>({ lines, index, onChange }: LineActionsProps<Line>) {
  const { t } = useTranslation();
  const move = (step: number) => onChange(arrayMove([...lines], index, index + step));
  return (
    <span className="flex">
      <GlyphButton
        icon="arrow-up"
        label={t('nutrition.recipes.moveUp')}
        disabled={index === 0}
        onClick={() => move(-1)}
      />
      <GlyphButton
        icon="arrow-down"
        label={t('nutrition.recipes.moveDown')}
        disabled={index === lines.length - 1}
        onClick={() => move(1)}
      />
      <GlyphButton
        icon="close"
        label={t('common.remove')}
        onClick={() => onChange(lines.toSpliced(index, 1))}
      />
    </span>
  );
}
