import type { PhaseCardVM } from './phase-records';

/** Represents "no phase" in the picker, and is never stored. */
export const UNPHASED = '__unphased__';

export type PhaseOptionSource = Pick<PhaseCardVM, 'id' | 'name' | 'intent'>;

type Bucket = 'active' | 'upcoming' | 'past';

export interface PickerOption {
  readonly value: string;
  readonly label: string;
}

export interface BuildPhaseOptionsInput
  extends Record<Bucket | 'all', readonly PhaseOptionSource[]> {
  readonly value: string | null | undefined;
  readonly includePast: boolean;
  readonly labels: Record<Bucket, (phase: PhaseOptionSource) => string> &
    Record<'unphased' | 'unknown', string>;
}

/** The bound phase is always an option: a select would show any other value as if none were set. */
export function buildPhaseOptions(input: BuildPhaseOptionsInput): PickerOption[] {
  const { all, value, includePast, labels } = input;
  const of = (bucket: Bucket) =>
    input[bucket].map((phase) => ({ value: phase.id, label: labels[bucket](phase) }));
  const options = [
    { value: UNPHASED, label: labels.unphased },
    ...of('active'),
    ...of('upcoming'),
    ...(includePast ? of('past') : []),
  ];
  if (!value || options.some((option) => option.value === value)) return options;
  const bound = all.find(({ id }) => id === value);
  return [...options, { value, label: bound ? labels.past(bound) : labels.unknown }];
}
