import { Button } from './button';
import { shiftMonth } from './day-picker-logic';
import { UIcon } from './uicon';

interface MonthArrowProps {
  month: Date;
  step: 1 | -1;
  label: string;
  onMonthChange: (month: Date) => void;
}

/** Leads a calendar to the month before or after the one in view. */
export function MonthArrow({ month, step, label, onMonthChange }: MonthArrowProps) {
  return (
    <Button
      type="button"
      variant="ghost"
      className="size-7 px-0"
      aria-label={label}
      title={label}
      onClick={() => onMonthChange(shiftMonth(month, step))}
    >
      <UIcon name={step < 0 ? 'chevron-left' : 'chevron-right'} size={14} />
    </Button>
  );
}
