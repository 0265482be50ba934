import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import type { FieldError } from '@/lib/overtaken-text';
import { OvertakenText } from './overtaken-text';

/** The props that every field shares. */
export interface FieldTexts {
  label?: ReactNode;
  /** Shown in place of the hint, and flags the field as invalid. */
  error?: FieldError;
  hint?: ReactNode;
}

/** The box of every input and select. */
export const FIELD_BOX = cn(
  'w-full text-ellipsis rounded-control border border-edge bg-field px-2 text-foreground text-xs',
  'placeholder:text-foreground-subtle aria-invalid:border-danger-ink',
  'disabled:pointer-events-none disabled:opacity-50',
);

/** The attributes that tie a field to its label, its error or its hint. */
export function fieldAttributes(id: string, { error, hint }: FieldTexts) {
  if (error) return { id, 'aria-invalid': true, 'aria-describedby': `${id}-error` } as const;
  return { id, 'aria-describedby': hint ? `${id}-hint` : undefined } as const;
}

/** The label's own id, for whatever else has the field's name, such as its list. */
export const labelId = (id: string) => `${id}-label`;

interface FieldProps extends FieldTexts {
  id: string;
  /** At the right end of the line below, such as a counter. */
  corner?: ReactNode;
  /**
   * An error may come and go while the user types. Its box is there from the start, since a field
   * that moves into one is mounted anew and loses the focus.
   */
  canFail?: boolean;
  children: ReactNode;
}

/** Label above, field, error or hint below; a field without any of them is rendered bare. */
export function Field({ id, label, error, hint, corner, canFail, children }: FieldProps) {
  const isBare = !label && !error && !hint && !corner;
  if (isBare && !canFail) return children;
  return (
    <div className={isBare ? 'contents' : 'flex flex-col gap-1'}>
      {label && (
        <label id={labelId(id)} htmlFor={id} className="self-start font-medium text-xs">
          {label}
        </label>
      )}
      {children}
      {(error || hint || corner) && (
        <div className="flex justify-between gap-2 text-2xs text-foreground-subtle">
          {error ? (
            <p id={`${id}-error`} className="text-danger-ink">
              {typeof error === 'string' ? error : <OvertakenText {...error} />}
            </p>
          ) : (
            hint && <p id={`${id}-hint`}>{hint}</p>
          )}
          {corner && <span className="ml-auto">{corner}</span>}
        </div>
      )}
    </div>
  );
}
