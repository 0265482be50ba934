import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { calendarDatePart } from '@/lib/format';
import { hasLeft } from '@/lib/input/has-left';
import { Input } from './input';
import { UIcon } from './uicon';
import { useLayerEscape } from './use-layer-escape';

export interface InlineDateFieldProps {
  /** `YYYY-MM-DD`, or nothing when no day is set. */
  value: string | null | undefined;
  /** The text at rest, in the reader's language. */
  label: string;
  ariaLabel: string;
  /** Must fail when saving failed, so that the entry stays for another try. */
  onSave: (day: string | null) => Promise<unknown>;
  min?: string;
  max?: string;
  disabled?: boolean;
}

/**
 * A date as text that becomes a field on a click. Its pencil shows while a `group` is hovered, over
 * whatever follows, so that the dash of a period stays close to its dates.
 */
export function InlineDateField({ disabled = false, ...props }: InlineDateFieldProps) {
  const [editing, setEditing] = useState(false);
  if (editing) return <DateEntry {...props} onDone={() => setEditing(false)} />;
  return (
    <button
      type="button"
      aria-label={`${props.ariaLabel}: ${props.label}`}
      title={props.ariaLabel}
      disabled={disabled}
      onClick={(event) => {
        event.stopPropagation();
        setEditing(true);
      }}
      className="group/date figures relative rounded-inner disabled:opacity-50"
    >
      {props.label}
      <UIcon
        name="pencil"
        size={14}
        className="absolute top-1/2 left-full z-1 ml-1 -translate-y-1/2 bg-surface-1 opacity-0 group-focus-visible/date:opacity-100 group-hover/date:opacity-100 group-hover:opacity-100"
      />
    </button>
  );
}

interface DateEntryProps extends Omit<InlineDateFieldProps, 'label' | 'disabled'> {
  onDone: () => void;
}

function DateEntry({ value, ariaLabel, onSave, min, max, onDone }: DateEntryProps) {
  const { t } = useTranslation();
  const inputRef = useRef<HTMLInputElement>(null);
  /** What the entry began with: a day that changes elsewhere meanwhile is not a local change. */
  const [start] = useState(() => calendarDatePart(value));
  const [saving, setSaving] = useState(false);
  /** Submitted or cancelled: whatever ends the focus must not save the entry once more. */
  const settled = useRef(false);
  const typed = useRef(false);

  const dayOf = ({ value: day }: HTMLInputElement) => day.trim() || null;
  const isUnchanged = (input: HTMLInputElement) =>
    !input.validity.badInput && dayOf(input) === start;

  const commit = async () => {
    const input = inputRef.current;
    if (!input || settled.current) return;
    const day = dayOf(input);
    const unchanged = isUnchanged(input);
    if (!unchanged && !input.reportValidity()) return;
    settled.current = true;
    if (unchanged) return onDone();
    setSaving(true);
    try {
      await onSave(day);
      onDone();
    } catch {
      settled.current = false;
      setSaving(false);
      toast.error(t('common.saveFailed'));
    }
  };

  // A tab that is closed by keyboard takes the field away without leaving it.
  useWindowCloseSave(
    () => inputRef.current !== null && !settled.current && !isUnchanged(inputRef.current),
    async () => {
      await commit();
      if (!settled.current)
        throw new Error(inputRef.current?.validationMessage || t('common.saveFailed'));
    },
    {
      getDraft: () => inputRef.current?.value ?? '',
      discard() {
        settled.current = true;
        onDone();
        return true;
      },
    },
  );

  useLayerEscape(true, () => {
    if (saving) return;
    settled.current = true;
    onDone();
  });

  useLayoutEffect(() => {
    if (!saving) inputRef.current?.focus();
  }, [saving]);

  // The platform's own event: React's `onChange` also fires for days that the picker passes over.
  useEffect(() => {
    const input = inputRef.current;
    const onChange = () => {
      // While somebody types, half of the years on the way are dates as well: 0002, 0020, 0202.
      if (!typed.current) void commit();
    };
    input?.addEventListener('change', onChange);
    return () => input?.removeEventListener('change', onChange);
  });

  return (
    <Input
      ref={inputRef}
      type="date"
      aria-label={ariaLabel}
      aria-busy={saving}
      disabled={saving}
      defaultValue={start ?? ''}
      min={min}
      max={max}
      onFocus={() => {
        typed.current = false;
      }}
      onBlur={({ currentTarget }) => hasLeft(currentTarget) && void commit()}
      onClick={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        event.stopPropagation();
        typed.current = true;
        if (event.key !== 'Enter') return;
        event.preventDefault();
        void commit();
      }}
      className="figures w-36"
    />
  );
}
