/*
 * Shows a row of chips of which one is pressed, to filter a list by a single value. The caller
 * holds the value and gets each click through `onChange`, even one on the chip already pressed.
 */
import { asFigure } from '@/lib/format/numbers';

export interface AdminFilterOption<Value extends string = string> {
  readonly value: Value;
  readonly label: string;
  /**
   * Zero is shown as a figure; only undefined leaves the count out.
   */
  readonly count?: number | undefined;
}

export interface AdminFilterChipsProps<Value extends string> {
  options: readonly AdminFilterOption<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  /** Names the group for screen readers. */
  label: string;
}

/**
 * Generic over the values, so a caller with a fixed set of them gets that same type back in
 * `onChange` and needs no cast.
 */
export const AdminFilterChips = <Value extends string>({
  options,
  value,
  onChange,
  label,
}: AdminFilterChipsProps<Value>) => (
  <fieldset aria-label={label} className="flex min-w-0 flex-wrap">
    {options.map((option) => (
      <button
        key={option.value}
        type="button"
        aria-pressed={option.value === value}
        onClick={() => onChange(option.value)}
        className="flex h-7 items-center gap-1.5 whitespace-nowrap rounded-full border border-transparent px-2.5 text-foreground-muted hover:text-foreground aria-pressed:border-accent-ink aria-pressed:bg-accent-surface aria-pressed:font-medium aria-pressed:text-foreground"
      >
        {option.label}{' '}
        {option.count !== undefined && (
          <span className="figures font-normal text-2xs text-foreground-muted">
            {asFigure(option.count)}
          </span>
        )}
      </button>
    ))}
  </fieldset>
);
