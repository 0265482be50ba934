/*
 * A text field with a button to clear it, whose text is held by the caller. Each change goes
 * straight out through onChange, and clearing is a change to an empty text. Enter is kept from the
 * surrounding form and passed to onEnter instead.
 */
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { FIELD_BOX } from './field';
import { UIcon } from './uicon';

export interface SearchInputProps {
  value: string;
  onChange: (text: string) => void;
  /** Takes the best match, say. */
  onEnter?: () => void;
  /**
   * Names the field for screen readers too; a translated default stands in when it is missing.
   */
  placeholder?: string;
  autoFocus?: boolean;
  disabled?: boolean;
  className?: string;
}

/** Searches while it is typed in. Enter never submits the form around it. */
export function SearchInput({
  value,
  onChange,
  onEnter,
  placeholder,
  autoFocus,
  disabled = false,
  className,
}: SearchInputProps) {
  const { t } = useTranslation();
  const ref = useRef<HTMLInputElement>(null);
  const name = placeholder ?? t('common.search');
  return (
    // biome-ignore lint/a11y/useSemanticElements: React doesn't know <search> in every environment
    <div role="search" className={cn('relative', className)}>
      <UIcon
        name="search"
        size={14}
        className="pointer-events-none absolute top-[9px] left-[9px] text-foreground-muted"
      />
      <input
        ref={ref}
        type="text"
        value={value}
        placeholder={name}
        aria-label={name}
        // biome-ignore lint/a11y/noAutofocus: the caller knows when a search is what comes next
        autoFocus={autoFocus}
        disabled={disabled}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => {
          // While an input method is composing, Enter confirms the characters and is no request to
          // search.
          if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
          // Done even without onEnter, since the browser's default would submit the form.
          event.preventDefault();
          onEnter?.();
        }}
        className={cn(FIELD_BOX, 'h-8 px-8')}
      />
      {value && (
        <button
          type="button"
          aria-label={t('common.clear')}
          title={t('common.clear')}
          disabled={disabled}
          onClick={() => {
            onChange('');
            // The button disappears once the text is empty, so the focus has to move to the field
            // for typing to go on.
            ref.current?.focus();
          }}
          className="absolute top-1 right-1 grid size-6 place-items-center rounded-inner text-foreground-muted hover:text-foreground disabled:opacity-50"
        >
          <UIcon name="close" size={14} />
        </button>
      )}
    </div>
  );
}
