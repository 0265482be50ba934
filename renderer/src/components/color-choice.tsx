/*
 * Lets the user pick one of a fixed set of colours with radio buttons that look like swatches. The
 * stored value is the colour itself, not its key, and the parent holds it. The key only finds the
 * translated name.
 */
import { useId } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';

/** The colours that distinguish groups, phases and so on. */
export const MARK_COLORS = [
  ['indigo', '#6366f1'],
  ['violet', '#8b5cf6'],
  ['pink', '#ec4899'],
  ['red', '#ef4444'],
  ['orange', '#f97316'],
  ['yellow', '#eab308'],
  ['green', '#22c55e'],
  ['teal', '#14b8a6'],
  ['cyan', '#06b6d4'],
  ['blue', '#3b82f6'],
  ['slate', '#64748b'],
  ['purple', '#a855f7'],
] as const;

interface ColorChoiceProps {
  label: string;
  value: string | null;
  /**
   * Gets the hex text of the swatch, or the empty text for none.
   */
  onChange: (color: string) => void;
  /** Offers none as well, as the empty text. */
  optional?: boolean;
}

export function ColorChoice({ label, value, onChange, optional = false }: ColorChoiceProps) {
  const { t } = useTranslation();
  // Radio buttons with the same name exclude each other, so each ColorChoice on a page needs a
  // name of its own.
  const name = useId();
  const known: readonly (readonly [string, string])[] = MARK_COLORS.map(([key, color]) => [
    color,
    t(`colorChoice.${key}`),
  ]);
  // Another app may have stored a colour of its own.
  const isForeign = value && !known.some(([color]) => color === value);
  // A foreign colour comes last, with its own value as title; without it no swatch would be
  // checked. The comparison is exact, so a known colour in capitals counts as foreign too.
  const choices = [
    ...(optional ? [['', t('colorChoice.none')] as const] : []),
    ...known,
    ...(isForeign ? [[value, value] as const] : []),
  ];
  // Null is treated like the empty text, so it checks the swatch for none if there is one, and
  // otherwise nothing.
  return (
    <fieldset>
      <legend className="mb-1 font-medium">{label}</legend>
      <div className="flex flex-wrap gap-2">
        {choices.map(([color, title]) => (
          <span key={color} className="relative grid size-6 place-items-center">
            <input
              type="radio"
              name={name}
              title={title}
              aria-label={title}
              checked={(value ?? '') === color}
              onChange={() => onChange(color)}
              style={{ background: color }}
              className="peer absolute inset-0 appearance-none rounded-control border border-edge"
            />
            <UIcon
              name="checkmark"
              size={14}
              className={cn(
                'pointer-events-none relative opacity-0 peer-checked:opacity-100',
                color && 'text-on-accent',
              )}
            />
          </span>
        ))}
      </div>
    </fieldset>
  );
}
