import type { SetPrescription } from '@shared/training/set-prescription';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useTypedText } from '@/hooks/use-typed-text';
import { withMetricOf } from '../lib/set-cells';

interface TypedCell {
  readonly set: SetPrescription;
  readonly metric: string;
  /** What the cell shows of the set. */
  readonly canonical: string;
  /** Says what the cell accepts. */
  readonly hint: string;
  /** Returns null for text that must not be stored. */
  read(text: string): SetPrescription | null;
  onChange(set: SetPrescription): void;
}

/**
 * The text being typed into a cell. Each readable keystroke is committed, so an unreadable one
 * brings the earlier target back: an RPE of "11" must not leave its "1" behind.
 */
export function useCellDraft({ set, metric, canonical, hint, read, onChange }: TypedCell) {
  const { t } = useTranslation();
  const [draft, setDraft] = useTypedText<{ text: string; before: SetPrescription }>(canonical);
  const text = draft?.text ?? canonical;
  const isInvalid = draft !== undefined && !read(text);
  return {
    text,
    isInvalid,
    type(typed: string): void {
      const before = draft?.before ?? set;
      setDraft({ text: typed, before });
      const next = read(typed) ?? (draft && !isInvalid && withMetricOf(set, before, metric));
      if (next) onChange(next);
    },
    end(): void {
      setDraft();
      if (isInvalid)
        toast.error(t('workouts.setEditor.refused', { text }), { id: 'cell', description: hint });
    },
  };
}
