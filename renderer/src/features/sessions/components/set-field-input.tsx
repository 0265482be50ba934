/*
 * Renders one figure of a set as a labelled text box. The parent holds what is typed; until there
 * is any, the logged value is shown, with the planned one as the placeholder. Typing and the arrow
 * keys both report through onType, and Enter is handed to the parent.
 */
import type { KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { Input, type InputProps } from '@/components/ui';
import { metricText } from '@/features/workouts/lib/metric-text';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import { NO_VALUE } from '@/lib/format';
import { readField, type SetField, steppedText } from '../lib/set-fields';
import { fieldWidth } from '../lib/set-row-room';

interface SetFieldInputProps extends Pick<InputProps, 'readOnly' | 'onBlur'> {
  field: SetField;
  /** What was typed and is not written yet. */
  typed: string | undefined;
  /** When the label, which a table's head replaces, is shown above the field. */
  labelClassName: string;
  onType: (text: string) => void;
  onEnter: (input: HTMLInputElement) => void;
}

/** A text box, since a number input reports a typo as empty, which would erase the logged value. */
export function SetFieldInput({
  field,
  typed,
  labelClassName,
  onType,
  onEnter,
  ...others
}: SetFieldInputProps) {
  const { t } = useTranslation();
  const label = enumLabel(t, 'metricField', field.key, field.label);
  // An emptied field is typed text, too: the empty string stays, where a check for truthiness
  // would bring the logged value back.
  const text = typed ?? metricText(field.key, field.actual);
  // Only typed text can be invalid, so an untouched field shows no error.
  const isInvalid = typed !== undefined && readField(field, typed) === undefined;

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    if (event.key === 'Enter') onEnter(event.currentTarget);
    // Stands after the Enter check, so Enter is reported from a read-only field as well, while the
    // arrows change nothing there.
    if (others.readOnly || (event.key !== 'ArrowUp' && event.key !== 'ArrowDown')) return;
    // Keeps the caret from jumping to the start or end of the text.
    event.preventDefault();
    const stepped = steppedText(field, text, event.key === 'ArrowUp' ? 1 : -1);
    // When the step changes nothing, the key press alone doesn't turn an untouched field into a
    // typed one.
    if (stepped !== text) onType(stepped);
  }
  return (
    <div className={fieldWidth(field)}>
      <span
        aria-hidden
        className={cn('hidden truncate text-2xs text-foreground-subtle', labelClassName)}
      >
        {label}
      </span>
      <Input
        {...others}
        inputMode="decimal"
        className="figures text-right"
        aria-label={label}
        title={label}
        unit={field.unit}
        placeholder={metricText(field.key, field.planned) || NO_VALUE}
        value={text}
        error={
          isInvalid
            ? t(field.key === 'pace' ? 'workouts.setEditor.paceHint' : 'workouts.session.invalid')
            : undefined
        }
        onChange={({ target }) => onType(target.value)}
        onKeyDown={onKeyDown}
      />
    </div>
  );
}
