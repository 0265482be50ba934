/*
 * Shows a row of chips that can be switched on and off, with the selection held by the caller.
 * When no option is left to show, the row disappears together with its label.
 */
import { Chip, ChipRow } from '../chip';

export interface FilterChipOption {
  readonly value: string;
  readonly label: string;
  readonly count?: number;
}

interface ExerciseFilterChipsProps {
  options: readonly FilterChipOption[];
  selected: readonly string[];
  onToggle: (value: string) => void;
  label?: string;
  hideEmpty?: boolean;
}

export function ExerciseFilterChips({
  options,
  selected,
  onToggle,
  label,
  hideEmpty = false,
}: ExerciseFilterChipsProps) {
  // An option without a count is kept, since undefined is not 0: of the counts 3, 0 and undefined,
  // the first and the last stay.
  const shown = hideEmpty ? options.filter(({ count }) => count !== 0) : options;
  if (shown.length === 0) return null;
  return (
    <ChipRow label={label}>
      {shown.map(({ value, label: name, count }) => (
        <Chip
          key={value}
          state={selected.includes(value)}
          count={count}
          onClick={() => onToggle(value)}
        >
          {name}
        </Chip>
      ))}
    </ChipRow>
  );
}
