/*
 * Lets both ends of a day range be typed into two date fields and passes the range on only when
 * the form is submitted. Until then the fields hold their own text; the form's key is built from
 * the current range, so a range chosen elsewhere remounts them with new defaults.
 */
import { useTranslation } from 'react-i18next';
import type { DayRange } from './date-range-calendar-logic';
import { GlyphButton } from './glyph-button';
import { Input } from './input';

interface TypedRangeProps {
  value: DayRange;
  today: string;
  onChange: (next: DayRange) => void;
  min?: string | undefined;
  max?: string | undefined;
}

/** Beside a calendar, for days that are many months away. */
export function TypedRange({ value, today, onChange, ...limits }: TypedRangeProps) {
  const { t } = useTranslation();
  const field = (name: 'from' | 'to', day: string | null) => (
    <Input
      type="date"
      name={name}
      required
      aria-label={t(`common.dateRange.${name}`)}
      defaultValue={day ?? ''}
      className="figures px-1 text-2xs [&::-webkit-calendar-picker-indicator]:hidden"
      {...limits}
    />
  );
  return (
    <form
      key={`${value.from} ${value.to}`}
      className="mb-1 flex items-center gap-1"
      onSubmit={(event) => {
        event.preventDefault();
        // React hands it on to a form around the popover.
        event.stopPropagation();
        // Date inputs give year-month-day text, so sorting it puts the earlier day first: 10 May
        // to 1 March of one year comes out as 1 March to 10 May.
        const [from = null, to = null] = [...new FormData(event.currentTarget).values()]
          .map(String)
          .sort();
        onChange({ from, to });
      }}
    >
      {field('from', value.from)}–{field('to', value.to ?? today)}
      <GlyphButton type="submit" icon="checkmark" label={t('common.dateRange.apply')} />
    </form>
  );
}
