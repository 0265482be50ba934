/*
 * Shows one block of a program as a row: its name, how often it repeats, and a chip for each of
 * its weeks. It holds no state: edits go up as partial blocks and a click on a chip goes up as a
 * week number, and the parent passes the result back as props.
 */
import { MAX_BLOCK_REPEAT, type StudioBlock } from '@shared/programs/studio-source';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Input, Select } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { ToggleChip } from '@/components/ui/rrule/toggle-chip';
import { newStudioWeek } from '../lib/studio-structure';

/** A choice, not a number field: on the way to "12", a typed "1" would drop later weeks' exceptions. */
const REPEATS = Array.from({ length: MAX_BLOCK_REPEAT }, (_, index) => ({
  value: String(index + 1),
  label: `${index + 1} ×`,
}));

interface BlockRowProps {
  block: StudioBlock;
  /** The numbers of its weeks in the whole program. */
  weeks: readonly number[];
  /**
   * Weeks in this set get a dot on their chip. Like `weeks` and `shownWeek`, it must count through
   * the whole program, or the dot lands on the wrong chip.
   */
  weeksWithException: ReadonlySet<number>;
  /**
   * Undefined, or a week of another block, leaves every chip of this row unselected.
   */
  shownWeek: number | undefined;
  onShowWeek: (number: number) => void;
  /**
   * Gets only the fields that changed, so the caller has to merge them into the block. Adding a
   * week sends the full list with a new week at its end, not the new week alone. The name is sent
   * on each keystroke, even when empty.
   */
  onChange: (part: Partial<StudioBlock>) => void;
  /** Its actions. */
  children: ReactNode;
}

export function BlockRow({
  block,
  weeks,
  weeksWithException,
  shownWeek,
  onShowWeek,
  onChange,
  children,
}: BlockRowProps) {
  // The select works with strings, so the repeat is turned to text for it and back with `Number`:
  // 12 becomes "12" and returns as 12.
  const { t } = useTranslation();
  return (
    <div className="flex flex-wrap items-start gap-2">
      <div className="grid grid-cols-[200px_80px] gap-2">
        <Input
          aria-label={t('programStudio.blockName')}
          value={block.name}
          onChange={({ target }) => onChange({ name: target.value })}
        />
        <Select
          aria-label={t('programStudio.repeat')}
          value={String(block.repeat)}
          options={REPEATS}
          onChange={({ target }) => onChange({ repeat: Number(target.value) })}
        />
      </div>
      <div className="flex min-h-8 min-w-60 flex-1 flex-wrap items-center gap-1">
        {weeks.map((number) => (
          <ToggleChip
            key={number}
            className="figures flex items-center gap-1"
            aria-label={t('programStudio.week', { number })}
            selected={number === shownWeek}
            onClick={() => onShowWeek(number)}
          >
            {number}
            {weeksWithException.has(number) && (
              <span
                title={t('programStudio.exception')}
                className="size-1.5 rounded-full bg-info"
              />
            )}
          </ToggleChip>
        ))}
        <GlyphButton
          icon="plus"
          label={t('programStudio.addWeek')}
          onClick={() => onChange({ weeks: [...block.weeks, newStudioWeek()] })}
        />
      </div>
      {children}
    </div>
  );
}
