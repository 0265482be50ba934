/*
 * Supplies the middle cells of a meal's first line in two forms: fields while the meal is open,
 * plain text while it is folded. Both return fragments, so their cells become direct children of
 * the grid in `MealRow`. Both must fill the same eight columns between the controls and the delete
 * button: the open form as name, time, label and five targets, the folded one with a name across
 * two columns, the time and five figures.
 */
import { SNAPSHOT_KEYS, type SnapshotKey } from '@shared/nutrition/food-snapshot';
import { useTranslation } from 'react-i18next';
import { NameField } from '@/components/name-field';
import { DateTimeInput } from '@/components/ui/date-time-input';
import { cn } from '@/lib/cn';
import { formatFixed } from '@/lib/format';
import type { MealSlot } from '../../lib/meal-slots';
import { NUTRIENTS } from '../../lib/nutrients';
import { AmountField } from '../amount-field';
import type { MealEdit } from './meal-foods';
import { FIGURE_CELL } from './meal-grid';

interface MealFieldsProps {
  meal: MealSlot;
  isNew: boolean;
  onEdit: MealEdit;
  /**
   * Kept apart from `onEdit` because a changed target passes through `useCoupledMacros` in
   * `MealRow`, whereas name and time are written straight to the meal.
   */
  onMacro: (key: SnapshotKey, value: number | undefined) => void;
}

/** The name, time and targets of an open meal, as cells of its first line. */
export function MealFields({ meal, isNew, onEdit, onMacro }: MealFieldsProps) {
  const { t } = useTranslation();
  // A cleared time that arrives as null is stored as undefined. For a target, `value &&
  // Math.round(value)` lets undefined through, so a cleared field stays unset instead of turning
  // into NaN; 31.6 becomes 32.
  const { name, time, macros } = meal;
  return (
    <>
      <NameField
        isNew={isNew}
        aria-label={t('nutrition.templateEditor.mealName')}
        name={name}
        onRename={(next) => onEdit(() => ({ name: next }))}
        className="h-6 font-medium"
      />
      <DateTimeInput
        type="time"
        aria-label={t('nutrition.templateEditor.mealTime')}
        value={time}
        onChange={(chosen) => onEdit(() => ({ time: chosen ?? undefined }))}
        className="figures h-6 [&::-webkit-calendar-picker-indicator]:hidden"
      />
      <span className={cn(FIGURE_CELL, 'text-2xs text-foreground-muted')}>
        {t('nutrition.templateEditor.target')}
      </span>
      {SNAPSHOT_KEYS.map((key) => (
        <AmountField
          key={key}
          aria-label={t(NUTRIENTS[key].label)}
          value={macros[key]}
          // They are stored as whole numbers.
          step={1}
          onChange={(value) => onMacro(key, value && Math.round(value))}
          className="h-6"
        />
      ))}
    </>
  );
}

/** A folded meal: its name has room for more, and its time stands where a food has its amount. */
export function MealSummary({
  meal: { name, time, macros, foods = [] },
  onOpen,
}: {
  meal: MealSlot;
  /**
   * Its button is left out of the tab order, since the fold button beside it in `MealRow` opens
   * the meal from the keyboard.
   */
  onOpen: () => void;
}) {
  const { t } = useTranslation();
  return (
    <>
      <button
        type="button"
        tabIndex={-1}
        title={name}
        onClick={onOpen}
        className="col-span-2 flex items-baseline gap-2 pl-[9px] text-left"
      >
        <span className="max-w-full shrink-0 truncate font-medium">{name}</span>
        {foods.length > 0 && (
          <span className="truncate text-2xs text-foreground-muted">
            {t('nutrition.templateEditor.foodCount', { count: foods.length })}
          </span>
        )}
      </button>
      <span className={cn(FIGURE_CELL, 'text-foreground-muted')}>{time}</span>
      {SNAPSHOT_KEYS.map((key) => (
        <span key={key} className={FIGURE_CELL}>
          {formatFixed(macros[key], 0)}
        </span>
      ))}
    </>
  );
}
