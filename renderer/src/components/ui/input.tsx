import { isText } from '@shared/core/guards';
import { DATE_LOCALE } from '@shared/text/format-date';
import { languageOf } from '@shared/text/language';
import { type ComponentPropsWithRef, useEffect, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Sentence } from '@/hooks/use-sentence';
import { cn } from '@/lib/cn';
import { FIRST_WHOLE_DATE } from '@/lib/editors/unreadable-entry';
import { FIELD_BOX, Field, type FieldTexts, fieldAttributes } from './field';
import { firstRefused, refusalOf } from './input-refusal';
import { pasteNumber } from './paste-number';
import { Tooltip } from './tooltip';
import { useThousands } from './use-thousands';

export interface InputProps extends ComponentPropsWithRef<'input'>, FieldTexts {
  /** What the number counts, at the end of the field. */
  unit?: string;
}

const TIME_FIELDS = new Set(['date', 'datetime-local', 'month', 'time', 'week']);

/** The only English region that writes 21.12.2026 and 18:05. */
const ENGLISH_TIME_LOCALE = 'en-CH';

/**
 * What is typed is written like what is shown: 82,5 and 21.12.2026. A number field that takes the
 * comma for an English one reads 825. The calendar of a date field names months in the interface
 * language.
 */
function notationOf(type: string, language: string): string | undefined {
  if (type === 'number') return DATE_LOCALE;
  if (!TIME_FIELDS.has(type)) return undefined;
  return languageOf(language) === 'de' ? DATE_LOCALE : ENGLISH_TIME_LOCALE;
}

/** A year that begins with a zero is still being typed, such as 0026 on the way to 2026. */
const EARLIEST: Readonly<Record<string, string>> = {
  date: FIRST_WHOLE_DATE,
  'datetime-local': `${FIRST_WHOLE_DATE}T00:00`,
};

/** Without an end the browser takes six digits for a year, and one too many makes it 20271. */
const LATEST: Readonly<Record<string, string>> = {
  date: '9999-12-31',
  'datetime-local': '9999-12-31T23:59',
};

export function Input({
  id,
  label,
  hint,
  unit,
  type = 'text',
  min = EARLIEST[type],
  max = LATEST[type],
  className,
  onChange,
  ...others
}: InputProps) {
  const { error, ...rest } = others;
  const { i18n, t } = useTranslation();
  const ownId = useId();
  const fieldId = id ?? ownId;
  const [refusal, setRefusal] = useState<Refusal>();
  const thousands = useThousands();
  const problem = error ?? refusal?.reason(t);
  const input = (
    <input
      type={type}
      lang={notationOf(type, i18n.language)}
      min={min}
      max={max}
      onInvalid={(event) => {
        event.preventDefault();
        const { currentTarget: field } = event;
        const isFirst = !field.form || firstRefused(field.form) === field;
        if (label || isFirst) setRefusal({ field, reason: refusalOf(field) });
        if (isFirst) field.focus();
      }}
      onBeforeInput={(event) => {
        if (type !== 'number') return;
        const isAnother = thousands.beginsAnother(event.data);
        // An "e" would be an exponent, also that of "10 reps".
        if (isAnother || /e/i.test(event.data)) event.preventDefault();
        // Of "7-30" the field says that this is no number.
        if (isAnother) document.execCommand('insertText', false, `-${event.data}`);
      }}
      onKeyDownCapture={({ key, ctrlKey, metaKey }) => {
        if (ctrlKey || metaKey || /^(Arrow|Home|End)/.test(key)) thousands.settle();
      }}
      onPointerDownCapture={thousands.settle}
      // Not a change: the value of a refused entry is empty, and stays so when it is deleted.
      onInput={({ currentTarget: field, nativeEvent }) => {
        setRefusal(undefined);
        if (type === 'number')
          thousands.join(field, nativeEvent instanceof InputEvent ? nativeEvent.data : null);
      }}
      onPaste={(event) => {
        if (type !== 'number') return;
        thousands.settle();
        pasteNumber(event);
      }}
      onBlurCapture={thousands.settle}
      onChange={onChange}
      {...rest}
      // The browser drops line breaks, and two words would become one.
      value={isText(rest.value) ? rest.value.replace(/\s*\n\s*/g, ' ') : rest.value}
      {...fieldAttributes(fieldId, { error: problem, hint })}
      className={cn(FIELD_BOX, 'h-8', unit && 'peer pr-12', className)}
    />
  );
  return (
    <>
      <Field
        id={fieldId}
        label={label}
        error={label ? problem : error}
        hint={hint}
        canFail={'error' in others}
      >
        {unit ? (
          // On one line of text with the number, over the room that the field keeps free.
          <span className="flex items-baseline">
            {input}
            <span className="pointer-events-none -ml-12 flex w-12 shrink-0 justify-end whitespace-nowrap pr-[9px] text-foreground-muted peer-disabled:opacity-50">
              {unit}
            </span>
          </span>
        ) : (
          input
        )}
      </Field>
      {!label && !error && refusal && (
        <RefusalTip {...refusal} id={`${fieldId}-error`} onLeave={() => setRefusal(undefined)} />
      )}
    </>
  );
}

interface Refusal {
  readonly field: HTMLInputElement;
  readonly reason: Sentence;
}

/** A field without a label stands in a row, which has no room for a sentence below it. */
function RefusalTip({ field, reason, id, onLeave }: Refusal & { id: string; onLeave: () => void }) {
  const { t } = useTranslation();
  useEffect(() => {
    field.addEventListener('blur', onLeave);
    return () => field.removeEventListener('blur', onLeave);
  }, [field, onLeave]);
  return (
    <Tooltip id={id} anchorEl={field}>
      <span className="text-danger-ink">{reason(t)}</span>
    </Tooltip>
  );
}
